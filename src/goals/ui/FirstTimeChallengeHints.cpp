#include "goals/ui/FirstTimeChallengeHints.hpp"

#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "backend/AccountSetting.hpp"

namespace cribbage {
REGISTER(FirstTimeChallengeCollect)
REGISTER(FirstTimeChallengeInstantReplenish)
REGISTER(FirstTimeChallengeStart)
REGISTER(FirstTimeChallengeStartNewGame)

bool FirstTimeHint::IsFirstTime(const std::string& name) { return IsFirstTimeAnywhere(name); }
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
