#pragma once
#include <map>

#include "tools/online_seat.hpp"

namespace cribbage {
// From when on something happens.
ENUMERATION(OnlineMoment, Founded, Met, CountingDown, Started, LastCards, LastCount, Decided, Ended, Rematching,
            CountingDownAgain, StartedAgain)

class OnlineWeather;
// What an evening is like.
struct OnlineCourse {
  const char* name;
  void (*plan)(OnlineWeather& weather);
  int games = 1;
  double guestComes = 0;  // so many seconds after the host
};
const std::vector<OnlineCourse>& OnlineCourses();

// What goes wrong while two people play: planned from a seed, or sprung by what the relay says.
class OnlineWeather {
 public:
  OnlineWeather(const OnlineCourse& course, uint64_t seed, OnlineHouse& house, OnlineSeat& host, OnlineSeat& guest);
  void Reach(OnlineMoment moment, double now);  // counts once
  void Soon(double seconds, std::function<void()> what) { due.emplace(now + seconds, std::move(what)); }
  void Work(double now);
  void ClearUp();  // all is well from now on

  // For the courses.
  void At(OnlineMoment moment, double seconds, std::function<void()> what);
  void Trouble(OnlineMoment moment, double from, double seconds, OnlineSeat& seat);  // of any kind
  void Trouble(OnlineMoment moment, double from, double seconds, OnlineSeat& seat, OnlineTrouble kind);
  void Spring(int count);  // by whatever the relay says about coming and going
  void LoseDeck();
  void ReplaceRelay();
  OnlineSeat& Either() { return luck.Range(0, 2) ? host : guest; }
  OnlineSeat& Other(const OnlineSeat& seat) const { return &seat == &host ? guest : host; }
  // The relay has forgotten his game, or the other one never heard that it began.
  bool CountsForNobody(const OnlineSeat& seat) const {
    return isForgotten || Other(seat).report.games < seat.report.games;
  }
  double Length();
  Random luck;
  OnlineHouse& house;
  OnlineSeat &host, &guest;
  bool isCalm = false;       // nothing is planned
  bool isForgotten = false;  // the relay knows the game no more

 private:
  OnlineTrouble AnyKind();
  void Now(double seconds, OnlineSeat& seat, OnlineTrouble kind);
  std::map<OnlineMoment, std::multimap<double, std::function<void()>>> planned;
  std::multimap<double, std::function<void()>> due;
  std::set<OnlineMoment> reached;
  double now = 0;
};
}
