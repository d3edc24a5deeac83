#pragma once
#include "core/rules/LeagueType.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
class GameBoard;

// The pictures of those who wait at the table, another one in each metal.
std::string RivalOf(LeagueType league);
std::string RivalOf(const GameBoard* game);  // somebody else when nobody of ours plays

// On a picture: the opponent of the running game.
class RivalFace : public Component {
  void FirstFrame() override;
};
}
