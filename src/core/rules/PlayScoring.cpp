/*
 * Scores the card just laid in the pegging. CountPlayMove looks for a run with RunWith and for
 * equal ranks with AlikeWith, then adds up the whole pile for 15 or 31; Explain books each find on
 * the move as points plus a record. The pile must already hold the laid card on top, which is why
 * the searches get a count one lower. The reason texts are function statics because
 * Reason::Lasting keeps only a pointer to them.
 */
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

// Walks down the pile and remembers the longest stretch that forms a run in whatever order. A
// repeated rank ends the walk, so the ranks seen are distinct and a spread of length - 1 means no
// gaps. With 4, 2, 5 in the pile and a 3 laid, three cards span 2 to 5 and don't count, but the
// fourth fills the gap and gives 4.
int CountingUtilities::RunWith(const PlayingCard& card, const CardCollection& pile, int count) {
  int longest = 0, low = card.rank, high = card.rank;
  unsigned seen = 1u << card.rank;
  for (int length = 2; length <= std::min(count + 1, 7); ++length) {
    const int rank = pile.Item(count + 1 - length)->rank;
    if (seen >> rank & 1) break;
    seen |= 1u << rank;
    low = std::min(low, rank), high = std::max(high, rank);
    if (length >= 3 && high - low == length - 1) longest = length;
  }
  return longest;
}
int CountingUtilities::AlikeWith(const PlayingCard& card, const CardCollection& pile, int count) {
  int alike = 0;
  while (alike < count && pile.Item(count - 1 - alike)->rank == card.rank) ++alike;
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
  // Three endings per beginning: a run of 3 that makes 15 has first 5 and then 1, so it takes
  // entry 16.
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
  const int below = discardPile.Count() - 1;
  int first = 0, then = 0, total = 0;
  if (const int run = RunWith(*move.card, discardPile, below)) {
    Explain(move, run, ScoreActionForSeriesCount(run), Reason::Lasting(runReasons[size_t(run - 3)]));
    first = 8 - run;
  }
  if (const int alike = AlikeWith(*move.card, discardPile, below); alike >= 1 && alike <= 3) {
    const auto kind = static_cast<size_t>(alike - 1);
    // One, two or three equal cards below give 2, 6 or 12 points, two for each pair that can be
    // formed.
    Explain(move, alike * (alike + 1), alikeActions[kind],
            Reason::Lasting(alikeReasons[kind][size_t(move.card->rank)]));
    // This can't overwrite a run's index: an equal card right below ends RunWith at its first
    // step, with 0.
    first = 5 + alike;
  }
  for (auto& card : discardPile) total += card->Value();
  if (total == 15) Explain(move, 2, ScoreAction::Fifteen, "Fifteen"), then = 1;
  if (total == 31) Explain(move, 2, ScoreAction::ThirtyOne, "Thirty-One"), then = 2;
  if (first || then) move.reason = Reason::Lasting(PlayReason(first, then));
}
}
