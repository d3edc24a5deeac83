#pragma once
#include "engine/time.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// Counts down in one or two labels and then says "Ready".
class CountdownTimer : public Component {
 public:
  using Span = std::chrono::milliseconds;
  Ref<Label> countLabel, countLabelPro;
  bool isLessHourPattern = false;  // the last hour in minutes and seconds
  std::string formatTimePatternDefault = "{0}:{1:D2}:{2:D2}", formatTimePatternDayHour = "{0}D:{1}H",
              formatTimePatternLessHour = "{0:D2}M:{1:D2}S";
  FIELDS(Component, Optional(countLabel), Optional(countLabelPro), isLessHourPattern, formatTimePatternDefault,
         formatTimePatternDayHour, formatTimePatternLessHour)

  Span timeRemaining() const { return finishTime - engine::TheClock().UtcNow(); }
  void SetTimeRemaining(Span span);
  bool DisableUpdate() const { return disableUpdate; }
  void SetDisableUpdate(bool state) { disableUpdate = state; }
  void RestartTimer() { disableUpdate = false; }

 private:
  void Created() override;
  void Frame() override;
  std::string TextFor(std::chrono::seconds left) const;
  void Show(const std::string& text);
  engine::Utc finishTime{};
  bool disableUpdate = false;
  int64_t lastValue = -1;
};
}
