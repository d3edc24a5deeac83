#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace cribbage {
// One question to the player. It calls back when the next one may come.
class IConsentServiceItem {
 public:
  virtual ~IConsentServiceItem() = default;
  virtual const char* Name() const = 0;
  virtual void ShowConsentPrompt(std::function<void()> callback) = 0;
};
std::unique_ptr<IConsentServiceItem> PushPrompt();                          // may the phone show reminders
std::unique_ptr<IConsentServiceItem> IdfaPrompt(std::string preAttDialog);  // may other apps recognise it
std::unique_ptr<IConsentServiceItem> GdprPrompt();                          // may ads be chosen for the player

// Which questions come where, and in which order: from the phone's system, and from three remote variables.
class ConsentServiceFlow {
 public:
  using Items = std::vector<std::unique_ptr<IConsentServiceItem>>;
  ConsentServiceFlow();
  const Items* GetConsentFlowByLocation(const std::string& place) const;  // null: none
  static std::string IDFA_PromptLocation();
  static std::string PushRequestLocation();
  static std::string IDFA_PrePrompt_DialogID();

 private:
  void AddItemToFlowList(const std::string& place, std::unique_ptr<IConsentServiceItem> item);
  void InsertItemToFlowList(size_t index, const std::string& place, std::unique_ptr<IConsentServiceItem> item);
  std::map<std::string, Items> placesPromptDictionary;
};
}
