#pragma once
#include "cloud/variables/ABTestConfig.hpp"
#include "debug/TabPanel.hpp"

namespace cribbage {
// One variable that is set on this device.
class DebugABTestVariableItemView : public Component {
 public:
  using Row = DebugABTestVariableItemView;
  static inline Event<const std::string&, Row&> OnRemoveVariable;
  void SetupItemView(const ABTestVariable& variable);
  void OnRemoveItemVariable();
  void OnEditVariableItemActive() { SetEditObjectState(true); }
  void SetEditObjectState(bool editing);
  void OnSaveVariableCnahges();

  Ref<Object> hidePanel, editVariablePanel;
  Ref<Button> removeItemButton, editValueButton, saveCnangesButton;
  Ref<Label> variableNameText, variableTypeText, variableValueText;
  Ref<TextField> variableValueInputField;
  Ref<Toggle> boolVariableState;
  FIELDS(Component, hidePanel, editVariablePanel, removeItemButton, editValueButton, saveCnangesButton,
         variableNameText, variableTypeText, variableValueText, variableValueInputField, boolVariableState)

 private:
  void Created() override;
  void Change(Json value);
  ABTestVariable abTestVariable;
};

class DebugABTestTab;
// Sets all variables that show one form of the game.
class DebugABTestBundle : public Component {
 public:
  void SetStateBundlePanel();
  void SetDrupDownData(const ABTestConfig& config);
  void SetBundleAbTestID();

  Ref<Object> bundlePanel;
  Ref<DropDown> bundleIdDropdown;
  Ref<Button> showBundle, setVariableBundle, closeBundleButton;
  FIELDS(Component, bundlePanel, bundleIdDropdown, showBundle, setVariableBundle, closeBundleButton)

 private:
  void Created() override;
  std::vector<std::pair<std::string, std::vector<ABTestBundleItem>>> bundles;
};

// Variables that count on this device instead of the served ones.
class DebugABTestTab : public TabPanel {
 public:
  void OnSetNewVariable();
  void AddABTestItemView(const ABTestVariable& variable, bool isSave);
  void RemoveVariable(const std::string& key);
  void LoadVariableNameFromPrefs();
  void ParseVariableValueList(const std::string& json);
  void SelectVariableShowPanel();
  void SetSelectVaribleValue();
  void OnSetVariablePanelState();

  Ref<Button> variableStatePanelButton, setNewVariableButton, selectNewVariableButton, setSelectNewVariableButton,
      updateNewVariableButton;
  Ref<Object> selectVariablePanel, newVariablePanel, contentTransform;
  Ref<TextField> variableValueInputField;
  Ref<Toggle> boolVariableState, sortByName, sortBack;
  Ref<DropDown> variableTypeDropdown, variableNameDropdown, variableValueDropdown;
  Ref<DebugABTestBundle> bundles;
  engine::View variableItemViewPrefab;
  FIELDS(TabPanel, variableStatePanelButton, setNewVariableButton, selectNewVariableButton, setSelectNewVariableButton,
         updateNewVariableButton, selectVariablePanel, newVariablePanel, contentTransform, variableValueInputField,
         boolVariableState, sortByName, sortBack, variableTypeDropdown, variableNameDropdown, variableValueDropdown,
         bundles, variableItemViewPrefab)

 private:
  void Created() override;
  void FirstFrame() override;
  void Enabled() override;
  void Disabled() override { removals.Drop(); }
  void InitDropdownValue();
  void CreateABTestItemView(const ABTestVariable& variable);
  void OnDropdownValueChange(int type);
  void ErrorPlayFabValueAbsent();
  std::string ChosenName() const;
  Subscription removals;
};
}
