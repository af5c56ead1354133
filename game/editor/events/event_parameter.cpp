// InEditor_ScenarioEventDetails: the event's parameter, such as a timer, zone or object.
#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/pick.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/rows/combobox_row.h"
#include "game/editor/rows/param_row.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/runtime/zone.h"

using Details = InEditor_ScenarioEventDetails;
using EventTypes = QD_EventData::EventTypes;
using Pick = InEditor_ScenarioObjectPickSession;
using Texts = std::vector<std::string>;

namespace {

void addOnce(Texts& ids, const std::string& id) {
  if (!id.empty() && !std::ranges::count(ids, id)) ids.push_back(id);
}

// Context variables are left out, because their changes raise no event.
Texts GetEventTrackableVariableIds(const QD_ScenarioData& scenario, const QD_TriggerData& trigger) {
  Texts ids;
  for (const auto* list : {&scenario.variables, &trigger.localVariables})
    for (const auto& variable : *list)
      if (variable && !variable->editorIsScenarioEventContextVar) addOnce(ids, variable->id);
  return ids;
}

Texts GetEnterZoneIdsForEvent() {
  Texts ids;
  for (const auto& zone : engine::findAll<QD_ScenarioZone>())
    if (zone->IsTriggerColliderEnabled()) addOnce(ids, zone->GetZoneId());
  return ids;
}

}  // namespace

void Details::ConfigureEventParamsUi(QD_TriggerData& trigger) {
  row_eventStringParam->object().setActive(false);
  row_eventVariableParam->object().setActive(false);
  switch (QD_EventData& event = trigger.eventData; event.type) {
    case EventTypes::OnTimerElapsed:
      return RefreshEventTimerParamDropdown(event);
    case EventTypes::OnUnitDied:
      return showTextParameter("Unit ID (optional):", "boss_1", event);
    case EventTypes::OnObjectDestroyed:
      return showTextParameter("Object ID (optional):", "main_altar", event);
    case EventTypes::OnCustomEvent:
      return showTextParameter("Custom Event ID:", "lever_a_pulled", event);
    case EventTypes::OnCustomMenuChoice:
      return showTextParameter("Callback Event ID:", "class_selection_result", event);
    case EventTypes::OnCreatureGroupCleared:
    case EventTypes::OnVariableChanged:
    case EventTypes::OnEnterZone:
    case EventTypes::OnObjectInteracted:
      return RefreshEventVariableParamDropdown(trigger);
    case EventTypes::OnMapStart:
    case EventTypes::OnPlayerRespawned:
      break;
  }
}

void Details::showTextParameter(const std::string& label, const std::string& placeholder,
                                const QD_EventData& event) {
  row_eventStringParam->object().setActive(true);
  row_eventStringParam->Setup(label, event.stringParam, placeholder);
  row_eventStringParam->BindEndEdit([this](const std::string& text) {
    // Trimmed, because phones add a space after each word, and events compare ids exactly.
    edit([&](QD_TriggerData& trigger) {
      trigger.eventData.stringParam = engine::texts::trimmed(text);
    });
  });
}

// The first option is a new timer, the last one the current timer.
void Details::RefreshEventTimerParamDropdown(QD_EventData& event) {
  const std::string current(engine::texts::trimmed(event.stringParam));
  Texts options =
      QD_ScenarioTimerIdQueries::CollectStartTimerIds(window().Scenario_GetMap()->scenarioData);
  std::erase(options, current);
  if (!current.empty()) options.push_back(current);
  options.insert(options.begin(), QD_ScenarioTimerIdQueries::NewTimerOptionLabel);

  const auto trigger = window().GetSelectedTrigger();
  if (options.size() == 1) newTimerOf_ = trigger;
  const bool isTyped = newTimerOf_.lock() == trigger || (current.empty() && !choosesFirst_);
  if (!isTyped && current.empty()) event.stringParam = options[1];
  const int selected = isTyped ? 0 : current.empty() ? 1 : int(options.size()) - 1;
  row_eventVariableParam->object().setActive(true);
  row_eventVariableParam->Setup(
      "Timer ID:", InEditor_Choices::names(options, QD_ScenarioTimerIdQueries::NewTimerOptionLabel),
      selected);
  row_eventVariableParam->Bind(
      [this, options](int index) {
        newTimerOf_ = index == 0 ? window().GetSelectedTrigger() : nullptr;
        edit([&](QD_TriggerData& trigger) {
          if (index > 0) trigger.eventData.stringParam = options[std::size_t(index)];
        });
      },
      {});
  if (isTyped) showTextParameter("New timer id:", "group_a_spawn_start", event);
}

void Details::RefreshEventVariableParamDropdown(QD_TriggerData& trigger) {
  const QuarrydeepMap& map = *window().Scenario_GetMap();
  const EventTypes type = trigger.eventData.type;
  std::string& id = trigger.eventData.stringParam;
  std::string label;
  QD_ScenarioMapChoices choices;
  if (type == EventTypes::OnCreatureGroupCleared) {
    label = "Creature Group Key:";
    choices.ids = QD_ScenarioCreatureGroupQueries::BuildSortedGroupKeyList(map);
  } else if (type == EventTypes::OnEnterZone) {
    label = "Zone ID:";
    choices.ids = GetEnterZoneIdsForEvent();
  } else if (type == EventTypes::OnObjectInteracted) {
    label = "Object:";
    choices = QD_ScenarioMapObjectDropdown::Build(QD_MapObjectDropdownMode::InteractableOnly, id);
  } else {
    label = "Variable to watch:";
    choices.ids = GetEventTrackableVariableIds(map.scenarioData, trigger);
  }
  Texts& ids = choices.ids;

  // Includes the stored id, even if it is empty or no longer on the map.
  if (id.empty() && choosesFirst_ && !ids.empty()) id = ids.front();
  if (!std::ranges::count(ids, id) && !(ids.empty() && id.empty())) {
    ids.insert(ids.begin(), id);
    choices.displayLines.insert(choices.displayLines.begin(), id);
  }
  const int selected = int(std::ranges::find(ids, id) - ids.begin());

  row_eventVariableParam->object().setActive(true);
  row_eventVariableParam->Setup(
      label,
      InEditor_Choices::names(type == EventTypes::OnObjectInteracted ? choices.displayLines : ids),
      selected);
  row_eventVariableParam->Bind(
      [this, ids](int index) {
        if (index < std::ssize(ids))
          edit([&](QD_TriggerData& edited) {
            edited.eventData.stringParam = ids[std::size_t(index)];
          });
      },
      {});
  if (type == EventTypes::OnObjectInteracted && !ids.empty())
    row_eventVariableParam->ConfigureSceneObjectButtons(
        true, true,
        [this, event = window().GetSelectedTrigger()] {
          Pick::BeginPick(
              QD_MapObjectDropdownMode::InteractableOnly,
              [event](const std::string& picked) { event->eventData.stringParam = picked; },
              [this] { window().RefreshScenarioUiAfterCommand(); });
        },
        [id] { Pick::TryPingUniqueId(id); });
}
