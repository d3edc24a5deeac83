#pragma once
#include "core/ai/MoveContext.hpp"

// What data-driven players count in a list of cards. Profiles depend on the exact figures.
namespace cribbage {
using CardMeasure = int (*)(CardSpan cards, const MoveContext& context);
CardMeasure FindCardMeasure(std::string_view name);  // null when there is none
}
