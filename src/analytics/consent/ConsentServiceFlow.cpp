#include "analytics/consent/ConsentServiceFlow.hpp"

#include <algorithm>

#include "analytics/consent/ConsentServiceManager.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/logs/LogicLog.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
using Place = ConsentServiceABTestStringHolder;
using Variable = ABTestPredefinedVariable;

// A misspelt place would be one that no screen ever asks at.
static std::string PlaceOf(Variable variable) {
  static constexpr std::string_view known[] = {Place::NO_IDFA,
                                               Place::LOBBY_POSITION,
                                               Place::LOGINSCREEN_LOCATION,
                                               Place::PUSH_PRE_IDFA_POSITION,
                                               Place::POST_TUTORIAL_POSITION,
                                               Place::PUSH_POST_IDFA_POSITION,
                                               Place::INTRO_ANIMATION_LOCATION};
  const std::string usual(Place::INTRO_ANIMATION_LOCATION);
  const auto place = VariableManager::GetVariable(variable, usual);
  return std::ranges::find(known, place) == std::end(known) ? usual : place;
}
std::string ConsentServiceFlow::IDFA_PromptLocation() { return PlaceOf(Variable::IDFA_PromptLocation); }
std::string ConsentServiceFlow::PushRequestLocation() { return PlaceOf(Variable::PushRequestLocation); }
std::string ConsentServiceFlow::IDFA_PrePrompt_DialogID() {
  return VariableManager::GetVariable(Variable::IDFA_PrePrompt_DialogID, "");
}

// Since 14.5 an iPhone wants to be asked before anybody recognises it.
static bool PhoneAsksAboutTracking() {
  if (!SystemInfoManager::IsBuildIOS()) return false;
  const std::string version = LocalUserSettings::GetIOSVersion();
  const bool asks = std::strtod(version.c_str(), nullptr) >= 14.5;
  ServiceLogCommand::Instance().AddLog("IOS145 " + version);
  ServiceLogCommand::Instance().AddLog(fmt::format("IsIDFA_IOS145_Version {}", asks));
  return asks;
}
ConsentServiceFlow::ConsentServiceFlow() {
  ServiceLogCommand::Instance().AddLog("ConsentServiceFlow platform " + SystemInfoManager::Platform());
  const std::string intro(Place::INTRO_ANIMATION_LOCATION);
  if (!PhoneAsksAboutTracking()) {
    AddItemToFlowList(intro, PushPrompt());
    AddItemToFlowList(intro, IdfaPrompt(""));
    AddItemToFlowList(intro, GdprPrompt());
    return;
  }
  const auto idfa = IDFA_PromptLocation(), push = PushRequestLocation();
  const bool asksForIdfa = idfa != Place::NO_IDFA;
  if (asksForIdfa) AddItemToFlowList(idfa, IdfaPrompt(IDFA_PrePrompt_DialogID()));
  if (push == Place::PUSH_POST_IDFA_POSITION)
    AddItemToFlowList(idfa, PushPrompt());
  else if (push != Place::PUSH_PRE_IDFA_POSITION && push != idfa)
    AddItemToFlowList(push, PushPrompt());
  else
    InsertItemToFlowList(0, idfa, PushPrompt());
  AddItemToFlowList(asksForIdfa ? idfa : std::string(Place::LOGINSCREEN_LOCATION), GdprPrompt());
  if (asksForIdfa) AddItemToFlowList(std::string(Place::LOBBY_POSITION), GdprPrompt());
}

const ConsentServiceFlow::Items* ConsentServiceFlow::GetConsentFlowByLocation(const std::string& place) const {
  const auto found = placesPromptDictionary.find(place);
  return found == placesPromptDictionary.end() ? nullptr : &found->second;
}
void ConsentServiceFlow::AddItemToFlowList(const std::string& place, std::unique_ptr<IConsentServiceItem> item) {
  placesPromptDictionary[place].push_back(std::move(item));
}
void ConsentServiceFlow::InsertItemToFlowList(size_t index, const std::string& place,
                                              std::unique_ptr<IConsentServiceItem> item) {
  auto& items = placesPromptDictionary[place];
  items.insert(items.begin() + std::ptrdiff_t(index), std::move(item));
}
}
