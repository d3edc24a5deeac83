/*
 * Passes text on to the log, wrapping it in a color tag if a color is given.
 */
#include "core/ai/Logger.hpp"

#include <cmath>

#include "base/log.hpp"

namespace cribbage {
void EngineBasicLogger::Log(const std::string& text) { LogInfo("{}", text); }
void EngineBasicLogger::Log(const std::string& text, Color color) {
  // Clamped so that a part always fits two hex digits; 0.5 becomes 128, written as 80.
  const auto byte = [](float part) { return static_cast<int>(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
  LogInfo("<color=#{:02X}{:02X}{:02X}{:02X}>{}</color>", byte(color.red), byte(color.green), byte(color.blue),
          byte(color.alpha), text);
}
}
