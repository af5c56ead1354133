// InEditor_UI_CreatureProperties: guaranteed loot of a single monster.
#include "engine/scene/scene_object.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/loot/loot_table.h"
#include "game/editor/pickers/item_picker.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/editor/rows/toggle_rows.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/mob.h"

using Properties = InEditor_UI_CreatureProperties;
using Loot = QD_CreatureGuaranteedLootUtility;
using Modes = QD_ContainerGuaranteedLootUtility;
using Labels = QD_GuaranteedLootUiLabels;

void Properties::RefreshDeathLootUi() {
  _deathLootPanel->UnbindLootList();
  _activeDeathLootMob = {};
  _activeDeathLootProps = {};
  if (creatureProperties.size() == 1)
    _activeDeathLootMob = creatureProperties.front()->object().getInChildren<Mob>(
        engine::SceneObject::Inactive::Include);
  for (const Thing& row : _deathLootMobOnlyRowRoots) row->setActive(bool(_activeDeathLootMob));
  SetDeathLootOverrideRowsActive(false);
  if (!_activeDeathLootMob) return;
  const Settings props = _activeDeathLootProps = creatureProperties.front();
  Loot::EnsureEntriesList(props);
  Loot::SyncEditorToMob(_activeDeathLootMob, props);

  _deathLootOverrideRow->Setup(Labels::ManualGuaranteedDeathLoot,
                               props->useGuaranteedDeathLootOverride,
                               [this](bool isOn) { OnDeathLootOverrideToggled(isOn); });
  _deathLootPickModeRow->Setup(Labels::LootPickMode, Modes::GetPickModeDropdownLabels(),
                               Modes::PickModeToDropdownIndex(props->guaranteedDeathLootPickMode));
  _deathLootPickModeRow->Bind([this](int index) { OnDeathLootPickModeChanged(index); }, {});
  RefreshDeathLootFixedCountField();
  SetDeathLootOverrideRowsActive(props->useGuaranteedDeathLootOverride);
  BindDeathLootPanel(props->useGuaranteedDeathLootOverride);
}

void Properties::RefreshDeathLootFixedCountField() {
  Loot::SanitizePickSettings(_activeDeathLootProps);
  _deathLootFixedCountRow->Setup(
      Labels::RandomItemCount, std::to_string(_activeDeathLootProps->guaranteedDeathLootFixedCount),
      "");
  _deathLootFixedCountRow->BindEndEdit(
      [this](const std::string& text) { OnDeathLootFixedCountEndEdit(text); });
}

void Properties::SetDeathLootOverrideRowsActive(bool overrideOn) {
  _deathLootPickModeRow->object().setActive(overrideOn);
  _deathLootFixedCountRow->object().setActive(overrideOn &&
                                              _activeDeathLootProps->guaranteedDeathLootPickMode ==
                                                  GuaranteedLootPickMode::FixedRandomCount);
}

void Properties::BindDeathLootPanel(bool overrideOn) {
  if (!overrideOn) return _deathLootPanel->UnbindLootList();
  _deathLootPanel->BindLootList(
      {_activeDeathLootProps, &_activeDeathLootProps->guaranteedDeathLootEntries},
      _activeDeathLootProps->guaranteedDeathLootPickMode,
      {[this] { return EnsureItemPickerWindow(); },
       [this](const engine::Ref<InEditor_UI_Window>& window) { OpenSubWindow(window); },
       [this] { OnDeathLootChanged(); }},
      true);
}

engine::Ref<InEditor_UI_EditorItemPickerWindow> Properties::EnsureItemPickerWindow() {
  if (!_itemPickerInstance)
    _itemPickerInstance = InEditor_UI_EditorItemPickerWindow::make(
        _itemPickerPrefab, _itemPickerParent ? _itemPickerParent : Thing(&object()),
        "[CreatureProperties]");
  return _itemPickerInstance;
}

// --- Changes ---

void Properties::OnDeathLootOverrideToggled(bool isOn) {
  if (!_activeDeathLootMob) return;
  _activeDeathLootProps->useGuaranteedDeathLootOverride = isOn;
  MarkDeathLootDirtyAndRefresh();
}

void Properties::OnDeathLootPickModeChanged(int index) {
  const auto mode = Modes::PickModeFromDropdownIndex(index);
  if (!_activeDeathLootMob || mode == _activeDeathLootProps->guaranteedDeathLootPickMode) return;
  _activeDeathLootProps->guaranteedDeathLootPickMode = mode;
  MarkDeathLootDirtyAndRefresh();
}

void Properties::OnDeathLootFixedCountEndEdit(const std::string& text) {
  if (!_activeDeathLootMob) return;
  double count = 0;
  int& known = _activeDeathLootProps->guaranteedDeathLootFixedCount;
  if (!InEditor_DynamicFormNumberUtil::TryParse(text, true, count) || int(count) == known)
    return RefreshDeathLootFixedCountField();
  known = int(count);
  MarkDeathLootDirtyAndRefresh();
}

void Properties::MarkDeathLootDirtyAndRefresh() {
  OnDeathLootChanged();
  RefreshDeathLootUi();
  UpdateLinesColor();
}

void Properties::OnDeathLootChanged() {
  if (!_activeDeathLootMob) return;
  Loot::SyncEditorToMob(_activeDeathLootMob, _activeDeathLootProps);  // also repairs the settings
  changed();
}
