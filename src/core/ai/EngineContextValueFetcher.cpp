/*
 * Looks up the number behind a profile's word in the facts of a move. FetchValue sorts the keys
 * into card lists, single cards, pegging totals and plain numbers, and applies the measure where
 * one makes sense. Facts that are absent count as 0, some of them with a message. A fact stored as
 * an unsuitable type makes TryGetAs throw.
 */
#include "core/ai/EngineContextValueFetcher.hpp"

#include <charconv>

#include "core/ai/CardMeasures.hpp"

namespace cribbage {
static constexpr ILogger::Color red{1, 0, 0, 1};

float EngineContextValueFetcher::FetchValue(const std::string& contextKey, const MoveContext& context,
                                            const std::string& measure) {
  if (contextKey == "HandCards" || contextKey == "DiscardCards" || contextKey == "PegPile" || contextKey == "XHand") {
    CardSpan cards;
    return context.TryGetAs(contextKey, cards) ? static_cast<float>(GetMeasuredValue(cards, measure, context)) : 0;
  }
  if (contextKey == "Card" || contextKey == "StarterCard") {
    const PlayingCard* card;
    // The counting value, so a king gives 10; the measure is not applied to single cards.
    if (context.TryGetAs(contextKey, card)) return static_cast<float>(card->Value());
    logger->Log("Context Fetcher lookin' for a 'PlayingCard' that the Move Context didn't have, uh oh", red);
    return 0;
  }
  if (contextKey == "PegTotal" || contextKey == "PegCurrent") {
    float total;
    const PlayingCard* card;
    context.TryGetAs("PegTotal", total);
    // PegTotal includes the card under consideration and PegCurrent does not: at 12 with an eight
    // they give 20 and 12.
    if (contextKey == "PegTotal" && context.TryGetAs("Card", card)) total += static_cast<float>(card->Value());
    return GetMeasuredValue(total, measure);
  }
  if (contextKey == "PegDistance") {
    const PlayingCard* card;
    CardSpan pile;
    const bool hasBoth = context.TryGetAs("Card", card) && context.TryGetAs("PegPile", pile) && !pile.empty();
    // Measured in ranks, so from jack to king it is 2. With no card or no pile it is 0, the same
    // as for an equal rank.
    return GetMeasuredValue(hasBoth ? static_cast<float>(std::abs(card->rank - pile.back()->rank)) : 0, measure);
  }
  float value;
  const bool isKnown = context.TryGetAs(contextKey, value);
  // Mistakes may be absent without a message; TryGetAs has then set the value to 0.
  if (contextKey == "Mistakes") return GetMeasuredValue(value, measure);
  if (!isKnown)
    fmt::print("(unhandled context key?) Value Fetcher asked to fetch [{}] which wasn't a simple value\n", contextKey);
  return value;
}

int EngineContextValueFetcher::GetMeasuredValue(CardSpan cards, const std::string& measure,
                                                const MoveContext& context) const {
  const int count = static_cast<int>(cards.size());
  if (measure.empty()) return count;
  if (const auto known = FindCardMeasure(measure)) return known(cards, context);
  int value = 0;
  const char* end = measure.data() + measure.size();
  // The whole text must be a number: "10" counts the tens and court cards alike, while "10x" is
  // logged and gives the size of the list.
  if (const auto read = std::from_chars(measure.data(), end, value); read.ec == std::errc() && read.ptr == end)
    return static_cast<int>(std::ranges::count(cards, value, &PlayingCard::Value));
  logger->Log(fmt::format("Getting a filtered [{}] value for cards but filter unhandled", measure), red);
  return count;
}
}
