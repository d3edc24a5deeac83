#pragma once
#include "app/AppManager.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A screen, dialog or overlay made from a template when it is shown, and destroyed when it is dismissed.
class PresentableSceneObject : public Component {
 public:
  // The view is created before this returns; set its fields then, and it reads them in its first frame.
  // Null when there is no such template.
  template <class T>
  static T* LoadView(AssetTypeConfig assetType, AssetId id) {
    const auto* view = AppManager::GetAssetByName<ObjectTemplate>(assetType, id);
    return view ? AppManager::AssetInstantiator().Instantiate<T>(*view) : nullptr;
  }
  virtual void Dismiss() = 0;

 protected:
  void DestroyAfterDismiss();
};
}
