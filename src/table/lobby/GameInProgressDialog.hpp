#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Asks before a new game takes the place of a saved one.
class GameInProgressDialog : public PresentableCanvas {
 public:
  enum class Result { Cancel, Start };
  static GameInProgressDialog& Show(std::function<void(Result)> handler);
  void UserSelectedStart() { Answer(Result::Start); }
  void UserSelectedCancel() { Answer(Result::Cancel); }

  Ref<Button> start, cancel;
  FIELDS(PresentableCanvas, start, cancel)

 protected:
  void FirstFrame() override;

 private:
  void Answer(Result result);
  std::function<void(Result)> completionHandler;
};
}
