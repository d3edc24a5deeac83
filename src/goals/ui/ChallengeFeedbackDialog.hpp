#pragma once
#include "base/enums.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
ENUMERATION(ChallengeFeedbackDialogAction, None = -100, Sad = -1, Indifferent = 0, Happy = 1, Dismiss = 100)

// Asks now and then how the player liked a challenge.
class ChallengeFeedbackDialog : public PresentableCanvas {
 public:
  static inline bool forceDisplay = false;  // the next one comes in any case
  static void Show(const std::string& challengeId, std::function<void()> handler);
  void Dismiss() override;

  Ref<Tap> userIsHappy, userIsNeutral, userIsSad, userDismissed;
  FIELDS(PresentableCanvas, userIsHappy, userIsNeutral, userIsSad, userDismissed)

 protected:
  void FirstFrame() override;

 private:
  static void Open(const std::string& challengeId, std::function<void()> handler);
  void Answer(ChallengeFeedbackDialogAction answer);
  std::string challengeId;
  ChallengeFeedbackDialogAction action = ChallengeFeedbackDialogAction::None;
};
}
