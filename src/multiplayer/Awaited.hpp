#pragma once
#include <functional>
#include <string>

namespace cribbage {
// FIXME: goes when the account and the shop themselves ask the back end.
struct OnlineAccount {
  static inline std::string SessionTicket, PlayFabId, DefaultTitleId;
  static void SignIn(std::function<void()> then);  // once; nothing follows while the back end can't be reached
  static void OfferSeats();                        // at online tables, for the back end's price
};
}
