#include "core/rules/CardCollection.hpp"

#include "base/object_pool.hpp"
#include "base/random.hpp"

namespace cribbage {
CardCollection::CardCollection(const CardCollection& toCopy) : Counted(), cards(toCopy.ToList()) {}

Ptr<CardCollection> CardCollection::Get() {
  static constinit thread_local bool hasRegistered = false;
  if (!std::exchange(hasRegistered, true))
    ObjectPool::RegisterPool<CardCollection>([] { return new CardCollection(); }, [](CardCollection& c) { c.Clear(); });
  Ptr<CardCollection> taken = ObjectPool::GetPooledObject<CardCollection>();
  taken->isPooled = true;
  return taken;
}
void CardCollection::Unused() {
  if (isPooled)
    ObjectPool::ReleasePooledObject(this);
  else
    delete this;
}

CardCollection& CardCollection::AddPlayingCardsFromString(std::string_view codes) {
  for (size_t start = 0, comma = 0; comma != codes.npos; start = comma + 1) {
    comma = codes.find(',', start);
    Add(PlayingCard::Create(codes.substr(start, comma - start)));
  }
  return *this;
}
std::string CardCollection::StringRepresentation() const {
  std::string text;
  for (auto& card : cards) text += (text.empty() ? "" : ",") + card->Identifier();
  return text;
}
std::string CardCollection::ToString() const {
  return fmt::format("[CardCollection: Count={}, {}]", Count(), ToText(cards, IndentedForm));
}

static void CheckIndex(int index, size_t end) {
  if (index < 0 || static_cast<size_t>(index) >= end) throw std::out_of_range(fmt::format("no card at {}", index));
}
void CardCollection::Insert(int index, Card card) {
  CheckIndex(index, cards.size() + 1);
  cards.insert(cards.begin() + index, std::move(card));
}
CardCollection::Card CardCollection::DealCard() {
  if (cards.empty()) return {};
  Card card = std::move(cards.back());
  cards.pop_back();
  return card;
}
CardCollection::Card CardCollection::DealCardAtIndex(int index) {
  if (cards.empty()) return {};
  CheckIndex(index, cards.size());
  Card card = std::move(cards[static_cast<size_t>(index)]);
  cards.erase(cards.begin() + index);
  return card;
}
void CardCollection::RemoveLastCard() {
  CheckIndex(0, cards.size());
  cards.pop_back();
}

template <class Cards>
static auto FindSameId(Cards& cards, const PlayingCard& card) {
  return std::find_if(cards.begin(), cards.end(), [&](auto& own) { return own->uniqueId == card.uniqueId; });
}
template <class Cards>
static auto FindEqual(Cards& cards, const PlayingCard& card) {
  return std::find_if(cards.begin(), cards.end(), [&](auto& own) { return own->Equals(card); });
}

bool CardCollection::Remove(const PlayingCard& card) {
  auto found = FindSameId(cards, card);
  if (found == cards.end()) found = FindEqual(cards, card);
  if (found == cards.end()) return false;
  cards.erase(found);
  return true;
}
bool CardCollection::Contains(const PlayingCard& card) const { return IndexOfCard(card) >= 0; }
int CardCollection::IndexOfCard(const PlayingCard& card) const {
  auto found = FindEqual(cards, card);
  if (found == cards.end()) found = FindSameId(cards, card);
  return found == cards.end() ? -1 : static_cast<int>(found - cards.begin());
}
CardCollection::Card CardCollection::GetCard(std::string_view cardId) const {
  for (auto& card : cards)
    if (card->Identifier() == cardId) return card;
  return {};
}
int CardCollection::GetRankCount(int rank) const {
  return static_cast<int>(std::count_if(cards.begin(), cards.end(), [&](auto& card) { return card->rank == rank; }));
}
std::vector<int> CardCollection::GetRanks() const {
  std::set<int> ranks;
  for (auto& card : cards) ranks.insert(card->rank);
  return {ranks.begin(), ranks.end()};
}
int CardCollection::CardInHand() const {
  return static_cast<int>(std::count_if(cards.begin(), cards.end(), [](auto& card) { return !card->played; }));
}

void CardCollection::Shuffle() {
  Random random = Rng();  // a copy stays in registers
  for (int i = 0, n = Count(); i < n - 1; ++i)
    swap(cards[static_cast<size_t>(i)], cards[static_cast<size_t>(random.Range(i, n))]);
  Rng() = random;
}
void CardCollection::Sort(CardSort sort) {
  if (sort == CardSort::RankSuit)
    Sort(PlayingCard::CompareCardsRankSuit);
  else
    Sort(PlayingCard::CompareCardsSuitRank);
}
void CardCollection::SetCardList(Cards cardsList) {
  cards = std::move(cardsList);
  for (int i = 0; i < Count(); ++i) cards[static_cast<size_t>(i)]->cardSortIndex = i;
}
CardCollection::Cards CardCollection::ToList() const {
  Cards copies;
  copies.reserve(cards.size());
  for (auto& card : cards) copies.push_back(card->Copy());
  return copies;
}
Ptr<CardCollection> CardCollection::LastCards(int count) const {
  auto last = New<CardCollection>();
  for (int i = 1; i <= count; ++i) last->Add(Item(Count() - i));
  return last;
}
}
