/*
 * Defines the logging interface, with and without color, and the implementation that writes to the
 * program's log.
 */
#pragma once
#include <string>

namespace cribbage {
// Where computer players tell their thoughts.
class ILogger {
 public:
  // Parts run from 0 to 1, and the default is opaque white.
  struct Color {
    float red = 1, green = 1, blue = 1, alpha = 1;
  };
  virtual ~ILogger() = default;
  virtual void Log(const std::string& text) = 0;
  virtual void Log(const std::string& text, Color color) = 0;
};

class EngineBasicLogger : public ILogger {
 public:
  void Log(const std::string& text) override;
  void Log(const std::string& text, Color color) override;
};
}
