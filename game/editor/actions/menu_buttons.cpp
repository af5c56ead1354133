// InEditor_UI_ScenarioActionWindow: buttons of a menu.
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/picture.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/actions/menu_buttons_panel.h"
#include "game/editor/actions/menu_visuals.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/events/list_rows.h"
#include "game/foundation/players_language.h"
#include "game/scenario/model/queries.h"

using Editor = InEditor_UI_ScenarioActionWindow;
using Costs = QD_CustomMenuButtonDataUtility;
using Row = InEditor_UI_ScenarioSpawnCreatureRowItem;
using Visuals = QD_ScenarioCustomMenuEditorVisuals;

namespace {

// Static, so every action window uses the same clipboard and its contents outlive the window that
// filled it. It holds deep copies and never the buttons of an action themselves.
QD_List<QD_CustomMenuButtonData> s_customMenuButtonsClipboard;

}  // namespace

// --- Menu ---

void Editor::RebuildShowCustomButtonsEditorRows() {
  // The callbacks below capture this copy, so they keep writing to the action the rows were built
  // for even if _data points to another one by the time they run.
  const Data data = _data;
  Costs::SanitizeShowCustomButtonsAction(*_data, QD_CustomMenuCostUse::Editing);
  AddPreviewRow("(non-blocking)",
                "Следующие действия в этом событии выполняются сразу. Логику после клика — в "
                "триггере OnCustomMenuChoice.");
  AddSectionHeaderRow("Panel");
  addText("Panel ID:", &QD_ActionData::showCustomButtonsPanelId, "class_selection");
  addText("Title:", &QD_ActionData::showCustomButtonsTitleRaw, "Choose hero");
  addText("Description:", &QD_ActionData::showCustomButtonsDescriptionRaw, "Optional {{mapGold}}");

  const Ids ids = BuildCustomMenuCallbackIdOptions();
  const char* const label = "Callback Event ID:";
  if (usesComboboxes()) {
    // The extra first entry shifts the ids by one: with ids {a, b} and b stored, the selected
    // index is 1 + 1 = 2. A stored id that is not in the list shows as entry 0, but stays in the
    // data until the author chooses something.
    Ids options = ids;
    if (!ids.empty()) options.insert(options.begin(), "— не выбрано —");
    const auto stored = std::ranges::find(ids, _data->showCustomButtonsCallbackEventId);
    AddComboboxParamRow(
        label, InEditor_Choices::names(options, "— не выбрано —"),
        stored == ids.end() ? 0 : int(stored - ids.begin()) + 1, [this, data, ids](int index) {
          // Index 0 stores an empty id and index n stores ids[n - 1], so with two ids the accepted
          // range is 0 to 2. Anything outside is ignored instead of reading past the list.
          if (index < 0 || index > int(ids.size())) return;
          data->showCustomButtonsCallbackEventId = index ? ids[std::size_t(index) - 1] : "";
          NotifyShowCustomButtonsChanged();
        });
  } else {
    addText(label, &QD_ActionData::showCustomButtonsCallbackEventId, "class_selection_result");
  }
  if (ids.empty())
    AddDynamicInfoBoxRow("Callback Event ID — создайте триггер On Custom Menu Choice:");
  // For this action intParam is the flag of the close button: any value but 0 counts as on, and
  // the toggle writes back 1 or 0.
  AddToggleParamRow("Show close button:", data->intParam != 0, [this, data](bool on) {
    data->intParam = on;
    NotifyShowCustomButtonsChanged();
  });
}

// Cleans the data before notifying, so that listeners see the sanitized action. Without an action
// it still notifies.
void Editor::NotifyShowCustomButtonsChanged() {
  if (_data) Costs::SanitizeShowCustomButtonsAction(*_data, QD_CustomMenuCostUse::Editing);
  notify();
}

// --- List of buttons ---

void Editor::EnsureCustomMenuButtonsPanelListenersBound() {
  const auto& panel = _customMenuButtonsPanel;
  // The exchange marks the listeners as bound in the same step that tests the mark, so they are
  // bound once. Without a panel the test stops before the exchange, and a later call can still
  // bind them.
  if (!panel || std::exchange(_customMenuButtonsPanelListenersBound, true)) return;
  panel->bind({[this] { OnAddCustomMenuButtonClicked(); },
               [this] { CopyCustomMenuButtonsToClipboard(); },
               [this] { PasteCustomMenuButtonsFromClipboard(); }});
}

void Editor::ClearCustomMenuButtonRows() {
  if (_customMenuButtonsPanel && _customMenuButtonsPanel->ListRoot())
    shown_rows::make<Row>(_customMenuButtonsPanel->ListRoot(), {}, 0);
}

// The same picture serves every icon id; the tint from ResolveIconTint tells the resources apart.
engine::Ref<engine::Picture> Editor::EnsureCustomMenuRowIconPlaceholder() {
  return engine::resources::find<engine::Picture>("art/menu_resource");  // like in the menu
}

// Brings the panel, the rows and the hint in line with _data, and can be called at any time. Each
// handler that changes the list or the clipboard ends in a refresh, because rows and allowed
// buttons are computed only here.
void Editor::RefreshCustomMenuButtonsSection() {
  const bool isShown = _data && _data->type == ActionTypes::ShowCustomButtons;
  const auto& panel = _customMenuButtonsPanel;
  EnsureCustomMenuButtonsPanelListenersBound();
  if (panel) panel->object().setActive(isShown);
  // Closes the form if its button is no longer in the list, for example after a removal or a
  // paste. A null _data makes isShown false, so the list is not read then.
  if (!isShown || !std::ranges::count(_data->showCustomButtonsEntries, _editingCustomMenuButton))
    closeCustomMenuButtonForm();
  if (!isShown) return ClearCustomMenuButtonRows();
  Costs::SanitizeShowCustomButtonsAction(*_data, QD_CustomMenuCostUse::Editing);
  if (!panel)
    return engine::log::warning(
        "[ScenarioActionWindow] Для ShowCustomButtons назначь _customMenuButtonsPanel.");
  const Root parent = QD_ScenarioUiSpawnHierarchy::ResolveListParent(
      panel->ListRoot(), {}, &panel->object(), "CustomMenuButtonsPanel List Root");
  if (!panel->RowPrefab() || !parent)
    return panel->hint(
        "Назначьте List Root и Row Prefab (InEditor_UI_ScenarioSpawnCreatureRowItem) на панели "
        "кнопок.");

  auto& buttons = _data->showCustomButtonsEntries;
  const auto rows = shown_rows::make<Row>(parent, panel->RowPrefab(), buttons.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    // Replaces null entries in the action itself, because the row code and the search for a free
    // id dereference every entry.
    if (!buttons[i]) buttons[i] = std::make_shared<QD_CustomMenuButtonData>();
    showCustomMenuButtonRow(*rows[i], int(i));
  }
  panel->hint(buttons.empty()
                  ? "Добавьте кнопки. Клик откроет окно свойств; поле справа — стоимость."
                  : "Клик по строке — динамическое окно свойств. Ниже — общие параметры action.");
  // Paste depends on the clipboard and not on this action, which is why copying must also refresh
  // the section.
  panel->allow({.add = buttons.size() < std::size_t(MaxCustomMenuButtonsPerAction),
                .copy = !buttons.empty(),
                .paste = !s_customMenuButtonsClipboard.empty()});
}

void Editor::showCustomMenuButtonRow(Row& row, int index) {
  const MenuButton button = _data->showCustomButtonsEntries[std::size_t(index)];
  // Builds a click handler that looks up the button's place at the time of the click, because the
  // list may have changed since the row was built. The captured pointer also keeps the button
  // alive until then.
  const auto at = [=, this](void (Editor::*act)(int)) {
    return [=, this] {
      (this->*act)(shown_rows::placeOf(_data->showCustomButtonsEntries, button, index));
    };
  };
  const engine::Colour white{1, 1, 1, 1};
  row.ConfigureAsCustomMenuButtonRow(
      Visuals::BuildListPreviewRichText(button),
      index == _selectedCustomMenuButtonIndex ? white
                                              : Visuals::GetPreviewTextColor(button->colorPreset),
      Costs::HasCostEnabled(button->costs), Visuals::GetCostAmountForRow(button),
      button->iconId.empty() ? Icon() : EnsureCustomMenuRowIconPlaceholder(),
      Visuals::ResolveIconTint(button->iconId), at(&Editor::OpenCustomMenuButtonEditor),
      at(&Editor::RemoveCustomMenuButtonAt), [this, button](int amount) {
        // Works on the button itself, so no index is needed. Typing 0 clears its costs, and the
        // refreshes below then show the amount that was really stored, also in the open form,
        // which edits the same button.
        Visuals::SetPrimaryCostAmount(button, amount);
        NotifyShowCustomButtonsChanged();
        RefreshCustomMenuButtonsSection();
        RefreshCustomMenuButtonEditorIfOpen();
      });
}

void Editor::OnAddCustomMenuButtonClicked() {
  if (!_data) return;
  auto& buttons = _data->showCustomButtonsEntries;
  if (buttons.size() >= std::size_t(MaxCustomMenuButtonsPerAction)) return;
  // Finds the first free id, because a scenario does not start if two buttons have the same.
  std::string number;
  const auto isTaken = [&](const MenuButton& button) { return button->buttonId == "btn" + number; };
  // The first pass always runs because number is still empty. With btn1 and btn3 in the list it
  // tries 1, finds it taken, tries 2 and stops, so the new button becomes btn2.
  for (int i = 1; number.empty() || std::ranges::any_of(buttons, isTaken); ++i)
    number = std::to_string(i);
  const MenuButton added = buttons.emplace_back(std::make_shared<QD_CustomMenuButtonData>());
  added->buttonId = "btn" + number;
  added->textRaw = inPlayersLanguage("Button " + number);
  NotifyShowCustomButtonsChanged();
  RefreshCustomMenuButtonsSection();
  // Opened last, when the refresh has already made a row for the new button at the end of the
  // list.
  OpenCustomMenuButtonEditor(int(buttons.size()) - 1);
}

void Editor::RemoveCustomMenuButtonAt(int index) {
  if (!_data || index < 0 || index >= int(_data->showCustomButtonsEntries.size())) return;
  _data->showCustomButtonsEntries.erase(_data->showCustomButtonsEntries.begin() + index);
  // Keeps the selection on the same button: with 3 selected, removing 1 moves it to 2. If the form
  // was editing the removed button, the refresh below closes it.
  if (index < _selectedCustomMenuButtonIndex) --_selectedCustomMenuButtonIndex;
  NotifyShowCustomButtonsChanged();
  RefreshCustomMenuButtonsSection();
}

// --- The clipboard ---

Editor::MenuButton Editor::CloneCustomMenuButton(const MenuButton& source) {
  if (!source) return std::make_shared<QD_CustomMenuButtonData>();
  // This copies only the pointers in the three lists, so both buttons would still share their
  // conditions and costs. The steps below give the copy its own records.
  const MenuButton copy = std::make_shared<QD_CustomMenuButtonData>(*source);
  const auto part = [](auto& list) {
    // Null records must go first, because the loop dereferences each one.
    std::erase(list, nullptr);
    for (auto& record : list)
      record = std::make_shared<typename std::decay_t<decltype(record)>::element_type>(*record);
  };
  part(copy->showConditions);
  part(copy->enableConditions);
  part(copy->costs);
  return copy;
}

void Editor::CopyCustomMenuButtonsToClipboard() {
  if (!_data) return;
  s_customMenuButtonsClipboard.clear();
  // Cloned here, so that later edits of the action do not change what will be pasted.
  for (const MenuButton& button : _data->showCustomButtonsEntries)
    s_customMenuButtonsClipboard.push_back(CloneCustomMenuButton(button));
  RefreshCustomMenuButtonsSection();
}

void Editor::PasteCustomMenuButtonsFromClipboard() {
  if (!_data || s_customMenuButtonsClipboard.empty()) return;
  auto& buttons = _data->showCustomButtonsEntries;
  // Pasting replaces the whole list, so the pasted ids cannot clash with those of the old buttons.
  // An empty clipboard has already returned above and cannot wipe the list.
  buttons.clear();
  // Clones again, so that two actions pasted from the same clipboard share no records. Buttons
  // beyond the limit are dropped.
  for (const MenuButton& button : s_customMenuButtonsClipboard)
    if (buttons.size() < std::size_t(MaxCustomMenuButtonsPerAction))
      buttons.push_back(CloneCustomMenuButton(button));
  NotifyShowCustomButtonsChanged();
  RefreshRows();
}
