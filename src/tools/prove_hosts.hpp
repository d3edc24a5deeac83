#pragma once
#include <cstdint>
#include <string>

namespace tools {
// Two players on hosts of their own meet at a service on a third one, while lines are cut and programs killed. Both
// must tell the same end, and so must their accounts. False when anything was wrong.
bool ProveHosts(long first, long games, uint64_t seed, long jobs, bool tellsAll, const std::string& trouble = {});
}
