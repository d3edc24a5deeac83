#include "core/ai/CardMeasures.hpp"

namespace cribbage {
namespace {
const PlayingCard* CardIn(const MoveContext& context, std::string_view key = "Card") {
  const PlayingCard* card;
  context.TryGetAs(key, card);
  return card;
}

int Total(CardSpan cards, const MoveContext&) {
  int total = 0;
  for (auto* card : cards) total += card->Value();
  return total;
}

int CalculateFifteens(CardSpan cards, int current) {
  int count = 0;
  for (size_t i = 0; i < cards.size(); ++i) {
    const int sum = current + cards[i]->Value();
    if (sum == 15) ++count;
    if (sum < 15) count += CalculateFifteens(cards.subspan(i + 1), sum);
  }
  return count;
}
int FifteensCount(CardSpan cards, const MoveContext&) { return CalculateFifteens(cards, 0); }

// Only neighbours pair.
int SameRankScore(CardSpan cards, const MoveContext&) {
  int score = 0, alike = 1;
  for (size_t i = 1; i < cards.size(); ++i) {
    alike = cards[i]->rank == cards[i - 1]->rank ? alike + 1 : 1;
    score += 2 * (alike - 1);
  }
  return score;
}

// For cards sorted by rank; a card of the same rank starts a run of its own beside the first.
int CalculateRun(CardSpan cards, int current) {
  int score = 0, rank = cards.front()->rank;
  for (size_t i = 1; i < cards.size(); ++i) {
    if (cards[i]->rank == rank) {
      const int other = CalculateRun(cards.subspan(i), current);
      if (other >= 3) score += other;
      continue;
    }
    if (cards[i]->rank != rank + 1) {
      if (current >= 3) score += current;
      current = 0;
    }
    ++current;
    rank = cards[i]->rank;
  }
  return current >= 3 ? score + current : score;
}
int RunScore(CardSpan cards, const MoveContext&) { return cards.empty() ? 0 : CalculateRun(cards, 1); }

int Distance(CardSpan cards, const MoveContext&) {
  return cards.empty() ? 0 : cards.back()->rank - cards.front()->rank;
}

int SameSuit(CardSpan cards, const MoveContext& context) {
  const PlayingCard* starter = CardIn(context, "TopCard");
  std::array<int, 4> counts{};
  for (auto* card : cards)
    if (!starter || !card->Equals(*starter)) ++counts.at(static_cast<size_t>(card->suit));
  const auto most = std::ranges::max_element(counts);
  const bool isFive = *most == 4 && starter && static_cast<int>(starter->suit) == most - counts.begin();
  return isFive ? 5 : *most;
}

int SameRankCard(CardSpan cards, const MoveContext& context) {
  const PlayingCard* own = CardIn(context);
  return own ? static_cast<int>(std::ranges::count(cards, own->rank, &PlayingCard::rank)) : 0;
}

int PegRankScore(CardSpan cards, const MoveContext& context) {
  const PlayingCard* own = CardIn(context);
  int alike = 1;
  for (size_t i = cards.size(); own && i > 0 && cards[i - 1]->rank == own->rank; --i) ++alike;
  return alike * (alike - 1);
}

int PegRun(CardSpan cards, const MoveContext& context) {
  const PlayingCard* own = CardIn(context);
  int count = 1;
  bool up = true;
  for (size_t i = cards.size(); own && i-- > 0; ++count) {
    const int step = cards[i]->rank - own->rank;
    if (step == -1)
      up = false;
    else if (step != 1 || !up)
      break;
  }
  return count > 2 ? count : 0;
}

int PegSpecialScore(CardSpan cards, const MoveContext& context) {
  const PlayingCard* own = CardIn(context);
  int total;
  if (!own || !context.TryGetAs("PegTotal", total)) return 0;
  total += own->Value();
  return static_cast<int>(std::ranges::count_if(
      cards, [&](auto* card) { return total + card->Value() == 15 || total + card->Value() == 31; }));
}

// Cards that would make a run after the own one. The direction goes over from one card to the next.
int PegSpecialRunCount(CardSpan cards, const MoveContext& context) {
  const PlayingCard* own = CardIn(context);
  CardSpan pegged;
  if (!own || !context.TryGetAs("PegPile", pegged)) return 0;
  int result = 0;
  bool up = true;
  for (auto* card : cards) {
    int count = 1;
    for (size_t i = pegged.size() + 1; i-- > 0; ++count) {
      const int step = (i == pegged.size() ? own : pegged[i])->rank - card->rank;
      if (step == -1 && (up || card == own))
        up = false;
      else if (step != 1 || !up)
        break;
    }
    result += count > 2;
  }
  return result;
}

constexpr std::pair<std::string_view, CardMeasure> measures[] = {
    {"Total", Total},
    {"FifteensCount", FifteensCount},
    {"SameRankScore", SameRankScore},
    {"RunScore", RunScore},
    {"Distance", Distance},
    {"SameSuit", SameSuit},
    {"SameRankCard", SameRankCard},
    {"SameRankCardPeg", SameRankCard},
    {"PegRankScore", PegRankScore},
    {"PegRun", PegRun},
    {"PegSpecialScore", PegSpecialScore},
    {"PegSpecialRunCount", PegSpecialRunCount},
};
}

CardMeasure FindCardMeasure(std::string_view name) {
  const auto* found = std::ranges::find(measures, name, &std::pair<std::string_view, CardMeasure>::first);
  return found == std::end(measures) ? nullptr : found->second;
}
}
