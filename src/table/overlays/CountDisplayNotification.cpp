#include "table/overlays/CountDisplayNotification.hpp"

#include "core/rules/CountingUtilities.hpp"
#include "engine/screen.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(CountDisplayNotification)
REGISTER(CountGroup)
REGISTER(CountCombination)

void CountDisplayNotification::Created() {
  Owner().Get<Tap>()->clicked = [this] { dismiss.Set(); };
}
void CountDisplayNotification::FirstFrame() {
  if (!move) return;
  messageLabel->text = fmt::format("{} points for the {}", move->points, move->isCrib ? "crib" : "hand");
  ShowVerdict();
  ShowCombinations();
  StartRoutine(AddUp());
}

void CountDisplayNotification::ShowVerdict() {
  if (move->Autocount) return;
  if (move->IsPerfectCount()) {
    verdictLabel->text = "Perfect count!";
    perfect.Set();
  } else if (move->IsOverCount()) {
    verdictLabel->text = fmt::format("Over by {} points\n{} point penalty", move->OverCountedPoints(), move->Penalty);
    over.Set();
  } else if (move->IsUnderCount()) {
    verdictLabel->text = fmt::format("Missed {} points", move->MissedPoints());
    under.Set();
  }
}

// One combination after the other, quicker where there are many.
engine::Routine CountDisplayNotification::AddUp() {
  const auto parts = combinations->GetAllInChildren<CountCombination>();
  for (auto& part : parts) part->Owner().alpha = 0;
  const double pause = std::min(.2, 1.2 / double(parts.size() + 1));
  int total = 0;
  for (auto& part : parts) {
    co_await engine::Seconds(pause);
    total += part->Points();
    totalLabel->text = std::to_string(total);
    engine::Fade(part->Owner(), 1, .15);
  }
  totalLabel->text = std::to_string(move->points);
}

static std::string GroupOf(ScoreAction action) {
  switch (action) {
    case ScoreAction::Nob: return "Nob";
    case ScoreAction::Fifteen: return "Fifteen";
    case ScoreAction::Pair: return "Pair";
    case ScoreAction::Triple: return "Three alike";
    case ScoreAction::Quad: return "Four alike";
    case ScoreAction::Flush4:
    case ScoreAction::Flush5: return "Flush";
    default: return "Run";
  }
}
void CountDisplayNotification::ShowCombinations() {
  std::vector<std::pair<std::string, std::vector<Ptr<ExplanationMove>>>> groups;
  for (auto& record : move->explanation) {
    if (record->points == 0) continue;
    const auto name = GroupOf(record->scoreAction);
    if (groups.empty() || groups.back().first != name) groups.push_back({name, {}});
    groups.back().second.push_back(record);
  }
  for (auto& [name, records] : groups)
    engine::Make<CountGroup>(*combinations).Show(records.size() > 1 ? name + "s" : name, records);
  const float room = combinations->Size().x;
  engine::LayoutNow(*combinations);
  combinations->scale = std::min(1.f, room / combinations->Get<engine::Row>()->ContentSize(combinations->Size()).x);
}

void CountGroup::Show(const std::string& name, const std::vector<Ptr<ExplanationMove>>& records) {
  caption->text = name;
  for (auto& record : records) engine::Make<CountCombination>(*combinations).Show(*record);
}
void CountCombination::Show(const ExplanationMove& record) {
  worth = record.points;
  points->text = std::to_string(worth);
  for (auto& card : *record.Cards) cards->cards += "m-" + card->Identifier() + " ";
  Owner().place.size.x = cards->card + cards->spacing * float(record.Cards->Count() - 1);
}

void CountDisplayNotification::Sample() {
  move = New<CountMove>();
  CountingUtilities::CountHand(move.get(), CardCollection("7D,8C,8H,9S"), PlayingCard::Create("KC"), false);
}
}
