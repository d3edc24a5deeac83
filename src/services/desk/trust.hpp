#pragma once
#include <string>

#include "base/namespace.hpp"

namespace services {
// Whose is this token, is this receipt genuine: what only others can tell. Real networks and stores come here, and
// nowhere else.
class Trust {
 public:
  virtual ~Trust() = default;
  virtual bool IsTrial() const = 0;  // test users and the pretended store: no place for real accounts
  virtual bool MayOpen(bool trial) const { return trial == IsTrial(); }  // accounts that were made so
  virtual std::string IdentityOf(const std::string& network, const std::string& token) const = 0;  // empty: nobody's
  virtual bool IsGenuine(const std::string& receipt, const std::string& signature) const = 0;
};
const Trust& TrustInTrials();   // in the game's own process, which has the pretended store beside it
const Trust& TrustInGuests();   // where a service is tried out: it can't know what their phones' stores have signed
const Trust& TrustInNobody();   // until somebody connects real ones
const Trust& TrustOfKeepers();  // for whoever looks after accounts of either kind
}
