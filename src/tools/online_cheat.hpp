#pragma once
#include <string>
#include <vector>

#include "base/enums.hpp"
#include "base/random.hpp"

namespace cribbage {
ENUMERATION(OnlineDeceit, None, SaysNothing, SaysNonsense, SaysHeWins, RepeatsItself, RunsAway, RunsAwayLying,
            AsksAgain, ComesAgain)

// Stands between a game and the relay and changes what is said there, against the other player.
class OnlineCheat {
 public:
  using Messages = std::vector<std::string>;
  void Begin(OnlineDeceit deceit) { this->deceit = deceit; }
  OnlineDeceit Deceit() const { return deceit; }
  bool HasLied() const { return hasLied; }         // has said that he wins
  Messages InsteadOf(const std::string& message);  // to the relay
  Messages AnswerTo(const std::string& message) const;
  // How often he returns in this moment; each time with these words, and with ComesAgain by a line of its own.
  int Returns(double now) const;
  Messages Return() const;

 private:
  std::string OtherState(const std::string& message);
  OnlineDeceit deceit{};
  bool hasLied = false;
  std::string login, room;
  Messages events;
  Random luck;
};
}
