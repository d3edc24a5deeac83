#pragma once
#include <vector>

#include "app/records/CatalogItem.hpp"
#include "store/club/BenefitModifyData.hpp"

namespace cribbage {
// What a membership brings: of one that ends, its item in the catalogue says so; of one that renews, a table.
class BenefitsController {
 public:
  BenefitsController(const CatalogItem& item, bool isTrueSubscription);
  void CheckBenefitModifier(BenefitModifyData& request) const;
  bool CheckIsBenefitTypeInSubscription(EnumSubscriptionBenefit benefit) const { return Find(benefit); }
  size_t GetBenefitsAmount() const { return benefits.size(); }

 private:
  struct Benefit {
    int id;  // also one that this version doesn't know
    int value;
  };
  const Benefit* Find(EnumSubscriptionBenefit benefit) const;
  std::vector<Benefit> benefits;
};
}
