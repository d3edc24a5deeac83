#pragma once
#include "engine/routine.hpp"
#include "table/cards/Fans.hpp"

// How the table calls the player to play a card. An experiment chooses the way.
namespace cribbage {
class IUserTurnIndicatorControler : public engine::RoutineOwner {
 public:
  using Handler = std::function<void()>;
  Ref<cribbage::HandController> HandController;
  virtual int DelayForTurnIndicationStart() const { return 0; }  // seconds
  virtual int DelayForTurnIndicationRepeat() const { return 4; }
  virtual IUserTurnIndicatorControler& Initialize(cribbage::HandController& hand);
  // The handler is called when the animation may be played again.
  virtual void SetIndicatorActive(bool indicatorState, Handler completeHandler) = 0;
};

struct ABTestTurnBuilder {
  static std::unique_ptr<IUserTurnIndicatorControler> GetTurnIndicatorController();  // may be none
};

// The arrow beside the first card; a scene has one.
class TurnIndicatorObject : public Component {
 public:
  static inline Ref<TurnIndicatorObject> Instance;
  void ShowIndicator();
  void HideIndicator();
  void SetPositionToFirstCard(Vec position);

 private:
  void Created() override;
  Ref<Object> indictorTransform;
  Ref<Picture> indicatorImage;
  float fadeDuration = .3f;
  Trigger animationIndicator{"indicatorActive"}, animationIdle{"indicatorIdle"};
  FIELDS(Component, indictorTransform, indicatorImage, fadeDuration, animationIndicator, animationIdle)
};
}
