#pragma once
#include <functional>
#include <string>

#include "app/Service.hpp"

namespace cribbage {
// Asks satisfied players to rate the game, and sends unhappy ones to a survey.
class ReviewManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static bool IsEnabled();
  static bool ShouldShowReview();
  // False when nothing is shown; then the handler is never called.
  static bool ShowReview(std::function<void(bool)> completionHandler);
  static void TriggerEventOccurred(const std::string& triggerName);
  static void Reset();
};
}
