// InEditor_UI_ObjectProperties: how events and actions find the object.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/binding.h"
#include "game/editor/actions/pick.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"

using engine::texts::trimmed;
using Properties = InEditor_UI_ObjectProperties;
using Variables = QD_ScenarioObjectVariableEditorUtility;
using Session = QD_ScenarioSpawnObjectEntryPreviewSession;

namespace {

enum Target : int { Existing, New };

}  // namespace

// What the variables belong to; parts of it may be missing.
struct Properties::Context {
  std::shared_ptr<QuarrydeepMap> map;
  engine::Ref<InEditor_UI_ScenarioWindow> scenarioWindow;
  std::shared_ptr<QD_TriggerData> localTrigger;

  Context() {
    if (const auto editor = InEditor_Manager::Instance) map = editor->CurrentMap;
    scenarioWindow = InEditor_UI_ScenarioWindow::TryGetInstance();
    if (scenarioWindow) localTrigger = scenarioWindow->GetTriggerForLocalVariableQueries();
  }
  QD_ScenarioData* scenario() const { return map ? &map->scenarioData : nullptr; }
};

void Properties::AppendScenarioIdentitySection(const Thing& selection) {
  if (const auto entry = Session::BoundEntry()) return AppendSpawnObjectEntryIdentitySection(entry);
  Thing root;
  if (!UniqueObjOnScene::TryGetEditorPlacedSavingRoot(selection, root) || root->isIsolated())
    return;
  AddDynamicSectionHeaderRow("Scenario / Events");
  AppendScenarioObjectDisplayNameRow(root);
  const auto unique = root->get<UniqueObjOnScene>();
  std::string id;
  if (unique && unique->TryGetPersistedId(id)) {
    AddDynamicButtonGroupRow(
        {ButtonSpec::Create("Copy scenario ID",
                            [id] {
                              engine::window::clipboard(id);
                              engine::log::info(
                                  "[ObjectProperties] Scenario object ID copied to clipboard.");
                            }),
         ButtonSpec::Create("Ping / Focus on map", [id] {
           InEditor_ScenarioObjectPickSession::TryPingUniqueId(id, false);
         })});
    return;
  }
  AddDynamicButtonRow("Make Unique / Use in Events",
                      [this, root] { OnMakeUniqueForScenarioClicked(root); });
  AddDynamicInfoBoxRow(
      "Not addressable in scenario yet. Make Unique to use in Edit Object / OnObjectInteracted.");
}

// --- Placed objects ---

void Properties::AppendScenarioObjectDisplayNameRow(const Thing& root) {
  const std::string shown = readableName(root);
  AddDynamicInputRow("Label", shown, "readable name for Events / Actions",
                     [this, root, shown](const std::string& text) {
                       const std::string typed(trimmed(text));
                       if (!root || typed.empty() || typed == shown) return;
                       root->name = typed;
                       Changed();
                       RefreshSelectedObjectProperties();
                     });
}

void Properties::OnMakeUniqueForScenarioClicked(const Thing& root) {
  if (!root) return;
  const auto known = root->get<UniqueObjOnScene>();
  UniqueObjOnScene& unique = known ? *known : root->add<UniqueObjOnScene>();
  if (unique.uniqueID().empty()) unique.GenerateID();
  Changed();
  RefreshSelectedObjectProperties();
}

// --- What a scenario spawns ---

void Properties::AppendSpawnObjectEntryIdentitySection(const SpawnEntry& entry) {
  if (!entry) return;
  const bool isLinked = Variables::HasVariableBinding(*entry);
  if (std::exchange(draftOf_, _selectedObject) != _selectedObject) {
    _spawnEntryVariableTargetMode = isLinked ? Existing : New;
    _spawnEntryDraftVariableId = entry->savedObjectVariableId;
    draftScope_ = entry->savedObjectVariableScope;
  }
  AddDynamicSectionHeaderRow("Spawn Object / Events");
  AddDynamicPreviewRow("Scenario object ID", entry->scenarioSpawnObjectId);
  if (isLinked)
    AddDynamicPreviewRow("Linked variable", engine::enumName(entry->savedObjectVariableScope) +
                                                " / " + entry->savedObjectVariableId);
  AddDynamicComboboxRow("Variable scope", {"Global", "Local"}, int(draftScope_), [this](int index) {
    draftScope_ = QD_VariableScopes(index);
    RefreshSelectedObjectProperties();
  });
  _spawnEntryVariableTargetMode =
      std::clamp(_spawnEntryVariableTargetMode, int(Existing), int(New));
  AddDynamicComboboxRow("Variable target", {"Existing variable", "New variable"},
                        _spawnEntryVariableTargetMode, [this](int index) {
                          _spawnEntryVariableTargetMode =
                              std::clamp(index, int(Existing), int(New));
                          RefreshSelectedObjectProperties();
                        });
  const Context context;
  AppendVariableRows(
      entry, context,
      Variables::GetObjectVariableIds(context.scenario(), context.localTrigger.get(), draftScope_));
}

void Properties::AppendVariableRows(const SpawnEntry& entry, const Context& context,
                                    const Texts& ids) {
  std::string& draft = _spawnEntryDraftVariableId;
  const std::string& linked = entry->savedObjectVariableId;
  const bool isLinked = Variables::HasVariableBinding(*entry);
  const bool isFound = bool(Variables::FindObjectVariable(
      context.scenario(), context.localTrigger.get(), entry->savedObjectVariableScope, linked));
  const bool isNew = _spawnEntryVariableTargetMode == New;
  if (isNew) {
    if (trimmed(draft).empty()) draft = "spawned_object";
    AddDynamicInputRow("New variable ID", draft, "object_var_name",
                       [this](const std::string& text) {
                         _spawnEntryDraftVariableId = text;
                         RefreshSelectedObjectProperties();
                       });
    const std::string mistake = Variables::mistakeOf(Variables::FindObjectVariable(
        context.scenario(), context.localTrigger.get(), draftScope_, draft));
    if (!mistake.empty()) AddDynamicInfoBoxRow(mistake, InEditor_DynamicFormInfoBoxType::Error);
  } else if (!ids.empty()) {
    const auto found = std::ranges::find(ids, draft.empty() ? linked : draft);
    const int chosen = found == ids.end() ? 0 : int(found - ids.begin());
    draft = ids[std::size_t(chosen)];
    AddDynamicComboboxRow("Object variable", InEditor_Choices::names(ids), chosen,
                          [this, ids](int index) {
                            if (index < 0 || index >= std::ssize(ids)) return;
                            _spawnEntryDraftVariableId = ids[std::size_t(index)];
                            RefreshSelectedObjectProperties();
                          });
  } else {
    AddDynamicInfoBoxRow(
        "No Object variables in this scope. Choose New variable or create one in Variables "
        "window.");
  }

  const auto apply = [this, entry, context, isNew, ids] {
    TryApplySpawnEntryVariableLink(entry, context, std::string(trimmed(_spawnEntryDraftVariableId)),
                                   isNew, ids);
  };
  if (!isLinked)
    AddDynamicButtonRow("Save as variable", apply);
  else if (isFound && draftScope_ == entry->savedObjectVariableScope && linked == trimmed(draft))
    AddDynamicInfoBoxRow(
        "Variable link is active. Change scope or variable above to re-link, or remove the link "
        "below.");
  else
    AddDynamicButtonRow("Update variable link", apply);
  if (isLinked)
    AddDynamicDestructiveButtonRow("Remove variable link", [this, entry, context] {
      Variables::ClearSpawnEntryVariableBinding(*entry);
      _spawnEntryDraftVariableId = "";
      spawnEntryChanged(context);
    });
  AddDynamicInfoBoxRow(
      "This unique ID is assigned when the object spawns at runtime. In Edit Object or conditions, "
      "choose source Variable and pick the linked Object variable.");
}

void Properties::TryApplySpawnEntryVariableLink(const SpawnEntry& entry, const Context& context,
                                                const std::string& resolvedVariableId,
                                                bool createIfMissing, const Texts& existingIds) {
  std::string error;
  if (!context.scenario())
    error = "Cannot save Object variable: scenario data is unavailable.";
  else if (resolvedVariableId.empty())
    error = "Variable ID is empty.";
  else if (!createIfMissing && existingIds.empty())
    error = "No existing Object variables in selected scope.";
  else
    Variables::TrySaveSpawnEntryToVariable(*entry, context.scenario(), context.localTrigger.get(),
                                           draftScope_, resolvedVariableId, createIfMissing, error);
  if (!error.empty()) return engine::log::warning("[ObjectProperties] " + error);
  if (context.scenarioWindow) context.scenarioWindow->RefreshScenarioVariableDependentUi();
  _spawnEntryDraftVariableId = resolvedVariableId;
  spawnEntryChanged(context);
}

void Properties::spawnEntryChanged(const Context& context) {
  _spawnEntryVariableTargetMode = Existing;
  if (context.map) context.map->MarkEditorSessionDirty();
  Session::NotifyBoundEntryChanged();
  RefreshSelectedObjectProperties();
}
