/*
 * Fills a dynamic form window with rows for choosing an action or a block, and reports the choice
 * through a callback. Each Show clears the window, adds its rows and opens it. The rows' callbacks
 * run after Show has returned, so the current choice lives in shared state that they hold
 * together. Nothing here touches the flow itself; that is left to the caller's callback, which
 * runs before the form closes.
 */
#include "game/editor/action_flow/flow_forms.h"

#include <algorithm>
#include <memory>

#include "game/editor/forms/form_window.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/text_rows.h"
#include "game/scenario/actions/action_catalog.h"

using Catalog = QD_ScenarioActionCatalog;
using Form = InEditor_UI_DynamicEditorFormWindow;

namespace {

// Callbacks are off while the rows go, so that removing them cannot report a choice to the
// previous user of the form.
void clear(Form& form) {
  form.SuppressFormCallbacks(true);
  form.ClearDynamicRows();
  form.SuppressFormCallbacks(false);
}

// The state of the form for an action, shared by its rows.
struct ActionChoice {
  std::vector<QD_ActionPaletteItem> items;  // in the chosen category
  std::size_t action = 0;
  engine::Ref<InEditor_UI_ScenarioActionComboboxParamRow> actions;
  engine::Ref<InEditor_UI_DynamicFormInfoBoxRow> description;

  void showCategory(int index) {
    // The index is a position in Categories(), the same list the category row was filled from.
    items = Catalog::GetItemsInCategory(Catalog::Categories()[std::size_t(index)]);
    std::vector<std::string> names;
    for (const auto& item : items) names.push_back(item.displayName);
    // The placeholder is only a label. The items stay empty, so action 0 is out of range, the
    // description is blank and the button does nothing.
    if (names.empty()) names = {"(нет действий)"};
    actions->Setup("Действие", names, 0);
    showAction(0);
  }
  void showAction(int index) {
    action = std::size_t(index);
    description->Setup(action < items.size() ? items[action].description : "",
                       InEditor_DynamicFormInfoBoxType::Info);
  }
};

}  // namespace

void QD_ActionFlowAddLeafFormUi::Show(
    Form& form, const std::function<void(QD_ActionData::ActionTypes)>& onChosen,
    const std::string& windowTitle) {
  clear(form);
  // Shared, because the rows' callbacks still need it when Show has returned.
  const auto choice = std::make_shared<ActionChoice>();
  form.AddDynamicComboboxRow("Категория", Catalog::Categories(), 0,
                             [choice](int index) { choice->showCategory(index); });
  choice->actions = form.AddDynamicComboboxRow("Действие", {}, 0,
                                               [choice](int index) { choice->showAction(index); });
  choice->description = form.AddDynamicInfoBoxRow("");
  // Must follow the creation of both rows, since it writes to them through the state.
  choice->showCategory(0);
  form.AddDynamicButtonRow("Добавить", [&form, choice, onChosen] {
    if (choice->action >= choice->items.size()) return;
    onChosen(choice->items[choice->action].actionType);
    form.Btn_Close();
  });
  form.Show(windowTitle.empty() ? "Добавить действие" : windowTitle);
}

void QD_ActionFlowAddNodeFormUi::Show(
    Form& form, const std::function<void(QD_ActionFlowAddNodeChoice)>& onChosen,
    const std::string& windowTitle) {
  clear(form);
  const auto choice = std::make_shared<int>(0);
  form.AddDynamicComboboxRow("Тип узла",
                             QD_ScenarioLogicFormatting::ActionFlowCompositeChoiceDropdownLabels(),
                             0, [choice](int index) { *choice = index; });
  form.AddDynamicButtonRow("Создать", [&form, choice, onChosen] {
    // The index is cast straight to the enum, so the dropdown labels must keep the order of its
    // values.
    onChosen(QD_ActionFlowAddNodeChoice(*choice));
    form.Btn_Close();
  });
  form.Show(windowTitle.empty() ? "Добавить узел дерева" : windowTitle);
}
