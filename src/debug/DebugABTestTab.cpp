/*
 * Lets a tester set A/B test variables by hand or by the bundle. Both ways note the value in
 * KnownValues and go through AddABTestItemView, which hands the variable to VariableManager, adds
 * a row and saves. Fetching from PlayFab ends in ParseVariableValueList, which fills the bundle
 * list and merges the values offered by the selection panel. The bundle part keeps no link to the
 * tab but finds it among its parents.
 */
#include "debug/DebugABTestTab.hpp"

#include "app/NetCheckerManager.hpp"
#include "app/logs/EventLogs.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/unicode.hpp"
#include "engine/tween.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
REGISTER(DebugABTestTab)
REGISTER(DebugABTestBundle)

void DebugABTestTab::Created() {
  variableStatePanelButton->clicked = [this] { OnSetVariablePanelState(); };
  setNewVariableButton->clicked = [this] { OnSetNewVariable(); };
  selectNewVariableButton->clicked = [this] { SelectVariableShowPanel(); };
  setSelectNewVariableButton->clicked = [this] { SetSelectVaribleValue(); };
  updateNewVariableButton->clicked = [this] { LoadVariableNameFromPrefs(); };
  variableTypeDropdown->changed = [this](int type) { OnDropdownValueChange(type); };
  sortByName->changed = sortBack->changed = [this](bool) { InitDropdownValue(); };
  std::vector<std::string> types;
  // The chosen index is later cast straight to AbTestVariableType, so the options must follow the
  // enum's values from 0 on.
  for (auto& [name, type] : NamesOf(AbTestVariableType{}).Members()) types.push_back(name);
  variableTypeDropdown->SetOptions(types);
  InitDropdownValue();
  selectVariablePanel->SetActive(false);
}
void DebugABTestTab::FirstFrame() {
  for (auto& variable : VariableManager::GetABTestVariableList()) CreateABTestItemView(variable);
}
void DebugABTestTab::Enabled() {
  // The row announces its removal by key; the tab's share is to take the variable out of
  // VariableManager.
  removals = DebugABTestVariableItemView::OnRemoveVariable.Subscribe(
      [this](const std::string& key, auto&) { RemoveVariable(key); });
}

void DebugABTestTab::InitDropdownValue() {
  std::vector<std::string> names;
  for (auto& row : kVariables) names.emplace_back(row.key);
  if (sortByName->on) std::ranges::stable_sort(names, {}, [](auto& name) { return Upper(name); });
  // Reversing comes after sorting, so both switches together give Z to A, while this one alone
  // gives the table's order backwards.
  if (sortBack->on) std::ranges::reverse(names);
  variableNameDropdown->SetOptions(names);
}
std::string DebugABTestTab::ChosenName() const {
  // With nothing chosen or no options, at throws instead of reading past the list.
  return variableNameDropdown->options.at(size_t(variableNameDropdown->chosen));
}
void DebugABTestTab::OnDropdownValueChange(int type) {
  const bool isBool = AbTestVariableType(type) == AbTestVariableType::Bool;
  boolVariableState->Owner().SetActive(isBool);
  variableValueInputField->Owner().SetActive(!isBool);
}

void DebugABTestTab::OnSetNewVariable() {
  ABTestVariable variable{.variableName = ChosenName(),
                          .variableType = AbTestVariableType(variableTypeDropdown->chosen),
                          .value = variableValueInputField->Text()};
  std::string known = variableValueInputField->Text();
  if (variable.variableType == AbTestVariableType::Bool) {
    // A bool takes its value from the switch, not from the text field. Other types keep the typed
    // text as their value, with the type stored beside it.
    variable.value = boolVariableState->on;
    known = boolVariableState->on ? "True" : "False";
  } else if (!CanParseValue(variable.variableType, known)) {
    // Leaving here, before anything is stored, means that text unfit for the type changes neither
    // the known values nor the variables.
    return LogInfo("Value Field is't correct");
  }
  KnownValues::Add(variable.variableName, known);
  AddABTestItemView(variable, true);
}
void DebugABTestTab::AddABTestItemView(const ABTestVariable& variable, bool isSave) {
  // A variable that VariableManager refuses gets no row and causes no save.
  if (!VariableManager::SetABTestDataContainer(variable)) return;
  CreateABTestItemView(variable);
  if (isSave) VariableManager::SaveAbTestData();
}
void DebugABTestTab::CreateABTestItemView(const ABTestVariable& variable) {
  engine::Make<DebugABTestVariableItemView>(variableItemViewPrefab.name, *contentTransform).SetupItemView(variable);
}
void DebugABTestTab::RemoveVariable(const std::string& key) { VariableManager::RemoveItem(key); }

void DebugABTestTab::LoadVariableNameFromPrefs() {
  // The answers arrive later, when the tab may be gone, so both callbacks hold this Ref and test
  // it before use.
  const Ref<DebugABTestTab> self(this);
  NetCheckerManager::CheckNetUpdateWithCallback([self](bool online) {
    if (!self) return;
    if (!online) return self->ErrorPlayFabValueAbsent();
    PlayFabManager::GetABTestVariableValues(
        "getAbTestVariableValue", [self](const ExecuteCloudScriptResult* result, const PlayFabError*) {
          if (!self) return;
          // No result, an error in the script and a null value all end in the same message.
          if (!result || result->Error || result->FunctionResult.is_null()) return self->ErrorPlayFabValueAbsent();
          const auto& reply = result->FunctionResult;
          // A string reply is taken as it is, since dump would put quotes around it and escape its
          // contents; other replies are turned into JSON text for the parser.
          const auto text = reply.is_string() ? reply.get<std::string>() : reply.dump();
          LogUtils::Log("Result PlayFab  " + text, "red");
          self->ParseVariableValueList(text);
        });
  });
}
void DebugABTestTab::ParseVariableValueList(const std::string& json) {
  if (json.empty()) return LogUtils::Log("PlayFab Data Is Empty", "red");
  ABTestConfig config;
  // Problems are logged but don't stop the update: whatever could be read goes on to the bundles
  // and the known values.
  for (auto& problem : FromText(json, config)) LogError("getAbTestVariableValue: {}", problem);
  bundles->SetDrupDownData(config);
  KnownValues::Merge(config.AbTestVariableData);
}
void DebugABTestTab::ErrorPlayFabValueAbsent() {
  ErrorCanvas::Show("AB Test Variable value is absent. \n Please setup PlayFab for use. \n Tnx for use our service");
  selectVariablePanel->SetActive(false);
}

void DebugABTestTab::SelectVariableShowPanel() {
  // The result is held in a local because the iterator found below points into it.
  const auto known = KnownValues::All();
  const auto values = known.find(ChosenName());
  if (values == known.end()) return ErrorPlayFabValueAbsent();
  selectVariablePanel->SetActive(true);
  variableValueDropdown->SetOptions(values->second);
}
void DebugABTestTab::SetSelectVaribleValue() {
  const auto& value = variableValueDropdown->options.at(size_t(variableValueDropdown->chosen));
  variableValueInputField->SetText(value);
  selectVariablePanel->SetActive(false);
  // The same options are set again just to move the choice to the type that fits the value, so
  // that OnSetNewVariable checks the text against it.
  variableTypeDropdown->SetOptions(variableTypeDropdown->options, int(TypeOfValue(value)));
}

void DebugABTestTab::OnSetVariablePanelState() {
  const bool shows = !newVariablePanel->ActiveSelf();
  newVariablePanel->SetActive(shows);
  // Starting from 0 lets the panel fade in at each showing; on hiding there is no fade, as it is
  // already inactive.
  newVariablePanel->alpha = 0;
  if (shows) engine::Fade(*newVariablePanel, 1, .2);
  variableStatePanelButton->SetText(shows ? "Hide Panel ↑" : "Show Variable Panel ↓");
}

void DebugABTestBundle::Created() {
  showBundle->clicked = closeBundleButton->clicked = [this] { SetStateBundlePanel(); };
  setVariableBundle->clicked = [this] { SetBundleAbTestID(); };
}
void DebugABTestBundle::SetStateBundlePanel() {
  bundlePanel->SetActive(!bundlePanel->ActiveSelf());
  // This reads the panel's new state, so it must follow the toggle: the button shows exactly while
  // the panel itself is switched off.
  showBundle->Owner().SetActive(!bundlePanel->ActiveSelf());
}
void DebugABTestBundle::SetDrupDownData(const ABTestConfig& config) {
  // The copy keeps the order of the names in the dropdown, which lets the chosen index pick the
  // bundle later.
  bundles.assign(config.bundles.begin(), config.bundles.end());
  std::vector<std::string> names;
  for (auto& [name, items] : bundles) names.push_back(name);
  bundleIdDropdown->SetOptions(names);
}
void DebugABTestBundle::SetBundleAbTestID() {
  const auto chosen = size_t(bundleIdDropdown->chosen);
  // A negative choice becomes a huge number in the cast, so this one test covers it as well as an
  // empty list.
  if (chosen >= bundles.size()) return LogError("no bundle is known yet: fetch them first");
  auto& tab = *Owner().GetInParents<DebugABTestTab>();
  for (auto& item : bundles[chosen].second) {
    const auto type = TypeOfValue(item.variableValue);
    const Json value = type == AbTestVariableType::Bool ? Json(item.variableValue == "true") : Json(item.variableValue);
    KnownValues::Add(item.variableName, item.variableValue);
    // Items are added and saved one by one, so a refused item doesn't keep the rest of the bundle
    // from being set.
    tab.AddABTestItemView({item.variableName, type, value}, true);
  }
}
}
