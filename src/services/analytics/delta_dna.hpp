#pragma once
#include <functional>

#include "base/log.hpp"
#include "base/money.hpp"

namespace services {
// What changes hands in a purchase.
struct DeltaDnaProduct {
  struct Amount {
    std::string name, type;
    int64_t amount = 0;
    void Fields(Archive& a) { a("name", name), a("type", type), a("amount", amount); }
  };
  struct RealCurrency {
    std::string type;    // its ISO code
    int64_t amount = 0;  // in its smallest coin
    void Fields(Archive& a) { a("realCurrencyType", type), a("realCurrencyAmount", amount); }
  };
  std::vector<Amount> virtualCurrencies, items;
  std::optional<RealCurrency> realCurrency;
  void Fields(Archive& a) {
    a("virtualCurrencies", virtualCurrencies), a("items", items), a("realCurrency", realCurrency);
  }
};
struct DeltaDnaTransaction {
  std::string name, type;
  DeltaDnaProduct productsReceived, productsSpent;
  std::string productId, receipt, signature, server;
  Json parameters = Json::object();
  void Fields(Archive& a) {
    a("transactionName", name), a("transactionType", type), a("productsReceived", productsReceived);
    a("productsSpent", productsSpent), a("productID", productId), a("transactionReceipt", receipt);
    a("transactionReceiptSignature", signature), a("transactionServer", server);
  }
};

struct DeltaDnaConfiguration {
  std::string environmentKey, collectUrl, engageUrl;
  LogKind logLevel = LogKind::Warning;
  bool debugMode = false, multipleActionsForEventTriggers = false, multipleActionsForImageMessages = false;
};

// The makers' view of how the game is played.
class DeltaDna {
 public:
  using Engagement = std::function<void(const Json& parameters)>;  // null when there is no answer
  virtual ~DeltaDna() = default;
  virtual void Start(const DeltaDnaConfiguration& configuration, const std::string& userId) = 0;
  virtual void Upload() = 0;
  virtual bool IsUploading() const = 0;
  virtual void RequestSessionConfiguration() = 0;
  virtual void RequestEngagement(const std::string& decisionPoint, Engagement answer) = 0;
  virtual void RecordEvent(const std::string& name, const Json& parameters) = 0;
  virtual void RecordTransaction(const DeltaDnaTransaction& transaction) = 0;
  virtual DeltaDnaProduct::RealCurrency Convert(const std::string& currency, Money price) const = 0;
};
DeltaDna& TheDeltaDna();
}
