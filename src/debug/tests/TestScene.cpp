#include "debug/tests/TestScene.hpp"

#include <vector>

#include "app/AppController.hpp"
#include "app/StartArguments.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
static std::vector<TestScene>& AllTestScenes() {
  static std::vector<TestScene> all;
  return all;
}
bool Register(TestScene scene) {
  AllTestScenes().push_back(scene);
  return true;
}
class TestSceneClose : public Component {
  void Created() override {
    Owner().Get<Tap>()->clicked = [this] { Owner().GetInParents<Canvas>()->Owner().Destroy(); };
  }
};
REGISTER(TestSceneClose)

SCREEN(test, "a scene for testers; test alone lists them") {
  if (!AppController::IsDebug()) return;
  for (auto& scene : AllTestScenes()) {
    if (word == scene.name) return scene.open();
    if (word.empty()) LogInfo("test:{}  {}", scene.name, scene.help);
  }
  if (!word.empty()) LogError("there is no test scene '{}'", word);
}
}
