#pragma once
#include "cloud/variables/Experiments.hpp"
#include "table/lobby/GameOverPanels.hpp"

namespace cribbage {
// The ways out of the summary: on to the lobby, or another game at once. An experiment chooses how the way to the
// lobby looks.
class EndGameBtnsShowController : public GameOverPart {
 public:
  Ref<Object> logicBtns, continueLabel;
  Ref<Tap> logicBtnsDefaultLayout, logicBtnsFloatingTextLayout, logicBtnsXLayout;
  Ref<Button> _continueBtn;
  FIELDS(GameOverPart, logicBtns, continueLabel, logicBtnsDefaultLayout, logicBtnsFloatingTextLayout, logicBtnsXLayout,
         _continueBtn)
  void OnContinueBtnPress();

 private:
  void Show(GameBoard& board) override;
  void ShowWayToLobby(bool shown);
  GameMode mode{};
};

struct AbTestToLobbyButton {
  static constexpr std::string_view FLOATING_TEXT_BUTTON = "FloatingTextButton", X_BUTTON = "XButton";
  const std::string ToLobbyButtonMode = VariableManager::Text(Variable::ToLobbyButtonMode);
};

class PlayAgainBtnController : public GameOverPart {
 public:
  Ref<Tap> btn;
  std::string location = "GameOver";
  FIELDS(GameOverPart, btn, location)

 private:
  void Show(GameBoard& board) override;
  engine::Task<> WhenBtnClicked();
  GameMode mode{};
};
}
