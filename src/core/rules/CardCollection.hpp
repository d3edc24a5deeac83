#pragma once
#include <vector>

#include "core/rules/PlayingCard.hpp"

namespace cribbage {
ENUMERATION(CardSort, RankSuit, SuitRank)

// Cards in order, the top of a deck last. It holds the cards themselves: the same card may lie in several.
class CardCollection final : public Counted {
 public:
  using Card = Ptr<PlayingCard>;
  using Cards = SmallList<Card>;
  CardCollection() { cards.reserve(6); }
  CardCollection(const CardCollection& toCopy);  // of copies, which keep their identity
  explicit CardCollection(Cards cards) : cards(std::move(cards)) {}
  explicit CardCollection(std::string_view deck) { AddPlayingCardsFromString(deck); }
  static Ptr<CardCollection> Get();  // from the thread's pool, where it returns with its last pointer
  static Ptr<CardCollection> GetFromString(std::string_view deck) { return New<CardCollection>(deck); }
  void Fields(Archive& a) { a("cards", cards); }

  CardCollection& SetCardCollectionFromString(std::string_view codes) {
    return Clear(), AddPlayingCardsFromString(codes);
  }
  CardCollection& AddPlayingCardsFromString(std::string_view codes);  // "5H,5S,JD"
  std::string StringRepresentation() const;
  std::string ToString() const;

  int Count() const { return static_cast<int>(cards.size()); }
  const Card& Item(int i) const { return cards.at(static_cast<size_t>(i)); }
  Card LastCard() const { return cards.empty() ? Card() : cards.back(); }
  auto begin() const { return cards.begin(); }
  auto end() const { return cards.end(); }

  void Reserve(int count) { cards.reserve(static_cast<size_t>(count)); }
  void Add(Card card) { cards.push_back(std::move(card)); }
  void Add(const CardCollection& other) { cards.insert(cards.end(), other.begin(), other.end()); }
  void Insert(int index, Card card);
  Card DealCard();  // the last one, null when empty
  Card DealCardAtIndex(int index);
  void RemoveLastCard();
  bool Remove(const PlayingCard& card);  // by identity, else by rank and suit
  bool Remove(const Card& card) { return card && Remove(*card); }
  void Clear() { cards.clear(); }
  void RemoveAllCards() { cards.clear(); }

  bool Contains(const PlayingCard& card) const;
  int IndexOfCard(const PlayingCard& card) const;  // by rank and suit, else by identity; -1
  int IndexOfCard(const Card& card) const { return card ? IndexOfCard(*card) : -1; }
  Card GetCard(std::string_view cardId) const;
  int GetRankCount(int rank) const;
  std::vector<int> GetRanks() const;
  int CardInHand() const;

  void Shuffle();
  void Sort(CardSort sort);
  template <class Comparison>
  void Sort(Comparison compare) {
    std::sort(cards.begin(), cards.end(), [&](auto& a, auto& b) { return compare(*a, *b) < 0; });
  }
  void SetCardList(Cards cardsList);
  Ptr<CardCollection> Copy() const { return New<CardCollection>(*this); }
  Cards ToList() const;
  Ptr<CardCollection> LastCards(int count) const;  // the last one first

 protected:
  void Unused() override;

 private:
  Cards cards;
  bool isPooled = false;
};
}
