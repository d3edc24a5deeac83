#include "store/club/BenefitsController.hpp"

#include <cmath>

#include "app/logs/LogicLog.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"

namespace cribbage {
using Benefits = EnumSubscriptionBenefit;
constexpr int DEFAULT_SPEED_UP_MULTIPLYER = 2, DEFAULT_MULTIPLY_PERCENT = 25;

static int DefaultOf(int id) {
  return id == int(Benefits::ExpBoost)                 ? DEFAULT_MULTIPLY_PERCENT
         : id == int(Benefits::ChallengeReloadSpeedup) ? DEFAULT_SPEED_UP_MULTIPLYER
                                                       : 1;
}
static std::vector<int> ListedIn(const CatalogItem& item) {
  struct BenefitCustomData {
    std::vector<int> Benefits;
    void Fields(Archive& a) { a("Benefits", Benefits); }
  } data;
  if (!item.CustomData.empty()) FromText(item.CustomData, data);
  return data.Benefits;
}

BenefitsController::BenefitsController(const CatalogItem& item, bool isTrueSubscription) {
  if (isTrueSubscription)
    for (auto& [type, value] : AbTestTrueSubscription::Benefits().benefits)
      benefits.push_back({int(type), value.is_boolean() ? 1 : value.get<int>()});
  else
    for (const int id : ListedIn(item)) benefits.push_back({id, DefaultOf(id)});
  std::string names;
  for (auto& benefit : benefits) names += std::string(Name(Benefits(benefit.id))) + "; ";
  SubscriptionLogicCommand::Instance().AddLog("Benefits list: " + names);
}
const BenefitsController::Benefit* BenefitsController::Find(Benefits type) const {
  const auto found = std::find_if(benefits.begin(), benefits.end(), [=](auto& one) { return one.id == int(type); });
  return found == benefits.end() ? nullptr : &*found;
}

void BenefitsController::CheckBenefitModifier(BenefitModifyData& request) const {
  const auto* benefit = Find(request.BenefitID());
  request.benefitInSubscription = benefit;
  if (!request.BenefitActivated()) return;
  if (auto* reload = dynamic_cast<ChallengeReloadSpeedModifyData*>(&request)) reload->reloadDuration /= benefit->value;
  if (auto* boost = dynamic_cast<ExpBoostModifyData*>(&request))
    boost->bonus = int64_t(std::nearbyint(float(benefit->value) / 100 * float(boost->xp)));  // a half goes to the even
}
}
