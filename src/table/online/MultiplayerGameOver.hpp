#pragma once
#include "table/online/MultiplayerBehaviour.hpp"

namespace cribbage {
// On the game-over panel: tells both sides that this player has come there, and what became of the other one.
class MultiplayerGameOverPanelHandler : public Component {
 private:
  void Created() override;
  void FirstFrame() override;
  void Show(const char* message);
  void ShowWhoIsMissing();
  Ref<Object> infoMessageContainer, myCrown, theirCrown;
  Ref<Label> infoLabel, opponent;
  FIELDS(Component, infoMessageContainer, infoLabel, myCrown, theirCrown, opponent)
};

// Another game in the same room, for as long as both are there.
class RematchButtonController : public Component {
 private:
  void Created() override;
  void FirstFrame() override;
  void Destroyed() override;
  void SetUpView();
  void Rematch();
  Ref<Button> button;
  Ref<Picture> currencyImage;
  Ref<Label> priceLabel;
  FIELDS(Component, button, currencyImage, priceLabel)
  bool hasRematched = false;
};
}
