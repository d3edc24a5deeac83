#include "tools/prove_online.hpp"

#include "engine/childrun.hpp"
#include "tools/command.hpp"
#include "tools/online_judge.hpp"

namespace cribbage {
namespace {
// The games of two players at one table, beat by beat.
class OnlineEvening {
 public:
  OnlineEvening(const OnlineCourse& course, uint64_t seed)
      : course(course), luck(seed), mode(MultiplayerGameMode(luck.Range(0, 3))), seed(seed) {}

  std::string Play() {  // what was wrong, or nothing
    host.Order("create");
    while (host.report.place == OnlinePlace::Outside) Step();
    weather.Reach(OnlineMoment::Founded, now);
    for (const double from = now; now - from < course.guestComes;) Step();
    guest.Order("join");
    std::string wrong;
    while (wrong.empty() && !judge.IsOver()) {
      Step();
      TellWeather();
      Invite(host), Invite(guest);
      wrong = judge.Look(now);
    }
    if (!wrong.empty()) Explain();
    return wrong;
  }
  std::string Summary() const {
    const auto end = [](const OnlineSeat& seat) { return seat.Lives() ? Name(seat.report.result) : "killed"; };
    return fmt::format("{} from {}, {} and {} after {:.0f} s", course.name, Name(mode), end(host), end(guest), now);
  }
  std::string Story() const {
    return fmt::format("  host: {}\n  guest: {}\n", fmt::join(host.story, ", "), fmt::join(guest.story, ", "));
  }

  void LetHostTest() {
    for (double second = 4; second < 600; second += 1.7)
      weather.At(OnlineMoment::Met, second, [this] { host.Order("test"); });
  }
  void DrawPictures(const std::string& folder) {
    for (int second = 2; second < 600; second += 4)
      for (auto* seat : {&host, &guest})
        weather.At(OnlineMoment::Met, second,
                   [=] { seat->Order(fmt::format("picture {}/{:03}-{}.png", folder, second, seat->name)); });
  }

 private:
  void Step() {
    weather.Work(now);
    for (auto* seat : {&host, &guest}) seat->Listen(now);
    for (auto* seat : {&host, &guest}) seat->Carry();
    if (house.works) house.relay->DropSilent(now);
    for (auto* seat : {&host, &guest}) seat->Answer();
    now += tools::Conducted::kBeat;
  }
  void TellWeather() {
    const auto reach = [this](bool isNow, OnlineMoment moment) {
      if (isNow) weather.Reach(moment, now);
    };
    const auto &ours = host.report, &theirs = guest.report;
    reach(theirs.place == OnlinePlace::Lobby, OnlineMoment::Met);
    reach(ours.games == 1, OnlineMoment::Started);
    reach(std::max(ours.highest, theirs.highest) >= lastCards, OnlineMoment::LastCards);
    reach(ours.place == OnlinePlace::EndPanel && theirs.place == ours.place, OnlineMoment::Ended);
    reach(ours.games == 2, OnlineMoment::StartedAgain);
  }
  // Each decides at a moment of his own; now and then one has had enough.
  void Invite(OnlineSeat& seat) {
    if (seat.report.place != OnlinePlace::EndPanel || seat.report.games == course.games) return;
    if (!invited.insert(&seat).second) return;
    const bool leaves = !weather.isCalm && luck.Range(0, 8) == 0;
    weather.Soon(luck.Range(0., 8.), [=, &seat] { seat.Order(leaves ? "press Ways/Continue" : "press Ways/Rematch"); });
  }
  void Explain() {
    for (auto* seat : {&host, &guest}) seat->Order("explain");
    for (int i = 0; i < 10; ++i) Step();
  }

  const OnlineCourse& course;
  Random luck;
  const MultiplayerGameMode mode;
  const uint64_t seed;
  const int thinks = luck.Range(0, 3) ? 0 : 40, lastCards = 121 - luck.Range(1, 14);
  OnlineHouse house;
  OnlineSeat host{"host", house, {mode, seed, thinks}}, guest{"guest", house, {mode, seed + 1, thinks}};
  OnlineWeather weather{course, seed, house, host, guest};
  OnlineJudge judge{weather, course.games};
  std::set<const OnlineSeat*> invited;
  double now = 0;
};
}
}

namespace tools {
using cribbage::OnlineCourse, cribbage::OnlineEvening;

static bool PlayEvening(const OnlineProof& proof, long number, const OnlineCourse& course) {
  OnlineEvening evening(course, proof.seed * 1000003 + uint64_t(number) * 10);
  if (!proof.pictures.empty()) evening.DrawPictures(proof.pictures);
  if (proof.hostTests) evening.LetHostTest();
  std::string wrong;
  try {
    wrong = evening.Play();
  } catch (const std::exception& error) {
    wrong = error.what();
  }
  fmt::print("game {}: {}{}\n{}", number, evening.Summary(), wrong.empty() ? "" : "; BUT " + wrong,
             wrong.empty() ? "" : evening.Story());
  std::fflush(stdout);
  return wrong.empty();
}
bool ProveOnline(const OnlineProof& proof) {
  auto courses = cribbage::OnlineWeather::Courses();
  if (!proof.course.empty()) std::erase_if(courses, [&](auto& course) { return course.name != proof.course; });
  if (courses.empty()) throw UsageError("No such trouble");
  std::vector<std::unique_ptr<engine::ChildRun>> running;
  for (long job = 0; job < proof.jobs; ++job)
    running.push_back(std::make_unique<engine::ChildRun>([&, job] {
      long faults = 0;
      for (long number = proof.first + job; number < proof.first + proof.games; number += proof.jobs)
        faults += !PlayEvening(proof, number, courses[size_t(number - 1) % courses.size()]);
      return std::string(faults ? "wrong" : "");
    }));
  bool isRight = true;
  for (auto& job : running) isRight &= job->Result().empty();
  return isRight;
}
}
