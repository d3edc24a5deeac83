#pragma once
#include "core/rules/LeagueType.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
ENUMERATION(DisplayMode, NextMedal, LastMedal, SpecificMedal)
// The picture of a medal, as the player's experiment draws it.
class MedalDisplayWidget : public Component {
 public:
  Ref<Picture> _medalImage, _outlineImage;
  DisplayMode _mode = DisplayMode::NextMedal;
  int _specificIndex = 0;
  FIELDS(Component, _medalImage, Optional(_outlineImage), _mode, _specificIndex)
  void SetMode(DisplayMode mode);
  void SetSpecificIndex(int index);

 private:
  void FirstFrame() override { Refresh(); }
  void Refresh();
};

// How many medals lie on the way to the next league.
class MedalCountLabel : public Component {
  void FirstFrame() override;
  void ShowCount();
};

// The badge of one league.
class LeagueBadgeImage : public Component {
 public:
  LeagueType leagueType = LeagueType::Coal;
  FIELDS(Component, leagueType)

 private:
  void FirstFrame() override;
};
// The badge of the league in which the player is.
class CurrentLeagueBadge : public Component {
 public:
  Ref<Picture> badge;
  FIELDS(Component, badge)

 private:
  void FirstFrame() override;
  void ShowBadge();
};

// One medal of the bar.
class LeagueMedalToggle : public Component {
 public:
  bool hasMedal = false;
  void CollectMedal();

 private:
  void FirstFrame() override;
};
// The medals towards the next league, small, for the rail of a screen.
class LeagueMedalBarControl : public Component {
 public:
  std::vector<Ref<LeagueMedalToggle>> medals;
  FIELDS(Component, medals)
  void ResetMedals();
  void UpdateMedals();

 private:
  void Created() override;
};
}
