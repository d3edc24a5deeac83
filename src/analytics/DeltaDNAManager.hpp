#pragma once
#include <functional>

#include "app/Singletons.hpp"
#include "app/records/StorePurchase.hpp"
#include "engine/template.hpp"

namespace services {
struct DeltaDnaTransaction;
}
namespace cribbage {
struct CatalogItem;

// The link to DeltaDNA: holds events until its start is over, and reports purchases by itself.
class DeltaDNAManager : public SingletonComponent<DeltaDNAManager> {
 public:
  engine::Routine InitDeltaDNA();
  void RecordEvent(const std::string& eventName, const Json& eventParams);
  void TermsOfServiceAccepted() { RecordEvent("privacyForm", Json::object()); }
  void IdfaPromptDisplayed() { RecordEvent("idfaNativePromptShown", Json::object()); }

  bool _disabled = false;
  FIELDS(Component, _disabled)

 private:
  void Start();
  engine::Routine CheckIfSegmentationIsReady();
  void OnIsInitializedHandler(const Json& parameters);
  engine::Routine ReloadConfiguration();
  void OnProductPurchased(const StorePurchase& purchase);
  void OnCoinsPurchaseCompleted(const CatalogItem& catalogItem);
  void Record(services::DeltaDnaTransaction transaction);
  void WhenInitialized(std::function<void()> record);
  void CompleteInitialization();

  bool isInitialized = false;
  std::vector<std::function<void()>> held;  // in their order, until then
  engine::Utc _initializationStarted{};
  int _numberOfRetries = 0;
};
}
