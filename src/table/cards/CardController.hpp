#pragma once
#include "core/rules/PlayingCard.hpp"
#include "engine/tween.hpp"
#include "table/look/CardPicture.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// One card on the table. It shows a card of the rules and changes nothing of it but which side is up.
class CardController : public Component {
 public:
  using Completion = std::function<void(CardController&)>;
  std::function<void(CardController&)> CardSelected;  // a tap; the table sets and clears it
  static inline engine::Signal<CardController&> onTutorialSelected;
  bool IsDisabled = false;

  const Ptr<PlayingCard>& Card() const { return card; }
  void SetCard(Ptr<PlayingCard> shown);
  std::string CardIdentifier() const { return card ? card->Identifier() : std::string(); }
  void SetBack(const std::string& picture) { face->back = picture; }

  void SetSelected(bool on);  // tinted: it can't be played now
  void SetScored(bool on);
  void SetHilightOnHover(bool on);  // it waits for a finger, and glows
  void DrawLights(engine::Painter& painter) const;
  void SetScale(float scale);
  bool IsDragging() const { return dragging; }
  void SetDragging(bool on);
  bool InCribBoard() const { return inCribBoard; }
  void SetButtonActive(bool on);  // lies in a discard slot, with a button to take it back

  void Flip() { StartRoutine(AnimatedFlip()); }
  engine::Routine AnimatedFlip();
  void RevealCard();
  void HideCard();                     // face down at once
  void TurnOver(double seconds);       // the rules know it at once, the eye follows
  void Leave(Vec to, double seconds);  // no card of the game any more: glides away and ends
  void AnimateToRotation(float degrees, double seconds, Completion completion = {});
  virtual void AnimateToPosition(Vec position, double seconds, Completion completion = {});
  void AnimateToScale(float scale, double seconds, Completion completion = {});
  void ClearAnimations() { engine::StopTweens(Owner()); }
  void BringToFront();
  void PlayMoveSound() const;
  void Destroy() { Owner().Destroy(); }

  // Hints. What moves here is the face upon the card, so the table may move the card meanwhile.
  void ShowHandHint(double seconds = .8);
  void HilightForHint();
  void ClearHilightForHint();
  void StartAnimateCardMoveUp(int cardInHandCount);
  void StartAnimateCardGlint();
  void StartAnimationMoveUpAndGlint(int cardInHandCount);
  void SetIsBestCardForCrib(bool best);
  void SetIsCardDiscarted(bool discarted);
  void SetDiscardCardActive(bool active);

  bool Solid() const override { return bool(card); }
  bool Pointer(const engine::PointerEvent& event) override;
  bool IsRaised() const { return Owner().Get<Canvas>(); }  // above the guide's dimmed table, with its lights
  void Draw(engine::Painter& painter, Vec) override {
    if (IsRaised()) DrawLights(painter);
  }

 protected:
  Ref<CardPicture> face;
  Ref<Tap> xButton;
  std::string flipSoundName = "cardFlip", moveSoundName = "cardMove";
  float dragScale = 1.3f;
  float jumpPower = 36, jumpDuration = .35f, delayForBlinkAnimation = .1f;
  Trigger discardBlick, glint{"isActiveBlick_2"};
  FIELDS(Component, face, xButton, flipSoundName, moveSoundName, dragScale, jumpPower, jumpDuration,
         delayForBlinkAnimation, discardBlick, glint)
  void Created() override;

 private:
  void ShowSide();
  void ShowLook();
  void ShowXButton(bool on);
  void Tapped();
  void CompleteAfter(double seconds, Completion completion);
  engine::Routine TellAfter(double seconds, Completion completion);
  engine::Routine HandHint(double seconds);

  Ptr<PlayingCard> card;
  float defaultScale = 1, hint = 0;  // how brightly a hint shines around it
  engine::RoutineHandle handHint;
  bool dragging = false, selected = false, scored = false, hilightOnHover = false;
  bool inCribBoard = false, isButtonActive = false, isSlowlyDiscardAnimationEnabled = false, isBestForCrib = false;
};
}
