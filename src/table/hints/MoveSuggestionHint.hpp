#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
class GameBoard;

// Whether the table suggests a card to a beginner who thinks for long.
class MoveSuggestionHint : public SingleToneClass<MoveSuggestionHint> {
 public:
  bool ShowSuggestionHelp(const GameBoard& board) const;
  bool ShowSuggestionHelpByTime() const;
  void ResetUserInputEnabledTimeStamp();
  void SetHintIsDisabled(bool state) { isDisableHint = state; }

 private:
  static int MoveSuggestionMaxLevel();
  double userInputEnabledTimeStamp = 0;
  bool isDisableHint = false;
};
}
