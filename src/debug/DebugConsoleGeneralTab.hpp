#pragma once
#include "debug/TabPanel.hpp"

namespace cribbage {
// The player at a glance, and what brings him into another state.
class DebugConsoleGeneralTab : public TabPanel {
 public:
  using Tab = DebugConsoleGeneralTab;
  Ref<Label> xpCurrentText, undoText, goldenhandText, pointdoublerText, iosVersion, aiNameLabel, aiSkillLabel,
      playerSkillLabel, laterCountLabel, statusLabel;
  FIELDS(TabPanel, xpCurrentText, undoText, goldenhandText, pointdoublerText, iosVersion, aiNameLabel, aiSkillLabel,
         playerSkillLabel, laterCountLabel, statusLabel, &Tab::SetText, &Tab::SwitchToDevTitle, &Tab::SwitchToProdTitle,
         &Tab::RestartGame, &Tab::GoToUserPage, &Tab::ShowChallengeFTUE, &Tab::ShowInterstitial, &Tab::ShowBanner,
         &Tab::AddCoins, &Tab::AddCoins1kk, &Tab::AddXP, &Tab::AddXPOverFlow, &Tab::DeleteLocalData,
         &Tab::DeletePlayfabAccount, &Tab::Forfeit, &Tab::SetGameOver, &Tab::ResetNoAdsPurchase,
         &Tab::UnlockCurrentLeague, &Tab::SetPlayers110Points, &Tab::ShowReviewMe, &Tab::ResetLaterCount,
         &Tab::ResetReviews)

  void SetText();  // reads everything again
  void SwitchToDevTitle();
  void SwitchToProdTitle();
  void RestartGame();
  void GoToUserPage();
  void ShowChallengeFTUE();
  void ShowInterstitial();
  void ShowBanner();
  void AddCoins();
  void AddCoins1kk();
  void AddXP();
  void AddXPOverFlow();
  void DeleteLocalData();
  void DeletePlayfabAccount();
  void Forfeit();
  void SetGameOver();
  void ResetNoAdsPurchase();
  void UnlockCurrentLeague();
  void SetPlayers110Points();
  void ShowReviewMe();
  void ResetLaterCount();
  void ResetReviews();

 private:
  void FirstFrame() override;
  void Frame() override;
};
}
