#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Asks whether the player has fun, then for a review or, if not, what is wrong.
class ReviewMeCanvas : public PresentableCanvas {
 public:
  enum class ReviewResult { Now, Later, Survey, DeclinedSurvey };
  using Handler = std::function<void(ReviewResult)>;
  static ReviewMeCanvas& Show(Handler handler);

  void UserIsHavingFun();
  void UserIsHating();
  void ReviewGame() { Answer(ReviewResult::Now); }
  void ReviewLater() { Answer(ReviewResult::Later); }
  void ShowSurvey() { Answer(ReviewResult::Survey); }
  void DeclinedSurvey() { Answer(ReviewResult::DeclinedSurvey); }

  Ref<Object> greetingsPanel, reviewRequestPanel, surveyRequestPanel;
  Ref<Button> fun, noFun, rate, later, survey, noSurvey;
  FIELDS(PresentableCanvas, greetingsPanel, reviewRequestPanel, surveyRequestPanel, fun, noFun, rate, later, survey,
         noSurvey)

 protected:
  void FirstFrame() override;
  void Gone() override { Tell(ReviewResult::Later); }

 private:
  void Tell(ReviewResult result);
  void Answer(ReviewResult result);
  Handler handler;
};
}
