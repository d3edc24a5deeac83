#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "offers/piggybank/PiggyBankCustomData.hpp"

namespace cribbage {
class GameBoard;
struct PiggyBankDefinition;
struct PurchaseResult;

// The china pig: each finished game drops coins into it, and whoever buys it breaks it open.
class PiggyBankManager : public IInitializableService {
 public:
  static constexpr NotificationName PIGGY_BANK_READY{"pb.ready"}, PIGGY_BANK_UPDATE{"pb.update"};
  static constexpr auto PIGGY_BANK_ITEM_ID = "piggybank.bank", PIGGY_BANK_TICKET = "kv.piggybank.ticket.0299",
                        PIGGY_BANK_DEFAULT_VERSION = "Default";
  static constexpr int GAMES_AMOUND_FOR_UNLOCK = 9;
  engine::Task<> Initialize() override;

  static const PiggyBankCustomData* PbCustomData();  // null while the player has none
  static std::string PiggyBankVersion();
  static bool ShowInfoAboutPiggyBank();  // his first one, and he hasn't been told
  static void InfoAboutPiggyBankWasShown();
  static bool IsPiggyBankRewardsCalculated();  // the last game brought coins that nobody has seen
  static void ResetlastAddedCoin();

  static bool IsBiggyBankTicket();  // it is paid for
  static bool CanBreakOpen();
  static std::string GetBiggyBankTicketCost();
  static void PurchasePiggyBankTicket(const std::string& source, const std::string& trigger,
                                      std::function<void(const PurchaseResult&)> callback);
  // Unless it is refused, the coins come, also after a restart. Only an answer is told.
  static void UsePiggyBankTicket(std::function<void(bool)> callback);
  static void ModifierPiggyBankReward(const GameBoard& board);  // a game has ended

  static void ShowToTester(const std::string& state);

 private:
  struct Answers;
  static PiggyBankManager* Shared();
  void OnClientLogin();
  void CheckOnInitialization();
  void InitPiggyBank();
  void BeginPeriod(const PiggyBankDefinition& definition);
  void CountAnew();
  std::optional<PiggyBankCustomData> pbCustomData;
  std::string _connectedUserID, version;
  int _needPassedGames = 0;
  bool _passedEnoughRaces = false, showInfo = false;
};

ENUMERATION(EnumRewardType, loss, win, skunk, doubleSkun)
struct PiggyBankCustomDataModifier {
  static int ModifierRewardByWin(const GameBoard& board, const PiggyBankCustomData& bank);
};
}
