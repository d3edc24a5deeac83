#pragma once
#include "engine/dialog.hpp"
#include "engine/scroll.hpp"
#include "engine/widgets.hpp"

// Small screens that show how screens are made, and that the engine's own tests play.
namespace trial {
using namespace engine;

class SampleDialog : public Dialog<bool> {
 public:
  struct Options {
    std::string title, message, yes = "Yes", no = "No";
  };
  void Show(const Options& options);
  FIELDS(Dialog, title, message, yes, no)

 protected:
  void Created() override;

 private:
  Ref<Label> title, message;
  Ref<Button> yes, no;
};

struct Standing {
  std::string name, portrait;
  int score = 0;
  bool me = false;
};
class SampleRow : public Component {
 public:
  void Show(const Standing& standing, int index);
  FIELDS(Component, place, name, score, portrait, mine, others)

 private:
  Ref<Label> place, name, score;
  Ref<Picture> portrait;
  const Surface *mine = nullptr, *others = nullptr;
};
class SampleBoard : public Dialog<bool> {
 public:
  using Options = std::vector<Standing>;
  void Show(Options standings) { rows->Show<SampleRow>(std::move(standings)); }
  void Sample() override;
  FIELDS(Dialog, rows, done)

 protected:
  void Created() override {
    done->clicked = [this] { Finish(true); };
  }

 private:
  Ref<List> rows;
  Ref<Button> done;
};

class SampleWidgets : public Dialog<bool> {
 public:
  FIELDS(Dialog, done)

 protected:
  void Created() override {
    done->clicked = [this] { Finish(true); };
  }

 private:
  Ref<Button> done;
};

class SampleNotice : public Component {
 public:
  void Show(int score, const std::string& why);
  FIELDS(Component, points, reason, dismiss, &SampleNotice::CountUp, Ends(&SampleNotice::Gone))

 protected:
  void Created() override;

 private:
  Routine Count();
  void CountUp() { StartRoutine(Count()); }
  void Gone() { Owner().Destroy(); }
  Ref<Label> points, reason;
  Trigger dismiss;
  int total = 12;
};
}
