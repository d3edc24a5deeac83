#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Points.hpp"
#include "tools/cards.hpp"
#include "tools/command.hpp"

namespace tools {
using namespace cribbage;

static std::string Explanations(const ScoredMove& move) {
  Json records = Json::array();
  for (auto& record : move.explanation) {
    Json cards = Json::array();
    for (auto& card : *record->Cards) cards.push_back(card->Identifier());
    records.push_back({{"action", Name(record->scoreAction)},
                       {"points", record->points},
                       {"cards", cards},
                       {"reason", record->reason.View()}});
  }
  return records.dump();
}

static int ScoreCards(const Arguments& arguments, bool isCrib) {
  const auto starter = arguments[2] == "-" ? std::string() : arguments[2];
  const auto cards = ReadCards(arguments[1] + (starter.empty() ? "" : "," + starter));
  if (cards->Count() != (starter.empty() ? 4 : 5))
    throw InputError("a hand and a crib have four cards, the starter one");
  const auto top = starter.empty() ? nullptr : cards->DealCard();
  CountMove move;
  if (isCrib)
    CountingUtilities::CountCrib(&move, *cards, top, false);
  else
    CountingUtilities::CountHand(&move, *cards, top, false);
  fmt::print("{{\"points\":{},\"explanations\":{}}}\n", move.points, Explanations(move));
  return 0;
}

// Every four-card hand with every starter.
template <bool isCrib>
static std::array<long, 30> Distribution() {
  std::array<std::array<uint32_t, 32>, 4> counts{};  // four, so that one result needn't wait for the other
  for (int a = 0; a < 52; ++a)
    for (int b = a + 1; b < 52; ++b)
      for (int c = b + 1; c < 52; ++c)
        for (int d = c + 1; d < 52; ++d) {
          const CardSum four = cardSums[size_t(a)] + cardSums[size_t(b)] + cardSums[size_t(c)] + cardSums[size_t(d)];
          const auto count = [&](int from, int to) {
            for (int starter = from; starter < to; ++starter)
              ++counts[size_t(starter & 3)][size_t(PointsWithStarter(four, starter, isCrib))];
          };
          count(0, a), count(a + 1, b), count(b + 1, c), count(c + 1, d), count(d + 1, 52);
        }
  std::array<long, 30> sums{};
  for (auto& part : counts)
    for (size_t points = 0; points < 30; ++points) sums[points] += part[points];
  return sums;
}

static int PrintDistribution(bool isCrib) {
  const auto start = std::chrono::steady_clock::now();
  const auto counts = isCrib ? Distribution<true>() : Distribution<false>();
  const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  Json byPoints = Json::object();
  long hands = 0;
  for (size_t points = 0; points < counts.size(); ++points) {
    byPoints[std::to_string(points)] = counts[points];
    hands += counts[points];
  }
  fmt::print("{{\"counts\":{},\"hands\":{},\"seconds\":{:.4f}}}\n", byPoints.dump(), hands, seconds);
  return 0;
}
}

COMMAND(score, "score hand|crib CARDS STARTER, score distribution hand|crib", "points with their reasons; all hands") {
  const std::string what = arguments.Count() ? arguments[0] : "";
  if (what == "distribution" && arguments.Count() == 2 && (arguments[1] == "hand" || arguments[1] == "crib"))
    return tools::PrintDistribution(arguments[1] == "crib");
  if ((what == "hand" || what == "crib") && arguments.Count() == 3) return tools::ScoreCards(arguments, what == "crib");
  throw tools::UsageError("score what?");
}

COMMAND(peg, "peg CARDS", "points of the last card in the play, 5H,5C,5S") {
  if (arguments.Count() != 1) throw tools::UsageError("peg which cards?");
  const auto pile = tools::ReadCards(arguments[0]);
  int total = 0;
  for (auto& card : *pile) total += card->Value();
  if (total > 31) throw tools::InputError("the cards since the count was last reset make 31 at most");
  cribbage::CardMove move(cribbage::MoveType::CardPlay, 0, pile->LastCard());
  cribbage::CountingUtilities::CountPlayMove(move, *pile);
  fmt::print("{{\"total\":{},\"points\":{},\"reason\":\"{}\",\"explanations\":{}}}\n", total, move.points,
             move.reason.View(), tools::Explanations(move));
  return 0;
}
