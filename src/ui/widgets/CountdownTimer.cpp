#include "ui/widgets/CountdownTimer.hpp"

#include "app/utils/TextFormat.hpp"

namespace cribbage {
REGISTER(CountdownTimer)

void CountdownTimer::Created() {
  if (!countLabel && !countLabelPro) countLabel = Owner().Get<Label>();
}
void CountdownTimer::SetTimeRemaining(Span span) {
  finishTime = engine::TheClock().UtcNow() + span;
  disableUpdate = false;
}

void CountdownTimer::Frame() {
  if (disableUpdate) return;
  const auto left = timeRemaining();
  if (left <= Span::zero()) {
    disableUpdate = true;
    return Show("Ready");
  }
  const auto seconds = std::chrono::floor<std::chrono::seconds>(left);
  if (std::exchange(lastValue, seconds.count()) != seconds.count()) Show(TextFor(seconds));
}

std::string CountdownTimer::TextFor(std::chrono::seconds left) const {
  const int64_t all = left.count(), days = all / 86400, hours = all / 3600, minutes = all / 60 % 60, seconds = all % 60;
  if (hours == 0 && isLessHourPattern) return FormatText(formatTimePatternLessHour, {minutes, seconds});
  if (days >= 1) return FormatText(formatTimePatternDayHour, {days, hours % 24});
  return FormatText(formatTimePatternDefault, {hours, minutes, seconds});
}
void CountdownTimer::Show(const std::string& text) {
  for (auto& label : {countLabel, countLabelPro})
    if (label && label->text != text) label->text = text;
}
}
