#include "cloud/variables/VariableManager.hpp"
#include "engine/input.hpp"
#include "table/cards/GameSceneCheme.hpp"
#include "table/overlays/UserTurnIndicatorManager.hpp"
#include "tests/table/Table.hpp"

namespace cribbage {
struct Turn : Table {
  static inline Json type;
  UserTurnIndicatorManager& WaitForMyTurn(const char* indication) {
    type = indication;
    VariableManager::remoteValue = [](const std::string& key) { return key == "itsYourTurnType" ? &type : nullptr; };
    const auto board = Start(GameMode::Classic);
    player.PlayUntil([&] { return board->stage == GameStage::PlayCards && Container().UserInputEnabled(); });
    return *engine::TheWorld().FindFirst<UserTurnIndicatorManager>();
  }
  // When the first card of the hand shone or jumped, to half a second after the first time.
  std::vector<double> Calls(double seconds) {
    std::vector<double> begun;
    const auto& face = *Container().PlayerhandController().Cards()[0]->Owner().GetInChildren<CardPicture>();
    const double end = engine::TheClock().Now() + seconds;
    for (bool called = false; engine::TheClock().Now() < end; robot.Wait(.02)) {
      const bool calls = (face.glint > 0 && face.glint < 1) || face.Owner().place.pos.y < -1;
      if (calls && !called) begun.push_back(engine::TheClock().Now());
      called = calls;
    }
    for (size_t i = begun.size(); i-- > 0;) begun[i] = std::round((begun[i] - begun[0]) * 2) / 2;
    return begun;
  }
};

TEST_F(Turn, CallsAgainAndAgainUntilTheCardIsPlayed) {
  const std::pair<const char*, std::vector<double>> cases[] = {
      {"turnGlint", {0, 4, 8}}, {"turnWave", {0, 4.5}}, {"turnWaveGlint", {0, 4.5}}, {"unknown", {}}};
  for (auto& [indication, times] : cases) {
    SCOPED_TRACE(indication);
    auto& manager = WaitForMyTurn(indication);
    EXPECT_EQ(manager.TurnIndicatorIsActive(), !times.empty());
    EXPECT_EQ(Calls(8.5), times);
    manager.SetActiveIndication(false);
    robot.Wait(4.1);  // what runs may come to its end
    EXPECT_TRUE(Calls(9).empty());
  }
}

TEST_F(Turn, LeavesACardWithTheFingerThatHoldsIt) {
  for (const char* indication : {"turnGlint", "turnWave", "turnWaveGlint", "turnArrow"}) {
    WaitForMyTurn(indication);
    robot.Wait(1);
    const auto& card = Container().PlayerhandController().Cards()[0]->Owner();
    engine::TheInput().Press(card.Bounds().Center());
    for (int times = 0; times < 2; ++times) engine::TheInput().Move({960, 300});
    const auto held = card.place.pos;
    robot.Wait(6);
    EXPECT_EQ(card.place.pos, held) << indication;
    engine::TheInput().Release({960, 300});
  }
}

TEST_F(Turn, AnArrowStandsBesideTheHandUntilTheCardIsPlayed) {
  WaitForMyTurn("turnArrow");
  robot.Wait(1);
  const auto& arrow = *robot.Find("Arrow/IndicatorImage");
  const auto& first = Container().PlayerhandController().Cards()[0]->Owner();
  EXPECT_EQ(arrow.alpha, 1);
  EXPECT_LT(arrow.Bounds().x + arrow.Bounds().w, first.Bounds().x);
  EXPECT_GT(arrow.Bounds().Center().y, first.Bounds().y);
  player.Act();
  robot.Wait(.4);
  EXPECT_EQ(arrow.alpha, 0);
}

TEST_F(Turn, AStateMayHoldThePlayerBack) {
  WaitForMyTurn("");
  engine::AddView(
      "Holds",
      "view Panel\nstates\n  Free  on hold Held\n  Held  does PreventPlayerMovesWhileActive  for 2  then Free");
  auto& holds = *engine::Make("Holds", Container().Owner()).Get<Machine>();
  const int cards = Container().PlayerhandController().Count();
  holds.Set("hold");
  robot.Wait(.1);
  EXPECT_FALSE(player.Act());
  robot.Wait(2);
  EXPECT_TRUE(player.Act());
  robot.Wait(.6);
  EXPECT_EQ(Container().PlayerhandController().Count(), cards - 1);
}

TEST(GameSceneCheme, KnowsTheShapeOfTheScreen) {
  const std::tuple<int, int, float, DeviceScreenType> screens[] = {{2048, 1536, 0, DeviceScreenType::Ipad},
                                                                   {2048, 1536, 60, DeviceScreenType::Ipad},
                                                                   {2400, 1080, 0, DeviceScreenType::AndroidWidePhone},
                                                                   {2400, 1080, 132, DeviceScreenType::IPhoneX},
                                                                   {1920, 1080, 0, DeviceScreenType::Other}};
  for (auto [width, height, notch, type] : screens) {
    engine::TheScreen().Resize(width, height, {notch, 0, 0, 0});
    EXPECT_EQ(GameSceneCheme::GetDeviceType(), type) << width << " " << notch;
  }
  const auto& usual = GameSceneCheme::Get().GetCardSchemeData();
  static const Json unknown = "Enormous", large = "Large";
  VariableManager::remoteValue = [](const std::string&) { return &unknown; };
  EXPECT_EQ(&GameSceneCheme::Get().GetCardSchemeData(), &usual);
  VariableManager::remoteValue = [](const std::string&) { return &large; };
  EXPECT_GT(GameSceneCheme::Get().GetCardSchemeData().cardScale, usual.cardScale);
}
}
