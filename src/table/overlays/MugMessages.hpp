#pragma once
#include "core/rules/CountMove.hpp"
#include "table/overlays/NotificationController.hpp"

namespace cribbage {
// One side of a mug's result: who earned how much, and what was overlooked or claimed too much.
class MugResultPlate : public Component {
 public:
  void Write(const MugMove& move, bool isPlayers);

 private:
  Ref<Label> successLabel, pointLabel, undercountLabel, overcountLabel;
  FIELDS(Component, successLabel, pointLabel, undercountLabel, overcountLabel)
};

// What a mug has brought.
class PostMugNotification : public PersistantNotificationController {
 public:
  void Show(const MugMove& mugMove, bool isPlayers, std::function<void()> handler);

 private:
  void Sample() override;
  Ref<MugResultPlate> mine, theirs;
  Trigger playerMug{"Trig-PlayerMug"}, playerMugUndercount{"Trig-PlayerMugUndercount"},
      playerMugOvercount{"Trig-PlayerMugOvercount"}, opponentMug{"Trig-OpponentMug"},
      opponentMugUndercount{"Trig-OpponentMugUndercount"}, opponentMugOvercount{"Trig-OpponentMugOvercount"};
  FIELDS(PersistantNotificationController, mine, theirs, playerMug, playerMugUndercount, playerMugOvercount,
         opponentMug, opponentMugUndercount, opponentMugOvercount)
};

// Presses its button when nobody has decided in time.
class MugSkipTimer : public Component {
 private:
  void Enabled() override;
  void Frame() override;
  float timeout = 30;
  Ref<engine::Slider> buttonHilightSlider;
  FIELDS(Component, timeout, buttonHilightSlider)
  bool running = false;
  float timeRemaining = 0;
};
}
