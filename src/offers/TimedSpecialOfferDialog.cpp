#include "offers/TimedSpecialOfferDialog.hpp"

namespace cribbage {
// FIXME: shows nothing yet.
static bool ShowNothing(const TimedSpecialOfferDialog::Handler& handler) {
  if (handler) handler();
  return false;
}
bool TimedSpecialOfferDialog::Show(const std::string&, const std::optional<ItemInstance>&, Handler handler) {
  return ShowNothing(handler);
}
bool TimedSpecialOfferDialog::ShowPopups(const std::string&, Handler handler) { return ShowNothing(handler); }
bool TimedSpecialOfferDialog::ShowAll(const std::string&, const Offers&, Handler handler) {
  return ShowNothing(handler);
}
bool TimedSpecialOfferDialog::TimeToShowOffersDialog() { return false; }
}
