#include "progression/toasters/ToasterMessageView.hpp"

#include "app/AppManager.hpp"
#include "app/utils/Extensions.hpp"
#include "engine/tween.hpp"

namespace cribbage {
REGISTER(ToasterMessageView)

void ToasterMessageView::Show(const std::string& text, const std::string& icon, const std::string& iconPrefab,
                              std::function<void()> completionHandler) {
  SetupView(text, icon, iconPrefab);
  PlayAnimation(std::move(completionHandler));
}

void ToasterMessageView::SetupView(const std::string& text, const std::string& icon, const std::string& iconPrefab) {
  _text->text = text;
  Object& box = _iconContainer->Owner();
  for (auto& old : box.Children()) old->Destroy();
  box.SetActive(!icon.empty() || !iconPrefab.empty());
  _iconContainer->art.name = icon;
  if (!iconPrefab.empty()) SetIconPrefab(iconPrefab);
}
void ToasterMessageView::SetIconPrefab(const std::string& iconPrefab) {
  Object& icon = AppManager::AssetInstantiator().Instantiate(ObjectTemplate(iconPrefab), &_iconContainer->Owner());
  icon.place = {.low = {0, 0}, .high = {1, 1}};
}

void ToasterMessageView::PlayAnimation(std::function<void()> completionHandler) {
  const float resting = Owner().place.pos.y;
  engine::InOrder({engine::MoveY(Owner(), -_visibleYOffset, _animationDuration), engine::Pause(_pauseDuration),
                   engine::MoveY(Owner(), resting, _animationDuration)})
      .Then([completionHandler = std::move(completionHandler)] { EventExtensions::SafeInvoke(completionHandler); });
}

void ToasterMessageView::Sample() {
  Show("ACHIEVEMENT UNLOCKED!\n<color=white><font=\"Abadi\">Perfect hand</font></color>", "star", "", {});
}
}
