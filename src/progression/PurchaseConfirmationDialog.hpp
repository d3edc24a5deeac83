#pragma once
#include "app/records/CatalogItem.hpp"
#include "ui/ConfirmDialog.hpp"

namespace cribbage {
// Asks before coins are spent; a league costs what is missing for it.
class PurchaseConfirmationDialog : public ConfirmDialog {
 public:
  static void Show(const CatalogItem& item, std::function<void(bool)> answer);

  Ref<Label> message;
  FIELDS(ConfirmDialog, message)
};
}
