#include "debug/DebugABTestTab.hpp"

namespace cribbage {
REGISTER(DebugABTestVariableItemView)

void DebugABTestVariableItemView::Created() {
  removeItemButton->clicked = [this] { OnRemoveItemVariable(); };
  editValueButton->clicked = [this] { OnEditVariableItemActive(); };
  saveCnangesButton->clicked = [this] { OnSaveVariableCnahges(); };
}

static std::string TextOf(const Json& value) {
  return value.is_boolean()  ? value.get<bool>() ? "True" : "False"
         : value.is_string() ? value.get<std::string>()
                             : value.dump();
}
void DebugABTestVariableItemView::SetupItemView(const ABTestVariable& variable) {
  abTestVariable = variable;
  variableNameText->text = variable.variableName;
  variableTypeText->text = std::string(Name(variable.variableType));
  variableValueText->text = WithoutTags(TextOf(variable.value));
}

void DebugABTestVariableItemView::OnRemoveItemVariable() {
  OnRemoveVariable.Raise(abTestVariable.variableName, *this);
  Owner().Destroy();
}
void DebugABTestVariableItemView::SetEditObjectState(bool editing) {
  const bool isBool = abTestVariable.variableType == AbTestVariableType::Bool;
  hidePanel->SetActive(!editing);
  editVariablePanel->SetActive(editing);
  editValueButton->Owner().SetActive(!editing);
  saveCnangesButton->Owner().SetActive(editing);
  variableValueInputField->Owner().SetActive(!isBool);
  boolVariableState->Owner().SetActive(isBool);
  if (!editing) return;
  isBool ? boolVariableState->Set(abTestVariable.value == true)
         : variableValueInputField->SetText(TextOf(abTestVariable.value));
}

void DebugABTestVariableItemView::OnSaveVariableCnahges() {
  SetEditObjectState(false);
  if (abTestVariable.variableType == AbTestVariableType::Bool) return Change(boolVariableState->on);
  const auto text = variableValueInputField->Text();
  if (text.empty())
    LogInfo("Variable Value is Empty");
  else if (!CanParseValue(abTestVariable.variableType, text))
    LogInfo("Value Field is't correct");
  else
    Change(text);
}
void DebugABTestVariableItemView::Change(Json value) {
  VariableManager::ChangeValue(abTestVariable.variableName, value);
  abTestVariable.value = std::move(value);
  SetupItemView(abTestVariable);
}
}
