#include "game/editor/events/event_details.h"

#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/events/events_tree.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/rows/param_row.h"
#include "game/foundation/players_language.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_ScenarioEventDetails, txt_selectedEventLabel, detailsRoot, if_eventTitle,
          btn_treeListColor, eventRows, tgl_eventEnabled, cb_triggerExecutionMode,
          row_triggerRepeatSettings, row_triggerRepeatCountField, if_triggerRepeatInterval,
          if_triggerRepeatCount, tgl_triggerRepeatInfinite, cb_eventType, row_eventVariableParam,
          row_eventStringParam, row_eventId, btn_deleteEvent)

using Details = InEditor_ScenarioEventDetails;
using EventTypes = QD_EventData::EventTypes;
using Form = InEditor_UI_DynamicEditorFormWindow;
using Modes = QD_TriggerExecutionModes;
using Tree = InEditor_ScenarioEventsTree;

InEditor_UI_ScenarioWindow& Details::window() const { return *get<InEditor_UI_ScenarioWindow>(); }

// --- Changes ---

void Details::created() {
  std::vector<std::string> types;
  for (const auto& member : engine::enumTable<EventTypes>().members)
    types.push_back(QD_ScenarioLogicFormatting::EventTypeDisplayName(EventTypes(member.value)));
  cb_eventType->setOptions(InEditor_Choices(types).texts, 0);
  cb_triggerExecutionMode->setOptions(InEditor_Choices(Form::GetEnumNames<Modes>()).texts, 0);

  if_eventTitle->onEndEdit.add(this,
                               [this](const std::string& title) { OnEventTitleChanged(title); });
  tgl_eventEnabled->onChanged.add(this, [this](bool value) {
    edit([&](QD_TriggerData& trigger) { trigger.enabled = value; });
  });
  cb_triggerExecutionMode->onChosen.add(this, [this](int index, const std::string&) {
    edit([&](QD_TriggerData& trigger) {
      trigger.executionMode = Modes(index);
      if (trigger.executionMode != Modes::Repeat) return;
      trigger.repeatIntervalSeconds = std::max(0.f, trigger.repeatIntervalSeconds);
      if (!trigger.repeatForever) trigger.repeatCount = std::max(1, trigger.repeatCount);
    });
  });
  if_triggerRepeatInterval->onEndEdit.add(this, [this](const std::string& text) {
    editNumber(text, false, [](QD_TriggerData& trigger, double value) {
      trigger.repeatIntervalSeconds = std::max(0.f, float(value));
    });
  });
  tgl_triggerRepeatInfinite->onChanged.add(this, [this](bool value) {
    edit([&](QD_TriggerData& trigger) {
      trigger.repeatForever = value;
      if (!value) trigger.repeatCount = std::max(1, trigger.repeatCount);
    });
  });
  if_triggerRepeatCount->onEndEdit.add(this, [this](const std::string& text) {
    editNumber(text, true, [](QD_TriggerData& trigger, double value) {
      trigger.repeatCount = std::max(1, int(value));
    });
  });
  cb_eventType->onChosen.add(this, [this](int index, const std::string&) {
    edit([&](QD_TriggerData& trigger) {
      choosesFirst_ = trigger.eventData.type != EventTypes(index);
      if (choosesFirst_) trigger.eventData = {EventTypes(index)};
    });
    choosesFirst_ = false;
  });
}

void Details::edit(const Change& change) {
  const auto trigger = window().GetSelectedTrigger();
  if (!trigger) return;
  change(*trigger);
  window().RefreshScenarioUiAfterCommand();
}

void Details::editNumber(const std::string& text, bool isInteger,
                         const std::function<void(QD_TriggerData&, double)>& change) {
  double value = 0;
  if (InEditor_DynamicFormNumberUtil::TryParse(text, isInteger, value))
    edit([&](QD_TriggerData& trigger) { change(trigger, value); });
  else
    RefreshDetails();  // shows the last number again
}

void Details::OnEventTitleChanged(const std::string& value) {
  const std::string title(engine::texts::trimmed(value));
  if (const auto folder = get<Tree>()->GetSelectedFolderDataNode()) {
    folder->title = title.empty() ? inPlayersLanguage("Папка") : title;
    return window().RefreshScenarioUiAfterCommand();
  }
  edit([&](QD_TriggerData& trigger) {
    trigger.title = title.empty() ? inPlayersLanguage("Событие") : title;
  });
}

// --- Showing the selection ---

void Details::RefreshDetails() {
  const auto folder = get<Tree>()->GetSelectedFolderDataNode();
  const auto trigger = window().GetSelectedTrigger();
  const bool isAny = folder || trigger;
  detailsRoot->setActive(isAny);
  eventRows->setActive(bool(trigger));
  btn_deleteEvent->interactable(isAny);
  if (folder)
    showFolder(*folder);
  else if (trigger)
    showEvent(*trigger);
  else
    txt_selectedEventLabel->text(inPlayersLanguage("Событие не выбрано"));
}

void Details::showFolder(const QD_ScenarioTreeNode& folder) {
  txt_selectedEventLabel->text(
      inPlayersLanguage("Редактирование папки: " + Tree::NormalizeFolderTitle(folder.title)));
  if_eventTitle->setSilent(folder.title);
  btn_treeListColor->get<engine::Image>()->colour =
      Tree::NormalizeTreeLabelColorStored(folder.treeLabelColor);
}

void Details::showEvent(QD_TriggerData& trigger) {
  txt_selectedEventLabel->text(inPlayersLanguage(
      "Редактирование: " + Tree::shownTitle(trigger.title.empty() ? "Событие" : trigger.title)));
  if_eventTitle->setSilent(trigger.title);
  btn_treeListColor->get<engine::Image>()->colour =
      Tree::NormalizeTreeLabelColorStored(trigger.treeLabelColor);
  tgl_eventEnabled->setSilent(trigger.enabled);

  const bool repeats = trigger.executionMode == Modes::Repeat;
  cb_triggerExecutionMode->setSilent(int(trigger.executionMode));
  row_triggerRepeatSettings->setActive(repeats);
  row_triggerRepeatCountField->setActive(repeats && !trigger.repeatForever);
  if_triggerRepeatInterval->setSilent(
      engine::texts::plainNumber(std::max(0.f, trigger.repeatIntervalSeconds), "0.###"));
  tgl_triggerRepeatInfinite->setSilent(trigger.repeatForever);
  if_triggerRepeatCount->setSilent(std::to_string(std::max(1, trigger.repeatCount)));

  cb_eventType->setSilent(int(trigger.eventData.type));
  // Hiding a row takes the focus from its field, even if the row is shown again.
  const auto focus = engine::selection::get();
  ConfigureEventParamsUi(trigger);
  if (focus) engine::selection::set(focus);
  row_eventId->Setup("Trigger id:", trigger.id, "");
  row_eventId->ConfigureEditableTextField(
      trigger.id, [id = trigger.id] { engine::window::clipboard(id); }, {}, {});
}
