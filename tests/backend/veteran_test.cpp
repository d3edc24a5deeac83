#include "backend/CoinPurchase.hpp"
#include "backend/SureCall.hpp"
#include "core/ai/CribPlayerRandom.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/childrun.hpp"
#include "progression/LevelManager.hpp"
#include "services/backend/letters.hpp"
#include "services/desk/account.hpp"
#include "services/desk/desk.hpp"
#include "services/http_server.hpp"
#include "start/AppGameServices.hpp"
#include "start/StartOptions.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
using services::Json, services::Ledger;

// Sixty games a day for ten years, with accounts of this machine or at a service for strangers.
struct Veteran : testing::TestWithParam<const char*> {
  struct Service {
    explicit Service(const std::filesystem::path& folder) : desk(folder, services::TrustInNobody(), nullptr, &limits) {}
    engine::HttpResponse Answer(const engine::HttpRequest& request) {
      const auto letter = services::ReadLetter(request.body);
      services::LetterOfReplies answers{.service = desk.Facts(services::SystemNow())};
      if (letter->accounts == answers.service.accounts)
        for (auto& one : letter->requests) answers.replies.push_back(desk.Reply(one, services::SystemNow()));
      return {.status = 200, .body = Written(answers)};
    }
    services::Limits limits{services::Limits::Figures()};
    services::Desk desk;
    services::HttpServer server{[this](auto& request) { return Answer(request); }};
  };

  void Live(const std::function<void()>& live) {
    engine::ChildRun([&] {
      Log::SetListener([](LogKind, const std::string&) {});
      services::Backend::threaded = true;
      std::vector<std::string> words{"--data", phone.path};
      if (GetParam() == std::string("Elsewhere")) {
        service.emplace(others.path);
        words.insert(words.end(), {"--service", service->server.Address()});
      }
      StartOptions(words).Apply();
      AppGameServices::Install();
      engine::Preferences::Set("zentocloud.variablesEverLoaded", 1);
      (new StorageManager)->Initialize().Forget();
      (new PlayFabManager)->Initialize().Forget();
      live();
      PlayFabDataStore::Save();
      engine::Preferences::Close();
      if (HasFailure()) throw std::runtime_error("so he lost something");
      return "";
    }).Result();
  }
  static void LogIn() {
    const auto login = PlayFabManager::Signin();
    RunInRealTime([&] { return login.IsComplete(); });
    Sync();
  }
  static void Sync() {
    bool isDone = false;
    PlayFabManager::Sync([&] { isDone = true; });
    RunInRealTime([&] { return isDone; });
  }
  void Open(const std::function<void(services::Account&)>& work) {
    const auto open = [&](Ledger& ledger) {
      services::Account player(ledger, PlayFabManager::PlayFabId());
      work(player);
    };
    service ? service->desk.Administer(services::SystemNow(), open) : services::OwnDesk().Administer(open);
  }
  template <class F>
  auto Read(F read) {
    std::invoke_result_t<F, services::Account&> value{};
    Open([&](auto& player) { value = read(player); });
    return value;
  }
  static void Age(services::Account& player) {
    for (auto& [id, item] : player.Data().Part("catalogs").at(services::BackendData::MainCatalog).items())
      if (!item.contains("medalFor")) player.Grant(id);
    for (auto* mode : {"Classic", "Muggins", "Shotgun"})
      for (auto& league : player.Data().Part("titleData").at("leagues").at("leagues"))
        for (auto* what : {"GameCount", "Victory", "Loss", "Forfeit"})
          player.SetStatistic(fmt::format("{}-{}-{}", mode, league["type"].get<std::string>(), what), kGames);
    player.RaiseExperience(kLevels, 0);
    player.Change("CN", kCoins - player.Balance("CN"));
    player.Database().Run("UPDATE players SET created = ?", engine::ToIso(player.Now() - std::chrono::days(3650)));
    player.SetValue("levelsPaid", std::to_string(kLevels - 1), services::Writer::Hidden);
  }
  static void Play() {
    const auto board = GameBoard::BoardWithConfiguration(GameConfiguration(GameMode::Classic));
    for (CribPlayerRandom player; board->stage != GameStage::GameOver;) {
      board->ApplyMove(player.GetBestMove(*board));
      if (board->stage == GameStage::CountDone) board->ClearCountMove();
    }
    board->EndGame();
  }

  static constexpr int kLevels = 20'000, kGames = 5000, kCoins = 100'000;
  const TemporaryFolder phone, others;
  std::optional<Service> service;
};

TEST_P(Veteran, LogsInPlaysWinsAndBuys) {
  Live([&] { LogIn(), Open(Age); });
  Live([&] {
    for (int task = 0; task < 20'000; ++task) PlayFabManager::CompleteChallenge(fmt::format("task:{}", task % 150));
    LogIn();
    EXPECT_EQ(PlayFabManager::ExperienceLevel(), kLevels);
    EXPECT_EQ(Read([](auto& player) { return player.JsonValue("collectedChallenges", {}).size(); }), 150u);

    // Three months without a network.
    services::TheBackend().SetFaults({{.fault = services::BackendFault::Unreachable}});
    for (int day = 0; day < 90; ++day) {
      Play();
      for (int level = 0; level < 14; ++level) LevelManager::AddExperience(LevelManager::xpThreshold());
    }
    services::TheBackend().SetFaults({});
    RunInRealTime([] { return !SureCall::IsAnyUnderWay(); }, 20);
    Sync();
    EXPECT_EQ(Read([](auto& player) { return player.Statistic("Classic-Coal-GameCount"); }), kGames + 90);
    const int coins = kCoins + 10 * (PlayFabManager::ExperienceLevel() - kLevels);
    EXPECT_GE(coins, kCoins + 90 * 14 * 10);
    EXPECT_EQ(PlayFabManager::CoinBalance(), coins);

    bool isBought = false;
    CoinPurchase{.itemId = "golden.hand", .price = 50}.Buy([&](auto&, auto* error) { isBought = !error; });
    RunInRealTime([&] { return isBought; });
    EXPECT_EQ(Read([](auto& player) { return player.Balance("CN"); }), coins - 50);
  });
}
INSTANTIATE_TEST_SUITE_P(, Veteran, testing::Values("Here", "Elsewhere"), [](auto& one) { return one.param; });
}
