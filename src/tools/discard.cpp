#include "core/ai/DiscardHandAdditionMethod.hpp"
#include "tools/cards.hpp"
#include "tools/command.hpp"

COMMAND(discard, "discard CARDS dealer|pone", "which two of six cards the hint lays away") {
  using namespace cribbage;
  if (arguments.Count() != 2) throw tools::UsageError("six cards and a seat are needed");
  const bool isDealer = arguments[1] == "dealer";
  if (!isDealer && arguments[1] != "pone") throw tools::UsageError(fmt::format("'{}' is no seat", arguments[1]));
  const auto cards = tools::ReadCards(arguments[0]);
  if (cards->Count() != 6) throw tools::UsageError("a discard is chosen from six cards");

  DiscardInfo info;
  const DiscardHandAdditionMethod method(std::make_unique<DiscardHandTableShell>());
  const auto discard = method.ChoiseCardForDiscardCribDebug(*cards, isDealer, [&](auto& told) { info = told; });
  Json keep = Json::array();
  for (auto& card : *cards)
    if (const auto code = card->Identifier(); code != discard[0] && code != discard[1]) keep.push_back(code);
  const Json result = {{"discard", discard},
                       {"keep", keep},
                       {"hand", info.bestHandCount},
                       {"crib", info.bestCribCount},
                       {"total", info.bestScoreCount}};
  fmt::print("{}\n", result.dump());
  return 0;
}
