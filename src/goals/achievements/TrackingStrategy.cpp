#include "goals/achievements/TrackingStrategy.hpp"

#include <map>

#include "app/Singletons.hpp"

namespace cribbage {
static std::map<ProgressStrategyType, StrategyMaker>& Makers() {
  static auto& makers = *new std::map<ProgressStrategyType, StrategyMaker>;
  return makers;
}
bool RegisterStrategy(ProgressStrategyType type, StrategyMaker make) { return Makers().emplace(type, make).second; }
std::unique_ptr<IProgressTrackingStrategy> MakeStrategy(ProgressStrategyType type) {
  const auto maker = Makers().find(type);
  return maker == Makers().end() ? nullptr : maker->second();
}

void TrackingStrategy::Initialize(const Json& parameters, const Json& state) {
  target = ProgressTrackingStrategyData{.Parameters = parameters}.Count();
  if (!state.is_null()) Restore(state);
  Begin(parameters);
}
void TrackingStrategy::Restore(const Json& state) { FromJson(state, value); }
void TrackingStrategy::Change(int newValue) {
  isUpdated = true;
  value = newValue;
  OnProgressChanged.Raise();
}

// What the days are kept in; the second is a date, such as "2026-12-23".
void DatedCount::Fields(Archive& a) { a("trackingState", trackingState), a("trackingStateData", trackingStateData); }

Json DayStrategy::StateForSerialization() const {
  const auto day = last ? ToIso(Utc(last->time_since_epoch())).substr(0, 10) : "";
  return ToJson(DatedCount{value, day});
}
static std::optional<std::chrono::local_days> DayOf(const DatedCount& saved) {
  Utc day;
  if (!FromIso(saved.trackingStateData + "T00:00:00Z", day)) return {};
  return std::chrono::local_days(std::chrono::floor<std::chrono::days>(day).time_since_epoch());
}
void DayStrategy::Restore(const Json& state) {
  DatedCount saved;
  FromJson(state, saved);
  value = saved.trackingState, last = DayOf(saved);
}

static std::chrono::local_days Today() { return std::chrono::floor<std::chrono::days>(engine::TheClock().LocalNow()); }
static std::optional<int> DaysSince(const std::optional<std::chrono::local_days>& last) {
  return last ? std::optional(int((Today() - *last).count())) : std::nullopt;
}
std::optional<int> DayStrategy::DaysSinceLast() const { return DaysSince(last); }
bool IsBrokenRow(const ProgressTrackingStrategyData& counted, const Json& state) {
  using enum ProgressStrategyType;
  DatedCount saved;
  if (counted.Id != CompleteChallengeDailyStreak && counted.Id != CompleteDailyGoalDailyStreak &&
      counted.Id != GameOutcomeDailyStreak && counted.Id != LoginDayStreak)
    return false;
  FromJson(state, saved);
  return saved.trackingState < counted.Count() && DaysSince(DayOf(saved)) > 1;
}
void DayStrategy::CountToday() {
  if (IsCompleted() || DaysSinceLast() == 0) return;
  last = Today();
  Add(1);
}
void DayStrategy::CountTodayInARow() {
  if (IsCompleted()) return;
  if (DaysSinceLast() > 1) value = 0;
  CountToday();
}

static engine::Routine AFrameLater(engine::Ref<DayStrategy> strategy, void (DayStrategy::*run)()) {
  co_await engine::NextFrame();
  if (strategy) (strategy.Get()->*run)();
}
void DayStrategy::AfterTheStart(void (DayStrategy::*run)()) {
  CoroutineHelper::Instance().StartRoutine(AFrameLater(*this, run));
}
void DayStrategy::EndBrokenRow() {
  if (!IsCompleted() && DaysSinceLast() != 0) Change(DaysSinceLast() > 1 ? 0 : value);
}
}
