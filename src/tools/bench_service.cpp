#include <mutex>
#include <thread>

#include "base/temporary_folder.hpp"
#include "tools/bench.hpp"
#include "tools/child.hpp"
#include "tools/command.hpp"
#include "tools/service_line.hpp"

namespace tools {
using Time = std::chrono::steady_clock;

struct ServiceFigures {
  std::vector<double> times;
  std::string trouble;  // the first one
  int troubles = 0;
};

// Each makes an account, plays a little with it, and comes back as somebody else.
static services::BackendRequest NextRequest(int step, const std::string& device, const std::string& ticket) {
  using base::Json;
  const auto script = [&](const char* name) -> services::BackendRequest {
    return {.operation = "ExecuteCloudScript",
            .arguments = {{"FunctionName", name}, {"FunctionParameter", Json::object()}},
            .ticket = ticket};
  };
  if (step == 0)
    return {.operation = "LoginWithCustomID", .arguments = {{"CustomId", device}, {"CreateAccount", true}}};
  if (step == 1) return script("onClientLogin2");
  if (step % 3 != 2) return script("onSyncClient");
  if (step % 2 == 1) return {.operation = "GetUserInventory", .ticket = ticket};
  return {.operation = "UpdatePlayerStatistics",
          .arguments = {{"Statistics", Json::array({{{"StatisticName", "Games"}, {"Value", 1}}})}},
          .ticket = ticket};
}

static ServiceFigures PlayUntil(Time::time_point end, uint16_t port, std::chrono::microseconds pause) {
  ServiceFigures figures;
  ServiceLine line(port);
  const auto accounts = services::ReadAnswers(line.Ask({}))->service.accounts;
  std::string device, ticket;
  auto next = Time::now();
  for (int call = 0; Time::now() < end; ++call) {
    std::this_thread::sleep_until(next += pause);
    const int step = call % 12;
    if (step == 0) device = base::NewGuid();
    const services::Letter letter{.accounts = accounts, .requests = {NextRequest(step, device, ticket)}};
    const auto asked = Time::now();
    const auto answer = line.Ask(letter);
    figures.times.push_back(std::chrono::duration<double, std::milli>(Time::now() - asked).count());
    constexpr std::string_view name = "\"SessionTicket\":\"";
    if (step == 0) ticket = answer.substr(answer.find(name) + name.size(), base::NewGuid().size());
    const bool isFine = answer.find("\"result\":{") != answer.npos && answer.find("\"error\"") == answer.npos;
    if (!isFine && ++figures.troubles == 1) figures.trouble = Written(letter) + " -> " + answer.substr(0, 200);
  }
  return figures;
}

static void BenchPlayers(const std::vector<uint16_t>& ports, int count, double seconds, int calls) {
  const auto end = Time::now() + std::chrono::microseconds(int64_t(seconds * 1e6));
  const auto pause = std::chrono::microseconds(calls ? 1'000'000 * count / calls : 0);
  ServiceFigures all;
  std::mutex adding;
  std::vector<std::jthread> players;
  for (int i = 0; i < count; ++i)
    players.emplace_back([&, port = ports[size_t(i) % ports.size()]] {
      ServiceFigures own;
      try {
        own = PlayUntil(end, port, pause);
      } catch (const std::exception& error) {
        own = {.times = {}, .trouble = error.what(), .troubles = 1};
      }
      std::lock_guard lock(adding);
      all.times.insert(all.times.end(), own.times.begin(), own.times.end());
      if (!std::exchange(all.troubles, all.troubles + own.troubles)) all.trouble = own.trouble;
    });
  players.clear();
  std::ranges::sort(all.times);
  const auto at = [&](double share) {
    return all.times.empty() ? 0 : all.times[size_t(share * double(all.times.size() - 1))];
  };
  fmt::print(
      "{:3} players at once: {:6.0f} calls a second, median {:5.1f} ms, 99 % {:5.1f} ms, the slowest {:4.0f} ms\n",
      count, double(all.times.size()) / seconds, at(.5), at(.99), at(1));
  if (all.troubles) fmt::print("    {} went wrong, such as {}\n", all.troubles, all.trouble);
}

void BenchService(std::vector<uint16_t> ports, const std::string& database, int players, double seconds, int calls) {
  const base::TemporaryFolder folder;
  std::unique_ptr<Child> own;
  if (ports.empty()) {
    ports = {8171};
    std::vector<std::string> words{"--data", folder.path, "--port", std::to_string(ports[0]), "--new-accounts-pause",
                                   "0"};
    if (!database.empty()) words.insert(words.end(), {"--database", database});
    own = std::make_unique<Child>(words, "accounts");
    if (!own->Line()) throw InputError("the service doesn't start");
  }
  for (const int count : players ? std::vector{players} : std::vector{1, 8, 64})
    BenchPlayers(ports, count, seconds, calls);
}
}
