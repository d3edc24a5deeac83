#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A bar whose width stands for a value, and a text such as "38/100".
class ProgressBar : public Component {
 public:
  Ref<Object> progresBarTransform;
  float xLengthMax = 740;  // 0: what its object has room for
  Ref<Label> progressInfoText;
  std::string textTemplate = "{0}/{1}";
  FIELDS(Component, progresBarTransform, xLengthMax, Optional(progressInfoText), textTemplate)
  void SetProgressBarValue(float currentValue, float threshold);
  void Sample() override { SetProgressBarValue(37.6f, 100); }
  void Arrange(Vec size) override;

 private:
  float ratio = 0;
};
}
