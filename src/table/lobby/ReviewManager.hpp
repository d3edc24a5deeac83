#pragma once
#include <functional>
#include <string>

#include "app/Service.hpp"

namespace cribbage {
// Asks satisfied players to rate the game, and sends unhappy ones to a survey. Answers go with the account.
class ReviewManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static bool IsEnabled();
  static bool ShouldShowReview();
  // False when nothing is shown; then the handler is never called.
  static bool ShowReview(std::function<void(bool)> completionHandler);
  static void TriggerEventOccurred(const std::string& triggerName);
  static void Reset();

  static bool hasReviewed();
  static int DeclinedCount();
  static void SetDeclinedCount(int count);
  static bool DeclineCountExceeded() { return DeclinedCount() > 3; }
  static int LastLevelDisplayed();
  static bool UserIsUnhappy();
  static bool ShowOnNextOpportunity();
  static std::string TriggerName();
  static std::string ReviewURL();
  static std::string SurveyURL();
  static bool isReviewSupported();

 private:
  void ObserveTriggers();
};
}
