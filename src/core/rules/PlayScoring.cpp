#include "core/rules/CountingUtilities.hpp"

// Points of a card laid in the pegging.
namespace cribbage {
static void Explain(CardMove& move, int points, ScoreAction action, Reason reason) {
  move.points += points;
  auto record = ExplanationMove::Get();
  record->player = move.player;
  record->points = points;
  record->scoreAction = action;
  record->reason = std::move(reason);
  move.AddExplanation(std::move(record));
}

// The longest run among the last cards, 0 when there is none.
static int RunAtEnd(const CardCollection& pile) {
  int longest = 0;
  unsigned seen = 0;
  int low = 14, high = 0;
  for (int length = 1; length <= std::min(pile.Count(), 7); ++length) {
    const int rank = pile.Item(pile.Count() - length)->rank;
    if (seen >> rank & 1) break;
    seen |= 1u << rank;
    low = std::min(low, rank), high = std::max(high, rank);
    if (length >= 3 && high - low == length - 1) longest = length;
  }
  return longest;
}
static int AlikeAtEnd(const CardCollection& pile) {
  int alike = 0;
  while (alike < pile.Count() && pile.Item(pile.Count() - 1 - alike)->rank == pile.LastCard()->rank) ++alike;
  return alike;
}

// The move's reason: nothing, a run of 7 to 3 or cards alike, then nothing, 15 or 31.
static const std::string& PlayReason(int first, int then) {
  static const auto reasons = [] {
    const char* firsts[] = {"",
                            "7 points for series of 7.",
                            "6 points for series of 6. ",
                            "5 points for series of 5. ",
                            "4 points for series of 4. ",
                            "3 points for series of 3. ",
                            "2 points for doubles. ",
                            "6 points for triples. ",
                            "12 points for quads. "};
    std::vector<std::string> texts;
    for (auto* text : firsts)
      for (auto* end : {"", "2 points for 15.", "2 points for 31."}) texts.push_back(std::string(text) + end);
    return texts;
  }();
  return reasons[static_cast<size_t>(first * 3 + then)];
}

void CountingUtilities::CountPlayMove(CardMove& move, const CardCollection& discardPile) {
  static const std::string runReasons[] = {"Series of 3", "Series of 4", "Series of 5", "Series of 6", "Series of 7"};
  static constexpr ScoreAction alikeActions[] = {ScoreAction::Pair, ScoreAction::Triple, ScoreAction::Quad};
  static const auto alikeReasons = [] {
    std::array<std::array<std::string, 14>, 3> texts;
    for (int rank = 0; rank < 14; ++rank)
      for (size_t i = 0; i < 3; ++i)
        texts[i][size_t(rank)] = (i == 0   ? "Pair of "
                                  : i == 1 ? "Triple "
                                           : "Quad of ") +
                                 GetNameForCard(PlayingCard(rank, PlayingCardSuit::None));
    return texts;
  }();
  int first = 0, then = 0, total = 0;
  if (const int run = RunAtEnd(discardPile)) {
    Explain(move, run, ScoreActionForSeriesCount(run), Reason::Lasting(runReasons[size_t(run - 3)]));
    first = 8 - run;
  }
  if (const int alike = AlikeAtEnd(discardPile); alike >= 2 && alike <= 4) {
    const auto kind = static_cast<size_t>(alike - 2);
    Explain(move, alike * (alike - 1), alikeActions[kind],
            Reason::Lasting(alikeReasons[kind][size_t(move.card->rank)]));
    first = 4 + alike;
  }
  for (auto& card : discardPile) total += card->Value();
  if (total == 15) Explain(move, 2, ScoreAction::Fifteen, "Fifteen"), then = 1;
  if (total == 31) Explain(move, 2, ScoreAction::ThirtyOne, "Thirty-One"), then = 2;
  if (first || then) move.reason = Reason::Lasting(PlayReason(first, then));
}
}
