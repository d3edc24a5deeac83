#pragma once
#include "table/look/CardPicture.hpp"
#include "ui/Widgets.hpp"

// Small parts that fit a table to its game and its screen when it starts.
namespace cribbage {
// Leaves out an introduction that the player has seen.
class GameIntroController : public Component {
 public:
  std::string FirstTimeFlag;
  FIELDS(Component, FirstTimeFlag)

 private:
  void FirstFrame() override;
};

// The deck has the back of the cards that are dealt from it.
class GameDeckImageHolder : public Component {
  void FirstFrame() override;
};

class CribPlaceController : public Component {
  void Created() override;
};
}
