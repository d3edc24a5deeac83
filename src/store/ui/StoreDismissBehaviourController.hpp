#pragma once
#include "app/NotificationName.hpp"

namespace cribbage {
// Offers that may follow when a store is left without a purchase, in the order that the variables tell.
struct StoreDismissBehaviourController {
  static constexpr NotificationName StoreDismissOffersShowed{"StoreDismissOffersShowed"};
  static void ShowStoreDismissBehaviourDialogs();
  static void ShowDismissDialogsWithCloseCurrent();
  static void RemoveDismissBehavioursPopupsFromQueue();
};
}
