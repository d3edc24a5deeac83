#pragma once
#include "app/records/ABTest.hpp"
#include "app/records/SpinWheel.hpp"
#include "cloud/variables/VariableManager.hpp"

// Readers of single experiments: features ask these, never the variables directly.
namespace cribbage {
using Variable = ABTestPredefinedVariable;
struct ABTestsBase {
  static constexpr auto DEFAULT = "Default";
  static constexpr int DefaultInt = 0;
};

struct UITestVariableHolder : ABTestsBase {
  static std::string GameBackgroundID() { return VariableManager::Text(Variable::GameBackgroundID); }
  static std::string PlayerCardSize() { return VariableManager::Text(Variable::PlayerCardSize); }
  static std::string GamePowerUpButtonStyle() { return VariableManager::Text(Variable::GamePowerUpButtonStyle); }
  static std::string CardFrontID() { return VariableManager::Text(Variable::CardFrontID); }
  static std::string LoginButtonPlacementSortOrderId() {
    return VariableManager::Text(Variable::LoginButtonPlacementSortOrderId);
  }
  static bool RequestingChallengeReviewEnabled() {
    return VariableManager::Bool(Variable::RequestingChallengeReviewEnabled);
  }
};

struct ABTestPrivateRoom {
  static constexpr bool TicketsSystemEnabled = false;
  static bool IsPrivateRoomEnabled() { return VariableManager::Bool(Variable::PrivateRoomEnable); }
  static std::string PrivateRoomGameStoreItemId() {
    return VariableManager::Text(Variable::PrivateRoomGameStoreItemId);
  }
  static bool IsPrivateRoomBetaBannerEnabled() { return VariableManager::Bool(Variable::PrivateRoomBetaBannerEnable); }
  static bool IsPrivateRoomReconnectionEnabled() {
    return VariableManager::Bool(Variable::PrivateRoomReconnectionEnable);
  }
  static bool IsPrivateRoomPreRollEnabled() {
    return VariableManager::Bool(Variable::AdSettingsPrivateRoomPreRollEnabled);
  }
  static int PrivateRoomTicketCapDefault() { return VariableManager::Int(Variable::PrivateRoomFreeTicketCapDefault); }
  static int PrivateRoomFreeTicketsRestoreMinutes() {
    return VariableManager::Int(Variable::PrivateRoomFreeTicketsRestoreMinutes);
  }
};

struct ABTestSpinWheel : ABTestsBase {
  static bool IsSpinWheelExperimentsActive() { return VariableManager::Text(Variable::DailyWheelConfigId) != DEFAULT; }
  static int GetReengageTimer() { return VariableManager::Int(Variable::SpinWheelReengageInactivityTimer); }
  static bool GetDailyWheelRewardScreenState() {
    return VariableManager::Bool(Variable::dailyWheelRewardScreenEnabled);
  }
  static const DailyWheelConfig* GetABTestConfig();  // null for none; the next login replaces it
  static const WheelSectorData* GetWheelSectorData(const std::string& sectorTableID);
};

// These three are read once, so that a later login changes nothing in a running game.
struct ABScoringBreakDown : ABTestsBase {
  static const std::string& ScoringBreakDownID();
  static bool CheckOnABTest() { return ScoringBreakDownID() != DEFAULT; }
  static bool GetScoringTypeState(ScorintType type);
};
struct ABTestExpandedBundleStore {
  static const std::string& ExpandedStoreID();
  static bool CheckOnABTest() { return ExpandedStoreID() != ABTestsBase::DEFAULT; }
};
struct ABTestPromotionalTypesOrder {
  static const std::string& ConfigID();
  static bool WithOrderRules() { return !ConfigID().empty(); }
};

struct ABTestTutorialGameCount {
  static int GetTutorGamesNumber();
  static bool IsLastTutorialGame();
  static bool IsTutorialGamesEnded();  // never before the first game
};

struct FTUEABTest : ABTestsBase {
  static bool DisableFTUEBeforeTutorial() { return VariableManager::Text(Variable::FTUELoginTest) == "019B"; }
  static bool DisableFTUEAfterTutorial() {
    return DisableFTUEBeforeTutorial() || VariableManager::Text(Variable::FTUELoginTest) == "019A";
  }
  static int TutorialGame29HandRound() { return VariableManager::Int(Variable::TutorialGame29HandRound); }
  static bool Hand29InFTUEEnabled() { return TutorialGame29HandRound() != 0; }
  static bool FTUEIsGoldenHandDealEnabled() { return VariableManager::Bool(Variable::TutorialGoldenHandDealEnabled); }
  static std::pair<int, int> FTUEStartScoreCount(int defaultValue);  // the front and the back peg
};

struct AB_StoreDismissPromoOrder : ABTestsBase {
  static const std::vector<std::string>& GetVariable();  // read once
};
}
