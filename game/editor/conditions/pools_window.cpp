/*
 * Edits the pools in the open map's scenario data directly, without a working copy.
 * `_selectedPool` connects the list with the detail form: RefreshUi first lets RefreshPoolList
 * settle which pool is selected and then rebuilds the form and binds the creature editor to that
 * pool. Adding, deleting, selecting and renaming all end in RefreshUi, whereas changes to creature
 * rows refresh just the list. ValidateAndResolveBindings has to run first, because the creature
 * editor is created once, with the panel known at that moment. Renaming a pool also rewrites the
 * actions that refer to it, and closing the window refreshes the scenario window behind it.
 */
#include "game/editor/conditions/pools_window.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/pickers/scenario_pickers.h"
#include "game/editor/spawns/spawn_entries.h"
#include "game/editor/spawns/spawn_panel.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/queries.h"

COMPONENT(InEditor_UI_CreatureSpawnPoolsWindow, _poolsListRoot, _poolRowPrefab, _btnDeletePool,
          _txtPoolsHint, _poolDetailFormRoot, _confirmPopup, _spawnCreaturesPanel,
          _spawnCreaturePickerPrefab, _spawnCreaturePickerParent, OnAddPoolClicked,
          ConfirmDeleteSelectedPool)

using engine::Ref;
using engine::texts::trimmed;
using PoolsWindow = InEditor_UI_CreatureSpawnPoolsWindow;
using Queries = QD_ScenarioCreatureSpawnPoolQueries;

namespace {

constexpr char tag[] = "[CreatureSpawnPools] ";

// The scenario window can be open behind this one.
void refreshEvents() {
  const auto host = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (!host) return;
  host->get<InEditor_ActionFlowPanel>()->renewEditors();
  host->RefreshScenarioVariableDependentUi();
}

// Updates all actions that use the pool.
void renameUses(const QD_ScenarioData& scenario, const std::string& oldId,
                const std::string& newId) {
  // The same function serves the map's triggers and those in the command history. Without the
  // second pass, going back in the history could bring back actions with an id that no pool has
  // any more. Stored ids are trimmed before comparing, so `oldId` must be trimmed too.
  const auto rename = [&](const QD_TriggerData& trigger) {
    forEachFlowNode(trigger.actionFlowRoots, [&](const QD_ActionNode& node) {
      if (node.leafAction && trimmed(node.leafAction->spawnCreaturePoolId) == oldId)
        node.leafAction->spawnCreaturePoolId = newId;
    });
  };
  for (const auto& trigger : scenario.triggers)
    if (trigger) rename(*trigger);
  ScenarioCommand::changeHistory("", rename);
  refreshEvents();
}

}  // namespace

// What is missing after the fallback to the action window is reported as a warning, and the window
// stays usable without it. Bindings that are already set are kept, so calling this again doesn't
// spawn a second panel.
void PoolsWindow::ValidateAndResolveBindings(
    const Ref<InEditor_UI_ScenarioActionWindow>& actionWindow) {
  const auto warn = [this](const char* text) {
    engine::log::warning(tag + std::string(text), this);
  };
  if (!_spawnCreaturePickerPrefab && actionWindow)
    _spawnCreaturePickerPrefab = actionWindow->GetSpawnCreaturePickerTemplate();
  if (!_spawnCreaturePickerPrefab) warn("The window has no creature picker.");
  // The panel is cloned instead of borrowed, so the action window keeps its own.
  if (!_spawnCreaturesPanel && actionWindow && actionWindow->GetSpawnCreaturesPanelTemplate()) {
    const Root model = &actionWindow->GetSpawnCreaturesPanelTemplate()->object();
    const Root panel = engine::spawn(model, Root(&object()));
    panel->name = "SpawnCreaturesPanel_Clone";
    panel->setActive(true);
    _spawnCreaturesPanel = panel->get<InEditor_UI_SpawnCreaturesPanel>();
  }
  if (!_spawnCreaturesPanel) warn("The window has no panel for creatures.");
  // Has to come last: the editor takes the panel in its constructor and is never recreated, so a
  // panel found later wouldn't reach it.
  EnsureEntriesEditor();
}

void PoolsWindow::ShowForCurrentMap() {
  // Forgetting the last pool makes the refresh below close a picker left open from an earlier
  // showing, if a pool is still selected.
  _lastSelectedPoolForPickerDismiss.reset();
  Show("Creature Spawn Pools");
  RefreshUi();
}

void PoolsWindow::RefreshUi() {
  // Closes the picker when another pool was selected, since it was opened for the previous pool's
  // rows. A refresh with the same selection, such as after editing the display name, leaves it
  // open.
  if (_selectedPool != _lastSelectedPoolForPickerDismiss) DismissCreaturePickerIfOpen();
  RefreshPoolList();
  RefreshSelectedPoolDetail();
  _lastSelectedPoolForPickerDismiss = _selectedPool;
}

void PoolsWindow::Btn_Close() {
  DismissCreaturePickerIfOpen();
  if (_entriesEditor) _entriesEditor->Clear();
  InEditor_UI_DynamicEditorFormWindow::Btn_Close();
  // Adding, deleting or relabelling a pool doesn't refresh the scenario window by itself, so it
  // catches up here. A rename that updates actions has already done so.
  refreshEvents();
}

// --- List of pools ---

QD_List<QD_CreatureSpawnPoolData>* PoolsWindow::pools() const {
  // Points into the open map, so callers fetch it anew each time instead of storing it. A result
  // that isn't null also proves that the editor and its map exist, which OnAddPoolClicked and
  // renamePool rely on.
  const auto editor = InEditor_Manager::Instance;
  const bool hasMap = editor && editor->CurrentMap;
  return hasMap ? &editor->CurrentMap->scenarioData.creatureSpawnPools : nullptr;
}

void PoolsWindow::RefreshPoolList() {
  // A copy, so that null entries can be dropped for display without changing the map, and row i
  // matches pool i.
  QD_List<QD_CreatureSpawnPoolData> shown;
  if (pools()) shown = *pools();
  std::erase(shown, nullptr);
  // Keeps the selection if that very object is still listed, and otherwise takes the first pool.
  // Deleting B from A, B, C while B is selected therefore selects A. This also replaces a
  // selection left over from another map.
  if (!contains(shown, _selectedPool)) _selectedPool = shown.empty() ? nullptr : shown.front();
  const auto rows = shown_rows::make<InEditor_UI_ScenarioLogicRowItem>(
      _poolsListRoot, _poolRowPrefab, shown.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const Pool pool = shown[i];
    const engine::Colour colour =
        pool == _selectedPool ? engine::Colour{0.85f, 1, 0.85f, 1} : engine::Colour{1, 1, 1, 1};
    // Captures the pool itself and not its index, so the row keeps its pool even if the list
    // changes.
    const auto select = [=, this] {
      _selectedPool = pool;
      RefreshUi();
    };
    rows[i]->Setup(Queries::BuildPoolSummary(pool), colour, select,
                   [=, this] { ConfirmDeletePool(pool); });
    rows[i]->SetDeleteButtonVisible(true);
  }
  if (_txtPoolsHint)
    _txtPoolsHint->text(inPlayersLanguage(
        shown.empty() ? "No pools yet. Use Add pool."
                      : "Select a pool to edit id, display name and creature rows."));
  if (_btnDeletePool) _btnDeletePool->interactable(bool(_selectedPool));
}

void PoolsWindow::OnAddPoolClicked() {
  if (!pools()) return;
  const QD_ScenarioData& scenario = InEditor_Manager::Instance->CurrentMap->scenarioData;
  const Pool pool = Queries::CreateDefaultPool(Queries::GenerateUniquePoolId(scenario, "pool"));
  // The display name starts out equal to the id, but is independent afterwards: renaming the id
  // doesn't change it.
  pool->displayName = pool->poolId;
  pools()->push_back(pool);
  _selectedPool = pool;
  RefreshUi();
}

void PoolsWindow::ConfirmDeletePool(const Pool& pool) {
  // Ignores a pool that is no longer in the open map's list.
  if (!pool || !pools() || !contains(*pools(), pool)) return;
  const auto popup = ResolveConfirmPopup();
  // Without any popup the pool is deleted without a question.
  if (!popup) return RemovePoolAndRefresh(pool);
  // The id is added in brackets if it says more than the label: "Early Undead" with the id
  // early_undead is asked about as "Early Undead" (early_undead), whereas a pool labelled with its
  // own id shows it once.
  const std::string label = Queries::GetPoolDisplayLabel(pool), id(trimmed(pool->poolId));
  popup->Show(
      "Delete pool \"" + label + "\"" + (id.empty() || id == label ? "" : " (" + id + ")") +
          "?\n\nThis cannot be undone. SpawnCreature actions that reference this pool id "
          "may stop working until you update them.",
      "Delete", "Cancel", [=, this] { RemovePoolAndRefresh(pool); }, {},
      InEditor_ConfirmPopupStyle::DestructiveConfirm);
}

void PoolsWindow::RemovePoolAndRefresh(const Pool& pool) {
  // Checked again because the popup's answer comes later, when the map may no longer be open. A
  // pool that is already gone is simply not found.
  if (pools()) std::erase(*pools(), pool);
  RefreshUi();
}

// Prefers the window's own popup, then the scenario window's, then the first in the scene.
// Inactive objects are included, as a hidden popup would otherwise be missed. The result can still
// be null.
Ref<InEditor_UI_ConfirmPopup> PoolsWindow::ResolveConfirmPopup() const {
  if (_confirmPopup) return _confirmPopup;
  const auto host = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (host && host->confirmPopup) return host->confirmPopup;
  return engine::findFirst<InEditor_UI_ConfirmPopup>(engine::SceneObject::Inactive::Include);
}

// --- Selected pool ---

void PoolsWindow::RefreshSelectedPoolDetail() {
  EnsureEntriesEditor();
  BuildDetailRows();
  if (!_selectedPool) return _entriesEditor->Clear();
  // Shares ownership of the pool while pointing at its `entries`. The editor thus changes the
  // pool's own list, and the list stays alive while it is bound, even if the pool is removed from
  // the map.
  const std::shared_ptr<QD_List<QD_SpawnCreatureEntryData>> entries(_selectedPool,
                                                                    &_selectedPool->entries);
  _entriesEditor->Bind(entries, QD_SpawnCreatureEntryModes::All, true, false, true, true);
}

void PoolsWindow::BuildDetailRows() {
  if (!_poolDetailFormRoot) return;
  SetFormRowsRootOverride(_poolDetailFormRoot);
  // Callbacks are suppressed until the rows are complete, so that clearing and filling fields
  // isn't taken for typing, which could rename a pool. A return added before the second call would
  // leave them suppressed.
  SuppressFormCallbacks(true);
  ClearDynamicRows();
  // The handlers below hold this pool, so text that arrives after the selection has changed still
  // goes to the pool the row was made for.
  if (const Pool pool = _selectedPool) {
    AddDynamicInputRow("Pool ID:", pool->poolId, "early_undead",
                       [=, this](const std::string& text) { renamePool(pool, text); });
    AddDynamicInputRow("Display Name:", pool->displayName, "Early Undead",
                       [=, this](const std::string& text) {
                         pool->displayName = trimmed(text);
                         RefreshUi();
                       });
  }
  SuppressFormCallbacks(false);
}

// Ignores an id that is empty or already used, because actions identify pools by id.
void PoolsWindow::renamePool(const Pool& pool, const std::string& text) {
  const std::string id(trimmed(text)), oldId(trimmed(pool->poolId));
  if (pools() && !id.empty() && id != oldId) {
    const QD_ScenarioData& scenario = InEditor_Manager::Instance->CurrentMap->scenarioData;
    if (!Queries::TryFindPool(scenario, id)) {
      pool->poolId = id;
      // Has to follow the assignment, or the search would find this pool under its old id. If two
      // pools are called "a" and one becomes "b", the actions keep "a", because it still names the
      // other pool.
      if (!oldId.empty() && !Queries::TryFindPool(scenario, oldId)) renameUses(scenario, oldId, id);
    }
  }
  // Also runs after a refusal, so that the field shows the stored id again instead of the rejected
  // text.
  RefreshUi();
}

// --- Creatures of the pool ---

void PoolsWindow::EnsureEntriesEditor() {
  if (_entriesEditor) return;
  // The panel is passed by value, but the picker through a function, so it isn't spawned until
  // needed. Edits to entries refresh the list alone, which updates the pool's summary without
  // rebinding the editor in use.
  _entriesEditor = std::make_shared<QD_SpawnCreatureEntriesListEditor>(
      _spawnCreaturesPanel, [this] { return EnsureSpawnCreaturePickerWindow(); },
      [this](const auto& window) { OpenSubWindow(window); },
      [this] { return SuppressFormCallbacks(); }, [this] { RefreshPoolList(); });
  _entriesEditor->ConfigureHints("Add creature rows for this pool.",
                                 "Each row is creature type, count and optional weight.");
}

Ref<InEditor_UI_ScenarioCreaturePickerWindow> PoolsWindow::EnsureSpawnCreaturePickerWindow() {
  if (_spawnCreaturePickerInstance || !_spawnCreaturePickerPrefab)
    return _spawnCreaturePickerInstance;
  const Root parent = _spawnCreaturePickerParent ? _spawnCreaturePickerParent : Root(&object());
  const Root picker = engine::spawn(Root(&_spawnCreaturePickerPrefab->object()), parent);
  // Stays hidden until it is opened as a subwindow.
  picker->setActive(false);
  return _spawnCreaturePickerInstance = picker->get<InEditor_UI_ScenarioCreaturePickerWindow>();
}

void PoolsWindow::DismissCreaturePickerIfOpen() {
  if (_spawnCreaturePickerInstance && _spawnCreaturePickerInstance->object().isActiveInHierarchy())
    _spawnCreaturePickerInstance->Btn_Close();
}
