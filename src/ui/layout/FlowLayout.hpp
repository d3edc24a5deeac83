#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
ENUMERATION(AlignmentType, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft,
            BottomCenter, BottomRight)

// Places its active children one after the other. The engine does so in every frame; LayoutSubviews does it at once.
class FlowLayout : public Component {
 public:
  bool autoResize = false;  // its own size follows the children
  float spacing = 0;
  std::array<float, 4> padding{};  // left, top, right, bottom
  FIELDS(Component, m_alignment, autoResize, spacing, padding)
  AlignmentType alignment() const { return m_alignment; }
  void SetAlignment(AlignmentType value);

  void LayoutSubviews() { autoResize ? SizeToFit() : UpdateLayout(); }
  void RefreshLayout() { LayoutSubviews(); }
  void SizeToFit();
  virtual Vec SizeThatFits() const = 0;
  virtual void UpdateLayout() {}

  Vec Fit(Vec size) override { return autoResize ? SizeThatFits() : size; }
  void Arrange(Vec) override { UpdateLayout(); }

 protected:
  enum class Side { Near, Middle, Far };  // left or top, centre, right or bottom
  Side Across() const { return Side(int(m_alignment) % 3); }
  Side Down() const { return Side(int(m_alignment) / 3); }
  std::vector<Object*> Items() const;
  void Disabled() override;

 private:
  AlignmentType m_alignment = AlignmentType::MiddleCenter;
};

class HorizontalFlowLayout : public FlowLayout {
 public:
  Vec SizeThatFits() const override;
  void UpdateLayout() override;
};

// Bottom alignments begin with the first child at the bottom.
class VerticalFlowLayout : public FlowLayout {
 public:
  Vec SizeThatFits() const override;
  void UpdateLayout() override;
};

// Resizes the flow layout of its object whenever its children need another size.
class AutoResizeFlowLayout : public Component {
  void FirstFrame() override { layout = Owner().Get<FlowLayout>(); }
  void Frame() override;
  Ref<FlowLayout> layout;
  Vec lastSize;
};
}
