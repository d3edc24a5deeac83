#pragma once
#include "engine/sqlite.hpp"

namespace services {
// The service's file with all tables as this version knows them; each step of TABLES() runs once for a file.
std::unique_ptr<engine::Database> OpenLedger(const std::filesystem::path& file);

using TableSteps = std::vector<const char*>;
std::map<std::string, TableSteps>& FeatureTables();
}
