#pragma once
#include "robot/Visitor.hpp"

namespace cribbage {
struct Habits {
  std::vector<std::string> presses{};  // buttons, wherever he can
  std::string skill = "MediumPlus";    // he wins a little more than he loses
  int powerups = 0;                    // that he reaches for in a game
};
// A player who wants nothing but to play cards: every other screen that he meets has opened by itself.
class Evening {
 public:
  using Screens = std::vector<std::string>;
  struct Moment {
    size_t game;     // also on the way to the next one
    double time;     // since the start
    Screens opened;  // what each game has only the first time; none: back in the lobby
  };
  explicit Evening(const std::vector<std::string>& arguments, Habits habits = {}, double frame = 1 / 60.);
  void PlayGames(size_t count);
  void Linger(double seconds) { robot.Wait(seconds); }  // in the lobby, until late answers have come
  // A line for each game: what has opened in it and after it, one after the other.
  static std::string StoryOf(const std::vector<Screens>& games, size_t first = 1);
  std::string Story() const { return StoryOf(games); }
  const std::vector<Screens>& Games() const { return games; }
  size_t Arrived() const { return arrived; }               // so many of the first game's had opened before it
  int Unpaid() const { return unpaid; }                    // so often he was too poor for what he wanted
  std::function<void(const Moment&)> sees = [](auto&) {};  // the screen stands still then

 private:
  bool Look();
  bool GoOn();
  bool TakesUpPowerup();
  bool Buys();
  void KeepLuck();
  void Tell(const Screens& opened) const;
  const Habits habits;
  Visitor somebody;
  engine::Robot& robot = somebody.robot;
  std::set<std::string> shown, known;  // at this moment; at any time
  size_t arrived = 0;
  std::vector<Screens> games{{}};
  size_t wanted = 0;            // after so many games he leaves the table
  long move = 0, wishedAt = 0;  // of the running game
  int unpaid = 0;
  int takenUp = 0;  // power-ups in this game
  uint64_t luck = 0;
  base::Subscription atFrameEnd;
};
}
