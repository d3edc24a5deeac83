#include "app/NotificationManager.hpp"
#include "app/Notifications.hpp"
#include "app/SystemInfoManager.hpp"
#include "goals/ActiveChallenge.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/toasters/ToasterMessagesController.hpp"

namespace cribbage {
REGISTER(ToasterMessagesScheduler)

void ToasterMessagesScheduler::Enqueue(std::string text, std::string icon, std::string iconPrefab) {
  if (auto* controller = Owner().GetInParents<ToasterMessagesController>())
    controller->EnqueueMessage({std::move(text), std::move(icon), std::move(iconPrefab)});
}

static std::string AchievementText(const std::string& name) {
  return "ACHIEVEMENT UNLOCKED!\n<color=white><font=\"Abadi MT Condensed Extra Bold SDF\">" + name + "</font></color>";
}

void ToasterMessagesScheduler::Created() {
  const auto on = [&](NotificationName name, auto tell) { NotificationManager::AddObserver(this, name, tell); };
  on(Notifications::ChallengeCompleted, [this](const Notification& n) {
    if (const auto* challenge = n.Data<ActiveChallenge>(); challenge && !challenge->Skipped())
      Enqueue("CHALLENGE COMPLETED!", LeagueManager::GetSpriteForNextMedal());
  });
  on(Notifications::ChallengeChargeCompleted,
     [this] { Enqueue("CHALLENGE RECHARGED!", "", _challengeRechargedIcon.name); });
  on(Notifications::DailyGoalCompleted, [this] { Enqueue("DAILY GOAL COMPLETED!", _dailyGoalCompletedIcon.name); });
  on(Notifications::ACHIEVEMENT_COMPLETE, [this](const Notification& n) {
    const auto* name = n.Data<std::string>();
    Enqueue(AchievementText(name ? *name : ""), _achievementCompletedIcon.name);
  });
  on(PostToasterMessageNotificationName, [this](const Notification& n) {
    if (const auto* text = n.Data<std::string>()) Enqueue(*text);
  });
  copied = SystemInfoManager::OnCopiedToClipboard().Subscribe(
      [this](const std::string&) { Enqueue("Copied to clipboard!"); });
}
}
