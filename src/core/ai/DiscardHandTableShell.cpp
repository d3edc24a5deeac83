/*
 * Fills two lookup tables with the crib rate of each pair of ranks, one for the own crib and one
 * for the opponent's. The rates stand in flat arrays that hold only the upper triangle, because
 * the order of two cards makes no difference. The constructor walks both arrays once and files
 * each number under the id that CardFormat makes of the two ranks. After that the tables are only
 * read.
 */
#include "core/ai/DiscardHandTableShell.hpp"

#include "core/ai/CardFormat.hpp"

namespace cribbage {
namespace {
// A row for each lower rank; the higher rank goes from that one to the king.
// clang-format off
constexpr int ownCribRates[] = {
    538, 423, 452, 543, 545, 385, 385, 380, 340, 342, 365, 342, 341,  // A
         572, 700, 452, 545, 393, 381, 366, 371, 355, 384, 358, 358,  // 2
              594, 491, 597, 381, 358, 392, 378, 357, 390, 359, 367,  // 3
                   563, 678, 385, 372, 383, 372, 359, 388, 359, 360,  // 4
                        879, 663, 601, 548, 543, 666, 700, 663, 666,  // 5
                             576, 498, 463, 513, 317, 341, 323, 313,  // 6
                                  592, 653, 404, 323, 353, 323, 326,  // 7
                                       545, 472, 380, 352, 319, 316,  // 8
                                            516, 429, 397, 299, 306,  // 9
                                                 476, 461, 331, 284,  // 10
                                                      533, 481, 396,  // J
                                                           479, 346,  // Q
                                                                458,  // K
};
// Laid out like the array above, so one index serves both. Here a high rate speaks against the
// pair: two fives stand at 937, against 879 in the own crib.
constexpr int otherCribRates[] = {
    602, 507, 507, 572, 601, 491, 489, 485, 455, 448, 468, 433, 430,  // A
         638, 733, 533, 611, 497, 497, 494, 470, 459, 481, 456, 452,  // 2
              668, 596, 678, 487, 501, 502, 487, 463, 486, 459, 448,  // 3
                   653, 726, 534, 488, 494, 468, 453, 458, 446, 436,  // 4
                        937, 747, 700, 630, 615, 741, 776, 734, 725,  // 5
                             708, 642, 586, 626, 431, 457, 422, 414,  // 6
                                  714, 763, 526, 431, 468, 432, 427,  // 7
                                       682, 583, 510, 459, 431, 420,  // 8
                                            639, 543, 496, 411, 403,  // 9
                                                 608, 563, 461, 388,  // 10
                                                      642, 546, 477,  // J
                                                           579, 449,  // Q
                                                                458,  // K
};
// clang-format on
}

DiscardHandTableShell::DiscardHandTableShell() {
  // Runs on through both loops and is not reset for a new row; 13 + 12 + ... + 1 makes 91 entries.
  // The ace takes 0 to 12, so a pair of twos is at 13 and 2 with 3 at 14, which is 700 in the own
  // crib. Changing the order of the loops or rows would put rates under the wrong pairs.
  size_t at = 0;
  for (int low = 1; low <= 13; ++low)
    for (int high = low; high <= 13; ++high, ++at) {
      const auto pairId = CardFormat::FormatCardPairId(low, high);
      playerCribTable[pairId] = ownCribRates[at];
      opponentCribTable[pairId] = otherCribRates[at];
    }
}
}
