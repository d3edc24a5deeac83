#pragma once
#include "app/records/EnumSubscriptionBenefit.hpp"
#include "base/archive.hpp"
#include "engine/task.hpp"

namespace cribbage {
// Which club membership the player is offered. Says nothing useful before SetupVariableData.
class ABTestSubscriptions {
 public:
  static engine::Task<> SetupVariableData();
  static const std::string& LumoraSubscriptionBasicID() { return basicID; }
  static void SetLumoraSubscriptionBasicID(const std::string& id);  // an unknown one becomes the usual one
  static const std::string& LumoraSubscriptionSaleNewID() { return saleNewID; }
  static const std::string& LumoraSubscriptionSaleResubID() { return saleResubID; }
  static int SubscriptionPromoDuration() { return promoDuration; }  // minutes
  static int LumoraBannerPeriod() { return bannerPeriod; }          // times the lobby shows the banner
  static bool IsTrueSubscriptions() { return IsTrueSubscription(basicID); }
  static bool IsTrueSubscription(std::string_view id);    // paid through the store again and again
  static bool IsManualSubscription(std::string_view id);  // an item for a while
  static void KeepRenewed(const std::string& id);         // what the store renews for this player; empty for nothing
  static bool WithSubscription() { return !basicID.empty(); }

 private:
  static engine::Task<> CheckForActiveManualSub();
  static inline std::string basicID, saleNewID, saleResubID;
  static inline int promoDuration = 1440, bannerPeriod = 5;
};

struct TrueBenefitData {
  struct Benefit {
    EnumSubscriptionBenefit type;
    Json value;
  };
  std::string SubscriptionId;
  std::vector<Benefit> benefits;
};
struct AbTestTrueSubscription {
  static const TrueBenefitData& Benefits();
};
}
