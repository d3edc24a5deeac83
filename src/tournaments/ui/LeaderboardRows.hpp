#pragma once
#include "tournaments/TournamentRecords.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// What a place brings; hidden when that is nothing.
class UIRewardItem : public Component {
 public:
  Ref<Label> rewardAmpuntText;
  FIELDS(Component, rewardAmpuntText)
  bool CheckForEnabled(const std::string& amount);
  void SetAmountText(const std::string& amount) { rewardAmpuntText->text = amount; }
};
class UILeaderboardCoinReward : public UIRewardItem {
 public:
  Ref<Picture> rewardIcon, top3RankCoinObject;
  FIELDS(UIRewardItem, rewardIcon, top3RankCoinObject)
  void SetCoinRewardData(const std::string& amount, int rank);
};
class UILeaderboardItemCrownReward : public UIRewardItem {
 public:
  void SetCrownRewrdData(const std::string& amount);
};

// The crown that a player has reached this season.
class UICrownPanel : public Component {
 public:
  Ref<Picture> crownTypeImage;
  FIELDS(Component, crownTypeImage)
  virtual void SetPlayerCrownTypeData();
  virtual void SetCrownTypeDataByPoints(int crownPoints);

 protected:
  void ShowLevel(int level);
};
// The player's own; it changes when a new crown has arrived.
class UICrownPlayerPanel : public UICrownPanel {
 public:
  Ref<Picture> crownTypeAnimation;
  FIELDS(UICrownPanel, crownTypeAnimation)

 private:
  void Enabled() override;
  void Disabled() override { crownTaken.Drop(); }
  void UpdatePlayerCrownIco(int level);
  Subscription crownTaken;
};

// A row of the leaderboard. Its index is the place less one.
class UILeaderboardItem : public Component {
 public:
  Ref<Label> userNamePositionLabel, userNameTextLabel, pegsCount;
  Ref<Picture> leagueIcon, topRankingIcon;
  Ref<Object> placeObject, playerProfileAvatar;
  Ref<UILeaderboardCoinReward> uILeaderboardCoinReward;
  FIELDS(Component, userNamePositionLabel, userNameTextLabel, pegsCount, leagueIcon, topRankingIcon, placeObject,
         playerProfileAvatar, uILeaderboardCoinReward)
  virtual int GetIndex() const { return boardItemIndex; }
  virtual void SetBoardData(const TournamentParticipantData& participant, int index);
  void Show(const TournamentParticipantData& participant, int index) { SetBoardData(participant, index); }

 private:
  void SetTopRankingIcon(int rank);
  int boardItemIndex = 0;
};
class UICrownLeaderboardItem : public UILeaderboardItem {
 public:
  Ref<UICrownPanel> uiCrownPanel;
  Ref<UILeaderboardItemCrownReward> uiLeaderboardItemCrownReward;
  FIELDS(UILeaderboardItem, uiCrownPanel, uiLeaderboardItemCrownReward)
  void SetBoardData(const TournamentParticipantData& participant, int index) override;
};

// The player's own row, which lies on the real one and stays at the list's edge when that one scrolls away.
class UILeaderboardPlayerItem : public Component {
 public:
  float borderOffsetTop = 0, borderOffsetBottom = 4;  // how far it reaches over the edges
  FIELDS(Component, borderOffsetTop, borderOffsetBottom)
  void Follow(List& list, const TournamentParticipantData& participant, int index);

 private:
  void LateFrame() override;
  Ref<List> list;
  std::array<float, 4> frame{};  // the list's own insets
  int playerRow = 0;
};
class UICrownPlayerLeaderboardItem : public UILeaderboardPlayerItem {
  void FirstFrame() override;
};
}
