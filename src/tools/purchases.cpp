#include <sys/time.h>

#include <csignal>
#include <thread>

#include "app/AppController.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/log.hpp"
#include "base/random.hpp"
#include "base/temporary_folder.hpp"
#include "engine/childrun.hpp"
#include "engine/files.hpp"
#include "engine/robot.hpp"
#include "engine/screen.hpp"
#include "engine/time.hpp"
#include "engine/world.hpp"
#include "services/backend/account.hpp"
#include "services/backend/backend.hpp"
#include "services/store/local_store.hpp"
#include "services/store/store_ledger.hpp"
#include "start/StartOptions.hpp"
#include "store/ui/StoreItemButtonBase.hpp"
#include "tools/command.hpp"

// What was bought for money on this machine; and a customer who buys whatever happens.
namespace cribbage {
namespace {
using services::TransactionState;
constexpr const char* kGoods[] = {"golden.hand",         "powerup.undo",     "powerup.pointDoubler",
                                  "powerup.discardHint", "powerup.moveHint", "kv.removeads"};
using Holdings = std::map<std::string, int64_t>;

class Customer {
 public:
  Customer(const std::string& data, uint64_t seed) {
    engine::TheScreen().Resize(2400, 1080);
    StartOptions({"--data", data, "--seed", std::to_string(seed)}).Apply();
    engine::TheWorld().Load("Loading").Forget();
  }
  // The network needs real time.
  void Wait(double seconds) {
    for (; seconds > 0; seconds -= .1) robot.Wait(.1), std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  void GoToLobby() {
    while (AppController::State() != ApplicationState::MainMenu || !PlayFabManager::IsLoggedIn()) {
      PressOneOf({"PlayAsGuest", "Entries/MainMenu", "MenuButton", "OptOutButton"});
      Wait(.2);
    }
  }
  void Shop(double seconds) {
    static constexpr const char* answers[] = {"accept", "accept", "accept", "cancel", "pending", "fail"};
    for (const double end = engine::TheClock().Real() + seconds; engine::TheClock().Real() < end; Wait(.3)) {
      services::LocalStore::Answer(answers[Rng().Range(0, int(std::size(answers)))]);
      std::vector<engine::Object*> cards;
      for (auto* object : robot.Reachable())
        if (object->name == "Buy" && object->GetInParents<StoreItemButtonBase>()) cards.push_back(object);
      if (cards.size() != std::exchange(seen, cards.size())) continue;  // the small ones stand first
      if (robot.CanReach("MoreSign") && Rng().Range(0, 3) == 0)
        robot.Press("MoreSign");
      else if (!cards.empty() && Rng().Range(0, 6) > 0)
        robot.Press(*cards[size_t(Rng().Range(0, int(cards.size())))]);
      else
        PressOneOf({"ErrorDialog/Close", "InfoDialogNew/PrimaryBtn", "PurchaseSuccessDialog/Done", "Coins", "Close",
                    "CloseButton", "Collect", "Done"});
    }
  }

 private:
  void PressOneOf(std::initializer_list<const char*> buttons) {
    for (auto* button : buttons)
      if (robot.CanReach(button)) return robot.Press(button);
  }
  engine::Robot robot;
  size_t seen = 0;
};

// What the account has of all that is sold for money.
Holdings Held() {
  Holdings held;
  services::LocalBackend().Administer([&](services::Ledger& ledger) {
    const services::Account player(ledger, PlayFabManager::PlayFabId());
    held["coins"] = player.Balance("CN");
    for (auto* item : kGoods) held[item] = player.Uses(item);
    held["dollars"] = player.Statistic("PlayerTotalDollarsSpent");
  });
  return held;
}
// And what it should have: that, and what the store's list says is paid.
Holdings WithPaid(Holdings held, const std::string& data) {
  std::map<std::string, bool> isOwned;
  for (auto& record : services::StoreLedger(data).All()) {
    if (record.state != TransactionState::Paid && record.state != TransactionState::Confirmed) continue;
    const auto& item = *services::BackendData::Shipped().CatalogItem(record.product);
    held["coins"] +=
        services::Member(services::Member(item, "brings"), "CN").is_number() ? item["brings"]["CN"].get<int64_t>() : 0;
    if (item.contains("contains"))
      for (auto& [part, count] : item["contains"].items()) held[part] += count.get<int64_t>();
    if (!item.contains("uses")) held[record.product] = -1;  // without end
    held["dollars"] += (item["VirtualCurrencyPrices"]["RM"].get<int64_t>() + 99) / 100;
  }
  return held;
}
std::string Text(const Holdings& held) {
  std::string text;
  for (auto& [what, count] : held) text += fmt::format("{} {}, ", what, count);
  return text;
}

services::FaultyCall SomeTrouble() {
  using services::BackendFault;
  const auto fault = BackendFault(Rng().Range(0, int(NamesOf(BackendFault()).Members().size())));
  return {.fault = fault,
          .call = Rng().Range(0, 3) ? "onStorePurchase" : "",
          .after = Rng().Range(0, 3),
          .times = Rng().Range(1, 4)};
}

// At any instruction, between any two writes.
void DieWithin(double seconds) {
  const auto microseconds = long(Rng().Range(.01, seconds) * 1e6);
  const itimerval once{.it_interval = {}, .it_value = {microseconds / 1'000'000, microseconds % 1'000'000}};
  std::signal(SIGALRM, SIG_DFL);
  setitimer(ITIMER_REAL, &once, nullptr);
}

int Prove(long visits, long seed) {
  const TemporaryFolder folder;
  // Who spends sees no ads, and could never buy them off.
  engine::WriteFile(folder.path / "backend.json",
                    R"({"titleData": {"configuration": {"settings": {"DisableAdsSpendThreshold": 1000000}}}})");
  const auto visit = [&](long number, const std::function<std::string(Customer&)>& run) {
    return engine::ChildRun([&] {
             Customer customer(folder.path, uint64_t(seed * 1000 + number));
             customer.GoToLobby();
             return run(customer);
           })
        .Result();
  };
  Holdings first;
  FromText(visit(0, [](Customer& customer) { return customer.Wait(5), ToText(Held()); }), first);
  int kills = 0;
  for (long i = 1; i <= visits; ++i) try {
      visit(i, [](Customer& customer) {
        services::LocalBackend().SetFaults({SomeTrouble()});
        if (Rng().Range(0, 2) == 0) DieWithin(1.5);
        customer.Shop(Rng().Range(5., 60.));
        return std::string();
      });
    } catch (const std::exception&) {
      ++kills;
    }
  for (auto& record : services::StoreLedger(folder.path).All())
    if (record.state == TransactionState::Pending)
      services::StoreLedger(folder.path).Move(record.id, TransactionState::Pending, TransactionState::Paid);
  Holdings last;
  FromText(visit(visits + 1, [](Customer& customer) { return customer.Wait(60), ToText(Held()); }), last);
  const auto due = WithPaid(first, folder.path);
  Holdings paid;
  long open = 0;
  for (auto& record : services::StoreLedger(folder.path).All()) {
    if (record.state == TransactionState::Confirmed) ++paid[record.product];
    if (record.state == TransactionState::Paid) ++open;
  }
  fmt::print("{} visits, {} killed, {} purchases not confirmed\npaid: {}\nheld: {}\n", visits, kills, open, Text(paid),
             Text(last));
  if (last == due && open == 0) return 0;
  fmt::print("BUT due: {}\n", Text(due));
  return 1;
}
}
}

COMMAND(purchases, "purchases [approve|refuse NUMBER] [--data FOLDER] | purchases prove [--visits N] [--seed S]",
        "what was bought for money; decides what is pending, also while the game runs; or a robot shops, is killed and "
        "cut off, and gets exactly what was paid") {
  using namespace cribbage;
  const long visits = arguments.Number("--visits", 40), seed = arguments.Number("--seed", 1);
  const std::string data = arguments.Option("--data", engine::DataFolder());
  if (arguments.Count() == 1 && arguments[0] == "prove") {
    Log::SetListener([](LogKind, const std::string&) {});
    return Prove(visits, seed);
  }
  services::StoreLedger ledger(data);
  const auto records = ledger.All();
  if (arguments.Count() == 2) {
    const size_t number = size_t(std::strtoul(arguments[1].c_str(), nullptr, 10));
    const bool approves = arguments[0] == "approve";
    if (number < 1 || number > records.size() || (!approves && arguments[0] != "refuse"))
      throw tools::UsageError("Which of them?");
    if (!ledger.Move(records[number - 1].id, TransactionState::Pending,
                     approves ? TransactionState::Paid : TransactionState::Refused))
      throw tools::InputError("It isn't pending");
  } else if (arguments.Count() != 0) {
    throw tools::UsageError("What?");
  }
  size_t number = 0;
  for (auto& record : ledger.All())
    fmt::print("{:3}  {}  {:24} {}\n", ++number, record.time, record.product, Name(record.state));
  return 0;
}
