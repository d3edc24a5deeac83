#pragma once
#include "base/enums.hpp"

namespace cribbage {
// Every remote variable of the game; the numbers are stored nowhere, the keys are the cloud service's.
ENUMERATION(ABTestPredefinedVariable, LevelsTableId, BannerAdsEnabled, AdSettingsTimeOffline,
            AdSettingsFirstInterstitialCooldown, AdSettingsRecurringInterstitialCooldown, AdSettingsRoundOverEnabled,
            DailyGoalsTable, AiDifficultyTable, FreeStoreEnabled, ShouldGiftMuggins, ShouldGiftShotgun, MainStoreId,
            CardSorting, DoubleXPFlow, UseAlternateLogoBackground, BonusRewardOfferSettings, GoldenGandOfferEnabled,
            RVOfferEnabled, LowBallanceQuickStoreID, LowBallanceQuickStoreEnabled, TutorialType, PiggyBankVersion,
            ProgressionSystemVersion, AppsFlyerAggregateCount, UnlockItemsByLevel, FTUELoginTest, NoAdsSaleEnabled,
            NPOUnlockLevel, Tournament, DisableAdsForSpenders, TournamentExperienceConfigId, TournamentRewardsConfigId,
            SecondDailyGoalEnabled, WeeklyDailyGoalEnabled, Ads_NextShowDelayListInSecondsAlteratives,
            NewPlayerOfferItemIdAlternatives, RequestingChallengeReviewEnabled, PlayerCardSize, GamePowerUpButtonStyle,
            TutorialGame29HandRound, TutorialGameStartScoreCount, TutorialGoldenHandDealEnabled, TutorialOptOutEnabled,
            LoginButtonPlacementSortOrderId, CardFrontID, GameBackgroundID, GameMoveSuggestionMaxLevel,
            FacebookLoginRewardId, DiscardHandScoringMaxLevel, ShotgunUnlockLevel, MugginsUnlockLevel,
            LoginRequestCooldownInMinutes, GuestLoginConfirmationEnabled, RegularLoginScreenVersionId,
            Ads_MediationPlatformId, HintInventoryItemEnabled, HintUnlockLevel, TournmentCrownConfigId,
            AiDifficultyTableCompleteTutorial, DiscardHandScoringMaxLevelCompleteTutorial,
            GameMoveSuggestionMaxLevelCompleteTutorial, FreeStoreVariant, AdsOfferWallsProvider,
            SkillLevelQuestionDialogEnabled, StoreIdExpanded, PromotionalAreaConfig, TutorialGameCount,
            LumoraSubscriptionConfigID, LumoraSubscriptionID, SubscriptionPromoDurationMinutes,
            LumoraBannerDisplayCount, ScoringBreakdownConfigId, NoAdsProductConfigId, VersionMinimal,
            VersionRecommended, Ads_FirstShowRound, GameOverScreenOrder, PlayNowButtonVariantGameOver,
            PlayNowButtonVariantLobby, PlayNowButtonVariantLeaderboard, OffersConfigId, NPO_Offer_id, NPO_Offer_trigger,
            SaleExpireNotification, GamePegSpritesID, PopperStyleId, StoreDismissPromoOrder, EventSingleActivityDays,
            EventSingleInactivityDays, EventSingleDropTableConfigId, DailyWheelConfigId, dailyWheelRewardScreenEnabled,
            SpinWheelReengageInactivityTimer, AlternativeLeaderboardScreenID, AppStoreNetRevenuePercent,
            FTUEQuestionVariant, PlayerProfileConfigId, UserNameOnboardingVariant, DisableChallengesInFtue,
            RVOfferAppOpen, RVOfferBaseFrequency, RVOfferRefusalPenalty, RVOfferDailyCap, AchievementConfigId,
            LeaguesConfigId, AIDifficultyByLeagueConfig, AIDifficultyMatchStreakModifier, LumoraPromoDialogType,
            Club_IntPromoFreq, ItsYourTurnType, IDFA_PromptLocation, IDFA_PrePrompt_DialogID, PushRequestLocation,
            CrownTourneyOfferEnabled, NextOfferSizeCrownTourneyOfferAdjustmentList, CrownTourneyOfferGrantCooldownList,
            CrownTourneyOpenOnDismissLeaderboard, handPresentDurationPlayer, handPresentDurationOpponent,
            handPresentCribDurationPlayer, handPresentCribDurationOpponent, events_model_001_enabled,
            menuSidebarShowDeleteAccount, DifficultyAssetID, PrivateRoomEnable, PrivateRoomFreeTicketCapDefault,
            PrivateRoomFreeTicketsRestoreMinutes, AdSettingsPrivateRoomPreRollEnabled, PrivateRoomBetaBannerEnable,
            PrivateRoomReconnectionEnable, PrivateRoomGameStoreItemId, CrossPromoPopupInactiveDays,
            CrossPromoPopupActiveDays, CrossPromoPopupLossesFreq, CrossPromoShowInFreeStore, crossPromoConfigIOS,
            crossPromoConfigAndroid, WatchAdsToCompleteLimit, WatchAdsToAddCoinsLimit, UndoForAdsEnable,
            UndoForAdsCount, UndoForAdsDayLimit, MoveHintUnlockLevel, MoveHintUnlockAmount, MoveHintRVReward,
            MoveHintRVLimitPerDay, ToLobbyButtonMode, GameBoardId, tournamentUnlockLevel, randomAIGameFrequency,
            OpponentWidgetEnabled, EmojiReactionsShadowsEnabled, EmojiReactionsHappySet, EmojiReactionsSadSet,
            EmojiReactionsTriggers, LeagueMedalsSpriteSetConfig, TutorialSuggestionLocation,
            TutorialSuggestionLostInFirstNGamesTrigger, TutorialSuggestionLoseStreakTrigger,
            HackDisableAdsIfSubsNotInitialized)
ENUMERATION(AbTestVariableType, Int, Float, String, Bool)

struct ABTestPredefinedVariableExtensions {
  static std::string Name(ABTestPredefinedVariable variable);
};
}
