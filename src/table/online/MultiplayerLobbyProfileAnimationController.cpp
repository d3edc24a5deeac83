#include "table/online/MultiplayerLobbyProfileAnimationController.hpp"

#include "engine/tween.hpp"

namespace cribbage {
REGISTER(MultiplayerLobbyProfileAnimationController)

void MultiplayerLobbyProfileAnimationController::RunAnimationIntoGame(std::function<void()> whenThere) {
  const auto fly = [this](Object& seat, const Object& place) {
    engine::Anchor(seat, place.place, duration);
    engine::Scale(seat, 1, duration);
  };
  fly(*leftProfile, *leftPlace);
  fly(*rightProfile, *rightPlace);
  engine::Fade(*auxiliary, 0, duration).Then([self = Ref(*this), whenThere] {
    whenThere();
    if (self) self->Owner().Destroy();
  });
}
}
