#include "table/game/TableRobot.hpp"

#include "base/random.hpp"
#include "engine/world.hpp"
#include "table/game/GameContainer.hpp"
#include "table/overlays/CountDialogController.hpp"

namespace cribbage {
bool TableRobot::PressButton() {
  // What lies on top comes first.
  for (auto* button : {"LevelUpDialog/Done", "Ways/Fader", "Ways/Continue", "RoundSummaryDialog/Done",
                       "DiscardDialogController/ConfirmButton"})
    if (robot.CanReach(button)) return robot.Press(button), true;
  if (robot.CanReach("CountDialogController/Commit")) {
    auto* key = robot.Find("CountDialogController/Commit");
    auto& dialog = *key->GetInParents<CountDialogController>();
    const auto right = dialog.board->CountCards(dialog.board->currentPlayer, false);
    for (const char digit : std::to_string(right->points)) dialog.NumberClicked(digit - '0');
    return robot.Press(*key), true;
  }
  return false;
}

bool TableRobot::ChooseCard() {
  std::vector<CardController*> cards;
  for (auto* root : engine::TheWorld().Roots())
    for (auto* card : root->GetAllInChildren<CardController>())
      if (card->CardSelected && !card->InCribBoard() && !card->IsDisabled) cards.push_back(card);
  while (!cards.empty()) {
    const auto chosen = cards.begin() + Rng().Range(0, int(cards.size()));
    try {
      return robot.Press((*chosen)->Owner()), true;
    } catch (const std::exception&) {
      cards.erase(chosen);  // something lies on it
    }
  }
  return false;
}

bool TableRobot::Act() { return PressButton() || ChooseCard(); }

void TableRobot::PlayUntil(const std::function<bool()>& condition, double patience) {
  for (double idle = 0; !condition(); idle += .25) {
    if (Act()) idle = 0;
    if (idle > patience) robot.WaitUntil([] { return false; }, 0);
    robot.Wait(.25);
  }
}
}
