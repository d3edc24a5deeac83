#include "table/hints/DiscardHandHint.hpp"

#include <charconv>

#include "base/text.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "core/ai/DiscardHandAdditionMethod.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "progression/LevelManager.hpp"

namespace cribbage {
static std::optional<int> NumberIn(std::string_view text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}
std::optional<DiscardHintLevel> DiscardHandHint::ParseLevels(std::string text) {
  constexpr auto kBrackets = "[]";
  text.erase(0, text.find_first_not_of(kBrackets));
  text.erase(text.find_last_not_of(kBrackets) + 1);
  const auto cut = text.find('/');
  if (text.find(DEFAULT) != text.npos || cut == text.npos) return {};
  const std::string_view whole = text;
  const auto last = NumberIn(whole.substr(cut + 1, whole.find('/', cut + 1) - cut - 1));
  if (!last) return {};
  return DiscardHintLevel{NumberIn(whole.substr(0, cut)).value_or(0), *last};
}

bool DiscardHandHint::CanUseDiscardHandHint() {
  auto& levels = discardHintLevel;
  if (!levels) levels = ParseLevels(VariableManager::GetVariable(ABTestPredefinedVariable::HintUnlockLevel, DEFAULT));
  const int level = LevelManager::level();
  return levels && level >= levels->minLevel && (levels->maxLevel == -1 || level <= levels->maxLevel);
}
bool DiscardHandHint::HintInventoryItemEnabled() {
  return VariableManager::Bool(ABTestPredefinedVariable::HintInventoryItemEnabled);
}

bool DiscardHandHint::CheckForFirstGame(const GameBoard& board) {
  const auto* first = dynamic_cast<const FirstGameBoard*>(&board);
  return first && first->ShouldShowCustomHand() && !first->EnableFirstGameGoldenHand();
}
// Each deal of the script ends with the two cards that belong into the crib.
DiscardHandHint::Codes DiscardHandHint::GetTutorialDiscardCard(const GameBoard& board) {
  const auto deals = static_cast<const FirstGameBoard&>(board).FixedHandCardList();
  const auto deal = size_t(board.DealCount() - 1);
  if (deal >= deals.size()) return {};
  const Codes codes = base::Split(deals[deal], ',');
  return codes.size() < 6 ? Codes() : Codes{codes[4], codes[5]};
}
DiscardHandHint::Codes DiscardHandHint::GetDiscardCard(const GameBoard& board) {
  if (CheckForFirstGame(board))
    if (auto scripted = GetTutorialDiscardCard(board); !scripted.empty()) return scripted;
  const auto best = DiscardHandAdditionMethod(std::make_unique<DiscardHandTableShell>()).GetCardForDiscardCrib(board);
  return {best.begin(), best.end()};
}
}
