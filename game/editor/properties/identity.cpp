// InEditor_UI_ObjectProperties: how events and actions find the object.
#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/pick.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/object_id.h"

using engine::texts::trimmed;
using Properties = InEditor_UI_ObjectProperties;
using Session = QD_ScenarioSpawnObjectEntryPreviewSession;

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

// --- Objects on the map ---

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

// --- Spawned objects ---

void Properties::AppendSpawnObjectEntryIdentitySection(const SpawnEntry& entry) {
  if (!entry) return;
  if (std::exchange(draftOf_, _selectedObject) != _selectedObject) {
    _spawnEntryVariableTargetMode =
        QD_ScenarioObjectVariableEditorUtility::HasVariableBinding(*entry) ? Link::Existing
                                                                           : Link::New;
    _spawnEntryDraftVariableId = entry->savedObjectVariableId;
    draftScope_ = entry->savedObjectVariableScope;
  }
  AddDynamicSectionHeaderRow("Spawn Object / Events");
  AddDynamicPreviewRow("Scenario object ID", entry->scenarioSpawnObjectId);
  const auto owners = VariableOwners::current();
  linkOf(entry, owners)
      .addRows(*this, [this, entry, owners](const auto& id, bool isNew, const auto& known) {
        TryApplySpawnEntryVariableLink(entry, owners, id, isNew, known);
      });
}

Properties::Link Properties::linkOf(const SpawnEntry& entry, const VariableOwners& owners) {
  return {entry,
          owners,
          _spawnEntryVariableTargetMode,
          _spawnEntryDraftVariableId,
          draftScope_,
          [this] { RefreshSelectedObjectProperties(); }};
}

void Properties::TryApplySpawnEntryVariableLink(const SpawnEntry& entry,
                                                const VariableOwners& owners,
                                                const std::string& resolvedVariableId,
                                                bool createIfMissing, const Texts& existingIds) {
  linkOf(entry, owners).save(resolvedVariableId, createIfMissing, existingIds);
}
