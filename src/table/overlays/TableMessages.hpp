#pragma once
#include "core/rules/GameBoard.hpp"
#include "core/rules/Hint.hpp"
#include "table/look/PlayerProfilePanelInGameController.hpp"
#include "table/overlays/NotificationController.hpp"
#include "ui/DialogController.hpp"

namespace cribbage {
// What was scored, by whom, and for what.
class ScoreNotification : public Component {
 public:
  void SetMove(const ScoredMove& move, bool isPlayer);

 private:
  Ref<Label> descriptionLabel, scoreIncrementLabel;
  Ref<PlayerProfilePanelInGameController> portrait;
  FIELDS(Component, descriptionLabel, scoreIncrementLabel, portrait)
  void Sample() override;
};

class GoNotification : public Component {
 public:
  void DisplayForPlayer(int playerIndex);  // 0: the player, 1: the opponent

 private:
  void Sample() override { DisplayForPlayer(0); }
};

// Who won the crib.
class InitialCutNotification : public Component {
 public:
  Ptr<GameBoard> Board;

 protected:
  Ref<Label> messageLabel;
  FIELDS(Component, messageLabel)
  void FirstFrame() override { messageLabel->text = Board ? Message() : "This is the default message!"; }
  virtual std::string Message() const;
  void Sample() override;
};
class ShotgunInitialCutNotification : public InitialCutNotification {
  std::string Message() const override;
};

// A word of advice, when the player thinks for long.
class HintNotification : public DialogController {
 public:
  Ptr<Hint> hint;

 private:
  Ref<Label> messageLabel;
  FIELDS(DialogController, messageLabel)
  void FirstFrame() override;
  void Sample() override;
};

class GameOverNotification : public Component {
 public:
  Ptr<GameBoard> Board;

 private:
  Ref<Label> messageLabel;
  FIELDS(Component, messageLabel)
  void FirstFrame() override;
};

class LoadingNotification : public Component {
 public:
  void Dismiss();

 private:
  engine::Routine Leave();
  Trigger dismiss{"Dismiss"};
  FIELDS(Component, dismiss)
};
}
