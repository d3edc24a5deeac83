#include "table/breakdown/ScoringCardPanel.hpp"

#include "app/utils/TextFormat.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "goals/slots/ActionProgressLocalization.hpp"
#include "table/cards/CardFactory.hpp"

namespace cribbage {
REGISTER(ScoringPointCardPanel)
REGISTER(ScoringCardPanel)

void ScoringPointCardPanel::CreateCombinationCards(const EORMoveData& moveData) {
  SetCombinationPoint(moveData.scoreAction);
  combinationCards->cards.clear();
  for (auto& card : CardCollection(moveData.moveCradsId)) combinationCards->cards += "m-" + card->Identifier() + " ";
}
void ScoringPointCardPanel::SetCombinationPoint(ScoreAction actionName) {
  pointAmountNameLabel->text = ActionProgressLocalization::GetScoreLocalization(actionName);
  pointAmountLabel->text = std::to_string(CountingUtilities::GetScoreForAction(actionName));
}

// A record stays until the next one of its kind, so it may tell of other cards.
static bool IsMadeOf(const EORPlayerMoveData& move, const CardCollection& hand, const Ptr<PlayingCard>& topCard) {
  return std::ranges::all_of(move.movesData, [&](auto& combination) {
    const CardCollection cards(combination.moveCradsId);
    return std::all_of(cards.begin(), cards.end(), [&](auto& card) {
      return hand.Contains(*card) || (topCard && topCard->Identifier() == card->Identifier());
    });
  });
}

void ScoringCardPanel::SetupScoringPanelData(const Ptr<PlayingCard>& topCard, const CardCollection& handCards,
                                             const std::optional<EORPlayerMoveData>& move, bool isCrib, bool isBest) {
  Owner().SetActive(handCards.Count() > 0);
  if (handCards.Count() == 0) return;
  const auto count = isCrib ? CountingUtilities::CountCrib : CountingUtilities::CountHand;
  SetTitleText(isBest ? bestTitleTemplate : titleTextTemplate, count(nullptr, handCards, topCard, false));
  handParentTransform->cards = CardFactory::FacesOf(handCards);
  topCardTransform->cards = topCard ? CardFactory::FacesOf(CardCollection({topCard})) : "";
  if (!move || !IsMadeOf(*move, handCards, topCard)) return;
  for (auto& combination : move->movesData) CreateScoreCombinationPanel(combination);
}
void ScoringCardPanel::SetTitleText(const std::string& pattern, int points) {
  titleTextLabel->text = FormatText(pattern, {points});
}
void ScoringCardPanel::CreateScoreCombinationPanel(const EORMoveData& combination) {
  auto& line = engine::Make<ScoringPointCardPanel>(*scoringPointPanelsParent);
  if (backgroundSprite) line.SetBackgroundImage(*backgroundSprite);
  line.CreateCombinationCards(combination);
}
}
