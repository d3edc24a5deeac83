#pragma once
#include "app/localization/LocalizationManager.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// Keeps a part of the same object in the player's language: `Title Label LocalizedText key=STRING_TITLE`.
class LocalizedPart : public Component {
 public:
  std::string key;
  FIELDS(Component, key)
  void SetKey(const std::string& newKey);
  virtual void Localize() = 0;

 protected:
  void Enabled() override;
  void Disabled() override { subscription.Drop(); }

 private:
  Subscription subscription;
};

class LocalizedText : public LocalizedPart {
 public:
  void Localize() override;

 private:
  void Enabled() override;  // without a key, the label's text is the key
  Ref<Label> textMesh;
};

class LocalizedImage : public LocalizedPart {
 public:
  void Localize() override;  // a key without a picture changes nothing
};
class LocalizedSpriteRenderer : public LocalizedImage {};
}
