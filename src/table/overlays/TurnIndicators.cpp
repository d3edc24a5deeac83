#include "table/overlays/TurnIndicators.hpp"

#include "cloud/variables/VariableManager.hpp"
#include "table/cards/GameSceneCheme.hpp"

namespace cribbage {
REGISTER(TurnIndicatorObject)

IUserTurnIndicatorControler& IUserTurnIndicatorControler::Initialize(cribbage::HandController& hand) {
  HandController = hand;
  return *this;
}

void TurnIndicatorObject::Created() {
  if (Instance) return Owner().Destroy();
  Instance = this;
  indicatorImage->Owner().alpha = 0;
}
void TurnIndicatorObject::ShowIndicator() {
  engine::Fade(indicatorImage->Owner(), 1, fadeDuration);
  animationIndicator.Set();
}
void TurnIndicatorObject::HideIndicator() {
  engine::Fade(indicatorImage->Owner(), 0, fadeDuration);
  animationIdle.Set();
}
void TurnIndicatorObject::SetPositionToFirstCard(Vec position) {
  indictorTransform->place.pos.x = position.x - GameSceneCheme::Get().GetCardSchemeData().cardSpacing;
}

class ArrowTurnIndicator : public IUserTurnIndicatorControler {
  Ref<TurnIndicatorObject> arrowIndicatorObject;
  IUserTurnIndicatorControler& Initialize(cribbage::HandController& hand) override {
    arrowIndicatorObject = TurnIndicatorObject::Instance;
    return IUserTurnIndicatorControler::Initialize(hand);
  }
  // It stays until the player has played, so it is never asked for again.
  void SetIndicatorActive(bool indicatorState, Handler) override {
    if (!arrowIndicatorObject || !HandController) return;
    if (!indicatorState) return arrowIndicatorObject->HideIndicator();
    arrowIndicatorObject->SetPositionToFirstCard(HandController->PositionForCardAtIndex(0));
    arrowIndicatorObject->ShowIndicator();
  }
};

class GlintTurnIndicator : public IUserTurnIndicatorControler {
  bool _animationActive = false;
  void SetIndicatorActive(bool indicatorState, Handler completeHandler) override {
    if (indicatorState && HandController && !_animationActive) StartRoutine(Glint(std::move(completeHandler)));
  }
  engine::Routine Glint(Handler completeHandler) {
    _animationActive = true;
    for (auto& card : HandController->Cards())
      if (card) card->StartAnimateCardGlint();
    co_await engine::Seconds(4);
    _animationActive = false;
    if (completeHandler) completeHandler();
  }
};

class WaveIndicator : public IUserTurnIndicatorControler {
 protected:
  virtual void Raise(CardController& card, int cardInHandCount) { card.StartAnimateCardMoveUp(cardInHandCount); }
  void SetIndicatorActive(bool indicatorState, Handler completeHandler) override {
    if (!HandController) return;
    if (!indicatorState) return HandController->RearrangeCards(.25);
    if (!_animationActive) StartRoutine(Wave(std::move(completeHandler)));
  }

 private:
  bool _animationActive = false;
  int DelayForTurnIndicationStart() const override { return 2; }
  int DelayForTurnIndicationRepeat() const override { return 2; }
  // Cards may leave the hand meanwhile.
  engine::Routine Wave(Handler completeHandler) {
    _animationActive = true;
    for (int i = 0; HandController && i < HandController->Count(); ++i) {
      auto& card = HandController->Cards()[size_t(i)];
      if (!card) continue;
      Raise(*card, HandController->Count());
      co_await engine::Seconds(.1);
    }
    co_await engine::Seconds(2);
    _animationActive = false;
    if (completeHandler) completeHandler();
  }
};

class WaveGlintIndicator : public WaveIndicator {
  void Raise(CardController& card, int cardInHandCount) override { card.StartAnimationMoveUpAndGlint(cardInHandCount); }
  void SetIndicatorActive(bool indicatorState, Handler completeHandler) override {
    if (indicatorState && HandController) HandController->RearrangeCards(0, true);
    WaveIndicator::SetIndicatorActive(indicatorState, std::move(completeHandler));
  }
};

std::unique_ptr<IUserTurnIndicatorControler> ABTestTurnBuilder::GetTurnIndicatorController() {
  const auto type = VariableManager::Text(ABTestPredefinedVariable::ItsYourTurnType);
  if (type == "turnArrow") return std::make_unique<ArrowTurnIndicator>();
  if (type == "turnGlint") return std::make_unique<GlintTurnIndicator>();
  if (type == "turnWaveGlint") return std::make_unique<WaveGlintIndicator>();
  if (type == "turnWave") return std::make_unique<WaveIndicator>();
  return nullptr;
}
}
