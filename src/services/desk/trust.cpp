#include "services/desk/trust.hpp"

#include "services/store/local_store.hpp"

namespace services {
class TrialTrust : public Trust {
  bool IsTrial() const override { return true; }
  std::string IdentityOf(const std::string&, const std::string& token) const override { return token; }
  bool IsGenuine(const std::string& receipt, const std::string& signature) const override {
    return IsGenuineReceipt(receipt, signature);
  }
};
class GuestTrust final : public TrialTrust {
  bool IsGenuine(const std::string&, const std::string&) const override { return true; }
};
class KeeperTrust final : public TrialTrust {
  bool MayOpen(bool) const override { return true; }
};
class NoTrust final : public Trust {
  bool IsTrial() const override { return false; }
  std::string IdentityOf(const std::string&, const std::string&) const override { return ""; }
  bool IsGenuine(const std::string&, const std::string&) const override { return false; }
};

template <class T>
static const Trust& The() {
  static const T trust;
  return trust;
}
const Trust& TrustInTrials() { return The<TrialTrust>(); }
const Trust& TrustInGuests() { return The<GuestTrust>(); }
const Trust& TrustInNobody() { return The<NoTrust>(); }
const Trust& TrustOfKeepers() { return The<KeeperTrust>(); }
}
