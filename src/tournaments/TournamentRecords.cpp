#include "tournaments/TournamentRecords.hpp"

namespace cribbage {
#define FIELD(name) a(#name, name)
void RunnedTournmanetData::Fields(Archive& a) { FIELD(id), FIELD(finishTime), FIELD(startTime); }
void TournamentScheduleData::Fields(Archive& a) {
  FIELD(d), FIELD(h), FIELD(zone), FIELD(duration), FIELD(announceCoolDown), FIELD(lockCoolDown);
}
void TournamentRewardData::Fields(Archive& a) { FIELD(entry), FIELD(finish); }
void TournamentExperienceConfigs::Fields(Archive& a) {
  FIELD(showWelcomeDialogAfterUnlock), FIELD(showWelcomeDialogAfterFirstOpen), FIELD(visibleLevel);
}
void CrownsConfigData::Fields(Archive& a) { FIELD(rewards), FIELD(levels); }
void Tournament::TournamentParticipantInfo::Fields(Archive& a) {
  FIELD(avatar), FIELD(name), FIELD(league), FIELD(crownPoints), FIELD(portraitJson);
}
void TournamentParticipantData::Fields(Archive& a) { FIELD(id), FIELD(info), FIELD(score), FIELD(canBeReward); }
void TournamentPlayerData::Fields(Archive& a) {
  FIELD(id), FIELD(groupId), FIELD(score), FIELD(info), FIELD(segment), FIELD(reward), FIELD(place), FIELD(ab);
  FIELD(crownsSeason), FIELD(participants);
}
void TournamentResponseData::Fields(Archive& a) {
  FIELD(runned), FIELD(reward), FIELD(schedule), FIELD(experience), FIELD(crowns), FIELD(unlockLevel), FIELD(error);
}
#undef FIELD

int TournamentScheduleData::AnnounceCoolDown() const {
  return announceCoolDown != 0 ? announceCoolDown : TournamentConstants::SECONDS_TO_ANNOUNCE_TOURNAMENT;
}
int TournamentScheduleData::LockCoolDown() const {
  return lockCoolDown != 0 ? lockCoolDown : TournamentConstants::SECONDS_TO_LOCK_TOURNAMENT;
}

int CrownsConfigData::CrownPointsReward(int index) const {
  return index >= 0 && index < int(rewards.size()) ? rewards[size_t(index)] : 0;
}
int CrownsConfigData::CrownLevel(int points) const {
  const auto above = std::find_if(levels.begin(), levels.end(), [=](int needed) { return needed > points; });
  return int(above - levels.begin()) - 1;
}
int CrownsConfigData::GetCrownCountByPoints(int points) const {
  const int level = CrownLevel(points);
  return level < 0 ? -1 : level + 1;
}

PlayerPortrait Tournament::TournamentParticipantInfo::GetPortrait() const {
  PlayerPortrait portrait;
  if (!portraitJson.empty()) FromText(portraitJson, portrait);
  return portrait;
}
void Tournament::TournamentParticipantInfo::SetPortrait(const PlayerPortrait& portrait) {
  portraitJson = ToText(portrait);
}
}
