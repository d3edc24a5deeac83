#include "tournaments/ui/LeaderboardRows.hpp"

#include "app/AppManager.hpp"
#include "app/assets/GameAssetConfig.hpp"
#include "app/logs/LogicLog.hpp"
#include "cloud/variables/DifficultyAssetABTestController.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/profile/PlainName.hpp"
#include "progression/profile/PlayerProfileAvatarPanel.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/ui/CrownProgressBar.hpp"
#include "tournaments/ui/CrownScrollAsset.hpp"

namespace cribbage {
REGISTER(UILeaderboardCoinReward)
REGISTER(UILeaderboardItemCrownReward)
REGISTER(UICrownPanel)
REGISTER(UICrownPlayerPanel)
REGISTER(UILeaderboardItem)
REGISTER(UICrownLeaderboardItem)
REGISTER(UILeaderboardPlayerItem)
REGISTER(UICrownPlayerLeaderboardItem)

constexpr int kPodium = 3;
static std::string RankPicture(const char* kind, int rank) {
  return AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset)
      ->GetAssetSprite(kind + std::to_string(rank));
}

bool UIRewardItem::CheckForEnabled(const std::string& amount) {
  const bool isSomething = !amount.empty() && amount != "0";
  Owner().SetActive(isSomething);
  return isSomething;
}
void UILeaderboardCoinReward::SetCoinRewardData(const std::string& amount, int rank) {
  if (!CheckForEnabled(amount)) return;
  SetAmountText(amount);
  rewardIcon->Owner().SetActive(rank >= kPodium);
  top3RankCoinObject->Owner().SetActive(rank < kPodium);
  if (rank < kPodium) top3RankCoinObject->art.name = RankPicture("tournamentCoin_", rank);
}
void UILeaderboardItemCrownReward::SetCrownRewrdData(const std::string& amount) {
  if (CheckForEnabled(amount)) SetAmountText(amount);
}

void UICrownPanel::ShowLevel(int level) {
  crownTypeImage->Owner().SetActive(level >= 0);
  if (level >= 0) crownTypeImage->art.name = CrownScrollAsset::Shared().GetCrownSpriteBylevel(level);
}
void UICrownPanel::SetCrownTypeDataByPoints(int crownPoints) {
  const auto* crowns = TournamentManager::CrownsData();
  ShowLevel(crowns ? crowns->CrownLevel(crownPoints) : -1);
}
void UICrownPanel::SetPlayerCrownTypeData() { SetCrownTypeDataByPoints(TournamentManager::CrownPoints()); }

void UICrownPlayerPanel::Enabled() {
  crownTaken = CrownProgressBar::OnCrownTaked().Subscribe([this](int level) { UpdatePlayerCrownIco(level); });
}
void UICrownPlayerPanel::UpdatePlayerCrownIco(int level) {
  const auto before = crownTypeImage->art.name;
  const bool hadOne = crownTypeImage->Owner().ActiveSelf();
  ShowLevel(level);
  if (level < 0 || (hadOne && crownTypeImage->art.name == before)) return;
  crownTypeAnimation->art.name = crownTypeImage->art.name;
  if (auto* machine = Owner().GetInParents<Machine>()) machine->Set("addCrown-trig");
}

void UILeaderboardItem::SetBoardData(const TournamentParticipantData& participant, int index) {
  const auto& info = participant.info;
  boardItemIndex = index;
  userNameTextLabel->text = PlainName(info.name);
  pegsCount->text = std::to_string(participant.score);
  playerProfileAvatar->Get<PlayerProfileAvatarPanel>()->SetAvatarData(info.GetPortrait(), info.avatar);
  SetTopRankingIcon(index);
  if (const auto* league = LeagueManager::GetDifficultyAsset(LeagueType(info.league)))
    leagueIcon->art.name = league->Icon;
  uILeaderboardCoinReward->SetCoinRewardData(participant.canBeReward, index);
}
void UILeaderboardItem::SetTopRankingIcon(int rank) {
  placeObject->SetActive(rank >= kPodium);
  topRankingIcon->Owner().SetActive(rank < kPodium);
  if (rank < kPodium) topRankingIcon->art.name = RankPicture("tournamentRank_", rank);
  userNamePositionLabel->text = std::to_string(rank + 1);
}
void UICrownLeaderboardItem::SetBoardData(const TournamentParticipantData& participant, int index) {
  UILeaderboardItem::SetBoardData(participant, index);
  const auto* crowns = TournamentManager::CrownsData();
  uiLeaderboardItemCrownReward->SetCrownRewrdData(std::to_string(crowns ? crowns->CrownPointsReward(index) : 0));
  uiCrownPanel->SetCrownTypeDataByPoints(participant.info.crownPoints);
}

void UILeaderboardPlayerItem::Follow(List& rows, const TournamentParticipantData& participant, int index) {
  if (!list) frame = rows.Owner().place.inset;
  list = rows;
  playerRow = index;
  Owner().Get<UILeaderboardItem>()->SetBoardData(participant, index);
}
// At an edge it takes its place from the list, so that it lies on nobody.
void UILeaderboardPlayerItem::LateFrame() {
  if (!list) return;
  constexpr size_t kTop = 1, kBottom = 3;
  auto& inset = list->Owner().place.inset;
  const float height = Owner().Size().y, room = Owner().Parent()->Size().y, taken = height + list->spacing;
  const float real = inset[kTop] + list->RowTop(playerRow), highest = frame[kTop] - borderOffsetTop,
              lowest = room - frame[kBottom] + borderOffsetBottom - height;
  const float top = std::clamp(real, highest, lowest), fromBelow = top + height - room;
  if (Owner().place.pos.y != fromBelow) Owner().place.pos.y = fromBelow;
  inset[kBottom] = frame[kBottom] + (real > lowest ? taken : 0);
  const float begin = frame[kTop] + (real < highest ? taken : 0), moved = begin - std::exchange(inset[kTop], begin);
  if (moved != 0) list->SetOffset(list->Offset() + Vec{0, moved});
}
void UICrownPlayerLeaderboardItem::FirstFrame() {
  PlayerProfileManager::ProfileUpdated.Add(*this, [this] {
    Owner().Get<UILeaderboardItem>()->userNameTextLabel->text =
        PlainName(PlayerProfileManager::CurrentPlayerProfile().Name());
  });
}
}
