#pragma once
#include "app/Notifications.hpp"
#include "core/rules/Enums.hpp"
#include "table/powerups/AbTestsUndoForAds.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A power-up at the table: the first tap arms it, the second uses it, one elsewhere lays it down again.
class PowerupButton : public Component {
 public:
  static constexpr NotificationName ActivateNotification = Notifications::PowerupActivated,
                                    ActivateMoveHintNotification = Notifications::MoveHintActivated;
  PowerupType type = PowerupType::GoldenHand;
  void HandleClick();
  void HandleCancelClick();
  void ForceActivation();  // as both taps would, but it costs nothing
  void GetAttention();
  static void PrepareAds();
  bool IsArmed() const { return active; }

 protected:
  Ref<Label> label;
  Ref<Object> plusTextObject, count, scaleImageObject;
  FIELDS(Component, type, label, Optional(plusTextObject), Optional(count), Optional(scaleImageObject))
  void Created() override;
  void Enabled() override;
  void Disabled() override;
  virtual void OfferMore();
  virtual bool IsFree() const { return false; }
  virtual const char* UsedTrigger() const { return "Trig-Tapped"; }
  virtual bool IsShown() const;
  virtual void ShowCount(int left);

  void Trigger(const char* name);
  void ShowUsed();

 private:
  void Arm();
  void Use();
  void Used();
  void Failed(const std::string& error);
  void AddCancelButton();
  void RemoveCancelButton();
  void OfferUndoForVideo();
  void SetTappable(bool on);
  Ref<Object> cancelButton;
  AbTestsUndoForAds _abTestsUndoForAds;
  bool active = false, didActivate = false;
};

class PointDoublerButton : public PowerupButton {
 public:
  PointDoublerButton() { type = PowerupType::PointDoubler; }
  bool wasUsed = false;  // before the game was left; set it before it is shown

 private:
  void Enabled() override;
};

// Which two cards to lay away. An experiment decides whether it is an item or free.
class DiscardHintPowerUpButton : public PowerupButton {
 public:
  DiscardHintPowerUpButton() { type = PowerupType::DiscardHint; }
  Ref<Object> infinityHintObject, powerUpObject;
  FIELDS(PowerupButton, infinityHintObject, powerUpObject)

 private:
  void Created() override;
  void Enabled() override;
  void ShowCount(int left) override;
  void OfferMore() override;
  bool IsFree() const override;
  bool IsShown() const override;
  const char* UsedTrigger() const override { return "Trig-Hide"; }
};
}
