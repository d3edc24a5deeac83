#include "table/overlays/Indicators.hpp"

namespace cribbage {
REGISTER(CurrentPlayerIndicator)
REGISTER(PlayerScoreIndicator)
REGISTER(PlayScoreIndicator)
REGISTER(RoundScoreIndicator)

void CurrentPlayerIndicator::SetIsCurrentPlayer(bool current) {
  if (std::exchange(isCurrentPlayer, current) != current) CurrentPlayerChanged();
}
void CurrentPlayerIndicator::CurrentPlayerChanged() {
  indicator->SetActive(!isCurrentPlayer);
  hilighedIndicator->SetActive(isCurrentPlayer);
}
void RoundScoreIndicator::SetScore(int value) {
  score = value;
  SetActive(true);
}
}
