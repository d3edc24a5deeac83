#pragma once
#include "app/Singletons.hpp"
#include "engine/ease.hpp"

namespace cribbage {
// Tries how something that is hinted at might move: it rises with its light, and sinks back.
class AnimationTestTool : public SingletonComponent<AnimationTestTool> {
 public:
  float _yPosition = -40;
  double _showDuration1 = .3, _showDuration2 = .3, _hideDuration1 = .4, _hideDuration2 = .4;
  engine::Ease _showEasy1 = engine::Ease::Out, _showEasy2 = engine::Ease::Out, _hideEasy1 = engine::Ease::In,
               _hideEasy2 = engine::Ease::In;
  void ShowAnimation(engine::Object& transform, engine::Object& highlight);
};
}
