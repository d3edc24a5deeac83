#pragma once
#include <functional>

#include "base/namespace.hpp"

namespace engine {
// Runs work(0) to work(parts - 1), on the workers that are free and on this thread; returns when all are done.
void InParallel(int parts, const std::function<void(int part)>& work);
void WorkAlone();  // from now on all of it runs here: other processes need the cores
}
