#include "core/rules/CountingUtilities.hpp"

#include "core/rules/Combinations.hpp"
#include "core/rules/Points.hpp"

namespace cribbage {
using RankTexts = std::array<std::string, 14>;
static const RankTexts rankNames = {"",       "Aces",   "Twos",  "Threes", "Fours", "Fives",  "Sixes",
                                    "Sevens", "Eights", "Nines", "Tens",   "Jacks", "Queens", "Kings"};
static RankTexts WithNames(const char* before) {
  RankTexts texts;
  for (size_t rank = 0; rank < texts.size(); ++rank) texts[rank] = before + rankNames[rank];
  return texts;
}
static const RankTexts pairsOf = WithNames("Pair of "), triplesOf = WithNames("Triple of "),
                       quadsOf = WithNames("Quad of ");

static size_t NamedRank(const PlayingCard& card) { return card.rank >= 1 && card.rank <= 13 ? size_t(card.rank) : 0; }
const std::string& CountingUtilities::GetNameForCard(const PlayingCard& card) { return rankNames[NamedRank(card)]; }

ScoreAction CountingUtilities::ScoreActionForSeriesCount(int count) {
  return count >= 3 && count <= 7 ? static_cast<ScoreAction>(count + 6) : ScoreAction::None;
}
int CountingUtilities::GetScoreForAction(ScoreAction scoreAction) {
  static constexpr int points[] = {0, 1, 2, 0, 0, 0, 2, 6, 12, 3, 4, 5, 6, 7, 4, 0, 5, 0};
  const auto at = static_cast<size_t>(scoreAction);
  return at < std::size(points) ? points[at] : 0;
}

// Appends the combinations of a count, in the order in which the table shows them.
class HandCounter {
 public:
  HandCounter(CountMove& move, const CardCollection& hand, const Ptr<PlayingCard>& starter, bool isCrib)
      : move(move), hand(hand), starter(starter), isCrib(isCrib) {
    sorted.reserve(8), values.reserve(8), move.explanation.reserve(8);
  }
  int Count() {
    CountNobs();
    CountFlush();
    for (auto& card : hand) Insert(card.get());
    if (starter) Insert(starter.get());
    for (auto* card : sorted) values.push_back(card->Value());
    CountPairs();
    CountRuns();
    ForEachFifteen(values, [this](uint64_t cards) {
      auto& record = Record(2, ScoreAction::Fifteen, "2 points for 15.");
      for (size_t i = 0; i < sorted.size(); ++i)
        if (cards >> i & 1) record.Cards->Add(sorted[i]);
    });
    return total;
  }

 private:
  void Insert(PlayingCard* card) {
    held.Add(card->rank);
    sorted.push_back(card);
    for (size_t i = sorted.size() - 1; i > 0 && sorted[i - 1]->DeckIndex() > card->DeckIndex(); --i)
      std::swap(sorted[i], sorted[i - 1]);
  }
  ExplanationMove& Record(int points, ScoreAction action, Reason reason) {
    total += points;
    auto record = ExplanationMove::Get();
    record->player = move.player;
    record->points = points;
    record->scoreAction = action;
    record->reason = std::move(reason);
    ExplanationMove& kept = *record;
    move.AddExplanation(std::move(record));
    return kept;
  }
  void CountNobs() {
    for (auto& card : hand)
      if (starter && card->rank == 11 && card->suit == starter->suit)
        Record(1, ScoreAction::Nob, "Jack is the nob").Cards->Add(card);
  }
  void CountFlush() {
    const auto suit = hand.Item(0)->suit;
    for (int i = 1; i < 4; ++i)
      if (hand.Item(i)->suit != suit) return;
    auto& record = starter && starter->suit == suit ? Record(5, ScoreAction::Flush5, "5 card flush")
                   : isCrib                         ? Record(0, ScoreAction::Flush4Crib, "4 card flush in Crib")
                                                    : Record(4, ScoreAction::Flush4, "4 card flush");
    for (int i = 0; i < 4; ++i) record.Cards->Add(hand.Item(i));
  }
  void CountPairs() {
    static constexpr ScoreAction actions[] = {ScoreAction::Pair, ScoreAction::Triple, ScoreAction::Quad};
    static const RankTexts* const reasons[] = {&pairsOf, &triplesOf, &quadsOf};
    for (size_t first = 0, end = 0; first < sorted.size(); first = end) {
      end = first + static_cast<size_t>(held.Of(sorted[first]->rank));
      const size_t alike = end - first;
      if (alike < 2 || alike > 4) continue;
      const int points = static_cast<int>(alike * (alike - 1));
      auto& record =
          Record(points, actions[alike - 2], Reason::Lasting((*reasons[alike - 2])[NamedRank(*sorted[first])]));
      for (size_t i = first; i < end; ++i) record.Cards->Add(sorted[i]);
    }
  }
  void CountRuns() {
    static const std::array<std::string, 5> reasons = {"3 points for a series of 3.", "4 points for a series of 4.",
                                                       "5 points for a series of 5.", "6 points for a series of 6.",
                                                       "7 points for a series of 7."};
    held.ForEachRun([this](int first, int length, int ways) {
      for (int way = 0; way < ways; ++way)
        PickRun(Record(length, CountingUtilities::ScoreActionForSeriesCount(length),
                       Reason::Lasting(reasons.at(static_cast<size_t>(length - 3)))),
                first, length, way);
    });
  }
  // The lowest rank with several cards changes its card the fastest.
  void PickRun(ExplanationMove& record, int first, int length, int way) {
    int card = 0;
    while (sorted[static_cast<size_t>(card)]->rank < first) ++card;
    for (int rank = first; rank < first + length; ++rank) {
      const int alike = held.Of(rank);
      record.Cards->Add(sorted[static_cast<size_t>(card + way % alike)]);
      way /= alike;
      card += alike;
    }
  }

  CountMove& move;
  const CardCollection& hand;
  const Ptr<PlayingCard>& starter;
  const bool isCrib;
  SmallList<PlayingCard*> sorted;
  SmallList<int> values;
  RankCounts held;
  int total = 0;
};

static int CountCards(CountMove* move, const CardCollection& cards, const Ptr<PlayingCard>& topCard, bool isCrib) {
  if (!move) return PointsOf(cards, topCard.get(), isCrib);
  return move->points = HandCounter(*move, cards, topCard, isCrib).Count();
}
int CountingUtilities::CountHand(CountMove* move, const CardCollection& hand, const Ptr<PlayingCard>& topCard, bool) {
  return CountCards(move, hand, topCard, false);
}
int CountingUtilities::CountCrib(CountMove* move, const CardCollection& crib, const Ptr<PlayingCard>& topCard, bool) {
  return CountCards(move, crib, topCard, true);
}

int CountingUtilities::CountCardsFor4Hand(const CardCollection& cards) {
  if (cards.Count() != 4) throw std::invalid_argument("exactly four cards are counted");
  return PointsOf(cards, nullptr, false);
}
int CountingUtilities::BestOfFourCount(const CardCollection& cards, const Ptr<PlayingCard>&) {
  int best = 0;
  const auto sum = [&](int i) { return cardSums.at(static_cast<size_t>(cards.Item(i)->DeckIndex())); };
  const int count = cards.Count();
  for (int a = 0; a < count; ++a)
    for (int b = a + 1; b < count; ++b)
      for (int c = b + 1; c < count; ++c)
        for (int d = c + 1; d < count; ++d) best = std::max(best, PointsOfFour(sum(a) + sum(b) + sum(c) + sum(d)));
  return best;
}

Ptr<CardCollection> CountingUtilities::CreateCardCollection(std::span<const std::string_view> codes) {
  auto cards = CardCollection::Get();
  for (auto code : codes) cards->Add(PlayingCard::Create(code));
  return cards;
}
}
