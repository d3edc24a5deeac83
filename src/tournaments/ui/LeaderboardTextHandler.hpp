#pragma once
#include <string>

#include "app/assets/AssetIds.hpp"

namespace cribbage {
struct LeaderboardTextHandler {
  static constexpr auto GIFT_TITLE = "WELCOME GIFT", REWARD_TITLE = "WEEKEND TOURNAMENT", USER_PLACE_TEXT = "#{0}",
                        NO_REWARD_TEXT = "You Placed {0} of {1}!",
                        WELCOME_GIFT_TEXT = "Welcome to the Weekend Tournament!",
                        REWARD_DESCRIPTION_TEXT = "Your place is {0} of {1}! \n Collect your prize!",
                        CROWN_REWARD_DESCRIPTION_TEXT = "Your place is {0} of {1}! Collect your prize!",
                        CONDITION_DESCRIPTION_TEXT = "Win one game to earn Pegs and participate in the competition!",
                        CROWN_CONDITION_DESCRIPTION_TEXT =
                            "Win a game to join the weekend tournament \n and begin your Crown Collection!",
                        ANNOUN_DESCRIPTION_TEXT =
                            "The Weekend Tournament is starting soon. The earlier you join, the more competitive you "
                            "will be!",
                        INTRO_DESCRIPTION_TEXT =
                            "Win games to earn pegs and compete on the leaderboard! The more you win by, the more pegs "
                            "you earn.",
                        INTRO_NEWSEASON_DESCRIPTION_TEXT =
                            "The new Crown Season has started! Complete in the weekend tournament to earn Crowns!";
  static constexpr auto POPPER_START_TEXT = "NEW", POPPER_FINISH_TEXT = "FINISHED", POPPER_SCORES_TEXT = "SCORES",
                        POPPER_EMPTY_TEXT = "-", HINT_ONE_TEXT = "New tournament has begun!",
                        HINT_TWO_TEXT = "Check out your rank and prizes!", LOCK_STATE = "LVL {0}",
                        LOCK_HINT_TEXT = "Reach level {0} to join!", OFFLINE_STATE = "OFFLINE";
  static constexpr auto SOUND_CLOSE = "dialogClose", SOUND_OPEN = "dialogOpen", ANIMATION_CLOSE = "trig-dissmis",
                        ANIMATION_SHOW = "trig-show";

  static std::string GetRewardDescription();
  static std::string GetNoRewardDescription();
  static std::string GetUserPlace();
  static std::string GetPlaceEnd();
  static std::string GetTotalPlayerCount();
  static std::string GetWelcomeGiftDescription() { return WELCOME_GIFT_TEXT; }
  static std::string GetLockText();
  static std::string GetLockHintText();
};

ENUMERATION(TournamentPopupType, HowToPlay, InfoDialog, LeaderboardTable, Reward, NoReward, CoomingSoon, SeasonDialog)

// Which view shows a dialog: with crowns another one than without.
struct TournamentPrefabContainer {
  using Id = TournamentsAssetIdConfig;
  static Id GetPrefabPathByType(TournamentPopupType type);
  static Id GetHowToPlayPath(bool isCrown) { return isCrown ? Id::UICrownHowToPlay : Id::UILeaderbordHowToPlay; }
  static Id GetInfoPath(bool isCrown) { return isCrown ? Id::UICrownInfoDialog : Id::LeaderBoardInfoDialog; }
  static Id GetLeaderboardPath(bool isCrown);
  static Id GetRewardPath(bool isCrown) { return isCrown ? Id::UICrownRewardDialog : Id::LeaderBoardRewardDialog; }
  static Id GetNoRewardPath(bool isCrown) {
    return isCrown ? Id::UICrownNoRewardDialog : Id::LeaderBoardNoRewardDialog;
  }
  static Id GetComingSoonPath() { return Id::UICrownSeasonEndDialog; }
  static Id GetSeasonDialogPath() { return Id::UICrownSeasonDialog; }
  static Id GetGameOverAnimation() { return Id::LeaderboardGameOverAnimationPanel; }
};
}
