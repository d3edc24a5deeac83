#include "core/rules/ClassicGameBoard.hpp"

#include <algorithm>

#include "base/random.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
REGISTER_SAVED(ClassicGameBoard)

ClassicGameBoard::ClassicGameBoard(const GameConfiguration& config) : GameBoard(config) {
  Services().OverrideScores(*this);
}

Ptr<Hint> ClassicGameBoard::GetMoveHint() {
  if (stage != GameStage::PlayCards || configuration.difficulty > 1 || currentPlayer != configuration.playerToken ||
      configuration.gameMode == GameMode::Multiplayer)
    return {};
  const auto cards = PlayableCards(currentPlayer);
  if (cards.empty()) return {};
  if (cards.size() == 1) return HintFor(cards[0], "Time to Play your last card");
  for (auto make : {&ClassicGameBoard::Make15Hint, &ClassicGameBoard::Make31Hint, &ClassicGameBoard::MakeSeriesHint,
                    &ClassicGameBoard::MakePairHint})
    if (auto hint = (this->*make)(cards)) return hint;
  return MakeDefaultHint(cards);
}

Ptr<Hint> ClassicGameBoard::HintFor(PlayingCard* card, const Reason& reason) const {
  return New<Hint>(currentPlayer, New<CardMove>(MoveType::CardPlay, currentPlayer, card), reason);
}

Ptr<Hint> ClassicGameBoard::HintForTotal(const PlayableList& cards, int total, const Reason& reason) const {
  for (auto* card : cards)
    if (currentTotal + card->Value() == total) return HintFor(card, reason);
  return {};
}
Ptr<Hint> ClassicGameBoard::Make15Hint(const PlayableList& cards) const {
  if (currentTotal < 5 || currentTotal > 14) return {};
  return HintForTotal(cards, 15, "Earn 2 Points for reaching 15");
}
Ptr<Hint> ClassicGameBoard::Make31Hint(const PlayableList& cards) const {
  if (currentTotal < 21 || currentTotal > 30) return {};
  return HintForTotal(cards, 31, "Earn 2 Points for reaching 31");
}

Ptr<Hint> ClassicGameBoard::MakeSeriesHint(const PlayableList& cards) const {
  static const Reason reasons[] = {"Series of 3", "Series of 4", "Series of 5", "Series of 6", "Series of 7"};
  for (auto* card : cards)
    if (const int length = CountingUtilities::RunWith(*card, *discardPile, discardPile->Count()))
      return HintFor(card, reasons[length - 3]);
  return {};
}

Ptr<Hint> ClassicGameBoard::MakePairHint(const PlayableList& cards) const {
  static const Reason reasons[] = {"Earn 2 Points for a Pair", "Earn 6 Points for Three of a Kind",
                                   "Earn 12 Points for Four of a Kind"};
  if (currentTotal == 0) return {};
  for (auto* card : cards)
    if (const int alike = CountingUtilities::AlikeWith(*card, *discardPile, discardPile->Count()))
      return HintFor(card, reasons[std::min(alike, 3) - 1]);
  return {};
}

Ptr<Hint> ClassicGameBoard::MakeDefaultHint(const PlayableList& cards) const {
  // From these counts the opponent easily reaches 15 or 31.
  const auto risky = [this](auto* card) {
    const int total = currentTotal + card->Value();
    return total == 5 || total == 10 || total == 21 || total == 26;
  };
  auto chosen = std::find_if_not(cards.begin(), cards.end(), risky);
  if (chosen == cards.end()) chosen = cards.begin() + Rng().Range(0, static_cast<int>(cards.size()));
  return HintFor(*chosen, currentTotal == 0 ? Reason("It's usually a bad idea to start with a 5 or 10") : Reason());
}
}
