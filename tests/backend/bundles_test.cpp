#include "backend/PlayFabBundles.hpp"

#include "engine/template.hpp"
#include "engine/theme.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
TEST(Bundles, BringDrawingsAndViewsOfAnOffer) {
  LogIn();
  const auto load = [](const char* key, const char* version) {
    return PlayFabManager::GetAssetBundle(AssetBundleInfo{key, version});
  };
  const auto missing = load("no.offer", "1.7.0"), old = load("sample.offer", "99.0"),
             first = load("sample.offer", "1.7.0"), second = load("sample.offer", "1.0.0");
  EXPECT_TRUE(old.IsComplete()) << "this game is too old for it";
  RunInRealTime([&] { return missing.IsComplete() && first.IsComplete() && second.IsComplete(); });
  EXPECT_FALSE(missing.assetBundle());
  EXPECT_FALSE(old.assetBundle());
  ASSERT_TRUE(first.assetBundle());
  EXPECT_EQ(first.assetBundle(), second.assetBundle()) << "downloaded once";
  auto& lobby = engine::TheWorld().Add("lobby");
  for (auto& view : first.assetBundle()->views) EXPECT_TRUE(engine::Make(view, lobby).Find("Star"));
  EXPECT_FALSE(engine::ArtFile("sample-star").empty());
}
}
