#include "core/rules/BoardState.hpp"

#include <algorithm>

#include "core/rules/CountingUtilities.hpp"

namespace cribbage {
void BoardState::Fields(Archive& a) {
  a("configuration", configuration), a("stage", stage), a("initialCutMoves", initialCutMoves);
  a("previousScores", previousScores), a("currentScores", currentScores), a("playerStates", playerStates);
  a("currentTotal", currentTotal), a("gameDeck", gameDeck), a("currentPlayer", currentPlayer);
  a("cribPlayer", cribPlayer), a("playerHands", playerHands), a("cribCards", cribCards);
  a("discardPile", discardPile), a("topCard", topCard), a("countMove", countMove), a("isForfeit", isForfeit);
  a("winner", winner), a("bestHand", bestHand), a("bestHandTopCard", bestHandTopCard);
  a("bestHandScore", bestHandScore), a("currentRound", currentRound), a("playMoves", playMoves);
  a("countMoves", countMoves), a("totalHandScores", totalHandScores), a("totalCribScores", totalCribScores);
  a("totalPlayScores", totalPlayScores), a("totalRawPlayScores", totalRawPlayScores), a("properties", properties);
  a("ElapsedTime", ElapsedTime), a("SessionCount", SessionCount), a("canUndo", canUndo);
  a("showUndoFTUE", showUndoFTUE), a("showPointDoublerFTUE", showPointDoublerFTUE);
  a("playersRoundComplete", playersRoundComplete), a("untoldMove", untoldMove);
}

int BoardState::SeatOf(PlayerType type) const {
  auto& players = configuration.players;
  const auto found = std::find_if(players.begin(), players.end(), [&](auto& player) { return player.type == type; });
  return found == players.end() ? -1 : static_cast<int>(found - players.begin());
}

bool BoardState::HasPlayedCards(int seat) const {
  return std::any_of(GetHand(seat)->begin(), GetHand(seat)->end(), [](auto& card) { return card->played; });
}

Ptr<PlayingCard> BoardState::GetOpponenCardById(std::string_view code) const {
  for (auto& card : *GetHand(1))
    if (card->Identifier() == code) return card;
  return {};
}

Json BoardState::GetPropertyValue(const char* name) const {
  const Json all = ToJson(properties, TaggedForm);
  const auto found = all.find(name);
  return found == all.end() ? Json() : *found;
}

bool BoardState::IsRedealRequired() const {
  return stage == GameStage::Initial && std::ssize(initialCutMoves) == configuration.playerCount;
}

bool BoardState::DidOpponentScore() const {
  int points = 0;
  for (auto move = playMoves.rbegin(); move != playMoves.rend() && !IsMyMove(**move); ++move) points += (*move)->points;
  return points >= 2;
}

int BoardState::BestPossibleHandCount() const {
  const bool counts = stage == GameStage::Discard || (stage == GameStage::PlayCards && !HasPlayedCards(currentPlayer));
  return counts ? CountingUtilities::BestOfFourCount(*GetHand(currentPlayer), topCard) : 0;
}
}
