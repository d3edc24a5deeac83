#pragma once
#include "table/emoji/EmojiTriggers.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
enum class EmojiType { Happy, Sad };

// Shows one emoji for a moment.
class EmojiReactionView : public Component {
 public:
  Ref<Picture> _emojiImage;
  FIELDS(Component, _emojiImage)
  bool AnimateReaction(EmojiType type, float delay);  // false while another one shows
  void Sample() override;

 private:
  engine::Routine Play(std::string emoji, float delay);
  engine::RoutineHandle _currentCoroutine;
};

// The opponent's face reacts to the game, as far as the experiment says and the player likes it.
class EmojiReactionController : public Component {
 public:
  Ref<EmojiReactionView> _view;
  float _emojiDelay = 1;
  FIELDS(Component, _view, _emojiDelay)
  static bool IsEmojiReactionEnabled();
  static void SetIsEmojiReactionEnabled(bool enabled);
  static void InjectEmojiToggle(engine::Toggle& sideMenuEmojiToggle);
  void ShowReaction(EmojiType reaction, bool needsDelay);

 private:
  void FirstFrame() override;
  std::vector<std::unique_ptr<EmojiTrigger>> _emojiTriggerControllers;
  bool _needToClearCount = false;
};

// The picture of the opponent's league.
class OpponentWidgetController : public Component {
  void FirstFrame() override;
};
// Takes the widget away where it has no place.
class DestroyGoIfOpponentWidgetDisabled : public Component {
  void Created() override;
};
// The switch in the side menu.
class EmojiStateButton : public Component {
 public:
  Ref<engine::Toggle> _emojiToggle;
  FIELDS(Component, Optional(_emojiToggle))

 private:
  void Created() override;
  void FirstFrame() override;
};
}
