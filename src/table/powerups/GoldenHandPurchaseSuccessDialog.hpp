#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
// The golden hands owned lie in a fan and fly to their button, one after the other.
class GoldenHandPurchaseSuccessDialog : public PresentableCanvas {
 public:
  static void Show(std::function<void(bool)> handler);  // it hears once, however the dialog ends
  void StartDeal() { startDeal = true; }
  void Dismiss() override;

  Ref<Object> cardSpawnLocation, destinationLocation;
  Ref<Label> label;
  float cardMoveDuration = .25f, cardCollapseDuration = .25f, minCardScale = .25f;
  FIELDS(PresentableCanvas, cardSpawnLocation, destinationLocation, label, cardMoveDuration, cardCollapseDuration,
         minCardScale, &GoldenHandPurchaseSuccessDialog::Dismiss)

 protected:
  void FirstFrame() override;

 private:
  engine::Routine Deal();
  void Rearrange(double seconds);
  std::vector<Ref<Object>> cards;
  bool startDeal = false;
};
}
