#pragma once
#include "app/utils/Extensions.hpp"
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The landlord says something about challenges. A tap on him ends it, and so does the end of what he speaks of.
class FirstTimeHint : public PresentableCanvas {
 public:
  using Handler = std::function<void()>;
  Ref<Tap> hint;
  FIELDS(PresentableCanvas, hint)
  void EndWith(const Component& subject);
  static bool IsFirstTime(const std::string& name);  // from then on it isn't

 protected:
  void FirstFrame() override;
};

template <class Hint>
class FirstTimeHintOf : public FirstTimeHint {
 public:
  static Hint& Show(Handler handler) {
    auto& shown = engine::Open<Hint>();
    shown.completionHandler = std::move(handler);
    return shown;
  }
  // The first time only; later there is nothing to explain, and null.
  static FirstTimeHint* ShowOnce(const Component* subject = nullptr, Handler handler = {}) {
    if (!IsFirstTime(engine::TypeName(typeid(Hint)))) return nullptr;
    auto& shown = Show(std::move(handler));
    if (subject) shown.EndWith(*subject);
    return &shown;
  }
};

class FirstTimeChallengeCollect : public FirstTimeHintOf<FirstTimeChallengeCollect> {
  void FirstFrame() override;
};
class FirstTimeChallengeInstantReplenish : public FirstTimeHintOf<FirstTimeChallengeInstantReplenish> {};
class FirstTimeChallengeStart : public FirstTimeHintOf<FirstTimeChallengeStart> {};
class FirstTimeChallengeStartNewGame : public FirstTimeHintOf<FirstTimeChallengeStartNewGame> {};
}
