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
  static inline std::function<void(CardController&)> onTutorialSelected;
  std::string flipSoundName = "cardFlip", moveSoundName = "cardMove";
  float hoverScale = 1.2f, dragScale = 1.3f;
  bool IsDisabled = false;

  const Ptr<PlayingCard>& Card() const { return card; }
  void SetCard(Ptr<PlayingCard> shown);
  std::string CardIdentifier() const { return card ? card->Identifier() : std::string(); }
  void SetBack(const std::string& picture) { face->back = picture; }

  void SetSelected(bool selected);  // tinted: it can't be played now
  void SetHilightOnHover(bool on);
  void SetScale(float scale);
  bool IsDragging() const { return dragging; }
  void SetDragging(bool on);
  bool InCribBoard() const { return inCribBoard; }
  void SetButtonActive(bool on);  // lies in a discard slot, with a button to take it back
  void SetCardDiscarted(bool discarted);

  void Flip() { StartRoutine(AnimatedFlip()); }
  engine::Routine AnimatedFlip();
  void RevealCard();
  void HideCard();  // face down at once
  void AnimateToRotation(float degrees, double seconds, Completion completion = {});
  void AnimateToPosition(Vec position, double seconds, Completion completion = {});
  void AnimateToScale(float scale, double seconds, Completion completion = {});
  void ClearAnimations() { engine::StopTweens(Owner()); }
  void BringToFront();
  void PlayMoveSound() const;
  void Destroy() { Owner().Destroy(); }

  void ShowHandHint();
  void HilightForHint();
  void ClearHilightForHint();
  void StartAnimationMoveUpAndGlint(int cardInHandCount);
  void SetBestCardForCrib(bool best);

  bool Solid() const override { return true; }
  bool Pointer(const engine::PointerEvent& event) override;

 protected:
  Ref<CardPicture> face;
  Ref<Tap> xButton;
  FIELDS(Component, face, xButton, flipSoundName, moveSoundName, hoverScale, dragScale)
  void Created() override;

 private:
  void UpdateScale();
  void ShowSide();
  void ShowXButton(bool on);
  void Tapped();
  void CompleteAfter(double seconds, Completion completion);
  engine::Routine TellAfter(double seconds, Completion completion);
  engine::Routine HandHint();

  Ptr<PlayingCard> card;
  float defaultScale = 1;
  bool dragging = false, hovering = false, hilightOnHover = false, hinting = false;
  bool inCribBoard = false, isButtonActive = false, movesSlowly = false, isBestForCrib = false;
};
}
