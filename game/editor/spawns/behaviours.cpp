// InEditor_UI_ScenarioActionWindow: behaviours of spawned creatures.
#include "engine/core/log.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/spawns/behaviour_form.h"
#include "game/editor/spawns/behaviour_labels.h"
#include "game/editor/spawns/spawn_panel.h"

using Editor = InEditor_UI_ScenarioActionWindow;
using Behaviour = std::shared_ptr<QD_SpawnBehaviorData>;
using Labels = SpawnBehaviorUiLabels;
using Row = InEditor_UI_ScenarioLogicRowItem;

namespace {

// Reaching this count disallows adding in the panel, and OnAddSpawnBehaviorClicked tests it again
// before it changes the list.
constexpr std::size_t mostBehaviours = 16;  // per action

// Shared by all action windows, so behaviours copied from one action can be pasted into another.
// It holds clones, which later edits of the source behaviours don't reach.
QD_List<QD_SpawnBehaviorData> s_spawnBehaviorsClipboard;

}  // namespace

void Editor::EnsureSpawnBehaviorsPanelListenersBound() {
  // The panel is tested first, so a call without one leaves the flag unset and a later call can
  // still bind. After that the exchange lets the binding happen once.
  if (!_spawnBehaviorsPanel || std::exchange(_spawnBehaviorsPanelListenersBound, true)) return;
  _spawnBehaviorsPanel->bind({[this] { OnAddSpawnBehaviorClicked(); },
                              [this] { CopySpawnBehaviorsToClipboard(); },
                              [this] { PasteSpawnBehaviorsFromClipboard(); }});
}

// --- List ---

void Editor::ClearSpawnBehaviorRows() {
  if (_spawnBehaviorsPanel && _spawnBehaviorsPanel->ListRoot())
    shown_rows::make<Row>(_spawnBehaviorsPanel->ListRoot(), {}, 0);
}

void Editor::RefreshSpawnBehaviorsSection() {
  const bool isShown = _data && _data->type == ActionTypes::SpawnCreature;
  const auto& panel = _spawnBehaviorsPanel;
  EnsureSpawnBehaviorsPanelListenersBound();
  if (panel) panel->object().setActive(isShown);
  // Behaviours are compared by pointer, so the form closes once its behaviour has been removed or
  // replaced by a pasted clone. Testing isShown first also keeps a null _data from being read.
  if (!isShown || !std::ranges::count(_data->spawnBehaviors, _editingSpawnBehavior))
    closeSpawnBehaviorForm();
  if (!isShown) return ClearSpawnBehaviorRows();
  if (!panel)
    return engine::log::warning(
        "[ScenarioActionWindow] Для действия SpawnCreature назначь _spawnBehaviorsPanel "
        "(размещённый в сцене объект с InEditor_UI_SpawnBehaviorsPanel).");
  if (!panel->ListRoot() || !panel->RowPrefab())
    return panel->hint("Назначь List Root и Row Prefab на панели поведений в сцене.");

  auto& behaviours = _data->spawnBehaviors;
  const auto rows = shown_rows::make<Row>(panel->ListRoot(), panel->RowPrefab(), behaviours.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    Behaviour& behaviour = behaviours[i];
    // `behaviour` is a reference into the list, so the default object is stored in the action
    // itself. The labels and callbacks below rely on it not being null.
    if (!behaviour) behaviour = std::make_shared<QD_SpawnBehaviorData>();
    // The callback keeps the behaviour itself and looks up its place when clicked, because an
    // index goes stale: a behaviour drawn at 3 stands at 2 after row 0 is deleted.
    const auto at = [this, behaviour, i](void (Editor::*act)(int)) {
      return [=, this] {
        (this->*act)(shown_rows::placeOf(_data->spawnBehaviors, behaviour, int(i)));
      };
    };
    rows[i]->Setup(
        Labels::GetTypeShortTitle(behaviour->type) + " — " + Labels::BuildListSummary(behaviour),
        {1, 1, 1, 1}, at(&Editor::OpenSpawnBehaviorEditor), at(&Editor::RemoveSpawnBehaviorAt));
  }
  panel->hint(behaviours.empty() ? "No behaviors. Use the button on the right to add one."
                                 : "Click a row to open the behavior settings window.");
  panel->allow({.add = behaviours.size() < mostBehaviours,
                .copy = !behaviours.empty(),
                .paste = !s_spawnBehaviorsClipboard.empty()});
}

void Editor::OnAddSpawnBehaviorClicked() {
  if (SuppressFormCallbacks() || !_data || _data->type != ActionTypes::SpawnCreature ||
      _data->spawnBehaviors.size() >= mostBehaviours)
    return;
  const auto behaviour = std::make_shared<QD_SpawnBehaviorData>();
  // Starts with the first zone of the scenario, if there is one, so that a move to a zone has a
  // target at once.
  if (const Ids zones = GetSpawnZoneIds(); !zones.empty()) behaviour->zoneId = zones[0];
  _data->spawnBehaviors.push_back(behaviour);
  refreshBehaviors();
}

void Editor::RemoveSpawnBehaviorAt(int index) {
  if (!_data || index < 0 || index >= int(_data->spawnBehaviors.size())) return;
  const auto place = _data->spawnBehaviors.begin() + index;
  _data->spawnBehaviors.erase(place);
  refreshBehaviors();
}

void Editor::refreshBehaviors() {
  // Rows and the open form are brought up to date before listeners hear of the change.
  RefreshSpawnBehaviorsSection();
  notify();
}

// --- Form for a behaviour ---

Editor::Form Editor::EnsureSpawnBehaviorFormWindow() {
  return ensureWindow(_spawnBehaviorWindowInstance, _spawnBehaviorWindowPrefab,
                      _spawnBehaviorWindowParent);
}

Editor::Root Editor::spawnHidden(const Root& model, const Root& parent) {
  // Without a parent the new window goes under this window's own object. The result may be null,
  // and otherwise starts inactive.
  const Root window = engine::spawn(model, parent ? parent : Root(&object()));
  if (window) window->setActive(false);
  return window;
}

void Editor::OpenSpawnBehaviorEditor(int index) {
  if (!_data || index < 0 || index >= int(_data->spawnBehaviors.size())) return;
  const Form form = EnsureSpawnBehaviorFormWindow();
  if (!form) return;
  Behaviour& behaviour = _data->spawnBehaviors[std::size_t(index)];
  if (!behaviour) behaviour = std::make_shared<QD_SpawnBehaviorData>();
  // Must be set before the form can report a change: refreshBehaviors closes the form if this
  // pointer isn't in the list.
  _editingSpawnBehavior = behaviour;
  OpenSubWindow(form);
  // Zones and variables are passed as functions, so the form can ask for the current ids. The
  // delete callback holds its own pointer to the behaviour, as `behaviour` refers to a slot of a
  // list that may change meanwhile.
  QD_ScenarioSpawnBehaviorFormUi::ShowEditor(
      form, behaviour, [this] { return GetSpawnZoneIds(); },
      [this](QD_VariableScopes scope) { return GetNumericVariableIdsByScope(scope); },
      [this] { refreshBehaviors(); },
      [this, edited = behaviour, index] {
        RemoveSpawnBehaviorAt(shown_rows::placeOf(_data->spawnBehaviors, edited, index));
      },
      "Spawn behavior (" + std::to_string(index + 1) + ")");
}

void Editor::closeSpawnBehaviorForm() {
  // The window is only hidden, and its instance stays for the next opening. Nothing is created if
  // it was never opened.
  _editingSpawnBehavior = {};
  if (_spawnBehaviorWindowInstance) _spawnBehaviorWindowInstance->object().setActive(false);
}

// --- Clipboard ---

Behaviour Editor::CloneSpawnBehavior(const Behaviour& source) {
  return source ? std::make_shared<QD_SpawnBehaviorData>(*source)
                : std::make_shared<QD_SpawnBehaviorData>();
}

void Editor::CopySpawnBehaviorsToClipboard() {
  if (!_data) return;
  // Copying replaces the former contents, so copying an empty list empties the clipboard.
  s_spawnBehaviorsClipboard.clear();
  for (const Behaviour& behaviour : _data->spawnBehaviors)
    if (behaviour) s_spawnBehaviorsClipboard.push_back(CloneSpawnBehavior(behaviour));
  // Updates whether paste is allowed. The action's listeners aren't notified, as copying is no
  // edit.
  RefreshSpawnBehaviorsSection();
}

void Editor::PasteSpawnBehaviorsFromClipboard() {
  if (!_data || _data->type != ActionTypes::SpawnCreature || s_spawnBehaviorsClipboard.empty())
    return;
  // Pasting replaces the whole list instead of appending. Each behaviour is cloned again, so
  // several pastes don't share objects with each other or with the clipboard.
  _data->spawnBehaviors.clear();
  for (const Behaviour& behaviour : s_spawnBehaviorsClipboard)
    _data->spawnBehaviors.push_back(CloneSpawnBehavior(behaviour));
  refreshBehaviors();
}
