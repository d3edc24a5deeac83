#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// An error above everything else, however many views are open.
class ErrorCanvas : public PresentableCanvas {
 public:
  static constexpr int kOrder = 20000;
  static ErrorCanvas& Show(std::string message, std::function<void()> handler = {});
  static ErrorCanvas& ShowOfflineConnection(const std::string& source, const std::string& error,
                                            std::function<void()> handler = {});
  void Dismiss() override;

  Ref<Label> errorMessageLabel;
  Ref<Button> close;
  FIELDS(PresentableCanvas, errorMessageLabel, close)

 protected:
  void Created() override;
  void FirstFrame() override;
  void Sample() override;

 private:
  std::string message;
};
}
