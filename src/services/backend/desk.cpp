#include "services/backend/desk.hpp"

#include <random>

#include "base/log.hpp"
#include "engine/files.hpp"
#include "services/backend/identities.hpp"
#include "services/backend/script.hpp"

namespace services {
static BackendData Served(const std::filesystem::path& own) {
  auto data = BackendData::Shipped();
  const auto text = engine::ReadFile(own);
  const auto values = text ? ParseJson(*text) : std::nullopt;
  if (values) data.Override(*values);
  if (text && !values) LogError("{} is no JSON", own.string());
  return data;
}

static std::string PlayerWith(engine::Database& database, const std::string& ticket) {
  auto row = database.Prepare("SELECT player FROM sessions WHERE ticket = ?");
  return row.Bind(ticket).Step() ? row.Text(0) : "";
}

Desk::Desk(const std::filesystem::path& folder)
    : file(folder / "backend.db"),
      data(Served(folder / "backend.json")),
      random(uint64_t(std::random_device()()) << 32 | std::random_device()()) {}

engine::Database& Desk::Database() {
  if (!database) database = OpenLedger(file);
  return *database;
}
int64_t Desk::One(const char* question) {
  auto answer = Database().Prepare(question);
  return answer.Step() ? answer.Integer(0) : 0;
}
Ledger Desk::Open(engine::Utc now) {
  ahead = One("SELECT ahead FROM clock");  // another process may have moved it
  return {Database(), data, random, now + Ahead()};
}

std::string Desk::PlayerOf(const std::string& ticket) {
  std::lock_guard lock(working);
  return PlayerWith(Database(), ticket);
}
void Desk::Administer(engine::Utc now, const std::function<void(Ledger&)>& change) {
  std::lock_guard lock(working);
  engine::Transaction all(Database());
  auto ledger = Open(now);
  change(ledger);
  all.Commit();
}
void Desk::MoveClock(engine::Utc now, std::chrono::milliseconds by) {
  Administer(now, [&](Ledger& ledger) {
    if (by.count()) ledger.database.Run("INSERT OR REPLACE INTO clock VALUES (1, ?)", ahead += by.count());
  });
}

// What must arrive may come again after months; no device sends another request again after so many.
void Desk::Remember(const std::string& sender, const BackendRequest& request, const Json& answer) {
  Database().Run("INSERT INTO answers VALUES (?, ?, ?, ?)", sender, request.number, answer.dump(), request.mustArrive);
  if (random.Range(0, 100) == 0)
    Database().Run(
        "DELETE FROM answers WHERE rowid IN (SELECT rowid FROM answers WHERE sender = ? AND NOT lasting ORDER BY rowid "
        "DESC LIMIT -1 OFFSET 2000)",
        sender);
}

static constexpr auto kChanges = "SELECT total_changes()";
// All or nothing. What changed something is answered once: its number gets the same answer ever after.
Json Desk::Work(const BackendRequest& request, engine::Utc now) {
  engine::Transaction all(Database());
  auto ledger = Open(now);
  const auto login = FindLogin(request.operation);
  const auto player = login ? "" : PlayerWith(Database(), request.ticket);
  if (!login && player.empty()) Refuse(BackendCode::InvalidTicket, "Not logged in to playfab");

  const auto sender = login ? request.operation + request.arguments.dump() : player;
  auto known = ledger.database.Prepare("SELECT answer FROM answers WHERE sender = ? AND number = ?");
  if (known.Bind(sender, request.number).Step()) return Json::parse(known.Text(0));

  const auto before = One(kChanges);
  const auto operation = Operations().find(request.operation);
  if (!login && operation == Operations().end())
    Refuse(BackendCode::InvalidParams, "There is no operation " + request.operation);
  Account account(ledger, player);
  Json result = login ? login(ledger, request.arguments) : operation->second(account, request.arguments);
  if (One(kChanges) != before) Remember(sender, request, result);
  all.Commit();
  return result;
}

BackendReply Desk::Reply(const BackendRequest& request, engine::Utc now) {
  std::lock_guard lock(working);
  BackendError error;
  try {
    return {.result = Work(request, now), .error = {}};
  } catch (const BackendError& refused) {
    error = refused;
  } catch (const Json::exception& wrong) {
    error = {BackendCode::InvalidParams, wrong.what()};
  } catch (const std::exception& failed) {
    return Failed(request.operation, failed);
  }
  // A script that refuses was still run: its caller gets an answer that says so.
  if (request.operation != "ExecuteCloudScript" || error.code == BackendCode::InvalidTicket)
    return {.result = {}, .error = error};
  return {.result = {{"FunctionName", request.arguments.value("FunctionName", Json())},
                     {"Logs", Json::array()},
                     {"Error", {{"Error", Name(error.code)}, {"Message", error.message}, {"StackTrace", ""}}}},
          .error = {}};
}

BackendReply Desk::Failed(const std::string& operation, const std::exception& error) {
  std::string text = fmt::format("the back end could not answer {}: {}", operation, error.what());
  if (const auto* trouble = dynamic_cast<const engine::DatabaseError*>(&error); trouble && trouble->IsDamage()) {
    text += fmt::format("; it has forgotten its players, whose remains stand in {}.damaged", file.string());
    database.reset();
    engine::SetDatabaseAside(file);
  }
  engine::PostToMain([text = std::move(text)] { LogError("{}", text); });
  return {.result = {}, .error = BackendError{BackendCode::ServiceUnavailable, error.what()}};
}

void Desk::Enqueue(const std::shared_ptr<Desk>& desk, Job job) {
  std::lock_guard lock(desk->queueing);
  desk->queue.push_back(std::move(job));
  if (std::exchange(desk->busy, true)) return;
  engine::RunOnWorker([desk] {
    while (auto next = desk->Next()) next(desk);
  });
}
Desk::Job Desk::Next() {
  std::lock_guard lock(queueing);
  if (!(busy = !queue.empty())) return {};
  auto next = std::move(queue.front());
  queue.pop_front();
  return next;
}

}
