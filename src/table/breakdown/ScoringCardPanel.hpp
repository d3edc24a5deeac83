#pragma once
#include "core/rules/CardCollection.hpp"
#include "table/breakdown/EORScoringController.hpp"
#include "table/look/CardRow.hpp"

namespace cribbage {
// One combination: its cards, its name and its points.
class ScoringPointCardPanel : public Component {
 public:
  void CreateCombinationCards(const EORMoveData& moveData);
  void SetCombinationPoint(ScoreAction actionName);
  void SetBackgroundImage(const engine::Surface& surface) { backgroundImage->surface = &surface; }

 private:
  Ref<Label> pointAmountNameLabel, pointAmountLabel;
  Ref<CardRow> combinationCards;
  Ref<Panel> backgroundImage;
  FIELDS(Component, pointAmountNameLabel, pointAmountLabel, combinationCards, backgroundImage)
};

// A hand or crib with all that it is worth. Without cards it isn't there.
class ScoringCardPanel : public Component {
 public:
  void SetupScoringPanelData(const Ptr<PlayingCard>& topCard, const CardCollection& handCards,
                             const std::optional<EORPlayerMoveData>& move, bool isCrib, bool isBest);

 private:
  void SetTitleText(const std::string& pattern, int points);
  void CreateScoreCombinationPanel(const EORMoveData& combination);
  std::string titleTextTemplate, bestTitleTemplate;
  Ref<Label> titleTextLabel;
  Ref<CardRow> handParentTransform, topCardTransform;
  Ref<Object> scoringPointPanelsParent;
  const engine::Surface* backgroundSprite = nullptr;  // of the opponent's combinations
  FIELDS(Component, titleTextTemplate, bestTitleTemplate, titleTextLabel, handParentTransform, topCardTransform,
         scoringPointPanelsParent, backgroundSprite)
};
}
