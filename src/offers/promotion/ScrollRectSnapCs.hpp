#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// Cards below each other, one of them in sight. A swipe turns to the next; after the last comes the first.
class ScrollRectSnapCs : public Scroll {
 public:
  ScrollRectSnapCs();
  float smoothSpeed = 5, threshold = 50, minimalDistanceToEnd = .1f;
  FIELDS(Scroll, smoothSpeed, threshold, minimalDistanceToEnd)
  engine::Signal<int> PageChangedEvent;

  void Next() { Turn(1); }
  void Previous() { Turn(-1); }
  bool IsResting() const { return Offset().y == Target(); }
  bool Pointer(const engine::PointerEvent& event) override;
  void Arrange(Vec size) override;

 protected:
  void FirstFrame() override;
  void Frame() override;

 private:
  int Count() const;
  float Target() const;
  void Turn(int pages);
  int place = 0;  // grows and falls without end while it turns
  bool isDragged = false;
  Subscription letters;
};

// Turns to the next card by itself, unless something else is looked at.
class AutoScrollBehaviour : public Component {
 public:
  float timeout = 2;
  FIELDS(Component, timeout)

 private:
  void FirstFrame() override;
  void Frame() override;
  float waited = 0;
};

// The mark of one card, and the row of them.
class PageBehaviour : public Component {
 public:
  Ref<Object> activePage, inactivePage;
  FIELDS(Component, activePage, inactivePage)
  void Activate(bool isInSight);
};
class ScrollPaginationBehaviour : public Component {
 public:
  engine::View pagePrefab{"PromotionalPage"};
  FIELDS(Component, pagePrefab)
  void InitPages(int count);
  void ActivatePage(int number);

 private:
  std::vector<Ref<PageBehaviour>> scrollPages;
};
}
