#include "debug/TabPanel.hpp"
#include "offers/promotion/CrossPromoController.hpp"

namespace cribbage {
// The clock of the cross-promotion.
class DebugCrossPromoTab : public TabPanel {
 public:
  void AddDayToCrossPromoController() { CrossPromoController::IncrementTestDays(); }
  FIELDS(TabPanel, &DebugCrossPromoTab::AddDayToCrossPromoController)
};
REGISTER(DebugCrossPromoTab)
}
