#pragma once
#include "ui/Widgets.hpp"

// Parts with a single purpose each.
namespace cribbage {
class MirrorTextField : public Component {
 public:
  Ref<Label> Target;
  FIELDS(Component, Target)

 private:
  void Frame() override;
};

class BundleVersionLabel : public Component {
 public:
  std::string versionPrefixText;
  FIELDS(Component, versionPrefixText)

 private:
  void FirstFrame() override;
};

class PlaySoundOnAwake : public Component {
 public:
  std::string soundName;
  FIELDS(Component, soundName)

 private:
  void Enabled() override;
};

class Pinger : public Component {
 public:
  bool hasInitialized = false;

 private:
  void Created() override { hasInitialized = true; }
};
// Wakes the children that have never been awake.
class PingManager : public Component {
  void Created() override;
};

class WebGLOnly : public Component {
  void Created() override { Owner().Destroy(); }
};
class HoverBehavior : public Component {
 public:
  float hoverScale = 1.2f;
  bool dragging = false;
  FIELDS(Component, hoverScale, dragging)
};
}
