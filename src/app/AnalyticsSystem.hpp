#pragma once
#include <string_view>

namespace cribbage {
// What the application itself reports to the analytics.
struct AnalyticsSystem {
  static void Log_System_UserLanguage(std::string_view language);
  static void Log_System_UserLanguageChanged(std::string_view from, std::string_view to);
  static void LogOfflineDialog(std::string_view source, std::string_view error);
};
}
