#include "table/overlays/CountDisplayNotification.hpp"

#include "core/rules/CountingUtilities.hpp"
#include "table/look/CardPicture.hpp"

namespace cribbage {
REGISTER(CountDisplayNotification)
REGISTER(CountCombination)

void CountDisplayNotification::FirstFrame() {
  if (!move) return;
  messageLabel->text = fmt::format("{} points for the {}", move->points, move->isCrib ? "crib" : "hand");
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
void CountDisplayNotification::ShowCombinations() {
  for (auto& record : move->explanation)
    if (record->points > 0) engine::Make<CountCombination>(*combinations).Show(*record);
}

static const char* NameOf(ScoreAction action) {
  switch (action) {
    case ScoreAction::Nob: return "Nob";
    case ScoreAction::Fifteen: return "15";
    case ScoreAction::Pair: return "Pair";
    case ScoreAction::Triple: return "Triple";
    case ScoreAction::Quad: return "Quad";
    case ScoreAction::Flush4:
    case ScoreAction::Flush5: return "Flush";
    default: return "Run";
  }
}
void CountCombination::Show(const ExplanationMove& record) {
  points->text = std::to_string(record.points);
  name->text = NameOf(record.scoreAction);
  for (auto& card : *record.Cards) {
    Object& face = cards->AddChild(card->Identifier());
    face.place.size = {62, 87};
    face.Add<CardPicture>().card = "m-" + card->Identifier();
  }
  Owner().place.size.x = std::max(92.f, float(record.Cards->Count()) * 40 + 34);
}

void CountDisplayNotification::Sample() {
  move = New<CountMove>();
  CountingUtilities::CountHand(move.get(), CardCollection("7D,8C,8H,9S"), PlayingCard::Create("KC"), false);
}
}
