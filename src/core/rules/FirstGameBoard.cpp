#include "core/rules/FirstGameBoard.hpp"

#include <algorithm>

#include "core/rules/CardSorter.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Deck.hpp"
#include "core/rules/GameServices.hpp"

namespace cribbage {
REGISTER_SAVED(FirstGameBoard)

static constexpr const char* hand29 = "5H,5S,5C,JD,6D,8D,5D";
static const std::vector<std::string> fixedHands = {
    "8D,9H,10H,8H,KD,QC,9D", "8H,8S,8C,7C,2H,QC,AC", "8H,7H,8S,7S,KH,10D,7C", "5C,4C,3C,5H,8D,9D,5S",
    "5H,6D,7S,8C,AD,3D,7H",  "3H,7H,7D,5D,9C,QC,5S", "JH,QH,JS,5H,8C,9D,5D",  "4H,5H,6H,7H,AC,9S,7C",
};

// The deal that gets the hand of 29, or 0; a value from outside may point beyond the script. Never the first one: there
// the opponent's cards are given, too.
static int DealOf29() {
  const int deal = Services().TutorialGame29HandRound();
  return deal > 1 && deal <= std::ssize(fixedHands) + 1 ? deal : 0;
}

FirstGameBoard::FirstGameBoard(const GameConfiguration& config) : ClassicGameBoard(config) {
  currentScores = {90, 60}, previousScores = {89, 59};
  cribPlayer = currentPlayer = 0;
  UpdateStage(GameStage::CardDeal);
  Services().TrackDeviatedMoves(*this);
}

void FirstGameBoard::SetExperienced(bool experiencedPlayer) {
  if (experiencedPlayer) {
    currentScores = {74, 80}, previousScores = {73, 79};
  } else {
    const int start = std::max(Services().TutorialGameStartScoreCount(75), 0);
    currentScores = {start, start};
    previousScores = {std::max(start - 1, 0), std::max(start - 1, 0)};
  }
  properties.isExperienced = experiencedPlayer;
}

// Made anew from what the saved game and the remote variables say, so that a resumed game goes on alike.
std::vector<std::string> FirstGameBoard::FixedHandCardList() const {
  auto hands = fixedHands;
  if (const int deal = DealOf29()) hands.insert(hands.begin() + deal - 1, hand29);
  if (IsExperienced()) hands[1].clear();
  return hands;
}
bool FirstGameBoard::HasNextFixedHand() const {
  return properties.lastHandCardIndex + 1 < std::ssize(FixedHandCardList());
}

bool FirstGameBoard::AmIBehind() const {
  const int mine = GetCurrentScoreForPlayer(configuration.playerToken);
  int best = 0;
  for (int seat = 0; seat < configuration.playerCount; ++seat)
    if (seat != configuration.playerToken) best = std::max(best, GetCurrentScoreForPlayer(seat));
  return best - 12 >= mine;
}
bool FirstGameBoard::EnableFirstGameGoldenHand() const {
  return Services().TutorialGoldenHandDealEnabled() && DealCount() > 3;
}
bool FirstGameBoard::ShouldShowCustomHand() const {
  if (Services().TutorialGoldenHandDealEnabled()) return true;
  const auto hands = FixedHandCardList();
  const auto next = static_cast<size_t>(properties.lastHandCardIndex + 1);
  if (next >= hands.size() || hands[next].empty()) return false;
  return DealCount() < 3 || (DealCount() == 3 && configuration.difficulty < 3) || AmIBehind();
}

// New cards for the codes; the deck gives up its own of the same rank and suit.
static Ptr<CardCollection> TakeFromDeck(CardCollection& deck, const std::string& codes) {
  auto cards = CardCollection::Get();
  cards->AddPlayingCardsFromString(codes);
  for (auto& card : *cards) deck.Remove(card);
  return cards;
}

Ptr<CardCollection> FirstGameBoard::GetNextFixedHand(CardCollection& deck) {
  const auto hands = FixedHandCardList();
  const auto next = static_cast<size_t>(++properties.lastHandCardIndex);
  if (next >= hands.size() || hands[next].empty()) return {};
  auto hand = TakeFromDeck(deck, hands[next]);
  properties.fixedTopCard = hand->DealCard();
  return hand;
}

Ptr<CardCollection> FirstGameBoard::GetFTUEGoldenHand(CardCollection& deck) {
  properties.fixedTopCard = deck.DealCard();
  return CountingUtilities::DealGoldenHand(
      6, deck, properties.fixedTopCard, [this](auto& hand, auto& starter) { return GoldenHandFilter(hand, starter); });
}

Ptr<DealMove> FirstGameBoard::GetDealMove(Ptr<CardCollection> dealDeck) {
  if (!ShouldShowCustomHand()) {
    ++properties.lastHandCardIndex;
    return ClassicGameBoard::GetDealMove(std::move(dealDeck));
  }
  ++properties.dealCount;
  auto move = New<DealMove>(configuration.playerCount);
  move->player = cribPlayer;
  move->Deck = Deck::NewStandardDeck(1);
  move->Deck->Shuffle();
  auto mine = EnableFirstGameGoldenHand() ? GetFTUEGoldenHand(*move->Deck) : GetNextFixedHand(*move->Deck);
  if (!mine) return ClassicGameBoard::GetDealMove(std::move(dealDeck));

  auto& theirs = move->DealtCards.at(1);
  if (DealCount() == 1)
    theirs = TakeFromDeck(*move->Deck, guidedOpponentCard);
  else
    for (int i = 0; i < configuration.DealCount(); ++i) theirs->Add(move->Deck->DealCard());
  move->DealtCards.at(static_cast<size_t>(configuration.playerToken)) = mine;
  // The perfect hand is shown in the order it was written.
  if (DealOf29() != DealCount())
    for (auto& hand : move->DealtCards) CardSorter::SortingHand(*hand);
  return move;
}

Ptr<CardMove> FirstGameBoard::GetCutDeckMove() {
  if (auto starter = std::exchange(properties.fixedTopCard, {})) return GetCutDeckMove(starter);
  return ClassicGameBoard::GetCutDeckMove();
}

void FirstGameBoard::ApplyMoveInternal(Move& move) {
  auto& services = Services();
  const auto once = [&](const char* flag) {
    const bool first = !services.LocalFlag(flag);
    if (first) services.SetLocalFlag(flag, true);
    return first;
  };
  if (move.type == MoveType::Discard && once("FirstDiscard")) services.LogCompletedFirstDiscard();
  ClassicGameBoard::ApplyMoveInternal(move);
  if (stage == GameStage::CountDone && once("FirstRound"))
    services.LogCompletedFirstRound();
  else if (stage == GameStage::GameOver && once("FirstGameOver"))
    services.LogCompletedFirstGame(*this);
}

Ptr<GameOverStatistics> FirstGameBoard::CreateGameStatistics() {
  if (Services().LocalFlag("IgnoreTutorialReward")) return New<GameOverStatistics>();
  return ClassicGameBoard::CreateGameStatistics();
}
}
