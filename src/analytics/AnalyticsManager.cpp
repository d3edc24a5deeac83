#include "analytics/AnalyticsManager.hpp"

#include "app/StorageManager.hpp"

namespace cribbage {
void AnalyticsSystem::Log_System_UserLanguage(std::string_view) {}
void AnalyticsSystem::Log_System_UserLanguageChanged(std::string_view, std::string_view) {}
void AnalyticsSystem::LogOfflineDialog(std::string_view, std::string_view) {}

bool AnalyticsManager::IsRunningFTUE() { return StorageManager::LocalFlag("IsRunningFTUE"); }
void AnalyticsManager::SetIsRunningFTUE(bool running) { StorageManager::SetLocalFlag("IsRunningFTUE", running); }
}
