#pragma once
#include "robot/TableRobot.hpp"

namespace cribbage {
// How a game with somebody elsewhere went, as one of both tells it.
struct OnlineEnd {
  std::string result;              // "won", "lost", "undecided" for a game that couldn't go on, or "none"
  std::string id, name, opponent;  // an opponent shows no more of himself than his name
  std::vector<int> scores;         // own first
  bool gaveUp = false;             // the loser, or he was away for too long
  int64_t before = 0, after = 0;   // coins
  void Fields(Archive& a);
  std::string Sentence() const;
};

// Somebody without a window, who logs in, meets whoever comes, plays one game, and goes home when his account knows all
// of it. Screens, lines and time are real.
class OnlineGuest {
 public:
  using Teller = std::function<void(const std::string& news)>;
  OnlineGuest(const std::vector<std::string>& startWords, double speed, Teller tell);
  void LogIn();
  // `room`: the number of a private table; "new" opens one; empty for whoever seeks an opponent, too.
  OnlineEnd Play(const std::string& start, const std::string& room);
  OnlineEnd Look();    // what he has, without a game
  static bool Owes();  // his account still has to hear of something

 private:
  void GoUntil(const std::function<bool()>& condition);
  bool Act();
  void Settle();  // until nothing is owed to the account any more
  void SitDown(const std::string& start, const std::string& room);
  Teller tell;
  base::Subscription pace;
  engine::Robot robot;
  TableRobot player{robot};
  std::string said;  // the last message that a dialog showed him
};
}
