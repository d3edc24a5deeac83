#include "progression/social/FacebookManager.hpp"
#include "services/social/local_social.hpp"
#include "tests/table/Table.hpp"

namespace cribbage {
TEST_F(Table, ItsPictureIsSharedFromTheRoundsSummary) {
  services::LocalSocial::Answer("Ann");
  (new FacebookManager)->Initialize().Forget();
  Start(GameMode::Classic);
  player.PlayUntil([&] { return robot.CanReach("RoundSummaryDialog/Share"); });
  robot.Press("RoundSummaryDialog/Share");
  robot.WaitFor("ShareDialog/Share");
  robot.Press("ShareDialog/Share");
  robot.WaitFor("RoundSummaryDialog/Done");
  EXPECT_FALSE(std::filesystem::is_empty(services::LocalSocial::Photos()));
  EXPECT_FALSE(FacebookManager::IsSignedIn()) << "a guest is still asked to keep his account";
}
}
