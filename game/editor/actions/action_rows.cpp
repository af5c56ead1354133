// InEditor_UI_ScenarioActionWindow: the rows for each type of action.
#include "engine/assets/resources.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/foundation/lists.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/queries.h"

using engine::texts::trimmedCopy;

using Window = InEditor_UI_ScenarioActionWindow;
using Ids = Window::Ids;
using Types = QD_ActionData::ActionTypes;

static constexpr const char* notChosen = "— не выбрано —";

static float notNegative(double value) { return value > 0 ? float(value) : 0; }

void Window::RebuildParamRows(bool variableAction) {
  ClearDynamicRows();
  if (!FormRowsRoot() || !_paramRowPrefab || !_data) return;
  if (variableAction) return RebuildVariableOperationRows();
  const Data data = _data;
  switch (data->type) {
    case Types::Wait:
      return addNumber("Wait Seconds:", data->floatParam, "2.5",
                       [data](double typed) { return data->floatParam = notNegative(typed); });
    case Types::StartTimer:
      return addTimerRows();
    case Types::SpawnCreature:
      return addSpawnCreatureRows();
    case Types::SpawnObject:
      return addSpawnObjectRows();
    case Types::EmitCustomEvent:
      return addCustomEventRow();
    case Types::ShowMessage:
      return addMessageRows();
    case Types::ShowNotification:
      addText("Notification Text:", &QD_ActionData::stringParam, "Notification: {{var}}");
      return addNumber("Duration (seconds):", data->floatParam, "2",
                       [data](double typed) { return data->floatParam = notNegative(typed); });
    case Types::EditCreature:
      return RebuildEditCreatureRows();
    case Types::AddPerkProgress:
      return addPerkProgressRows();
    case Types::EditObject:
      return RebuildEditObjectRows();
    case Types::ScenarioObjectiveOperation:
      return RebuildScenarioObjectiveRows();
    case Types::ShowCustomButtons:
      return RebuildShowCustomButtonsEditorRows();
    case Types::StopExecution:
      AddPreviewRow("Info:", "Stops this trigger run. Following actions are skipped.");
      return;
    case Types::Break:
      AddPreviewRow("Info:",
                    "Exits the nearest If, Switch, or Loop block. If used inside If within a Loop, "
                    "it exits the If block, not the Loop.");
      return;
    case Types::Continue:
      AddPreviewRow("Info:",
                    "Skips the rest of the current loop iteration. Can be placed inside If/Switch "
                    "only if they are inside a Loop.");
      return;
    case Types::VariableOperation:
    case Types::Victory:
    case Types::Defeat:
      return;
  }
}

// --- Timers and events ---

void Window::addTimerRows() {
  const Data data = _data;
  AddSectionHeaderRow("Timer");
  BuildStartTimerIdPickerRows();
  AddSectionHeaderRow("Duration");
  addNumber("Duration (sec):",
            data->floatParam > 0 ? data->floatParam : float(std::max(data->intParam, 0)), "3",
            [data](double typed) {
              data->floatParam = notNegative(typed);
              data->intParam = InEditor_DynamicFormNumberUtil::toInt(data->floatParam);
              return data->floatParam;
            });
}

void Window::BuildStartTimerIdPickerRows() {
  const Data data = _data;
  if (!usesComboboxes()) return addText("Timer ID:", &QD_ActionData::stringParam, "intro_msg");

  const std::string current = trimmedCopy(data->stringParam);
  _timerIdPickerIds = BuildStartTimerIdOptions();
  std::erase(_timerIdPickerIds, current);
  if (current.empty())
    _showTimerIdManualRow = true;
  else
    _timerIdPickerIds.push_back(current);

  Ids options{QD_ScenarioTimerIdQueries::NewTimerOptionLabel};
  options.insert(options.end(), _timerIdPickerIds.begin(), _timerIdPickerIds.end());
  AddComboboxParamRow(
      "Timer ID:", InEditor_Choices::names(options, QD_ScenarioTimerIdQueries::NewTimerOptionLabel),
      _showTimerIdManualRow ? 0 : int(_timerIdPickerIds.size()), [this, data](int index) {
        if (index == 0) {
          _showTimerIdManualRow = true;
          return RefreshRows();
        }
        if (index > int(_timerIdPickerIds.size())) return;
        data->stringParam = _timerIdPickerIds[std::size_t(index) - 1];
        _showTimerIdManualRow = false;
        notify();
      });
  if (_showTimerIdManualRow)
    AddParamRow("New timer id:", current, "intro_msg", [this, data](const std::string& text) {
      data->stringParam = trimmedCopy(text);
      notify();
    });
}

void Window::addCustomEventRow() {
  if (!usesComboboxes()) return addText("Custom Event ID:", &QD_ActionData::stringParam, "event_a");
  const Ids ids = BuildCustomEventIdOptions();
  Ids options = ids;
  if (!ids.empty()) options.insert(options.begin(), notChosen);
  const auto found = std::ranges::find(ids, _data->stringParam);
  AddComboboxParamRow("Custom Event ID:", InEditor_Choices::names(options, notChosen),
                      found == ids.end() ? 0 : int(found - ids.begin()) + 1,
                      [this, data = _data, ids](int index) {
                        const bool isId = index > 0 && index <= int(ids.size());
                        data->stringParam = isId ? ids[std::size_t(index) - 1] : "";
                        notify();
                      });
  if (ids.empty())
    AddDynamicInfoBoxRow(
        "Custom Event ID — объявите те же строки в триггере «On Custom Event» или в другом Emit:");
}

// --- Spawning ---

void Window::addSpawnCreatureRows() {
  const Data data = _data;
  if (usesComboboxes()) {
    using Source = QD_SpawnCreatureListSource;
    const bool fromPool = data->spawnListSource == Source::CreaturePool;
    AddSectionHeaderRow("Creatures");
    AddComboboxParamRow("Creature List Source:", {"Inline Entries", "Creature Pool"}, fromPool,
                        [this, data](int index) {
                          data->spawnListSource =
                              index == 1 ? Source::CreaturePool : Source::InlineEntries;
                          refreshAndNotify();
                        });
    if (fromPool) BuildSpawnCreaturePoolPickerRows();
    AddComboboxParamRow(
        "Creature selection:", {"Все строки", "Случайная одна", "Случайная по весу"},
        int(data->spawnEntryMode), [this, data](int index) {
          data->spawnEntryMode = QD_SpawnCreatureEntryModes(index);
          refreshAndNotify();
        });
  }
  addSpawnTargetRows();
  AppendSpawnRotationRows(usesComboboxes());
  addSpawnDelayRow();
  AddSectionHeaderRow("Group");
  addGroupKeyRows();
}

void Window::addSpawnObjectRows() {
  addSpawnTargetRows();
  addSpawnDelayRow();
}

void Window::addSpawnTargetRows() {
  const Data data = _data;
  AddSectionHeaderRow("Placement");
  addEnum("Spawn Target:", &QD_ActionData::spawnTarget);
  if (data->spawnTarget == QD_SpawnCreatureTargetTypes::InCustomZone)
    return AppendSpawnCustomZoneTargetRows(usesComboboxes());
  addNumber("Spawn Spread:", data->floatParam, "0.0",
            [data](double typed) { return data->floatParam = float(std::clamp(typed, 0., 10.)); });
}

void Window::addSpawnDelayRow() {
  AddSectionHeaderRow("Timing");
  addNumber("Delay Between Spawns (sec):", std::max(_data->spawnDelaySeconds, 0.f), "0",
            [data = _data](double typed) { return data->spawnDelaySeconds = notNegative(typed); });
}

void Window::addGroupKeyRows() {
  const Data data = _data;
  if (!usesComboboxes()) {
    AddParamRow("Creature Group Key:", data->spawnCreatureGroupKey, "boss_room_guard",
                [this, data](const std::string& text) {
                  data->spawnCreatureGroupKey = trimmedCopy(text);
                  notify();
                });
    return;
  }
  const auto keys = std::make_shared<Ids>();
  const auto readKeys = [data, keys] {  // returns the index of this action's key
    const std::string current = trimmedCopy(data->spawnCreatureGroupKey);
    const auto editor = InEditor_Manager::Instance;
    const auto map = editor ? editor->CurrentMap : nullptr;
    *keys = map ? QD_ScenarioCreatureGroupQueries::BuildSortedGroupKeyList(*map) : Ids();
    if (!current.empty() && !contains(*keys, current)) keys->push_back(current);
    keys->insert(keys->begin(), CreatureGroupKeyComboNoneLabel);
    return current.empty() ? 0 : int(std::ranges::find(*keys, current) - keys->begin());
  };
  const int chosen = readKeys();
  const auto choice = AddComboboxParamRow(
      "Creature Group Key:", InEditor_Choices::names(*keys, CreatureGroupKeyComboNoneLabel), chosen,
      [this, data, keys](int index) {
        data->spawnCreatureGroupKey = index > 0 ? (*keys)[std::size_t(index)] : "";
        notify();
      },
      true, false,
      [this] {
        _showCreatureGroupKeyManualRow = !_showCreatureGroupKeyManualRow;
        RefreshRows();
        if (newGroupKeyRow_) newGroupKeyRow_->beginTyping();
      },
      {}, _iconCreatureGroupKeyManualRow);
  if (!_showCreatureGroupKeyManualRow) return;

  const auto store = [this, data, choice, keys, readKeys](const std::string& text) {
    data->spawnCreatureGroupKey = trimmedCopy(text);
    const int chosen = readKeys();
    if (choice)
      choice->fill(choice->_combobox,
                   InEditor_Choices::names(*keys, CreatureGroupKeyComboNoneLabel), "", chosen);
    notify();
  };
  // Leaving the field saves the key. The button also hides the row.
  const auto row = newGroupKeyRow_ = AddParamRow(
      "New group key:", trimmedCopy(data->spawnCreatureGroupKey), "boss_room_wave_2", store);
  if (row)
    row->ConfigureOptionalActionButton(true, _iconCreatureGroupKeyApply, [this, row, store] {
      store(row->Input()->text());
      _showCreatureGroupKeyManualRow = false;
      RefreshRows();
    });
}

// --- Messages ---

void Window::addMessageRows() {
  const Data data = _data;
  AddSectionHeaderRow("Content");
  addText("Message Text:", &QD_ActionData::stringParam,
          "Message: {{var}}; \\n = new line (empty = hide)");
  AddSectionHeaderRow("Appearance");
  AddComboboxParamRow("Animation:", GetEnumNames<QD_ShowMessageAnimation>(),
                      int(data->showMessageAnimation), [this, data](int index) {
                        data->showMessageAnimation = QD_ShowMessageAnimation(index);
                        notify();
                      });
  AddColorParamRow("Color:", data->showMessageColor, [this, data] {
    engine::ColourDialog::open(
        engine::resources::find<engine::SceneObject>("ui/widgets/colour/colour_dialog"),
        &object().getInParents<engine::Canvas>()->object(), data->showMessageColor,
        [this, data](engine::Colour colour) {
          data->showMessageColor = {colour.r, colour.g, colour.b, 1};
          refreshAndNotify();
        },
        engine::ColourDialog::Alpha::Opaque);
  });
  addWholeNumber("Font Size:", data->showMessageFontSize < 1 ? 55 : data->showMessageFontSize, "55",
                 [data](int typed) { return data->showMessageFontSize = std::max(typed, 1); });
  AddSectionHeaderRow("Timing");
  addNumber("Hide Delay (sec):", data->floatParam, "2 (0 = stay / instant hide)",
            [data](double typed) { return data->floatParam = notNegative(typed); });
}

// --- Perks ---

void Window::addPerkProgressRows() {
  const Data data = _data;
  AddSectionHeaderRow("Perk progress");
  AddComboboxParamRow("Mode:", {"Full Upgrade", "Custom Value"},
                      data->addPerkProgressFullUpgrade ? 0 : 1, [this, data](int index) {
                        data->addPerkProgressFullUpgrade = index == 0;
                        refreshAndNotify();
                      });
  if (data->addPerkProgressFullUpgrade) return;
  if (usesComboboxes()) addEnum("Value Source:", &QD_ActionData::addPerkProgressValueSource);
  if (data->addPerkProgressValueSource == QD_CompareValueSources::Constant) {
    addNumberField("Value:", data->addPerkProgressValue, "1", true, [data](double typed) {
      data->addPerkProgressValue = std::to_string(std::max(int(typed), 0));
      return std::max(typed, 0.);
    });
  } else if (usesComboboxes()) {
    addVariable(
        "Variable Scope:", &QD_ActionData::addPerkProgressVariableScope,
        "Variable:", &QD_ActionData::addPerkProgressVariableId,
        [this, data] { return GetNumericVariableIdsByScope(data->addPerkProgressVariableScope); },
        "No numeric variables");
  }
}
