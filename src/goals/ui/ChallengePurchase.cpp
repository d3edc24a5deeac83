#include "goals/ui/ChallengePurchase.hpp"

#include "goals/ChallengeManager.hpp"
#include "goals/OneUsePurchase.hpp"

namespace cribbage {
void ChallengePurchase::Start(const Ptr<ActiveChallenge>& challenge) const {
  const auto use = [work = work, challenge] {
    return ChallengeManager::ActiveChallenge() == challenge && work(*challenge);
  };
  OneUsePurchase{
      .itemId = itemId, .source = "MainMenu", .trigger = trigger, .storeId = storeId, .work = use, .handler = handler}
      .Start();
}
}
