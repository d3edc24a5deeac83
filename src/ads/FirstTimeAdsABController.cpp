#include "ads/FirstTimeAdsABController.hpp"

#include <charconv>

#include "app/AppController.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/rules/GameBoard.hpp"
#include "progression/StatisticsManager.hpp"

namespace cribbage {
static int gamesBefore = 0, firstRound = 0;

// "2.3": from the third round of the second game on.
static bool ReadAdStart(const std::string& text) {
  const char* const end = text.data() + text.size();
  int game = 0, round = 0;
  const auto point = std::from_chars(text.data(), end, game);
  if (point.ec != std::errc() || point.ptr == end || *point.ptr != '.') return false;
  const auto rest = std::from_chars(point.ptr + 1, end, round);
  if (rest.ec != std::errc() || rest.ptr != end) return false;
  gamesBefore = std::max(0, game - 1);
  firstRound = round;
  return true;
}
void FirstTimeAdsABController::CheckVariable() {
  if (!ReadAdStart(VariableManager::Text(ABTestPredefinedVariable::Ads_FirstShowRound))) ReadAdStart("2.0");
}

bool FirstTimeAdsABController::IsFirstShowRoundValid() {
  const int played = StatisticsManager::TotalGameCount();
  if (played != gamesBefore) return played > gamesBefore;
  const GameBoard* board = AppController::ActiveGame();
  return firstRound == 0 || (board && board->currentRound >= firstRound);
}
}
