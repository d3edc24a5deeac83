#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Writes old progress and looks at what is made of it; and tries the account's operations. It clears whatever old
// progress the device has.
class PlayFabTests : public PresentableCanvas {
 public:
  static std::vector<std::string> Migrate();  // what failed
  void RunMigration() { Migrate(); }
  void RunTests();
  void Reset();
  void TestSessions();
  void TestCoins();
  void TestStats();
  void TestChallenges();
  void TestPurchases();
  void TestUnlocks();

  FIELDS(PresentableCanvas, &PlayFabTests::RunMigration, &PlayFabTests::RunTests, &PlayFabTests::Reset,
         &PlayFabTests::TestSessions, &PlayFabTests::TestCoins, &PlayFabTests::TestStats, &PlayFabTests::TestChallenges,
         &PlayFabTests::TestPurchases, &PlayFabTests::TestUnlocks)

 protected:
  void Created() override;
  void FirstFrame() override { Migrate(); }
};
}
