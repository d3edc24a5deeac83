#pragma once
#include "engine/fields.hpp"

// Groups place their children; of a child they take its size, `grow`, and how it is anchored across.
namespace engine {
ENUMERATION(Packing, Start, Center, End)
ENUMERATION(FitSides, None, Width, Height, Both)  // which sides of the group follow its content

class LayoutGroup : public Component {
 public:
  float spacing = 0;
  std::array<float, 4> padding{};  // left, top, right, bottom
  Packing align = Packing::Center;
  FitSides fit = FitSides::None;
  FIELDS(Component, spacing, padding, align, fit)
  Vec Fit(Vec size) override;
  virtual Vec ContentSize(Vec size) const = 0;  // with padding, in a group of that size

 protected:
  std::vector<Object*> Items() const;
  void Disabled() override;
};

class Row : public LayoutGroup {
 public:
  Vec ContentSize(Vec size) const override;
  void Arrange(Vec size) override;
};
class Column : public LayoutGroup {
 public:
  Vec ContentSize(Vec size) const override;
  void Arrange(Vec size) override;
};

// Rows that wrap where the width ends.
class Flow : public LayoutGroup {
 public:
  float lineSpacing = 0;
  FIELDS(LayoutGroup, lineSpacing)
  Vec ContentSize(Vec size) const override;
  void Arrange(Vec size) override;

 private:
  struct Line {
    std::vector<Object*> items;
    float width, height;
  };
  std::vector<Line> Lines(float room) const;
};

// Equal cells; as many columns as fit, or as told.
class Grid : public LayoutGroup {
 public:
  float cellWidth = 100, cellHeight = 100, lineSpacing = 0;
  int columns = 0;
  FIELDS(LayoutGroup, cellWidth, cellHeight, lineSpacing, columns)
  Vec ContentSize(Vec size) const override;
  void Arrange(Vec size) override;

 private:
  int Columns(float room) const;
};

// Keeps its children inside what notches and rounded corners leave.
class SafeArea : public Component {
 public:
  void Arrange(Vec size) override;
};
}
