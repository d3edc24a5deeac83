#pragma once
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/CrownProgressBar.hpp"
#include "tournaments/ui/LeaderboardRows.hpp"
#include "ui/PresentableCanvas.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// The player's group in the tournament, and with the last result all that it brings.
class LeaderboardTableDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static LeaderboardTableDialog* Show(std::function<void()> callback, bool isShowDismiss);
  static LeaderboardTableDialog* Main() { return main.Get(); }
  static void SetDismissActive();
  void CloseDialog() override;
  void AnimatorDismiss() override;
  void Dismiss() override;
  void CoinsWon(int coins) { coinsWon = coins; }  // beside crowns: they fly when the board closes

  Ref<List> recyclableScrollRect;
  Ref<CountdownTimer> countdownTimer;
  Ref<UILeaderboardPlayerItem> playerDataPanel;
  Ref<Object> tapToContinue;
  Ref<Button> closeButton;
  Ref<Tap> help, season;
  Ref<CrownScrollBuilder> crownScrollBuilder;
  FIELDS(PresentableCanvas, recyclableScrollRect, countdownTimer, playerDataPanel, tapToContinue, closeButton, help,
         Optional(season), Optional(crownScrollBuilder))

 protected:
  void Created() override;
  void FirstFrame() override;
  void Sample() override;

 private:
  void CheckForShowHowToPlay(const std::function<void()>& next);
  void InitTable(const TournamentManager::Participants& participants);
  void SetupTable(const TournamentManager::Participants& participants);
  void ShowResult();
  void ShowSeasonEndPopup();
  static inline Ref<LeaderboardTableDialog> main;
  Subscription crownTaken;
  int playerIndex = 0, coinsWon = 0;
  bool isPopupActive = false, isShowDismiss = false, isSample = false;
};

// Below the board: a way into a game while games count, else the way on.
class TournamentPlayNowButtonsController : public Component {
 public:
  static bool IsPlayNowOffered();  // by an experiment that the lobby's button knows
  Ref<Object> playNowButtonsContainer, tapToContinue;
  FIELDS(Component, playNowButtonsContainer, tapToContinue)

 private:
  void Enabled() override { UpdateState(); }
  void FirstFrame() override;
  void UpdateState();
};
}
