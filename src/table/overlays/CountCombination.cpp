#include "table/overlays/CountCombination.hpp"

#include "engine/screen.hpp"
#include "engine/template.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(CountCombination)
REGISTER(CountGroup)

void CountCombination::Show(const ExplanationMove& record) {
  combined = record.Cards;
  points->text = std::to_string(record.points);
  for (auto& card : *record.Cards) cards->cards += "m-" + card->Identifier() + " ";
  Owner().place.size.x = cards->card + cards->spacing * float(record.Cards->Count() - 1);
  Owner().alpha = 0;
}
void CountCombination::Appear() {
  engine::Fade(Owner(), 1, .15);
  if (auto* group = Owner().GetInParents<CountGroup>()) engine::Fade(group->Owner(), 1, .15);
}

static std::string CaptionOf(ScoreAction action) {
  switch (action) {
    case ScoreAction::Nob: return "Nob";
    case ScoreAction::Fifteen: return "Fifteen";
    case ScoreAction::Pair: return "Pair";
    case ScoreAction::Triple: return "Triple";
    case ScoreAction::Quad: return "Quad";
    case ScoreAction::Flush4:
    case ScoreAction::Flush5: return "Flush";
    default: return "Straight";
  }
}
void CountGroup::ShowAll(Object& row, const ScoredMove& count) {
  std::string last;
  CountGroup* group = nullptr;
  for (auto& record : count.explanation) {
    if (record->points == 0) continue;
    const auto caption = CaptionOf(record->scoreAction);
    const bool another = group && caption == last;
    if (!another) group = &engine::Make<CountGroup>(row);
    group->Owner().alpha = 0;
    group->caption->text = another ? caption + "s" : caption;
    engine::Make<CountCombination>(*group->combinations).Show(*record);
    last = caption;
  }
  engine::LayoutNow(row);
  row.scale = std::min(1.f, row.Size().x / row.Get<engine::Row>()->ContentSize(row.Size()).x);
  row.place.size.x /= row.scale;
  // The cards may become small; what they are worth must be read.
  for (auto* label : row.GetAllInChildren<Label>()) label->Owner().scale /= row.scale;
}
}
