#include "table/emoji/EmojiReactionController.hpp"

#include "app/AppController.hpp"
#include "app/Notifications.hpp"
#include "base/random.hpp"
#include "cloud/variables/ABTestOpponentEmojiReactions.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "engine/preferences.hpp"
#include "engine/world.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
REGISTER(EmojiReactionView)
REGISTER(EmojiReactionController)
REGISTER(OpponentWidgetController)
REGISTER(DestroyGoIfOpponentWidgetDisabled)
REGISTER(EmojiStateButton)
using Experiment = ABTestOpponentEmojiReactions;
static constexpr auto kReactionsKey = "EmojiReactionState";

bool EmojiReactionView::AnimateReaction(EmojiType type, float delay) {
  if (_currentCoroutine.Running()) {
    LogDebug("Already showing a reaction. Skipping the display");
    return false;
  }
  const bool happy = type == EmojiType::Happy;
  const auto& emojis = happy ? Experiment::HappyEmojiSet() : Experiment::SadEmojiSet();
  if (emojis.empty()) {
    LogDebug("{} emoji set is empty. Skipping the display", happy ? "Happy" : "Sad");
    return false;
  }
  _currentCoroutine = StartRoutine(Play(emojis[size_t(Rng().Range(0, int(emojis.size())))], delay));
  return true;
}
engine::Routine EmojiReactionView::Play(std::string emoji, float delay) {
  _emojiImage->art.name = emoji;
  co_await engine::Seconds(delay);
  auto& animation = *Owner().Get<Machine>();
  animation.Play("Show");
  co_await engine::Until([&animation] { return animation.State() == "Rest"; });
}
void EmojiReactionView::Sample() {
  _emojiImage->art.name = "Emoji_Basic_Grin_Shadow";
  _emojiImage->Owner().alpha = 1;
}

bool EmojiReactionController::IsEmojiReactionEnabled() { return engine::Preferences::Int(kReactionsKey, 1) == 1; }
void EmojiReactionController::SetIsEmojiReactionEnabled(bool enabled) {
  engine::Preferences::Set(kReactionsKey, int(enabled));
}
void EmojiReactionController::InjectEmojiToggle(engine::Toggle& sideMenuEmojiToggle) {
  sideMenuEmojiToggle.Set(IsEmojiReactionEnabled());
  sideMenuEmojiToggle.changed = SetIsEmojiReactionEnabled;
}

void EmojiReactionController::FirstFrame() {
  std::vector<EmojiTriggerDescription> descriptions;
  for (auto& problem : FromJson(Experiment::EmojiTriggers(), descriptions)) LogWarning("emoji triggers: {}", problem);
  for (auto& description : descriptions) {
    auto trigger = EmojiTrigger::Create(description, [this, description](bool byPlayer, bool needsDelay) {
      if (Rng().Range(0.f, 1.f) > description.Probability)
        return LogDebug("{} was triggered, but didn't pass the probability test", description.Type);
      ShowReaction(byPlayer != description.IsNegative ? EmojiType::Sad : EmojiType::Happy, needsDelay);
    });
    if (trigger) _emojiTriggerControllers.push_back(std::move(trigger));
  }
  NotificationManager::AddObserver(this, GameNotificationMove::WillAnimateMove, [this](const Notification& n) {
    if (const auto* shown = n.Data<GameNotificationMove>())
      for (auto& trigger : _emojiTriggerControllers) trigger->OnMove(*shown->gameBoard, *shown->move);
  });
  NotificationManager::AddObserver(this, Notifications::RoundEnded, [this] {
    _needToClearCount = true;
    for (auto& trigger : _emojiTriggerControllers) trigger->OnRoundEnded();
  });
}

void EmojiReactionController::ShowReaction(EmojiType reaction, bool needsDelay) {
  if (!IsEmojiReactionEnabled()) return;
  auto* game = AppController::ActiveGame();
  if (std::exchange(_needToClearCount, false) && game) game->properties.emojisShown = 0;
  if (_view->AnimateReaction(reaction, needsDelay ? _emojiDelay : 0) && game) ++game->properties.emojisShown;
}

void OpponentWidgetController::FirstFrame() {
  const auto* game = AppController::ActiveGame();
  if (!game) return;
  const auto league = LeagueManager::DifficultyToLeagueType(game->configuration.difficulty);
  if (const auto* look = DifficultyAssets::Active().Find(league)) Owner().Get<Picture>()->art.name = look->Icon;
}
void DestroyGoIfOpponentWidgetDisabled::Created() {
  if (!AppController::IsActiveGameFirst() && Experiment::OpponentWidgetEnabled()) return;
  LogDebug("{}", AppController::IsActiveGameFirst() ? "Disabling for tutorial game." : "Opponent Widget is disabled");
  Owner().Destroy();
}

void EmojiStateButton::Created() {
  if (!Experiment::OpponentWidgetEnabled() || !_emojiToggle || AppController::IsActiveGameFirst())
    Owner().SetActive(false);
}
void EmojiStateButton::FirstFrame() {
  if (_emojiToggle && engine::TheWorld().FindFirst<EmojiReactionController>())
    EmojiReactionController::InjectEmojiToggle(*_emojiToggle);
}
}
