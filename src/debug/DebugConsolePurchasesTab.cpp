#include "debug/TabPanel.hpp"
#include "progression/UnlockManager.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
// What the player owns.
class DebugConsolePurchasesTab : public TabPanel {
 public:
  Ref<Label> purchaseListLabel;
  FIELDS(TabPanel, purchaseListLabel)

 protected:
  void FirstFrame() override;
};
REGISTER(DebugConsolePurchasesTab)

static std::string Listed(const char* title, const std::vector<std::string>& ids) {
  if (ids.empty()) return {};
  std::string text = title;
  for (auto& id : ids) text += "\n    " + id;
  return text + "\n\n";
}
void DebugConsolePurchasesTab::FirstFrame() {
  const auto text = Listed("Purchases:", PurchaseManager::PurchasedItems()) +
                    Listed("Unlocked Items:", UnlockManager::UnlockedItems());
  purchaseListLabel->text = text.empty() ? "No purchases or unlocks" : text;
}
}
