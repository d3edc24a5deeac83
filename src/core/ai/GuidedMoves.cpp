/*
 * Scripts the opponent's discard and card plays for the first deal of the tutorial. Both methods
 * return null unless IsGuidedMoveDue agrees.
 */
#include "core/ai/GuidedMoves.hpp"

#include "core/rules/FirstGameBoard.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
static constexpr std::string_view guidedPlays[] = {"8C", "5S", "6S", "8S"};

static bool IsGuidedMoveDue(const GameBoard& board) {
  return Services().IsGuidedTutorial() && !Services().IsTutorialFinished() && board.DealCount() == 1 &&
         board.currentPlayer != board.MyPlayerId() && dynamic_cast<const FirstGameBoard*>(&board);
}

// Whatever the order of the hand, the cards to be played later must stay.
Ptr<Move> GuidedMoves::Discard(const GameBoard& board) {
  if (!IsGuidedMoveDue(board)) return {};
  CardCollection::Cards spare;
  for (auto& card : *board.GetHand(board.currentPlayer))
    if (std::ranges::find(guidedPlays, card->Identifier()) == std::end(guidedPlays)) spare.push_back(card);
  // With fewer than two spare cards the script gives way rather than discard a card it needs
  // later.
  if (spare.size() < 2) return {};
  return New<DiscardMove>(board.currentPlayer, spare[0], spare[1]);
}

Ptr<Move> GuidedMoves::CardPlay(const GameBoard& board) {
  if (!IsGuidedMoveDue(board)) return {};
  // A reference, so the increment below advances the shared counter: each scripted move handed out
  // uses up a step, applied or not. Steps 0 to 3 give the four cards, step 4 null.
  int& step = Services().TutorialOpponentStep();
  if (step < 0 || step >= std::ssize(guidedPlays)) return {};
  return New<CardMove>(MoveType::CardPlay, 1, PlayingCard::Create(guidedPlays[step++]));
}
}
