#include "ui/Overlays.hpp"

#include "app/assets/AssetIds.hpp"

namespace cribbage {
REGISTER(ActivityOverlay)
REGISTER(ActionBlockerOverlay)

Ref<ActivityOverlay> ActivityOverlay::Show() {
  return LoadView<ActivityOverlay>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ActivityOverlay);
}
void ActivityOverlay::Created() { SetDrawingOrder(LayerOrderTracker::NextOrderInLayer()); }
void ActivityOverlay::Dismiss() {
  if (Alive()) Owner().Destroy();
}

Ref<ActionBlockerOverlay> ActionBlockerOverlay::Show() {
  return LoadView<ActionBlockerOverlay>(AssetTypeConfig::GeneralUIView, GeneralUIAssetId::ActionBlockerOverlay);
}
}
