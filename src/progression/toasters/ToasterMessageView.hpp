#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// The banner: slides in, stays a moment and slides out again.
class ToasterMessageView : public Component {
 public:
  // The icon is a picture, or a template that fills the box, or nothing.
  void Show(const std::string& text, const std::string& icon, const std::string& iconPrefab,
            std::function<void()> completionHandler);
  void SetupView(const std::string& text, const std::string& icon, const std::string& iconPrefab);
  void PlayAnimation(std::function<void()> completionHandler);

  Ref<Picture> _iconContainer;
  Ref<Label> _text;
  float _animationDuration = .3f, _pauseDuration = 1, _visibleYOffset = -13;  // up from its anchor
  FIELDS(Component, _iconContainer, _text, _animationDuration, _pauseDuration, _visibleYOffset)

 protected:
  void Sample() override;

 private:
  void SetIconPrefab(const std::string& iconPrefab);
};
}
