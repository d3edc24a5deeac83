#pragma once
#include "robot/Visitor.hpp"

namespace cribbage {
// A player who wants nothing but to play cards: every other screen that he meets has opened by itself.
class Evening {
 public:
  using Screens = std::vector<std::string>;
  struct Moment {
    size_t game;     // also on the way to the next one
    double time;     // since the start
    Screens opened;  // what each game has only the first time; none: back in the lobby
  };
  // `habits`: buttons that this player presses wherever he can.
  explicit Evening(const std::vector<std::string>& arguments, Screens habits = {});
  void PlayGames(size_t count);
  std::string Story() const;  // a line for each game: what has opened in it and after it, one after the other
  std::function<void(const Moment&)> sees = [](auto&) {};  // the screen stands still then

 private:
  bool Look();
  bool GoOn();
  void KeepLuck();
  void Tell(const Screens& opened) const;
  const Screens habits;
  Visitor somebody;
  engine::Robot& robot = somebody.robot;
  std::set<std::string> shown, known;  // at this moment; at any time
  std::vector<Screens> games{{}};
  size_t wanted = 0;  // after so many games he leaves the table
  long move = 0;      // of the running game
  uint64_t luck = 0;
  base::Subscription atFrameEnd;
};
}
