#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// When a game begins, the players' seats fly from the lobby to the table, where others like them take over.
class MultiplayerLobbyProfileAnimationController : public Component {
 public:
  void RunAnimationIntoGame(std::function<void()> whenThere);

 private:
  float duration = .5f;
  Ref<Object> leftProfile, rightProfile, leftPlace, rightPlace, auxiliary;
  FIELDS(Component, duration, leftProfile, rightProfile, leftPlace, rightPlace, auxiliary)
};
}
