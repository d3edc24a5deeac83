/*
 * Sends rewards flying between widgets and checks that the pieces add up to the whole amount, even
 * when the flight is cut short. The fixture's callback sums the parts as they land, and the
 * returned task tells when the flight is over. The last test follows coins into the purse label.
 */
#include "backend/PlayFabManager.hpp"
#include "engine/robot.hpp"
#include "store/CurrencyButton.hpp"
#include "store/CurrencyManager.hpp"
#include "tests/engine/run.hpp"
#include "ui/widgets/FlyingReward.hpp"

namespace cribbage {
struct FlyingRewards : testing::Test {
  Object& prize = engine::Open("Button");
  int landed = 0, pieces = 0;
  engine::Task<> Fly(int amount) {
    return FlyReward({.amount = amount, .from = prize, .to = prize, .landed = [this](int part) {
                        landed += part;
                        ++pieces;
                      }});
  }
};
TEST_F(FlyingRewards, CountUpAsTheyLand) {
  const auto flight = Fly(350);
  RunUntil([&] { return landed > 0; }, 3);
  EXPECT_LT(landed, 100);
  RunUntil([&] { return flight.Done(); }, 5);
  EXPECT_EQ(landed, 350);
  EXPECT_GT(pieces, 5);
  EXPECT_FALSE(engine::TheWorld().Find("FlyingReward"));
}
TEST_F(FlyingRewards, AreAllCountedWhenTheScreenCloses) {
  const auto flight = Fly(3);
  RunFor(.1);
  // Destroyed in mid-flight; the parts that have not landed must still be reported, or the sum
  // would fall short of 3.
  engine::TheWorld().Find("FlyingReward")->Destroy();
  RunFor(2);  // past the end of all flights
  EXPECT_TRUE(flight.Done());
  EXPECT_EQ(landed, 3);
}
TEST_F(FlyingRewards, FillThePurseCoinByCoin) {
  (new CurrencyManager)->Initialize().Forget();
  auto& purse = engine::Open<CurrencyButton>("CoinLabel");
  RunFor(.1);
  const std::string before = purse.currencyLabel->text;
  PlayFabManager::UpdateCurrencies({{"CN", 20}});
  const auto flight = FlyCoins(prize, 20);
  // No frame has run since the balance changed, so the label must still show the old text and
  // leave the counting to the coins.
  EXPECT_EQ(purse.currencyLabel->text, before);
  RunUntil([&] { return flight.Done(); }, 5);
  EXPECT_EQ(purse.currencyLabel->text, fmt::format("{}", CurrencyManager::CurrentBalance()));
  // Without this, a label and a balance that both stayed as they were would pass.
  EXPECT_NE(purse.currencyLabel->text, before);
}
}
