#include "table/look/Rivals.hpp"

#include "app/AppController.hpp"
#include "core/rules/GameBoard.hpp"
#include "progression/LeagueManager.hpp"

namespace cribbage {
REGISTER(RivalFace)

std::string RivalOf(LeagueType league) {
  constexpr int kSingle = 6;  // from the seventh on a metal has three steps
  static const std::array rivals{"Mouse", "Hare",  "Cat",  "Badger",  "Raccoon",
                                 "Wolf",  "Raven", "Boar", "Panther", "Lion"};
  const int step = std::max(0, int(league) - int(LeagueType::Coal));
  const int metal = step < kSingle ? step : kSingle + (step - kSingle) / 3;
  return std::string("rival-") + rivals.at(size_t(std::min(metal, int(rivals.size()) - 1)));
}
std::string RivalOf(const GameBoard* game) {
  if (!game || game->IsNetworkGame()) return "owl";
  return RivalOf(LeagueManager::DifficultyToLeagueType(game->configuration.difficulty));
}
void RivalFace::FirstFrame() { Owner().Get<Picture>()->art.name = RivalOf(AppController::ActiveGame()); }
}
