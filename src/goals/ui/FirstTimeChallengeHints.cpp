#include "goals/ui/FirstTimeChallengeHints.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/AccountSetting.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
REGISTER(FirstTimeChallengeCollect)
REGISTER(FirstTimeChallengeInstantReplenish)
REGISTER(FirstTimeChallengeStart)
REGISTER(FirstTimeChallengeStartNewGame)

// Whoever comes back on another device has heard it all.
bool FirstTimeHint::IsFirstTime(const std::string& name) {
  constexpr int kLastLevel = 3;
  return IsFirstTimeAnywhere(name) && LevelManager::level() <= kLastLevel;
}
void FirstTimeHint::FirstFrame() {
  hint->clicked = [this] { Dismiss(); };
}
static engine::Routine DismissAfter(Ref<const Component> subject, FirstTimeHint& hint) {
  co_await engine::Until([subject] { return !subject || !subject->ActiveAndEnabled(); });
  hint.Dismiss();
}
void FirstTimeHint::EndWith(const Component& subject) { StartRoutine(DismissAfter(subject, *this)); }

void FirstTimeChallengeCollect::FirstFrame() {
  FirstTimeHint::FirstFrame();
  NotificationManager::AddObserver(this, Notifications::ChallengeCollected, [this] { Dismiss(); });
}
}
