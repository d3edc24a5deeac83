#include "services/desk/trust.hpp"

#include "services/store/local_store.hpp"

namespace services {
class TrialTrust final : public Trust {
  bool IsTrial() const override { return true; }
  std::string IdentityOf(const std::string&, const std::string& token) const override { return token; }
  bool IsGenuine(const std::string& receipt, const std::string& signature) const override {
    return IsGenuineReceipt(receipt, signature);
  }
};
class NoTrust final : public Trust {
  bool IsTrial() const override { return false; }
  std::string IdentityOf(const std::string&, const std::string&) const override { return ""; }
  bool IsGenuine(const std::string&, const std::string&) const override { return false; }
};

const Trust& TrustInTrials() {
  static const TrialTrust trust;
  return trust;
}
const Trust& TrustInNobody() {
  static const NoTrust trust;
  return trust;
}
}
