#include "services/backend/mail.hpp"

#include "engine/time.hpp"
#include "services/backend/letters.hpp"

namespace services {
BackendReply Failure(BackendCode code, const char* why) { return {.result = {}, .error = BackendError{code, why}}; }

Mail::Mail(std::unique_ptr<BackendWire> wire, std::shared_ptr<Acquaintance> elsewhere)
    : wire(std::move(wire)),
      elsewhere(std::move(elsewhere)),
      service(this->elsewhere ? this->elsewhere->Facts() : ServiceFacts{.isTrial = true}) {}

void Mail::Send(Errand errand) {
  if (!elsewhere) return Hand(std::move(errand));
  waiting.push_back(std::move(errand));
  if (std::exchange(isBusy, true)) return;
  // What is asked for in the same moment makes one journey.
  engine::PostToMain([this, there = std::weak_ptr(life)] {
    if (!there.expired()) Deliver();
  });
}

// The desk on this machine loses nothing and keeps the order: there is no journey to save, and nobody to wait for.
void Mail::Hand(Errand errand) {
  const auto letter = Written(Letter{.requests = {errand.request}});
  const double now = engine::TheClock().Real();
  wire->Send(letter, [=, this, errand = std::move(errand), there = std::weak_ptr(life)](const auto& text, bool) {
    if (there.expired()) return;
    const auto answers = text ? ReadAnswers(*text) : std::nullopt;
    if (answers) GoBy(answers->service, now);
    errand.answer(answers ? answers->replies.at(0) : Failure(BackendCode::ServiceUnavailable, "Service Unavailable"));
  });
}

void Mail::Deliver() {
  const auto isOver = [](const Errand& errand) { return !errand.isWanted(); };
  std::erase_if(sent, isOver);
  std::erase_if(waiting, isOver);
  if (sent.empty()) {
    const auto end = waiting.begin() + long(std::min(waiting.size(), kMostRequests));
    std::move(waiting.begin(), end, std::back_inserter(sent));
    waiting.erase(waiting.begin(), end);
  }
  isBusy = !sent.empty();
  if (!isBusy) return;
  Letter letter;
  const bool onlyAsks = elsewhere->MustAsk();
  if (!onlyAsks) letter.accounts = elsewhere->Facts().accounts;
  for (auto& errand : sent)
    if (!onlyAsks) letter.requests.push_back(elsewhere->ForThere(errand.request));
  const double now = engine::TheClock().Real();
  wire->Send(Written(letter), [=, this, there = std::weak_ptr(life)](const auto& text, bool reached) {
    if (!there.expired()) Receive(text, reached, onlyAsks, now);
  });
}

void Mail::AnswerAll(BackendCode code, const char* why) {
  for (auto& errand : std::exchange(sent, {})) errand.answer(Failure(code, why));
}
void Mail::Receive(const std::optional<std::string>& text, bool reached, bool onlyAsked, double when) {
  if (!text && (!reached || hasAnswered)) return Lose(reached && !onlyAsked);
  const auto answers = text ? ReadAnswers(*text) : std::nullopt;
  const bool isHis = answers && elsewhere->Hear(answers->service);
  if (isHis) hasAnswered = true, GoBy(answers->service, when);
  if (isHis && onlyAsked) return Deliver();
  if (!isHis || answers->replies.size() != sent.size())
    AnswerAll(BackendCode::ServiceUnavailable, "Service Unavailable");  // a hotel's login page, for example
  for (size_t i = 0; auto& errand : std::exchange(sent, {})) {
    if (!answers->replies[i].error) elsewhere->KnowsPlayer();
    errand.answer(answers->replies[i++]);
  }
  Deliver();
}

// What somebody may have got goes again until it is answered; the rest hears at once that nobody is there.
void Mail::Lose(bool reached) {
  for (auto& errand : sent) errand.wasSent |= reached;
  auto all = std::exchange(sent, {});
  if (!reached) std::ranges::move(std::exchange(waiting, {}), std::back_inserter(all));
  for (auto& errand : all)
    if (errand.wasSent)
      sent.push_back(std::move(errand));
    else
      errand.answer(Failure(BackendCode::ConnectionError, "Cannot connect to destination host"));
  DeliverLater().Forget();
}
engine::Task<> Mail::DeliverLater() {
  if (!sent.empty()) co_await engine::RealSeconds(.5);
  Deliver();
}

// The answer says when it was written: somewhere between asking and now.
void Mail::GoBy(const ServiceFacts& heard, double when) {
  using std::chrono::milliseconds;
  service = heard;
  auto& clock = engine::TheClock();
  constexpr milliseconds kEnough(2000);
  const milliseconds trip(int64_t((clock.Real() - when) * 1000));
  const auto behind = milliseconds(heard.now) - clock.UtcNow().time_since_epoch();
  if (behind >= kEnough || behind <= -kEnough - trip) clock.SetAhead(clock.Ahead() + behind);
}
}
