#pragma once
#include "ui/Widgets.hpp"

// Parts that adapt a screen to its device.
namespace cribbage {
struct SafeArea {
  static engine::Box Get();  // in pixels, from the bottom left corner of the screen
  static bool IsInset() { return Get().x > 0; }
};

// Keeps a panel within the safe area.
class SetCanvasBounds : public Component {
 public:
  Ref<Object> panel;
  FIELDS(Component, panel)

 private:
  void Frame() override;
  engine::Box lastSafeArea;
};

// Another width, or other distances from the sides, on a device with a notch.
class AdjustSafeAreaWidth : public Component {
 public:
  struct OffsetData {
    float normalOffsetLeft = 0, adjustedOffsetLeft = 0, normalOffsetRight = 0, adjustedOffsetRight = 0;
  };
  float normalWidth = 0, adjustedWidth = 0;
  bool isFullStretch = false, isSizeWithCurrentAnchor = true;
  OffsetData offsetData;
  FIELDS(Component, normalWidth, adjustedWidth, isFullStretch, isSizeWithCurrentAnchor, offsetData)

 private:
  void Created() override;
};
std::string Read(const std::string& text, AdjustSafeAreaWidth::OffsetData& offsets);

// Draws its object as if the screen had the reference's width (match 0), its height (1) or something between.
class CanvasScaler : public Component {
 public:
  Vec referenceResolution{1920, 1080};
  float matchWidthOrHeight = 0;
  FIELDS(Component, referenceResolution, matchWidthOrHeight)
  void Arrange(Vec) override;
};
class CanvasScalerModifier : public Component {
 public:
  bool isCheckIpad = false, isChecWide = false;
  float matchWidthOrHeightWide = 1, matchWidthOrHeightIPAD = 0;
  FIELDS(Component, isCheckIpad, isChecWide, matchWidthOrHeightWide, matchWidthOrHeightIPAD)

 private:
  void Frame() override;  // a phone may be unfolded, a window pulled larger
  std::optional<float> usual;
  float fitted = 0;
};

// Brings a canvas that a scene holds before those opened earlier.
class CanvasSetWorldCamera : public Component {
 public:
  bool isSetOrder = true;
  FIELDS(Component, isSetOrder)

 private:
  void Created() override;
};
class CanvasSetWorldCameraManual : public Component {};  // every canvas is drawn by the one camera there is
}
