// InEditor_UI_ScenarioActionWindow: the form for a button of a menu.
#include "engine/core/log.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/menu_visuals.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/spawns/spawn_panel.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/model/texts.h"

using Editor = InEditor_UI_ScenarioActionWindow;
using ButtonData = QD_CustomMenuButtonData;
using Costs = QD_CustomMenuButtonDataUtility;
using Presets = QD_CustomMenuButtonColorPreset;
using Visuals = QD_ScenarioCustomMenuEditorVisuals;

static std::string titleOf(const ButtonData& button) {
  return button.buttonId.empty() ? "Button properties" : "Button: " + button.buttonId;
}

// --- Opening and closing ---

Editor::Form Editor::EnsureCustomMenuButtonFormWindow() {
  return ensureWindow(_customMenuButtonFormInstance, _dynamicFormWindowPrefab,
                      _dynamicFormWindowParent);
}

void Editor::OpenCustomMenuButtonEditor(int index) {
  if (!_data || index < 0 || index >= int(_data->showCustomButtonsEntries.size())) return;
  const MenuButton button = _data->showCustomButtonsEntries[std::size_t(index)];
  if (!button) return;
  const Form form = EnsureCustomMenuButtonFormWindow();
  if (!form)
    return engine::log::warning(
        "[ScenarioActionWindow] Назначьте _dynamicFormWindowPrefab или _conditionEditor "
        "(тот же "
        "prefab, что у Condition Window).");
  closeCustomMenuCondition();
  _selectedCustomMenuButtonIndex = index;
  _editingCustomMenuButton = button;
  RefreshCustomMenuButtonsSection();
  RebuildCustomMenuButtonForm(form, button);
  OpenSubWindow(form);
  form->Show(titleOf(*button));
}

void Editor::closeCustomMenuButtonForm() {
  closeCustomMenuCondition();
  _selectedCustomMenuButtonIndex = -1;
  _editingCustomMenuButton = {};
  if (_customMenuButtonFormInstance) _customMenuButtonFormInstance->object().setActive(false);
}

void Editor::RefreshCustomMenuButtonEditorIfOpen() {
  const Form& form = _customMenuButtonFormInstance;
  if (form && form->object().isActiveInHierarchy() && _editingCustomMenuButton)
    RebuildCustomMenuButtonForm(form, _editingCustomMenuButton);
}

void Editor::OnCustomMenuButtonFormChanged(bool fullRebuild) {
  NotifyShowCustomButtonsChanged();
  RefreshCustomMenuButtonsSection();
  const Form& form = _customMenuButtonFormInstance;
  if (!form || !_editingCustomMenuButton) return;
  form->rich_header->text(inPlayersLanguage(titleOf(*_editingCustomMenuButton)));
  if (fullRebuild) RebuildCustomMenuButtonForm(form, _editingCustomMenuButton);
}

// --- Rows ---

void Editor::RebuildCustomMenuButtonForm(const Form& form, const MenuButton& button) {
  if (!form || !button) return;
  form->SuppressFormCallbacks(true);
  form->ClearDynamicRows();
  const auto addText = [&](const char* label, std::string ButtonData::*field,
                           const char* placeholder) {
    form->AddDynamicInputRow(label, (*button).*field, placeholder,
                             [this, button, field](const std::string& text) {
                               (*button).*field = text;
                               OnCustomMenuButtonFormChanged(false);
                             });
  };
  addText("Button ID:", &ButtonData::buttonId, "btn_warrior");
  addText("Text:", &ButtonData::textRaw, "Warrior");
  addText("Icon ID:", &ButtonData::iconId, "gold");
  form->AddDynamicComboboxRow(
      "Color:", GetEnumNames<Presets>(), int(button->colorPreset), [this, button](int index) {
        button->colorPreset = Presets(std::clamp(index, 0, int(Presets::Disabled)));
        OnCustomMenuButtonFormChanged(false);
      });
  AppendCustomMenuButtonCostFormRows(form, button);
  AppendCustomMenuButtonConditionFormSection(
      form, "Show conditions", Conditions(button, &button->showConditions), {0.75f, 0.85f, 1, 1});
  AppendCustomMenuButtonConditionFormSection(form, "Enable conditions",
                                             Conditions(button, &button->enableConditions),
                                             {1, 0.88f, 0.65f, 1});
  addText("Disabled reason:", &ButtonData::disabledReasonRaw, "Not enough gold");
  form->AddDynamicToggleRow("Spend costs on click:", button->spendCostsOnClick,
                            [this, button](bool on) {
                              button->spendCostsOnClick = on;
                              OnCustomMenuButtonFormChanged(false);
                            });
  form->SuppressFormCallbacks(false);
}

void Editor::AppendCustomMenuButtonCostFormRows(const Form& form, const MenuButton& button) {
  Ids variables = GetNumericVariableIdsByScope(QD_VariableScopes::Global);
  const bool isEnabled = Costs::HasCostEnabled(button->costs);
  form->AddDynamicToggleRow("Cost enabled:", isEnabled, [=, this](bool on) {
    if (!on) {
      button->costs.clear();
    } else if (!Costs::HasCostEnabled(button->costs)) {
      const auto cost = button->costs.emplace_back(std::make_shared<QD_CustomMenuCostEntryData>());
      if (!variables.empty()) cost->resourceVariableId = variables[0];
    }
    OnCustomMenuButtonFormChanged(true);
  });
  std::shared_ptr<QD_CustomMenuCostEntryData> cost;
  if (!isEnabled || !Visuals::TryGetPrimaryCost(button, cost)) return;

  // A price of 0 without a variable is removed. Its rows must then be removed too.
  const auto changed = [this, button, cost] {
    Costs::SanitizeShowCustomButtonsAction(*_data, QD_CustomMenuCostUse::Editing);
    OnCustomMenuButtonFormChanged(!std::ranges::count(button->costs, cost));
  };
  const auto setVariable = [=](const std::string& id) {
    cost->resourceVariableId = id;
    cost->resourceVariableScope = QD_VariableScopes::Global;
    changed();
  };
  if (variables.empty()) {
    form->AddDynamicInputRow("Cost variable:", cost->resourceVariableId, "mapGold", setVariable);
  } else {
    const std::string& stored = cost->resourceVariableId;
    if (!contains(variables, stored)) variables.insert(variables.begin(), stored);
    form->AddDynamicComboboxRow("Cost variable:", InEditor_Choices::names(variables),
                                int(std::ranges::find(variables, stored) - variables.begin()),
                                [=](int index) {
                                  if (index >= 0 && index < int(variables.size()))
                                    setVariable(variables[std::size_t(index)]);
                                });
  }
  form->AddDynamicNumberRow("Cost amount:", cost->amount, {.hasMin = true}, [=](double amount) {
    cost->amount = float(amount);
    changed();
  });
  const auto addText = [&](const char* label, std::string QD_CustomMenuCostEntryData::*field,
                           const char* placeholder) {
    form->AddDynamicInputRow(label, (*cost).*field, placeholder, [=](const std::string& text) {
      (*cost).*field = text;
      changed();
    });
  };
  addText("Cost icon:", &QD_CustomMenuCostEntryData::iconId, "gold");
  addText("Cost label:", &QD_CustomMenuCostEntryData::labelRaw, "optional");
}

// --- Conditions ---

void Editor::AppendCustomMenuButtonConditionFormSection(const Form& form, const std::string& title,
                                                        const Conditions& list,
                                                        engine::Colour rowTint) {
  form->AddDynamicPreviewRow("— " + title + " —", std::to_string(list->size()) + " condition(s)");
  if (ResolveCustomMenuConditionRowPrefab() && form->FormRowsRoot())
    for (std::size_t i = 0; i < list->size(); ++i) addConditionRow(form, list, int(i), rowTint);
  else
    form->AddDynamicPreviewRow(title + " UI",
                               "Назначьте _customMenuConditionRowPrefab или Row Prefab Behaviors");
  // No callback for leaving the field: only Enter adds a condition.
  const auto row =
      form->AddDynamicInputRow(title + " [+ Add]", inPlayersLanguage("press Enter"), "", {});
  if (!row || !row->Input()) return;
  const auto add = [=, this](const std::string&) {
    list->push_back(CreateDefaultCustomMenuCondition());
    const int added = int(list->size()) - 1;
    OnCustomMenuButtonFormChanged(true);
    OpenCustomMenuConditionEditor(list, added);
  };
  row->Input()->onSubmit.add(this, std::function<void(std::string)>(add));
}

void Editor::addConditionRow(const Form& form, const Conditions& list, int index,
                             engine::Colour tint) {
  const Condition condition = (*list)[std::size_t(index)];
  if (!condition) return;
  EnsureCustomMenuConditionId(condition);
  const Root row = engine::spawn(ResolveCustomMenuConditionRowPrefab(), form->FormRowsRoot());
  form->RegisterDynamicRowRoot(row);
  const auto item = row ? row->get<InEditor_UI_ScenarioLogicRowItem>() : nullptr;
  if (!item) return;
  const auto at = [=, this](void (Editor::*act)(const Conditions&, int)) {
    return [=, this] { (this->*act)(list, shown_rows::placeOf(*list, condition, index)); };
  };
  item->Setup(
      StripRichTextTags(
          inPlayersLanguage(QD_ScenarioLogicFormatting::ConditionSummary(condition, nullptr))),
      tint, at(&Editor::OpenCustomMenuConditionEditor), at(&Editor::DeleteCustomMenuCondition));
}

Editor::Root Editor::ResolveCustomMenuConditionRowPrefab() const {
  if (_customMenuConditionRowPrefab) return &_customMenuConditionRowPrefab->object();
  return _spawnBehaviorsPanel ? _spawnBehaviorsPanel->RowPrefab() : Root();
}

Editor::Condition Editor::CreateDefaultCustomMenuCondition() const {
  const Condition condition =
      std::make_shared<QD_ConditionData>(InEditor_UI_ScenarioConditionWindow::firstComparison(
          opener_.getVariablesByScope, [this](QD_VariableScopes scope, const std::string& id) {
            return ResolveVariable(scope, id).get();  // the map keeps it alive
          }));
  EnsureCustomMenuConditionId(condition);
  return condition;
}

void Editor::EnsureCustomMenuConditionId(const Condition& condition) {
  if (condition && condition->id.empty()) condition->id = engine::newGuid();
}

void Editor::OpenCustomMenuConditionEditor(const Conditions& list, int conditionIndex) {
  if (!opener_.conditionEditor)
    return engine::log::warning(
        "[ScenarioActionWindow] Assign _conditionEditor (window_conditionEditor сценария).");
  if (conditionIndex < 0 || conditionIndex >= int(list->size())) return;
  const Condition condition = (*list)[std::size_t(conditionIndex)];
  if (!condition) return;
  _activeCustomMenuCondition = condition;
  OpenSubWindow(opener_.conditionEditor);
  opener_.conditionEditor->ShowEditor(
      condition,
      {.getVariablesByScope = opener_.getVariablesByScope,
       .getVariableByScopeAndId =
           [this](QD_VariableScopes scope, const std::string& id) {
             return ResolveVariable(scope, id).get();  // the map keeps it alive
           },
       .onChanged =
           [=, this] {
             NotifyShowCustomButtonsChanged();
             RefreshCustomMenuButtonsSection();
             RefreshCustomMenuButtonEditorIfOpen();
           },
       .onDelete =
           [=, this] {
             DeleteCustomMenuCondition(list, shown_rows::placeOf(*list, condition, conditionIndex));
           },
       .getPreferredCreatureContextVariableId = opener_.getPreferredCreatureContextVariableId});
}

void Editor::DeleteCustomMenuCondition(const Conditions& list, int conditionIndex) {
  if (conditionIndex < 0 || conditionIndex >= int(list->size())) return;
  const auto place = list->begin() + conditionIndex;
  if (*place == _activeCustomMenuCondition) closeCustomMenuCondition();
  list->erase(place);
  NotifyShowCustomButtonsChanged();
  RefreshCustomMenuButtonsSection();
  RefreshCustomMenuButtonEditorIfOpen();
}

void Editor::closeCustomMenuCondition() {
  if (std::exchange(_activeCustomMenuCondition, {}) && opener_.conditionEditor)
    opener_.conditionEditor->object().setActive(false);
}

std::string Editor::StripRichTextTags(const std::string& text) {
  return QD_ScenarioLogicFormatting::withoutTags(text);
}
