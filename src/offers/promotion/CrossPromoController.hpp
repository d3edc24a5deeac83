#pragma once
#include <functional>
#include <optional>

#include "app/NotificationName.hpp"
#include "base/date.hpp"
#include "engine/task.hpp"

namespace engine {
class Object;
}
namespace cribbage {

// Another game of the house: full screen now and then, as a block in the free store, as a card among the lobby's news.
class CrossPromoController {
 public:
  using Handler = std::function<void()>;
  static engine::Task<> Initialize();  // reads the cloud's variables, now and whenever new ones come
  static void SetupCrossPromo();
  static bool ShowInFreeStore(engine::Object& parent);  // false: no game is promoted there
  static Utc DateTimeNow();
  static void IncrementTestDays();  // one day later, for testers

  static bool IsTimeToShow();
  // The handler hears when the screen has gone, or at once when none is shown.
  static void TryToShowCpFullscreen(Handler completionHandler);
  static void ShowQrdCpFullscreen(Handler completionHandler);
  static void CloseDialog();

  static std::optional<std::string> TryGetCrossPromoLink();  // it depends on where the game was seen last
  static void GoViaLink();
  static void SetStateFreeStore();

  // What is reported: each place once, with "Click" or "NoClick".
  static void TryToSendImpressionEvent(const std::string& result);  // for all places that wait for it
  static void TryToSendImpressionEventDirectly(const std::string& placement, const std::string& result);
  static void PreparePromoAreaCardAnalytic();
  static void TryToSendPromoAreaCardAnalytic(bool wasPressed);
  static void TryToSendCrossPromoClickEvent();
};
}
