#include "services/relay/guesses.hpp"

#include <algorithm>

namespace services {
// Seconds. With 20 accounts a machine tries 43 of the 9,000 numbers at once, and then two a minute.
static constexpr double kWeight = 60, kMostWeight = 30 * kWeight, kRemembered = 86400;
static constexpr int kAtOnce = 5, kSlips = 1;

template <class All>
static bool IsFree(const All& all, const std::string& who, double now) {
  const auto found = all.find(who);
  return found == all.end() || found->second.settled - now < (kAtOnce - .5) * kWeight;
}
bool Guesses::May(const std::string& player, const std::string& address, double now) const {
  const auto own = ofPlayers.find(player);
  if (own == ofPlayers.end() || own->second.count <= kSlips) return true;
  return IsFree(ofPlayers, player, now) && IsFree(ofAddresses, address, now);
}
void Guesses::Count(const std::string& player, const std::string& address, double now) {
  for (auto* wrong : {&ofPlayers[player], &ofAddresses[address]}) {
    ++wrong->count;
    wrong->last = now;
    wrong->settled = std::min(std::max(wrong->settled, now) + kWeight, now + kMostWeight);
  }
}
void Guesses::Forget(double now) {
  for (auto* all : {&ofPlayers, &ofAddresses})
    std::erase_if(*all, [now](auto& each) { return now - each.second.last > kRemembered; });
}
}
