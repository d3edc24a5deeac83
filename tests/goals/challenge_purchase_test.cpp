#include "goals/ui/ChallengePurchase.hpp"

#include "store/CurrencyManager.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
// A card that was drawn anew offers its button again; a second tap must neither pay twice nor wait for ever.
TEST(ChallengePurchases, ComeOneAtATimeAndAlwaysAnswer) {
  LogIn();
  const auto challenge = New<ActiveChallenge>();
  int answers = 0;
  const ChallengePurchase skip{.itemId = "instant.skip",
                               .trigger = "SkipChallenge",
                               .work = [](ActiveChallenge&) { return true; },
                               .handler =
                                   [&](const std::string& error) {
                                     ++answers;
                                     EXPECT_EQ(error, "");
                                   }};
  skip.Start(challenge);
  skip.Start(challenge);
  EXPECT_EQ(answers, 1) << "the second one is over at once";
  RunUntil([&] { return answers == 2; });
  RunFor(5);
  EXPECT_EQ(CurrencyManager::CurrentBalance(), 150 - 50);
  EXPECT_EQ(PlayFabManager::GetItemBalance("instant.skip"), 1) << "it came too late, and pays for the next";
}
}
