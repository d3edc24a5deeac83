#include "table/overlays/CountDisplayNotification.hpp"

#include "core/rules/CountingUtilities.hpp"

namespace cribbage {
REGISTER(CountDisplayNotification)
REGISTER(CountGroup)
REGISTER(CountCombination)

void CountDisplayNotification::FirstFrame() {
  if (!move) return;
  messageLabel->text = fmt::format("{} points for the {}", move->points, move->isCrib ? "crib" : "hand");
  totalLabel->text = std::to_string(move->points);
  ShowVerdict();
  ShowCombinations();
}

void CountDisplayNotification::ShowVerdict() {
  std::string text;
  if (!move->Autocount) {
    if (move->IsPerfectCount())
      text = "Perfect count!";
    else if (move->IsOverCount())
      text = fmt::format("Over by {} points\n{} point penalty", move->OverCountedPoints(), move->Penalty);
    else if (move->IsUnderCount())
      text = fmt::format("Missed {} points", move->MissedPoints());
  }
  verdict->SetActive(!text.empty());
  verdictLabel->text = text;
}
static const char* GroupOf(ScoreAction action) {
  switch (action) {
    case ScoreAction::Nob: return "Nob";
    case ScoreAction::Fifteen: return "Fifteens";
    case ScoreAction::Pair: return "Pairs";
    case ScoreAction::Triple: return "Triple";
    case ScoreAction::Quad: return "Four alike";
    case ScoreAction::Flush4:
    case ScoreAction::Flush5: return "Flush";
    default: return "Runs";
  }
}
void CountDisplayNotification::ShowCombinations() {
  std::vector<std::pair<std::string, std::vector<Ptr<ExplanationMove>>>> groups;
  for (auto& record : move->explanation) {
    if (record->points == 0) continue;
    const char* name = GroupOf(record->scoreAction);
    if (groups.empty() || groups.back().first != name) groups.push_back({name, {}});
    groups.back().second.push_back(record);
  }
  for (auto& [name, records] : groups) engine::Make<CountGroup>(*combinations).Show(name, records);
}

void CountGroup::Show(const std::string& name, const std::vector<Ptr<ExplanationMove>>& records) {
  caption->text = name;
  for (auto& record : records) engine::Make<CountCombination>(*combinations).Show(*record);
}
void CountCombination::Show(const ExplanationMove& record) {
  points->text = std::to_string(record.points);
  for (auto& card : *record.Cards) cards->cards += "m-" + card->Identifier() + " ";
  Owner().place.size.x = cards->card + cards->spacing * float(record.Cards->Count() - 1);
}

void CountDisplayNotification::Sample() {
  move = New<CountMove>();
  CountingUtilities::CountHand(move.get(), CardCollection("7D,8C,8H,9S"), PlayingCard::Create("KC"), false);
}
}
