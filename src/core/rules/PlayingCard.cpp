/*
 * Turns cards into text and back, orders them, and keeps their identity through saving. Rank and
 * suit come from a card's code, while uniqueId tells apart cards that look the same. Fields
 * carries that id as text, and Recognise then folds cards read with equal identity, rank and suit
 * into one object, moving the id counter on as it goes.
 */
#include "core/rules/PlayingCard.hpp"

#include <charconv>

#include "base/random.hpp"

namespace cribbage {
int64_t PlayingCard::FirstSeed() { return Rng().Range(1, std::numeric_limits<int32_t>::max()); }

static int RankOf(std::string_view text) {
  if (text == "K") return 13;
  if (text == "Q") return 12;
  if (text == "J") return 11;
  if (text == "A") return 1;
  int rank = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rank);
  // The number must fill the whole text: "10" gives 10, while "1x" and an empty rank throw.
  if (error != std::errc{} || end != text.data() + text.size())
    throw std::invalid_argument(fmt::format("no card has the rank '{}'", text));
  return rank;
}

PlayingCard::PlayingCard(std::string_view code) : PlayingCard() {
  if (code.empty()) throw std::invalid_argument("a card's code can't be empty");
  const char letter = code.back();
  suit = letter == 'C'   ? PlayingCardSuit::Clubs
         : letter == 'D' ? PlayingCardSuit::Diamonds
         : letter == 'H' ? PlayingCardSuit::Hearts
                         : PlayingCardSuit::Spades;
  rank = RankOf(code.substr(0, code.size() - 1));
}

// The Counted base starts afresh instead of being copied, and cardSortIndex isn't taken over: the
// copy begins at -1.
PlayingCard::PlayingCard(const PlayingCard& toCopy)
    : Counted(),
      uniqueId(toCopy.uniqueId),
      rank(toCopy.rank),
      suit(toCopy.suit),
      currentState(toCopy.currentState),
      group(toCopy.group),
      played(toCopy.played),
      isGolden(toCopy.isGolden) {}

void PlayingCard::Fields(Archive& a) {
  std::string id = a.Reading() ? std::string() : UniqueId();
  a("currentState", currentState), a("uniqueId", id);
  a("rank", rank), a("suit", suit), a("group", group);
  a("played", played), a("isGolden", isGolden), a("cardSortIndex", cardSortIndex);
  // Without a readable number the card keeps the id it already has; a number that was read is held
  // between 1 and 2^52.
  if (int64_t read = 0; a.Reading() && std::from_chars(id.data(), id.data() + id.size(), read).ec == std::errc{})
    uniqueId = std::clamp<int64_t>(read, 1, int64_t{1} << 52);
}

Ptr<PlayingCard> PlayingCard::Recognise(Archive& a, const Ptr<PlayingCard>& read) {
  using Known = std::map<std::tuple<int64_t, int, PlayingCardSuit>, Ptr<PlayingCard>>;
  if (!read) return read;
  // New identities go on above the highest one read, unless it is absurd.
  if (read->uniqueId < int64_t{1} << 51) lastSeed = std::max(lastSeed, read->uniqueId);
  // emplace leaves an existing entry alone, so a later duplicate yields the first object read and
  // its own state is dropped.
  return a.Memory<Known>().emplace(std::tuple(read->uniqueId, read->rank, read->suit), read).first->second;
}

std::string PlayingCard::Identifier() const {
  static constexpr std::string_view letters = "CDSH", names[] = {"A", "J", "Q", "K"};
  // None is -1 and becomes a huge index here, so it gets a space below, as Joker does.
  const auto at = static_cast<size_t>(suit);
  std::string code = rank == 1 ? "A" : rank > 10 && rank < 14 ? std::string(names[rank - 10]) : std::to_string(rank);
  code.push_back(at < letters.size() ? letters[at] : ' ');
  return code;
}

std::string PlayingCard::ToString() const {
  return fmt::format("[PlayingCard: Rank={}, Suit={}, Group={}, Played={}]", rank, Name(suit), group,
                     played ? "True" : "False");
}

int PlayingCard::CompareCardsRankSuit(const PlayingCard& a, const PlayingCard& b) {
  const int ranks = CompareRank(a.rank, b.rank);
  return ranks ? ranks : CompareSuit(a.suit, b.suit);
}
int PlayingCard::CompareCardsSuitRank(const PlayingCard& a, const PlayingCard& b) {
  const int suits = CompareSuit(a.suit, b.suit);
  return suits ? suits : CompareRank(a.rank, b.rank);
}
}
