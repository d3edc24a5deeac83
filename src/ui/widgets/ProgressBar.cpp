#include "ui/widgets/ProgressBar.hpp"

#include "app/utils/TextFormat.hpp"

namespace cribbage {
REGISTER(ProgressBar)

void ProgressBar::SetProgressBarValue(float currentValue, float threshold) {
  const float ratio = currentValue / threshold;
  progresBarTransform->SetActive(ratio > 0);
  if (ratio > 0) progresBarTransform->SetSize({ratio * xLengthMax, progresBarTransform->Size().y});
  if (progressInfoText)
    progressInfoText->text = FormatText(textTemplate, {std::lround(currentValue), std::lround(threshold)});
}
}
