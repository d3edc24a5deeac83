/*
 * The text travels from the static Show to the view in a static string, so there is one text for
 * all instances.
 */
#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// Data as text, over everything else.
class CommonDataView : public PresentableCanvas {
 public:
  static void Show(const std::string& textDataJson);

  Ref<Label> text;
  Ref<Tap> close;
  FIELDS(PresentableCanvas, text, close)

 protected:
  void FirstFrame() override;
  void Sample() override { textData = "{\n  \"StoreId\": \"coins\"\n}"; }

 private:
  static inline std::string textData;
};
}
