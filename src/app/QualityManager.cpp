#include "app/QualityManager.hpp"

#include "app/SystemInfoManager.hpp"
#include "base/log.hpp"
#include "engine/screen.hpp"
#include "engine/world.hpp"

namespace cribbage {
REGISTER(QualityManager)

static constexpr int kPause = -3;  // after a change
static bool IsAtWork() { return !SystemInfoManager::IsRuntimeAndroid() && !SystemInfoManager::IsRuntimeEditor(); }
static engine::Vec ScreenPixels() { return engine::TheScreen().Size() * engine::TheScreen().Zoom(); }

void QualityManager::Created() {
  if (!IsAtWork()) return;
  engine::TheWorld().Keep(Owner());
  LogCurrentQuality();
  const auto screen = QualitySettings::resolution = ScreenPixels();
  resolutionStepWidth = int(screen.x) / 8;
  resolutionStepHeight = int(screen.y) / 8;
  minimumWidth = int(screen.x) * 5 / 8;
  LogInfo("Resolution Steps: {}x{}", resolutionStepWidth, resolutionStepHeight);
}
void QualityManager::LogCurrentQuality() const {
  LogInfo("QualitySettings: {}", QualitySettings::names[size_t(QualitySettings::level)]);
}

void QualityManager::Frame() {
  if (!IsAtWork() || engine::TheWorld().rests) return;
  const double delta = engine::TheClock().RealDelta();
  smoothDelta = smoothDelta == 0 ? delta : smoothDelta + (delta - smoothDelta) * .2;
  if (smoothDelta <= 0) return;
  const double frameRate = 1 / smoothDelta;
  const int highest = int(QualitySettings::names.size()) - 1;

  if (QualitySettings::level < highest) upCounter = frameRate > maxFrameRate ? upCounter + 1 : 0;
  if (upCounter > switchThreshold) {
    SetLevel(QualitySettings::level + 1, "QualitySettings.IncreaseLevel");
    upCounter = kPause;
  }
  downCounter = frameRate < minFrameRate ? downCounter + 1 : 0;
  if (downCounter > switchThreshold && QualitySettings::level > 0) {
    SetLevel(QualitySettings::level - 1, "QualitySettings.DecreaseLevel");
    downCounter = kPause;
  } else if (downCounter > 4 * switchThreshold) {
    DecreaseResolution();
    downCounter = kPause;
  }
}
void QualityManager::SetLevel(int level, const char* why) {
  LogInfo("{}", why);
  QualitySettings::level = level;
  LogCurrentQuality();
}

void QualityManager::DecreaseResolution() {
  const auto screen = ScreenPixels();
  auto& now = QualitySettings::resolution;
  if (now.x <= float(minimumWidth)) return;
  LogInfo("DecreaseResolution");
  now = {std::max(now.x - float(resolutionStepWidth), screen.x / 2),
         std::max(now.y - float(resolutionStepHeight), screen.y / 2)};
  LogInfo("Resolution: {}", now.x / screen.x);
  QualitySettings::level = int(QualitySettings::names.size()) / 2;
}
}
