#include "engine/world.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A bar for the eye: it fills by the clock, not by the work that is done.
class LoadingSceneLoadingBar : public Component {
 public:
  Ref<Label> loadingText;
  Ref<engine::Slider> loadingSlider;
  float lerpDuration = 1, startValue = .1f, endValue = .8f;
  FIELDS(Component, loadingText, loadingSlider, lerpDuration, startValue, endValue)

 private:
  void Created() override {
    loadingSlider->changed.Add(
        *this, [this](float value) { loadingText->text = fmt::format("{}%", int(value * 100 + .001f)); });
  }
  void FirstFrame() override {
    loadingSlider->Set(startValue);
    StartRoutine(Fill());
  }
  engine::Routine Fill() {
    for (double elapsed = 0; elapsed < lerpDuration; elapsed += engine::TheClock().Delta()) {
      loadingSlider->Set(startValue + float(std::clamp(elapsed / lerpDuration, 0., 1.)) * (endValue - startValue));
      co_await engine::NextFrame();
    }
    loadingSlider->Set(endValue);
  }
};
REGISTER(LoadingSceneLoadingBar)

// Loads another scene as soon as its own has started.
class LoadScene : public Component {
 public:
  std::string sceneName;
  bool runFirstGame = false;
  FIELDS(Component, sceneName, runFirstGame)

 private:
  void FirstFrame() override {
    if (!sceneName.empty()) engine::TheWorld().Load(sceneName).Forget();
  }
};
REGISTER(LoadScene)
class LoadSceneAsync : public LoadScene {};
REGISTER(LoadSceneAsync)
}
