#pragma once
#include <string>
#include <string_view>

#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(CardState, FaceUp, FaceDown)
ENUMERATION(PlayingCardSuit, None = -1, Clubs, Diamonds, Spades, Hearts, Joker)

// One card of one deck. Hands, moves and piles share the same object, so a card marked played is played in all.
class PlayingCard final : public Counted {
 public:
  PlayingCard() : PlayingCard(0, PlayingCardSuit::None) {}
  PlayingCard(int cardRank, PlayingCardSuit cardSuit) : uniqueId(NextId()), rank(cardRank), suit(cardSuit) {}
  explicit PlayingCard(std::string_view code);  // "10S": any letter but C, D and H is a spade
  PlayingCard(const PlayingCard& toCopy);       // the copy keeps the identity
  static Ptr<PlayingCard> Create(std::string_view id) { return New<PlayingCard>(id); }
  Ptr<PlayingCard> Copy() const { return New<PlayingCard>(*this); }
  void Fields(Archive& a);
  // Cards that agree in identity, rank and suit were one object when they were written, and are one again.
  static Ptr<PlayingCard> Recognise(Archive& a, const Ptr<PlayingCard>& read);

  std::string Identifier() const;
  std::string ToString() const;
  std::string UniqueId() const { return std::to_string(uniqueId); }
  bool Equals(const PlayingCard& other) const { return rank == other.rank && suit == other.suit; }
  int Value() const { return rank < 10 ? rank : 10; }
  bool IsInDeck() const {
    return rank >= 1 && rank <= 13 && suit >= PlayingCardSuit::Clubs && suit <= PlayingCardSuit::Hearts;
  }
  int DeckIndex() const { return (rank - 1) * 4 + static_cast<int>(suit); }  // 0 to 51 for the cards of a deck

  static int CompareRank(int a, int b) { return (a > b) - (a < b); }
  static int CompareSuit(PlayingCardSuit a, PlayingCardSuit b) { return (a > b) - (a < b); }
  static int CompareCardsRankSuit(const PlayingCard& a, const PlayingCard& b);
  static int CompareCardsSuitRank(const PlayingCard& a, const PlayingCard& b);

  int64_t uniqueId;
  int rank;
  PlayingCardSuit suit;
  CardState currentState = CardState::FaceDown;
  int group = 0;
  bool played = false;
  bool isGolden = false;
  int cardSortIndex = -1;

 private:
  void Unused() override { delete this; }
  static int64_t NextId() {
    if (lastSeed == 0) [[unlikely]]
      lastSeed = FirstSeed();
    return ++lastSeed;
  }
  static int64_t FirstSeed();
  static inline constinit thread_local int64_t lastSeed = 0;
};
}
