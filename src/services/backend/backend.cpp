#include "services/backend/backend.hpp"

#include <csignal>
#include <deque>
#include <mutex>
#include <random>

#include "base/log.hpp"
#include "engine/files.hpp"
#include "services/backend/content.hpp"
#include "services/backend/identities.hpp"
#include "services/backend/script.hpp"

namespace services {
static constexpr auto kLedger = {
    "CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, created TEXT, name TEXT)",
    "CREATE TABLE IF NOT EXISTS identities (kind TEXT, value TEXT, player TEXT, PRIMARY KEY (kind, value))",
    "CREATE TABLE IF NOT EXISTS sessions (ticket TEXT PRIMARY KEY, player TEXT)",
    "CREATE TABLE IF NOT EXISTS data (player TEXT, key TEXT, value TEXT, updated TEXT, writer INTEGER, "
    "PRIMARY KEY (player, key))",
    "CREATE TABLE IF NOT EXISTS statistics (player TEXT, name TEXT, value INTEGER, PRIMARY KEY (player, name))",
    "CREATE TABLE IF NOT EXISTS currencies (player TEXT, code TEXT, balance INTEGER, PRIMARY KEY (player, code))",
    "CREATE TABLE IF NOT EXISTS items (id TEXT PRIMARY KEY, player TEXT, item TEXT, catalog TEXT, uses INTEGER, "
    "since TEXT, currency TEXT, price INTEGER, custom TEXT)",
    "CREATE INDEX IF NOT EXISTS itemsOfPlayer ON items (player)",
    "CREATE TABLE IF NOT EXISTS tags (player TEXT, tag TEXT, PRIMARY KEY (player, tag))",
    "CREATE TABLE IF NOT EXISTS events (player TEXT, name TEXT, body TEXT, time TEXT)",
    "CREATE TABLE IF NOT EXISTS orders (id TEXT PRIMARY KEY, player TEXT, state TEXT)",
    "CREATE TABLE IF NOT EXISTS clock (id INTEGER PRIMARY KEY, ahead INTEGER)",
    "CREATE TABLE IF NOT EXISTS answers (sender TEXT, number TEXT, answer TEXT, PRIMARY KEY (sender, number))"};

// What comes back, by whichever attempt.
struct Backend::Answer {
  std::optional<BackendReply> reply;
  double due = 0;
  void Take(BackendReply came, double when = 0) {
    if (!reply || when < due) reply = std::move(came), due = when;
  }
  bool Arrived() const { return reply && engine::TheClock().Real() >= due; }
};

static std::unique_ptr<engine::Database> OpenLedger(const std::filesystem::path& file) {
  std::filesystem::create_directories(file.parent_path());
  auto database = std::make_unique<engine::Database>(file);
  engine::Transaction all(*database);
  for (auto* table : kLedger) database->Run(table);
  all.Commit();
  return database;
}
static BackendData Served(const std::filesystem::path& own) {
  auto data = BackendData::Shipped();
  const auto text = engine::ReadFile(own);
  const auto values = text ? ParseJson(*text) : std::nullopt;
  if (values) data.Override(*values);
  if (text && !values) LogError("{} is no JSON", own.string());
  return data;
}

// Requests are answered one after the other. While its file can't be reached the service is unavailable, as one far
// away would be; a new account in its place would cost players theirs.
struct Backend::Desk {
  explicit Desk(const std::filesystem::path& folder)
      : file(folder / "backend.db"), data(Served(folder / "backend.json")) {}
  BackendReply Reply(const BackendRequest& request, engine::Utc now);
  Json Work(const BackendRequest& request, engine::Utc now);
  void Remember(const std::string& sender, const std::string& number, const Json& answer);
  std::string PlayerOf(const std::string& ticket);
  engine::Database& Database() {
    if (!database) database = OpenLedger(file);
    return *database;
  }
  void Mend(const engine::DatabaseError& error);
  int64_t One(const char* question) {
    auto answer = Database().Prepare(question);
    return answer.Step() ? answer.Integer(0) : 0;
  }
  int64_t Changes() { return One("SELECT total_changes()"); }
  // Another process may have moved the clock; `now` is the system's own.
  Ledger Open(engine::Utc now) {
    ahead = One("SELECT ahead FROM clock");
    return {Database(), data, random, now + std::chrono::milliseconds(ahead)};
  }

  static void Enqueue(const std::shared_ptr<Desk>& desk, std::function<void()> job);
  std::function<void()> Next();
  std::mutex queueing, working;
  std::deque<std::function<void()>> queue;
  bool busy = false;

  std::atomic<int64_t> ahead = 0;
  const std::filesystem::path file;
  std::unique_ptr<engine::Database> database;
  const BackendData data;
  Random random{uint64_t(std::random_device()()) << 32 | std::random_device()()};  // the game's own deals the cards
};

std::string Backend::Desk::PlayerOf(const std::string& ticket) {
  auto row = Database().Prepare("SELECT player FROM sessions WHERE ticket = ?");
  return row.Bind(ticket).Step() ? row.Text(0) : "";
}

// For ever would be too long: no device sends a request again after so many others.
void Backend::Desk::Remember(const std::string& sender, const std::string& number, const Json& answer) {
  Database().Run("INSERT INTO answers VALUES (?, ?, ?)", sender, number, answer.dump());
  if (random.Range(0, 100) == 0)
    Database().Run(
        "DELETE FROM answers WHERE rowid IN (SELECT rowid FROM answers WHERE sender = ? ORDER BY rowid DESC LIMIT -1 "
        "OFFSET 2000)",
        sender);
}

// All or nothing. What changed something is answered once: its number gets the same answer ever after.
Json Backend::Desk::Work(const BackendRequest& request, engine::Utc now) {
  engine::Transaction all(Database());
  auto ledger = Open(now);
  const auto login = FindLogin(request.operation);
  const auto player = login ? "" : PlayerOf(request.ticket);
  if (!login && player.empty()) Refuse(BackendCode::InvalidTicket, "Not logged in to playfab");

  const auto sender = login ? request.operation + request.arguments.dump() : player;
  auto known = ledger.database.Prepare("SELECT answer FROM answers WHERE sender = ? AND number = ?");
  if (known.Bind(sender, request.number).Step()) return Json::parse(known.Text(0));

  const auto before = Changes();
  const auto operation = login ? nullptr : FindOperation(request.operation);
  if (!login && !operation) Refuse(BackendCode::InvalidParams, "There is no operation " + request.operation);
  Account account(ledger, player);
  Json result = login ? login(ledger, request.arguments) : operation(account, request.arguments);
  if (Changes() != before) Remember(sender, request.number, result);
  all.Commit();
  return result;
}

BackendReply Backend::Desk::Reply(const BackendRequest& request, engine::Utc now) {
  std::lock_guard lock(working);
  BackendError error;
  try {
    return {.result = Work(request, now), .error = {}};
  } catch (const BackendError& refused) {
    error = refused;
  } catch (const Json::exception& wrong) {
    error = {BackendCode::InvalidParams, wrong.what()};
  } catch (const engine::DatabaseError& failed) {
    LogError("the back end could not answer {}: {}", request.operation, failed.what());
    Mend(failed);
    return {.result = {}, .error = BackendError{BackendCode::ServiceUnavailable, failed.what()}};
  }
  // A script that refuses was still run: its caller gets an answer that says so.
  if (request.operation != "ExecuteCloudScript" || error.code == BackendCode::InvalidTicket)
    return {.result = {}, .error = error};
  return {.result = {{"FunctionName", request.arguments.value("FunctionName", Json())},
                     {"Logs", Json::array()},
                     {"Error", {{"Error", Name(error.code)}, {"Message", error.message}, {"StackTrace", ""}}}},
          .error = {}};
}

void Backend::Desk::Mend(const engine::DatabaseError& error) {
  if (!error.IsDamage()) return;
  LogError("the back end has forgotten its players; what is left of them stands in {}.damaged", file.string());
  database.reset();
  engine::SetDatabaseAside(file);
}

void Backend::Desk::Enqueue(const std::shared_ptr<Desk>& desk, std::function<void()> job) {
  std::lock_guard lock(desk->queueing);
  desk->queue.push_back(std::move(job));
  if (std::exchange(desk->busy, true)) return;
  engine::RunOnWorker([desk] {
    while (auto next = desk->Next()) next();
  });
}
std::function<void()> Backend::Desk::Next() {
  std::lock_guard lock(queueing);
  if (!(busy = !queue.empty())) return {};
  auto next = std::move(queue.front());
  queue.pop_front();
  return next;
}

Backend::Backend(const std::filesystem::path& folder) : desk(std::make_shared<Desk>(folder)) {
  Guarded("opening the back end", [&] { MoveClock({}); });
}
Backend::~Backend() { StopEverything(); }

std::string Backend::PlayerOf(const std::string& ticket) {
  std::lock_guard lock(desk->working);
  return desk->PlayerOf(ticket);
}
static engine::Utc SystemNow() { return engine::TheClock().UtcNow() - engine::TheClock().Ahead(); }
void Backend::Administer(const std::function<void(Ledger&)>& change) {
  std::lock_guard lock(desk->working);
  engine::Transaction all(desk->Database());
  auto ledger = desk->Open(SystemNow());
  change(ledger);
  all.Commit();
}
void Backend::MoveClock(std::chrono::milliseconds by) {
  Administer([&](Ledger& ledger) {
    desk->ahead += by.count();
    if (by.count()) ledger.database.Run("INSERT OR REPLACE INTO clock VALUES (1, ?)", desk->ahead.load());
  });
  engine::TheClock().SetAhead(std::chrono::milliseconds(desk->ahead));
}

static bool Same(const std::string& a, const std::string& b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return (x | 32) == (y | 32); });
}
FaultyCall FaultyCall::Parse(const std::string& text) {
  const auto colon = text.find(':');
  const auto name = colon == text.npos ? text : text.substr(colon + 1);
  for (auto& [known, value] : NamesOf(BackendFault()).Members())
    if (Same(known, name)) return {BackendFault(value), colon == text.npos ? "" : text.substr(0, colon)};
  throw std::invalid_argument(fmt::format("'{}' is no fault of the back end", name));
}
std::optional<BackendFault> Backend::FaultOf(const std::string& call) {
  for (auto& faulty : faults) {
    if ((!faulty.call.empty() && faulty.call != call) || faulty.times == 0) continue;
    if (faulty.after > 0) {
      --faulty.after;
      continue;
    }
    if (faulty.times > 0) --faulty.times;
    return faulty.fault;
  }
  return {};
}

static BackendReply Failure(BackendCode code, const char* why) {
  return {.result = {}, .error = BackendError{code, why}};
}

void Backend::Send(const BackendRequest& request, const std::shared_ptr<Answer>& answer) {
  const bool script = request.operation == "ExecuteCloudScript";
  const auto call = script ? request.arguments.value("FunctionName", "") : request.operation;
  called.Raise(call);
  const auto fault = FaultOf(call);
  if (fault == BackendFault::Unreachable)
    return answer->Take(Failure(BackendCode::ConnectionError, "Cannot connect to destination host"));
  if (fault == BackendFault::Refusing)
    return answer->Take(Failure(BackendCode::ServiceUnavailable, "Service Unavailable"));
  if (fault == BackendFault::Silent) return;
  if (fault == BackendFault::KilledBefore) std::raise(SIGKILL);

  const double due = fault == BackendFault::Slow ? engine::TheClock().Real() + 4 : 0;
  const auto work = [desk = desk, request, fault, now = SystemNow()] {
    auto reply = desk->Reply(request, now);
    if (fault == BackendFault::KilledAfter) std::raise(SIGKILL);
    if (fault == BackendFault::Nonsense) reply = {.result = "<html>Bad Gateway</html>", .error = {}};
    return reply;
  };
  const auto arrive = [desk = desk, answer, due, lost = fault == BackendFault::ReplyLost](BackendReply reply) {
    engine::TheClock().SetAhead(std::chrono::milliseconds(desk->ahead));
    if (!lost) answer->Take(std::move(reply), due);
  };
  if (!threaded) return arrive(work());
  Desk::Enqueue(desk, [work, arrive] { engine::PostToMain([arrive, reply = work()] { arrive(reply); }); });
}

engine::Task<> Backend::Ask(BackendRequest request, Handler handler) {
  constexpr double again = 2.5;
  const auto now = [] { return engine::TheClock().Real(); };
  const auto answer = std::make_shared<Answer>();
  const double end = now() + request.patience;
  if (!request.arguments.is_object()) request.arguments = Json::object();
  if (request.operation == "GetContentDownloadUrl") request.arguments[kContentAddress] = LocalContent().Address();
  while (!answer->Arrived() && now() < end) {
    Send(request, answer);
    co_await engine::NextFrame();
    co_await engine::Until([&, until = std::min(end, now() + again)] { return answer->Arrived() || now() >= until; });
  }
  if (!handler) co_return;
  handler(answer->Arrived() ? *answer->reply : Failure(BackendCode::ConnectionError, "Request timeout"));
}
void Backend::Call(BackendRequest request, Handler handler) { Ask(std::move(request), std::move(handler)).Forget(); }

static std::unique_ptr<Backend>& Opened() {
  static auto& backend = *new std::unique_ptr<Backend>;
  return backend;
}
void OpenLocalBackend(const std::filesystem::path& folder) {
  Opened().reset();
  Backend::atStart.folder = folder;
}
Backend& LocalBackend() {
  if (Opened()) return *Opened();
  auto& start = Backend::atStart;
  Opened() = std::make_unique<Backend>(start.folder.empty() ? engine::DataFolder() : start.folder);
  Opened()->SetFaults(start.faults);
  if (const auto ahead = std::exchange(start.ahead, {}); ahead.count()) Opened()->MoveClock(ahead);
  return *Opened();
}
}
