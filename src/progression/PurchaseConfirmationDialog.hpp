#pragma once
#include <functional>

#include "store/PurchaseManager.hpp"

namespace cribbage {
// FIXME: no dialog yet; nothing is bought.
struct PurchaseConfirmationDialog {
  static void Show(const CatalogItem&, const std::function<void(bool)>& answer) { answer(false); }
};
}
