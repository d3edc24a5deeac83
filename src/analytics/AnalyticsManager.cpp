#include "analytics/AnalyticsManager.hpp"

#include "app/StorageManager.hpp"

namespace cribbage {
bool AnalyticsManager::IsRunningFTUE() { return StorageManager::LocalFlag("IsRunningFTUE"); }
void AnalyticsManager::SetIsRunningFTUE(bool running) { StorageManager::SetLocalFlag("IsRunningFTUE", running); }
}
