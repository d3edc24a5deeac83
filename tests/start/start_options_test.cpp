#include "start/StartOptions.hpp"

#include <gtest/gtest.h>

#include "engine/robot.hpp"
#include "engine/world.hpp"

namespace cribbage {
TEST(StartOptions, AViewIsShownAgainAndAgain) {
  engine::Robot robot;
  const StartOptions options({"ConfirmDialog"});
  engine::TheWorld().Load(options.Apply()).Forget();
  for (int i = 0; i < 2; ++i) {
    robot.WaitFor("ConfirmDialog/Cancel", 3);
    robot.Press("ConfirmDialog/Cancel");
    robot.WaitGone("ConfirmDialog/Cancel", 3);
  }
  EXPECT_THROW(StartOptions({"ConfirmDialogue"}), std::invalid_argument);
}

// Accounts elsewhere are changed by playing alone.
TEST(StartOptions, RefuseWhatNeedsTheAccountsOfThisMachine) {
  struct {
    std::vector<std::string> words;
    bool isFine;
  } const cases[] = {{{}, true},
                     {{"--open", "lobby"}, true},
                     {{"--open", "promo:tournament"}, true},
                     {{"--open", "promo:iapSale"}, false},
                     {{"--open", "offer:offer.league"}, false},
                     {{"--open", "piggybank"}, false},
                     {{"--open", "tournament:intro"}, false},
                     {{"--ahead", "3d"}, false}};
  for (auto [words, isFine] : cases) {
    EXPECT_NO_THROW((void)StartOptions(words));
    words.insert(words.end(), {"--service", "https://cards.example"});
    const auto start = [&] { return StartOptions(words).service; };
    if (isFine)
      EXPECT_EQ(start(), "https://cards.example");
    else
      EXPECT_THROW(start(), std::invalid_argument) << words[1];
  }
  for (auto* address : {"cards.example", "ftp://cards.example", "https://", "https://me@cards.example", "http://a b"})
    EXPECT_THROW(StartOptions({"--service", address}), std::invalid_argument) << address;
}
}
