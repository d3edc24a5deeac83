#pragma once
#include "robot/Evening.hpp"

namespace cribbage {
// What an evening has brought a player and cost him, as the back end has booked it.
struct Takings {
  struct Powerups {
    int64_t left = 0, got = 0, used = 0;
    void Fields(Archive& a) { a("left", left), a("got", got), a("used", used); }
  };
  int64_t coins = 0, level = 0, medals = 0;  // at its end; medals of all leagues
  int unpaid = 0;                            // so often he was too poor for what he wanted
  std::map<std::string, int64_t> moved;      // coins, by where they have come from or gone
  std::map<std::string, Powerups> powerups;
  int64_t Got() const;
  int64_t Spent() const;
  void Fields(Archive& a) {
    a("coins", coins), a("level", level), a("medals", medals), a("moved", moved), a("powerups", powerups);
    a("unpaid", unpaid);
  }
};

struct Day {
  int number = 0;
  size_t firstGame = 0, arrived = 0;    // so many of the first game's screens had opened before it
  std::vector<Evening::Screens> games;  // what has opened by itself in each and after it
  Takings takings;
  std::string Story() const;   // a line for what came first, then one for each game
  std::string Ledger() const;  // a line
  void Fields(Archive& a) {
    a("number", number), a("firstGame", firstGame), a("arrived", arrived), a("games", games), a("takings", takings);
  }
};

// Somebody plays some games every evening. Each evening is a life of its own, on the same account.
struct Month {
  Habits habits{};
  int days = 30;
  size_t games = 3;
  int lastBefore = 0, away = 0;          // after that day he stays away for so long, and comes back on another phone
  std::vector<std::string> arguments{};  // what ./play takes
  std::function<void(int day, Evening&)> begins = [](int, auto&) {};  // in that life
  void Play(const std::function<void(const Day&)>& hear) const;
};
}
