#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/NotificationManager.hpp"
#include "engine/childrun.hpp"
#include "engine/preferences.hpp"
#include "engine/robot.hpp"
#include "services/store/local_store.hpp"
#include "services/store/store_ledger.hpp"
#include "store/PurchaseManager.hpp"
#include "store/StoreManagerDefault.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
using services::TransactionState;
constexpr auto kCoins = "new.kv.coins.tiny", kNoAds = "kv.removeads";

// One run of the game on a phone. It notes what whoever buys is told, what everybody hears, and what the player has.
class Visit {
 public:
  explicit Visit(const std::filesystem::path& folder) : folder(folder) {
    Log::SetListener([](LogKind, const std::string&) {});
    engine::SetDataFolder(folder);
    engine::Preferences::Open(folder / "preferences.db");
    services::OpenLocalBackend(folder);
    (new PlayFabManager)->Initialize().Forget();
    (new StorageManager)->Initialize().Forget();
    NotificationManager::AddObserver(&observer, PurchaseManager::PurchaseCompletedNotification,
                                     [this](const Notification& n) { Note("got " + n.Data<CatalogItem>()->ItemId); });
    (new StoreManagerDefault)->Initialize().Forget();
    (new PurchaseManager)->Initialize().Forget();
    LogIn();
    RunUntil(&StoreManager::IsReady);
    RunFor(3);
  }
  void Buy(const char* product, const char* answer) {
    services::LocalStore::answer.clear();
    if (*answer) services::LocalStore::Answer(answer);
    PurchaseManager::MakeInAppPurchase(product, "test", "test", [this](const PurchaseResult& result) {
      Note(result.inProgress     ? "wait"
           : result.isCancelled  ? "cancelled"
           : !result.isSuccess() ? result.ErrorMessage
                                 : "thanks");
    });
    RunFor(2);
  }
  void Press(const char* button) {
    engine::Robot robot;
    robot.WaitFor(button);
    robot.Press(button);
    RunFor(2);
  }
  void Decide(TransactionState outcome, double seen = 3) {
    services::StoreLedger ledger(folder);
    for (auto& record : ledger.All()) ledger.Move(record.id, TransactionState::Pending, outcome);
    RunFor(seen);
  }
  void LogInAs(const std::string& player) {
    Look();
    bool done = false;
    PlayFabManager::ReloginLoginWithCustomID(player, true, [&](auto& result) { done = result.IsSuccess(); });
    RunUntil([&] { return done; });
    RunFor(3);
  }
  void Look() {
    Note(fmt::format("{}{}", PlayFabManager::CoinBalance(), LocalUserSettings::IsNoAdsPurchased() ? " in peace" : ""));
  }
  void Note(const std::string& text) { notes += (notes.empty() ? "" : ", ") + text; }
  std::string notes;

 private:
  std::filesystem::path folder;
  struct Observer : engine::Living {
  } observer;
};

struct PurchaseCase {
  const char* name;
  std::vector<std::function<void(Visit&)>> visits;  // with a restart between them
  const char* notes;
};
static void PrintTo(const PurchaseCase& one, std::ostream* out) { *out << one.name; }

class Purchases : public testing::TestWithParam<PurchaseCase> {};

TEST_P(Purchases, BringWhatIsPaidAndTellOnlyWhoAsked) {
  const TemporaryFolder folder;
  std::string notes;
  for (auto& visit : GetParam().visits)
    notes += (notes.empty() ? "" : " | ") + engine::ChildRun([&] {
                                              Visit run(folder.path);
                                              visit(run);
                                              run.Look();
                                              engine::Preferences::Close();
                                              return run.notes;
                                            }).Result();
  EXPECT_EQ(notes, GetParam().notes);
}

const auto kNothing = [](Visit&) {};
const PurchaseCase kCases[] = {
    {"Paid", {[](Visit& v) { v.Buy(kCoins, "accept"); }}, "got new.kv.coins.tiny, thanks, 650"},
    {"Cancelled", {[](Visit& v) { v.Buy(kCoins, "cancel"); }}, "cancelled, 150"},
    {"Declined", {[](Visit& v) { v.Buy(kCoins, "fail"); }}, "Your card was declined., 150"},
    {"Approved",
     {[](Visit& v) {
       v.Buy(kCoins, "pending");
       v.Look();
       v.Decide(TransactionState::Paid);
     }},
     "wait, 150, got new.kv.coins.tiny, 650"},
    {"Refused",
     {[](Visit& v) {
        v.Buy(kCoins, "pending");
        v.Decide(TransactionState::Refused);
      },
      kNothing},
     "wait, 150 | 150"},
    {"ApprovedDuringAnotherPurchase",
     {[](Visit& v) {
        v.Buy(kCoins, "pending");
        v.Buy(kNoAds, "");
        v.Decide(TransactionState::Paid);
        v.Press("PaySheet/Cancel");
      },
      kNothing},
     "wait, got new.kv.coins.tiny, cancelled, 650 | 650"},
    {"RefusedDuringAnotherPurchase",
     {[](Visit& v) {
       v.Buy(kCoins, "pending");
       v.Buy(kNoAds, "");
       v.Decide(TransactionState::Refused);
       v.Press("PaySheet/Pay");
     }},
     "wait, got kv.removeads, thanks, 150 in peace"},
    {"ApprovedWhileTheGameIsClosed",
     {[](Visit& v) {
        v.Buy(kCoins, "pending");
        v.Decide(TransactionState::Paid, 0);
      },
      kNothing, kNothing},
     "wait, 150 | got new.kv.coins.tiny, 650 | 650"},
    {"ApprovedAfterARestart",
     {[](Visit& v) { v.Buy(kCoins, "pending"); }, [](Visit& v) { v.Decide(TransactionState::Paid); }, kNothing},
     "wait, 150 | got new.kv.coins.tiny, 650 | 650"},
    {"ApprovedForAnotherAccount",
     {[](Visit& v) {
       const auto first = AuthorizationManager::CustomID();
       v.Buy(kCoins, "pending");
       v.LogInAs("a guest");
       v.Decide(TransactionState::Paid);
       v.LogInAs(first);
     }},
     "wait, 150, got new.kv.coins.tiny, 650, 150"},
    {"PaidDuringAnOutage",
     {[](Visit& v) {
       services::LocalBackend().SetFaults({{.fault = services::BackendFault::Unreachable, .times = 50}});
       v.Buy(kCoins, "accept");
       RunFor(15);
       v.Look();
       services::LocalBackend().SetFaults({});
       RunFor(31);
     }},
     "wait, 150, got new.kv.coins.tiny, 650"},
    {"PaidWhenTheAnswerIsLostAndTheGameCloses",
     {[](Visit& v) {
        services::LocalBackend().SetFaults({{.fault = services::BackendFault::ReplyLost}});
        v.Buy(kCoins, "accept");
        RunFor(15);
      },
      kNothing, kNothing},
     "wait, 150 | got new.kv.coins.tiny, 650 | 650"},
};
INSTANTIATE_TEST_SUITE_P(, Purchases, testing::ValuesIn(kCases), [](auto& one) { return one.param.name; });
}
