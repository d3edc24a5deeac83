#include "app/CacheManager.hpp"
#include "app/GamePlayTickTimer.hpp"
#include "app/QualityManager.hpp"
#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "services/device.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
using namespace std::chrono_literals;

struct PictureCache : testing::Test {
  engine::Bitmap red{3, 2, 0xffff0000};
  engine::Utc start{1000h};
  TemporaryFolder folder;
  void SetUp() override {
    engine::SetDataFolder(folder.path);
    engine::TheClock().Set(start);
  }
};
TEST_F(PictureCache, KeepsPicturesForTheirTime) {
  CacheManager::setTextureNamed(red, "face", "facebook");
  for (auto [age, there] : {std::pair{604800s, true}, {604801s, false}, {0s, false}}) {
    engine::TheClock().Set(start + age);
    EXPECT_EQ(CacheManager::textureNamed("face", "facebook", 604800).has_value(), there) << age.count();
  }
  CacheManager::setTextureNamed(red, "face", "facebook");
  engine::TheClock().Set(start + 100000h);
  const auto kept = CacheManager::textureNamed("face", "facebook");
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->pixels, red.pixels);
}
TEST_F(PictureCache, DropsWhatIsDamagedAndStaysInItsFolder) {
  const auto file = engine::DataFolder() / "cache/facebook/face";
  std::filesystem::create_directories(file.parent_path());
  engine::WriteFile(file, "no picture");
  EXPECT_FALSE(CacheManager::textureNamed("face", "facebook"));
  EXPECT_FALSE(std::filesystem::exists(file));
  for (auto* name : {"../face", "..", "a/b", "a\\b", ""}) {
    EXPECT_THROW(CacheManager::textureNamed(name, "facebook"), std::invalid_argument) << name;
    CacheManager::setTextureNamed(red, name, "facebook");
  }
  EXPECT_TRUE(std::filesystem::is_empty(file.parent_path()));
}

TEST(TickTimer, ServesTheLastFirstAndForgetsWhatIsOver) {
  auto& timer = GamePlayTickTimer::Instance();
  auto &first = engine::TheWorld().Add("first"), &second = engine::TheWorld().Add("second");
  std::string heard;
  timer.AddTickListener(
      first, [&] { heard += "a"; }, 1, true);
  timer.AddTickListener(
      first, [&] { heard += "b"; }, 2, false);
  timer.AddTickListener(
      second, [&] { heard += "c"; }, 0, true);
  RunFor(1, 1);
  EXPECT_EQ(heard, "");  // a whole second isn't more than one yet
  RunFor(1, 1);
  EXPECT_EQ(heard, "ca");
  RunFor(4, 1);
  EXPECT_EQ(heard, "cacbaca");
  timer.RemoveTcikListener(first);
  second.Destroy();
  RunFor(4, 1);
  EXPECT_EQ(heard, "cacbaca");
}

TEST(QualityManagers, GiveWayWhenFramesAreSlow) {
  auto& device = services::TheDevice().facts.platform;
  device = services::RuntimePlatform::Android;
  auto& idle = engine::TheWorld().Add("idle");
  idle.Add<QualityManager>();
  RunFor(20, .1);
  idle.Destroy();
  EXPECT_EQ(QualitySettings::level, 2);
  device = services::RuntimePlatform::IPhonePlayer;
  engine::TheWorld().Add("quality").Add<QualityManager>();
  RunFor(1.1, .1);
  EXPECT_EQ(QualitySettings::level, 1);
  RunFor(30, .1);
  EXPECT_LT(QualitySettings::resolution.x, 1920 * 5 / 8 + 1);
  EXPECT_GE(QualitySettings::resolution.x, 1920 / 2);
  RunFor(1, .02);
  EXPECT_EQ(QualitySettings::level, 2);
}
}
