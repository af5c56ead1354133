// QuarrydeepMap: creates saved creatures in the scene.
#include <algorithm>

#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/enum_or.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/affix.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/mob.h"
#include "game/scenario/model/creature_tags.h"

using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;
using Loot = QD_ContainerGuaranteedLootUtility;
using Levels = EditorProperties_Creature::LevelingTypes;

namespace {

// A record with this faction asks for no change: takeSettings leaves the faction that the settings
// already have, and bringToLife passes -1 in its place.
constexpr std::uint8_t ownFaction = 255;

// Records count from 1. For 0, the template's own level is used.
Levels levelRule(const DungMob& record) {
  // Out-of-range values are clamped before the shift: 0 or less gives -1, 1 gives 0, and 7 is
  // treated as 3 and gives 2.
  return Levels(std::clamp(record.levelingType, 0, 3) - 1);
}

// --- In the editor ---

void takeSettings(EditorProperties_Creature& settings, const DungMob& record) {
  settings.levelingType = levelRule(record);
  // Only the variables of the chosen rule are written. Those of the other rules keep what the
  // settings held before, so leveling_var_1 lands in one of three fields.
  if (levelRule(record) == Levels::Auto) settings.level_variable_auto = record.leveling_var_1;
  if (levelRule(record) == Levels::Fixed) settings.level_variable_fixed = record.leveling_var_1;
  if (levelRule(record) == Levels::RandomRange) {
    settings.level_variable_random_1 = record.leveling_var_1;
    settings.level_variable_random_2 = record.leveling_var_2;
  }
  settings.useAutoSize = record.autoSize;
  settings.mobPriority = enumOr(record.mobPriority, MobPriority::normal);
  settings.customUpper = enumOr(record.mobUpgrade, MobUppers::normal);
  settings.scenarioCreatureGroupKey = record.scenarioCreatureGroupKey;
  if (record.faction != ownFaction)
    settings.faction = enumOr(int(record.faction), settings.faction);
}

void showInEditor(const Ref<SceneObject>& object, const DungMob& record,
                  const InEditor_Manager& editor) {
  const auto own = object->get<EditorProperties_Creature>();
  EditorProperties_Creature& settings = own ? *own : object->add<EditorProperties_Creature>();
  // Must come before takeSettings, which leaves some fields alone, such as the faction for
  // ownFaction; these then keep the defaults. Run afterwards, it could overwrite the record's
  // values. A component that was already there is not synced.
  if (!own) settings.SyncDefaultsFromPrefabComponents();
  takeSettings(settings, record);
  settings.UpdateColor(record.GetColor());
  const auto model = SavingObject::LoadPrefabFromStoredPath(record.path);
  // A szInt.x of 0 or less means that the record has no size of its own, so the scale of the
  // template is used.
  if (model && record.szInt.x <= 0) object->localScale(model->localScale());  // as when playing
  object->setParent(editor.CreaturesParent);
  if (const auto mob = object->getInChildren<Mob>()) {
    const auto system = InEditor_System::Instance;
    mob->EnableShadows(system && system->autoupdateShadows);
    mob->initialed = false;
  }
  // Without its path agent, and with all bodies kinematic, the creature stays where the author put
  // it while the map is edited.
  if (const auto agent = object->getInChildren<engine::PathAgent>()) agent->setEnabled(false);
  for (const auto& body : object->getAllInChildren<engine::Body>())
    body->kind(engine::Body::Kind::Kinematic);
  using Setup = InEditor_MapObjectEditorSetup;
  Setup::DisableChildColliders(object);
  Setup::EnsureRootPickableColliderAndLayer(object);
  Setup::EnsureSpriteRendererLayer(object);
}

// --- In the game ---

void bringToLife(const Ref<SceneObject>& object, const DungMob& record) {
  // An object without a Creature stays as it was instantiated: no level, traits or colour are
  // applied.
  const auto creature = object->get<Creature>();
  if (!creature) return;
  // Otherwise, the creature's level would change the size set by the author.
  const bool keepsSize = record.szInt.x > 0 && isResized(*object);
  if (const auto mercenary = object->get<MercenaryController>()) mercenary->setEnabled(false);
  // The record in the form that the override functions take. Automatic size is dropped if the
  // author resized the creature: with autoSize set, szInt.x at 150 and isResized true,
  // creatureUseAutoSize is false.
  const QD_CreatureScenarioPropertiesSnapshot wishes{
      .creatureLevelingType = int(levelRule(record)),
      .creatureLevelVar1 = record.leveling_var_1,
      .creatureLevelVar2 = record.leveling_var_2,
      .creatureUseAutoSize = record.autoSize && !keepsSize,
      .creatureMobPriority = record.mobPriority,
      .creatureMobUpper = record.mobUpgrade,
      .creatureFaction = record.faction == ownFaction ? -1 : int(record.faction),
      .creatureCustomColor = record.GetColor()};
  using Overrides = QD_CreatureScenarioPropertiesSnapshotUtility;
  // For levelingType 0 this step is skipped, and the template's level stays. The traits are
  // applied in either case, and last, so they win over anything that the steps before them also
  // set.
  if (record.levelingType != 0) Overrides::ApplyLevelToCreature(*creature, wishes);
  if (const auto mob = object->get<Mob>()) ChosenLevel::takeUsual(*mob);
  Overrides::ApplyTraitsToCreature(*creature, wishes);
}

}  // namespace

void QuarrydeepMap::LoadCreatures(bool inEditor) {
  // From here on, `editor` decides and not inEditor. If the editor is asked for but has no
  // instance, the creatures are brought to life as in the game.
  const auto editor = inEditor ? InEditor_Manager::Instance : Ref<InEditor_Manager>();
  // Emptied first, as the loop appends; otherwise a second load would list the same unknown
  // creatures twice.
  unknown.creatures.clear();
  for (DungMob& record : savingMobs) {
    // Without an object, a copy of the record goes to unknown.creatures, and none of the steps
    // below run for it.
    const auto object = InstantiateObject(record);
    if (!object) {
      unknown.creatures.push_back(record);
      continue;
    }
    // This changes the record in savingMobs itself, and must happen before bringToLife reads it.
    // An Auto record with variable 0 is played with 100, while the editor keeps and shows the 0.
    if (levelRule(record) == Levels::Auto && record.leveling_var_1 == 0 && !editor)
      record.leveling_var_1 = 100;
    editor ? showInEditor(object, record, *editor) : bringToLife(object, record);

    // Inactive children are searched too, so that a marker on a disabled child is reused and no
    // second one is added to the root.
    auto marker = object->getInChildren<QD_ScenarioCreatureGroupMarker>(Inactive::Include);
    if (!marker) marker = &object->add<QD_ScenarioCreatureGroupMarker>();
    marker->GroupKey(record.scenarioCreatureGroupKey);
    const auto identity = QD_ScenarioMapCreatureIdentity::GetOrCreate(object);
    // A saved id always wins. A creature without one has an id ensured in the editor only; in the
    // game, its identity stays as GetOrCreate returned it.
    if (!record.scenarioMapCreatureId.empty())
      identity->SetScenarioMapCreatureId(record.scenarioMapCreatureId);
    else if (editor)
      identity->EnsureScenarioMapCreatureId();

    ApplyCreatureGuaranteedLootSaveData(object, record, bool(editor));
    const auto run = GameManager::Instance;
    // Only creatures with an AIController are added to the run, and only outside the editor.
    // Without a GameManager they are still created, but not added.
    if (const auto ai = object->get<AIController>(); ai && run && !editor) run->AddMob(ai, true);
  }
}

void QuarrydeepMap::ApplyCreatureGuaranteedLootSaveData(const Ref<SceneObject>& root,
                                                        const DungMob& record, bool inEditor) {
  const auto& saved = record.creatureGuaranteedLootEntries;
  // Switched-off loot is skipped only if there are no entries either. If there are some, they are
  // still handed on together with the flag, so the editor can show the author's list while it is
  // off.
  if (!root || (!record.creatureGuaranteedLootEnabled && saved.empty())) return;
  const auto mob = root->getInChildren<Mob>(Inactive::Include);
  if (!mob) return;
  const auto entries = Loot::ResolveSavedEntries(saved, {});
  const auto mode = Loot::PickModeFromDropdownIndex(record.creatureGuaranteedLootPickMode);
  QD_CreatureGuaranteedLootUtility::ApplyMapSaveData(mob, record.creatureGuaranteedLootEnabled,
                                                     entries, mode,
                                                     record.creatureGuaranteedLootFixedCount);
  if (!inEditor) return;
  // The editor's settings get the same resolved entries and mode as the mob, so both agree about
  // the loot. Code that changes one must change the other.
  const auto settings = QD_CreatureGuaranteedLootUtility::EnsureEditorProperties(root, mob);
  settings->guaranteedDeathLootPickMode = mode;
  settings->useGuaranteedDeathLootOverride = record.creatureGuaranteedLootEnabled;
  settings->guaranteedDeathLootFixedCount = record.creatureGuaranteedLootFixedCount;
  settings->guaranteedDeathLootEntries = entries;
}
