#pragma once
#include "base/enums.hpp"

namespace cribbage {
// The kind of a scoring combination.
ENUMERATION(ScoreAction, None, Nob, Fifteen, ThirtyOne, LastCard, Go, Pair, Triple, Quad, SeriesOf3, SeriesOf4,
            SeriesOf5, SeriesOf6, SeriesOf7, Flush4, Flush4Crib, Flush5, PointDoubler)
}
