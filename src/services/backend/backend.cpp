#include "services/backend/backend.hpp"

#include <csignal>

#include "base/log.hpp"
#include "engine/files.hpp"
#include "services/backend/content.hpp"
#include "services/backend/desk.hpp"
#include "services/backend/script.hpp"

namespace services {
// What comes back, by whichever attempt.
struct Backend::Answer {
  std::optional<BackendReply> reply;
  double due = 0;
  engine::Completion<> news;  // it has arrived, or the time for it is over
  void Take(BackendReply came, double when = 0) {
    if (!reply || when < due) reply = std::move(came), due = when;
    if (Arrived()) news.Set();
  }
  bool Arrived() const { return reply && engine::TheClock().Real() >= due; }
};

Backend::Backend(const std::filesystem::path& folder) : desk(std::make_shared<Desk>(folder)) {
  Guarded("opening the back end", [&] { MoveClock({}); });
}
Backend::~Backend() { StopEverything(); }

std::string Backend::PlayerOf(const std::string& ticket) {
  std::string player;
  Guarded("finding a player", [&] { player = desk->PlayerOf(ticket); });
  return player;
}
static engine::Utc SystemNow() { return engine::TheClock().UtcNow() - engine::TheClock().Ahead(); }
void Backend::Administer(const std::function<void(Ledger&)>& change) { desk->Administer(SystemNow(), change); }
void Backend::MoveClock(std::chrono::milliseconds by) {
  desk->MoveClock(SystemNow(), by);
  engine::TheClock().SetAhead(desk->Ahead());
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
  const auto& script = Member(request.arguments, "FunctionName");
  const auto call = script.is_string() ? script.get<std::string>() : request.operation;
  called.Raise(call);
  const auto fault = FaultOf(call);
  if (fault == BackendFault::Unreachable)
    return answer->Take(Failure(BackendCode::ConnectionError, "Cannot connect to destination host"));
  if (fault == BackendFault::Refusing)
    return answer->Take(Failure(BackendCode::ServiceUnavailable, "Service Unavailable"));
  if (fault == BackendFault::Silent) return;
  if (fault == BackendFault::KilledBefore) std::raise(SIGKILL);

  const double due = fault == BackendFault::Slow ? engine::TheClock().Real() + 4 : 0;
  const auto work = [request, fault, now = SystemNow()](Desk& at) {
    auto reply = at.Reply(request, now);
    if (fault == BackendFault::KilledAfter) std::raise(SIGKILL);
    if (fault == BackendFault::Nonsense) reply = {.result = "<html>Bad Gateway</html>", .error = {}};
    return reply;
  };
  const auto arrive = [answer, due, lost = fault == BackendFault::ReplyLost](Desk& at, BackendReply reply) {
    engine::TheClock().SetAhead(at.Ahead());
    if (!lost) answer->Take(std::move(reply), due);
  };
  if (!threaded) {
    arrive(*desk, work(*desk));
    return desk->KeepCopy();
  }
  Desk::Enqueue(desk, [work, arrive](const std::shared_ptr<Desk>& at) {
    engine::PostToMain([arrive, at, reply = work(*at)] { arrive(*at, reply); });
    at->KeepCopy();
  });
}

template <class A>
static engine::Task<> Watch(std::shared_ptr<A> answer, engine::Completion<> news, double until) {
  co_await engine::Until([=] { return answer->Arrived() || engine::TheClock().Real() >= until; });
  news.Set();
}
engine::Task<> Backend::Ask(BackendRequest request, Handler handler) {
  constexpr double again = 2.5;
  const auto now = [] { return engine::TheClock().Real(); };
  const auto answer = std::make_shared<Answer>();
  const double end = now() + request.patience;
  if (!request.arguments.is_object()) request.arguments = Json::object();
  if (request.operation == "GetContentDownloadUrl") request.arguments[kContentAddress] = LocalContent().Address();
  while (!answer->Arrived() && now() < end) {
    answer->news = {};
    Send(request, answer);
    if (!threaded || answer->Arrived()) co_await engine::NextFrame();  // else it comes between frames
    Watch(answer, answer->news, std::min(end, now() + again)).Forget();
    co_await answer->news.Get();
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
