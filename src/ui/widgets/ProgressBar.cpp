#include "ui/widgets/ProgressBar.hpp"

#include "app/utils/TextFormat.hpp"

namespace cribbage {
REGISTER(ProgressBar)

void ProgressBar::SetProgressBarValue(float currentValue, float threshold) {
  ratio = currentValue / threshold;
  progresBarTransform->SetActive(ratio > 0);
  Arrange(Owner().Size());
  if (progressInfoText)
    progressInfoText->text = FormatText(textTemplate, {std::lround(currentValue), std::lround(threshold)});
}

void ProgressBar::Arrange(Vec size) {
  const float margin = progresBarTransform->place.pos.x, full = xLengthMax > 0 ? xLengthMax : size.x - 2 * margin;
  if (ratio > 0) progresBarTransform->SetSize({ratio * full, progresBarTransform->Size().y});
}
}
