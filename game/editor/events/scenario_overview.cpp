/*
 * Shows the events of a map in a list, the actions of the chosen event as a tree, and a form for
 * the placed things they mean. Choosing an event rebuilds the tree, the list and the form, while
 * selecting a row of the tree only refills the form. A choice in the form is written directly into
 * the shared event or action, and changed() then updates everything shown. A map has to be given
 * to show() first, since the other methods read it without checking.
 */
#include "game/editor/events/scenario_overview.h"

#include "engine/core/type.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/pick.h"
#include "game/editor/events/marks.h"
#include "game/editor/events/scenario_window.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/action_catalog.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_ScenarioOverview, events, flow, form, actionIcon, blockIcon)

using Marks = QD_ScenarioEditorValidationUi;
using Pick = InEditor_ScenarioObjectPickSession;
using Rows = QD_ActionFlowTreeUi;
using Mode = QD_MapObjectDropdownMode;

void InEditor_ScenarioOverview::created() {
  events->onChosen.add(this, [this](int index, const std::string&) { showEvent(index); });
  flow->onSelected.add(this, [this](engine::TreeNode& row) {
    const auto* tag = row.tagAs<QD_ActionFlowTreeTag>();
    // Rows without an action of their own give null, and the form then only shows the part about
    // the event.
    action_ = tag && tag->flowNode ? tag->flowNode->leafAction : nullptr;
    fillForm();
  });
}

void InEditor_ScenarioOverview::show(const std::shared_ptr<QuarrydeepMap>& map) {
  map_ = map;
  // With no event set, showEvent does not store the expanded rows of the tree left from the
  // previous map.
  event_ = {};
  fillEvents();
  showEvent(0);
}

void InEditor_ScenarioOverview::fillEvents() {
  const auto report = QD_ScenarioValidator::Validate(map_.get(), QD_CustomMenuCostUse::Editing);
  std::vector<std::string> titles;
  int chosen = 0;
  std::string problem;
  for (const auto& trigger : map_->scenarioData.triggers) {
    // Each trigger adds one title, so the number of titles so far is the trigger's index.
    const int index = int(titles.size());
    // Compared by pointer, not by id. If the event is not in the map, the first entry is chosen
    // and the status becomes empty.
    if (trigger == event_) {
      chosen = index;
      problem = Marks::GetFirstErrorForTrigger(report, index, trigger.get());
    }
    // The marks need the index from 0, but titles are numbered from 1: the trigger with index 0 is
    // shown as number 1.
    titles.push_back((Marks::HasValidationErrorForTrigger(report, index, trigger.get())
                          ? "<color=red>[!]</color> "
                          : "") +
                     QD_ScenarioLogicFormatting::TriggerTitleForDisplay(trigger.get(), index + 1));
  }
  events->setOptions(titles, chosen);
  if (const auto window = get<InEditor_UI_ScenarioWindow>()) window->Scenario_SetStatus(problem);
}

void InEditor_ScenarioOverview::showEvent(int index) {
  // Has to happen before the event changes and the tree is cleared, because the expanded rows are
  // read from the tree and stored under the old event's id.
  if (event_) Rows::CaptureExpansionState(flow->root(), open_[event_->id]);
  const auto& triggers = map_->scenarioData.triggers;
  // An index past the end means no event: in a map without triggers, show() asks for index 0 and
  // gets an empty tree and form.
  event_ = index < int(triggers.size()) ? triggers[std::size_t(index)] : nullptr;
  // The selected action belongs to the former event and must not stay in the form.
  action_ = {};
  flow->root().clear();
  if (event_) {
    const auto context = Rows::Context::ForMapAndTrigger(map_.get(), event_.get());
    Rows::RebuildObservableList(event_->actionFlowRoots, flow->root(), actionIcon, blockIcon,
                                &context, &open_[event_->id]);
  }
  flow->refresh();
  fillEvents();
  fillForm();
}

// --- What is meant on the map ---

void InEditor_ScenarioOverview::fillForm() {
  using Types = QD_ActionData::ActionTypes;
  // Callbacks stay suppressed while the rows are built, so that filling them does not count as a
  // choice. A return before the matching call below would leave them off.
  form->SuppressFormCallbacks(true);
  form->ClearDynamicRows();
  if (event_) {
    // The callback holds its own pointer, so a choice finished later, such as a pick on the map,
    // still goes to this event even if another is shown by then.
    const auto event = event_;
    form->AddDynamicSectionHeaderRow(
        QD_ScenarioLogicFormatting::EventTypeDisplayName(event->eventData.type));
    if (event->eventData.type == QD_EventData::EventTypes::OnObjectInteracted)
      addObjectRow(event->eventData.stringParam, Mode::InteractableOnly,
                   [event](const std::string& id) { event->eventData.stringParam = id; });
  }
  if (action_) {
    const auto action = action_;
    form->AddDynamicSectionHeaderRow(QD_ScenarioActionCatalog::GetDisplayName(action->type));
    if (action->type == Types::EditObject &&
        action->editObjectSource == QD_ObjectSelectionSource::MapObject)
      addObjectRow(action->editObjectUniqueId, Mode::AllUniqueOnScene,
                   [action](const std::string& id) { action->editObjectUniqueId = id; });
    if (action->type == Types::EditCreature &&
        action->editCreatureSource == QD_CreatureSelectionSource::MapCreature)
      addCreatureRow(action->editCreatureMapCreatureId,
                     [action](const std::string& id) { action->editCreatureMapCreatureId = id; });
    // The summary is built again on each call, so it includes an id that has just been chosen.
    const auto context = Rows::Context::ForMapAndTrigger(map_.get(), event_.get());
    form->AddDynamicInfoBoxRow(QD_ScenarioLogicFormatting::ActionSummary(action, &context));
  }
  form->SuppressFormCallbacks(false);
  form->Show();
}

void InEditor_ScenarioOverview::addObjectRow(const std::string& id, Mode mode,
                                             const Choose& choose) {
  // Lines and ids share their positions. The callback keeps a copy of both lists, so the index it
  // gets is looked up in the same list that was shown.
  const auto choices = QD_ScenarioMapObjectDropdown::Build(mode, id);
  form->AddDynamicComboboxRow(
      "Object", choices.displayLines, int(std::ranges::find(choices.ids, id) - choices.ids.begin()),
      [=, this](int index) {
        choose(choices.ids[std::size_t(index)]);
        changed();
      },
      true, !id.empty(), [=, this] { Pick::BeginPick(mode, choose, [this] { changed(); }); },
      [id] { Pick::TryPingUniqueId(id); });
}

// Works like addObjectRow, but with the creatures of the map, which have their own list, pick and
// ping.
void InEditor_ScenarioOverview::addCreatureRow(const std::string& id, const Choose& choose) {
  const auto choices = QD_ScenarioMapCreatureDropdown::Build(id);
  form->AddDynamicComboboxRow(
      "Creature", choices.displayLines,
      int(std::ranges::find(choices.ids, id) - choices.ids.begin()),
      [=, this](int index) {
        choose(choices.ids[std::size_t(index)]);
        changed();
      },
      true, !id.empty(), [=, this] { Pick::BeginPickCreature(choose, [this] { changed(); }); },
      [id] { Pick::TryPingMapCreatureId(id); });
}

// Runs after a new id was written. The events are validated again, as the choice can solve or
// cause an error. The labels of the tree are changed in place instead of calling showEvent, which
// would drop the selected action. The form comes last and shows the new choice.
void InEditor_ScenarioOverview::changed() {
  map_->MarkEditorSessionDirty();
  fillEvents();
  if (event_) {
    const auto context = Rows::Context::ForMapAndTrigger(map_.get(), event_.get());
    Rows::RefreshLeafLabelsInPlace(flow->root(), &context);
    flow->refresh();
  }
  fillForm();
}
