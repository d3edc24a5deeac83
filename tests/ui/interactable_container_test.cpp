#include "engine/input.hpp"
#include "engine/screen.hpp"
#include "tests/engine/run.hpp"
#include "ui/InteractableContainer.hpp"

namespace cribbage {
class Pad : public InteractableContainer {
 public:
  std::string heard;
  bool CanStartDrag(Vec at, const Event&) override { return at.x < 200; }
  void OnSingleTap(Vec, const Event&) override { heard += "1"; }
  void OnDoubleTap(Vec, const Event&) override { heard += "2"; }
  void OnDragStart(Vec at, const Event&) override { Note("start", at); }
  void OnDragMoved(Vec by, const Event&) override { Note("by", by); }
  void OnDragEnded(Vec at, const Event&) override { Note("end", at); }
  void Note(const char* what, Vec at) { heard += fmt::format("{} {:.0f},{:.0f} ", what, at.x, at.y); }
};

struct Containers : testing::Test {
  Pad* pad;
  Vec corner{100, 100};
  void SetUp() override {
    Object& root = engine::TheWorld().Add("root");
    root.place = {.low = {}, .high = {1, 1}};
    root.Add<Canvas>();
    Object& object = root.AddChild("pad");
    object.place = {.low = {}, .high = {}, .pivot = {}, .pos = corner, .size = {400, 400}};
    pad = &object.Add<Pad>();
    RunFor(.1);
  }
  void Tap(Vec at) {
    engine::TheInput().Press(corner + at);
    engine::TheInput().Release(corner + at);
  }
};

TEST_F(Containers, TellSingleFromDoubleTaps) {
  for (int i = 0; i < 3; ++i) Tap({300, 50});
  EXPECT_EQ(pad->heard, "12");
  RunFor(1);
  Tap({50, 50});
  EXPECT_EQ(pad->heard, "121");
}

TEST_F(Containers, MeasureADragFromWhereItWasPressed) {
  auto& input = engine::TheInput();
  input.Press(corner + Vec{50, 50});
  input.Move(corner + Vec{90, 50});
  input.Move(corner + Vec{100, 70});
  input.Release(corner + Vec{100, 70});
  EXPECT_EQ(pad->heard, "start 50,50 by 40,0 by 10,20 end 100,70 ");
  EXPECT_EQ(pad->State(), InteractionState::Dragging);
}

TEST_F(Containers, ReportADragThatMayNotStartAsATap) {
  auto& input = engine::TheInput();
  input.Press(corner + Vec{300, 50});
  input.Move(corner + Vec{350, 50});
  input.Release(corner + Vec{350, 50});
  EXPECT_EQ(pad->heard, "1");
  EXPECT_EQ(pad->State(), InteractionState::Ready);
}
}
