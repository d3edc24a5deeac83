/*
 * Plays a hint in two halves: the light fades in while the card moves by _yPosition, then the
 * light fades out while the card goes back, and at last the light is switched off. The end of the
 * first move starts the second half, so _showDuration2 decides when the return begins, whatever
 * the fade is doing. The hide values are read only then.
 */
#include "debug/tests/AnimationTestTool.hpp"

#include "debug/tests/TestScene.hpp"
#include "engine/tween.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
void AnimationTestTool::ShowAnimation(Object& transform, Object& highlight) {
  highlight.alpha = 0;
  highlight.SetActive(true);
  // The return goes to this remembered height and not by an offset: with _yPosition at -40, a card
  // at 100 moves to 60 and back to 100.
  const float y = transform.place.pos.y;
  engine::Fade(highlight, 1, _showDuration1).Eased(_showEasy1);
  engine::MoveY(transform, y + _yPosition, _showDuration2)
      .Eased(_showEasy2)
      .Then([this, y, moved = Ref(transform), light = Ref(highlight)] {
        // Either object may be destroyed while the card moves, so both are held as Refs and tested
        // before the second half.
        if (!moved || !light) return;
        engine::Fade(*light, 0, _hideDuration1).Eased(_hideEasy1);
        engine::MoveY(*moved, y, _hideDuration2).Eased(_hideEasy2).Then([light] {
          if (light) light->SetActive(false);
        });
      });
}
TEST_SCENE(hint, "how a hinted card moves") {
  auto& scene = engine::Open("HintAnimationTest");
  auto& card = *scene.Find("Card");
  card.Get<Tap>()->clicked = [&card] { AnimationTestTool::Instance().ShowAnimation(card, *card.Find("Light")); };
}
}
