#pragma once
#include "tournaments/TournamentSeason.hpp"
#include "tournaments/ui/CrownProgressBar.hpp"
#include "ui/MomentDialog.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// A season with the crown that the player has earned in it.
class UISeasonItem : public Component {
 public:
  Ref<Picture> seasonImage, crownImage;
  Ref<Object> activeSeasonBorderObject;
  Ref<Label> seasonNameLabel, seasonStateLabel;
  FIELDS(Component, seasonImage, crownImage, activeSeasonBorderObject, seasonNameLabel, seasonStateLabel)
  bool SetupItem(const SeasonConfig& config);  // true for the active one

 private:
  void SetActiveSeasonState(const std::string& id, bool active);
  void SetCrownImage(const SeasonConfig& config);
  void SetStateText(const SeasonConfig& config);
};

// All seasons, and the crowns of this one.
class UICrownSeasonDialog : public PresentableCanvas, public IPopupDialog {
 public:
  static UICrownSeasonDialog* Show(std::function<void()> callback, bool isShowDismiss);
  void CloseDialog() override { Dismiss(); }
  void AnimatorDismiss() override { Dismiss(); }

  Ref<CrownScrollBuilder> crownScrollBuilder;
  Ref<Label> infoTpurnamentText;
  Ref<CountdownTimer> countdownTimer;
  Ref<Object> seasonAssetTransform;
  Ref<Scroll> seasonScrollPanel;
  Ref<Button> closeButton;
  Ref<Tap> help;
  FIELDS(PresentableCanvas, Optional(crownScrollBuilder), infoTpurnamentText, countdownTimer, seasonAssetTransform,
         seasonScrollPanel, closeButton, help)

 protected:
  void FirstFrame() override;
  void LateFrame() override;
  void Sample() override;

 private:
  void CreateSeasonItems(const std::vector<SeasonConfig>& seasons);
  void SetBottomText();
  Ref<Object> activeSeason;  // to be brought into sight
  bool isSample = false;
};

class CrownSeasonEndDialog : public MomentDialog, public IPopupDialog {
 public:
  static CrownSeasonEndDialog* Show(std::function<void()> callback);
  void CloseDialog() override { Dismiss(); }
  void AnimatorDismiss() override { Dismiss(); }
  Ref<Picture> cushion;
  FIELDS(MomentDialog, cushion)

 protected:
  void FirstFrame() override;
};

// The player's crown in the lobby, which leads to the seasons.
class UISeasonMenuButton : public Component {
 public:
  static bool IsDue();
  Ref<Tap> seasonButtonObject;
  Ref<Picture> crownImmageIco;
  FIELDS(Component, seasonButtonObject, crownImmageIco)

 private:
  void FirstFrame() override;
  void SetSeasonButtonState();
  void SetCrownLevelImage();
};
}
