#pragma once
#include "app/records/CustomData.hpp"
#include "app/records/PlayFab.hpp"

namespace cribbage {
// The art of an offer, downloaded when it is needed.
struct AssetBundle : Counted {
  std::vector<std::string> views;  // can be made like those that the game ships
};
class WaitForAssetBundle {
 public:
  void Complete(Ptr<AssetBundle> bundle) const { state->assetBundle = std::move(bundle), state->complete = true; }
  bool IsComplete() const { return state->complete; }
  const Ptr<AssetBundle>& assetBundle() const { return state->assetBundle; }  // null when there is none

 private:
  struct State : Counted {
    bool complete = false;
    Ptr<AssetBundle> assetBundle;
  };
  Ptr<State> state = New<State>();
};

struct PlayFabBundles {
  using BundleHandler = std::function<void(const Ptr<AssetBundle>&)>;  // null when there is none
  static void GetAssetBundle(const std::optional<AssetBundleInfo>& info, BundleHandler handler);
  static WaitForAssetBundle GetAssetBundle(const std::optional<AssetBundleInfo>& info);
  static std::string GetPlatformKey(const std::string& key);
  static std::string GetLegacyPlatformKey(const std::string& key);
  static void GetContentDownloadUrl(const std::string& key, PlayFabHandler<GetContentDownloadUrlResult> handler);
};
}
