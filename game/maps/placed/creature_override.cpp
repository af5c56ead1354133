#include "game/maps/placed/creature_override.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/foundation/colours.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/enum_or.h"
#include "game/maps/placed/loot_values.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/side.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/mob.h"

using engine::Colour;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using DeathLoot = QD_CreatureGuaranteedLootUtility;
using Levels = EditorProperties_Creature::LevelingTypes;
using Utility = QD_CreatureScenarioPropertiesSnapshotUtility;
using Baseline = Utility::CreaturePropertyBaseline;
using Root = Utility::Root;
using Props = Utility::Props;
using Snapshot = Utility::Snapshot;

namespace {

constexpr int highestLevel = 100'000;

Ref<Mob> firstMob(const Root& root) {
  return root ? root->getInChildren<Mob>(Inactive::Include) : Ref<Mob>();
}

// Values that determine a creature's strength and size.
struct Nature {
  int level;
  MobPriority rank;
  MobUppers affix;
  bool grows;
  bool operator==(const Nature&) const = default;
};

Nature natureOf(const Mob& mob) { return {mob.lvl, mob.mobPriority, mob.upper, mob.autoSetScale}; }

// These fields have the same names in snapshots and spawn lists.
void copyProperties(const auto& from, auto& to) {
  to.creaturePropertiesConfigured = from.creaturePropertiesConfigured;
  to.creatureLevelingType = from.creatureLevelingType;
  to.creatureLevelVar1 = from.creatureLevelVar1;
  to.creatureLevelVar2 = from.creatureLevelVar2;
  to.creatureUseAutoSize = from.creatureUseAutoSize;
  to.creatureMobPriority = from.creatureMobPriority;
  to.creatureMobUpper = from.creatureMobUpper;
  to.creatureFaction = from.creatureFaction;
  to.creatureCustomColor = from.creatureCustomColor;
}

// If nothing is configured, the template's properties are shown.
void showProperties(const Props& props, const Snapshot& snapshot) {
  if (!snapshot.creaturePropertiesConfigured) return props->SyncDefaultsFromPrefabComponents();
  Utility::ApplyToEditorProperties(snapshot, props);
  if (const auto creature = props->EnsureCreatureResolved())
    EditorProperties_Creature::UpdateColor(creature, props->customColor);
}

int levelOf(const Creature& creature, const Snapshot& snapshot) {
  const auto limited = [](int level) { return std::clamp(level, 1, highestLevel); };
  const int first = snapshot.creatureLevelVar1;
  if (snapshot.creatureLevelingType == int(Levels::Fixed)) return limited(first);
  if (snapshot.creatureLevelingType >= int(Levels::RandomRange))
    return engine::random().rangeInclusive(limited(first),
                                           limited(std::max(first, snapshot.creatureLevelVar2)));
  const double share = first < 1 ? 100 : first;
  const double rolled = share * Generation::GetRandomMobLvl(true) * 0.01;
  return std::max(limited(int(std::min(rolled, double(highestLevel)))), creature.normalLvl);
}

}  // namespace

// --- Snapshots ---

Colour Utility::NormalizeCreatureCustomColor(Colour colour) {
  return colour.a <= 0 ? Colour() : colour;
}

Snapshot Utility::CloneSnapshot(const Snapshot& source) {
  Snapshot copy = source;
  copy.creatureCustomColor = NormalizeCreatureCustomColor(source.creatureCustomColor);
  return copy;
}

void Utility::CopyLootFields(const Snapshot& source, Snapshot& target) {
  lootOf(target) = lootOf(source);
}

void Utility::CopyFromEntry(const Entry& entry, Snapshot& snapshot) {
  copyProperties(entry, snapshot);
  lootOf(snapshot) = lootOf(entry);
  snapshot.creatureCustomColor = NormalizeCreatureCustomColor(entry.creatureCustomColor);
}

void Utility::CopyToEntry(const Snapshot& snapshot, Entry& entry) {
  copyProperties(snapshot, entry);
  lootOf(entry) = lootOf(snapshot);
}

// --- From the editor's settings ---

int Utility::ReadLevelVar1(const EditorProperties_Creature& props) {
  switch (props.levelingType) {
    case Levels::RandomRange:
      return props.level_variable_random_1;
    case Levels::Fixed:
      return props.level_variable_fixed;
    default:
      return props.level_variable_auto;
  }
}

Baseline Utility::ReadPropertyBaseline(const Props& props) {
  if (!props) return {};
  return {int(props->levelingType),
          ReadLevelVar1(*props),
          props->level_variable_random_2,
          props->useAutoSize,
          int(props->mobPriority),
          int(props->customUpper),
          int(props->faction),
          NormalizeCreatureCustomColor(props->customColor)};
}

bool Utility::PropertiesMatchBaseline(const Props& props, const Baseline& baseline) {
  if (!props) return true;
  const Baseline now = ReadPropertyBaseline(props);
  const auto level = [](const Baseline& of) {  // the window changes 0 to 100 %
    return Levels(of.levelingType) == Levels::Auto && of.levelVar1 == 0 ? 100 : of.levelVar1;
  };
  return now.levelingType == baseline.levelingType && level(now) == level(baseline) &&
         now.levelVar2 == baseline.levelVar2 && now.useAutoSize == baseline.useAutoSize &&
         now.mobPriority == baseline.mobPriority && now.mobUpper == baseline.mobUpper &&
         now.faction == baseline.faction && isSame(now.customColor, baseline.customColor);
}

bool Utility::LootMatchesBaseline(const Props& props, const Snapshot& baseline) {
  DeathLoot::SanitizePickSettings(props);
  return props && hasSameLoot(*props, baseline);
}

bool Utility::LootMatchesBaseline(const Ref<Mob>& mob, const Snapshot& baseline) {
  return mob && hasSameLoot(*mob, baseline);
}

void Utility::CaptureLootFromEditorProperties(const Props& props, Snapshot& snapshot) {
  if (!props) return;
  DeathLoot::SanitizePickSettings(props);
  lootOf(snapshot) = lootOf(*props);
}

void Utility::CapturePropertiesFromEditorProperties(const Props& props, Snapshot& snapshot) {
  if (!props) return;
  const Baseline now = ReadPropertyBaseline(props);
  snapshot.creaturePropertiesConfigured = true;
  snapshot.creatureLevelingType = now.levelingType;
  snapshot.creatureLevelVar1 = now.levelVar1;
  snapshot.creatureLevelVar2 = now.levelVar2;
  snapshot.creatureUseAutoSize = now.useAutoSize;
  snapshot.creatureMobPriority = now.mobPriority;
  snapshot.creatureMobUpper = now.mobUpper;
  snapshot.creatureFaction = now.faction;
  snapshot.creatureCustomColor = now.customColor;
}

void Utility::CaptureSnapshotFromEditorProperties(const Props& props, Snapshot& snapshot) {
  if (!props) return;
  DeathLoot::SyncEditorToMob(firstMob(&props->object()), props);
  CaptureLootFromEditorProperties(props, snapshot);
  CapturePropertiesFromEditorProperties(props, snapshot);
}

void Utility::CaptureLootFromMob(const Ref<Mob>& mob, Snapshot& snapshot) {
  if (mob) lootOf(snapshot) = lootOf(*mob);
}

void Utility::CopyFromMapHost(const Root& mapHost, Snapshot& snapshot) {
  if (!mapHost) return;
  if (const Props props = mapHost->get<EditorProperties_Creature>()) {
    CapturePropertiesFromEditorProperties(props, snapshot);
    return CaptureLootFromEditorProperties(props, snapshot);
  }
  const auto mob = firstMob(mapHost);
  if (!mob) {
    snapshot = {};
    return;
  }
  CapturePropertiesFromEditorProperties(DeathLoot::EnsureEditorProperties(mapHost, mob), snapshot);
  CaptureLootFromMob(mob, snapshot);
}

// --- To the editor's settings ---

void Utility::ApplyToEditorProperties(const Snapshot& snapshot, const Props& props) {
  if (!props) return;
  props->levelingType = Levels(std::clamp(snapshot.creatureLevelingType, 0, 2));
  props->level_variable_auto = props->level_variable_fixed = props->level_variable_random_1 =
      snapshot.creatureLevelVar1;
  props->level_variable_random_2 = snapshot.creatureLevelVar2;
  props->useAutoSize = snapshot.creatureUseAutoSize;
  props->mobPriority = enumOr(snapshot.creatureMobPriority, props->mobPriority);
  props->customUpper = enumOr(snapshot.creatureMobUpper, props->customUpper);
  props->faction = enumOr(snapshot.creatureFaction, props->faction);
  props->customColor = NormalizeCreatureCustomColor(snapshot.creatureCustomColor);
}

void Utility::ApplySnapshotToEditorProperties(const Props& props, const Snapshot& snapshot) {
  if (!props) return;
  ApplyLootToPreview(&props->object(), snapshot);
  showProperties(props, snapshot);
}

void Utility::ApplyLootToMob(const Ref<Mob>& mob, const Snapshot& snapshot) {
  DeathLoot::ApplyMapSaveData(
      mob, snapshot.creatureGuaranteedDeathLootEnabled, snapshot.creatureGuaranteedDeathLootEntries,
      snapshot.creatureGuaranteedDeathLootPickMode, snapshot.creatureGuaranteedDeathLootFixedCount);
}

// --- Previews ---

Props Utility::ResolveEditorProperties(const Root& root) {
  if (!root) return {};
  if (const Props own = root->get<EditorProperties_Creature>()) return own;
  const auto mob = firstMob(root);
  return mob ? DeathLoot::EnsureEditorProperties(root, mob) : Props();
}

Props Utility::PreparePreviewEditorProperties(const Root& previewRoot, const Snapshot& snapshot) {
  if (!previewRoot) return {};
  Props props = ResolveEditorProperties(previewRoot);
  if (!props) props = &previewRoot->add<EditorProperties_Creature>();
  if (snapshot.HasAnyConfigured())
    ApplyToPreview(previewRoot, snapshot);
  else
    props->SyncDefaultsFromPrefabComponents();
  return props;
}

void Utility::ApplyLootToPreview(const Root& previewRoot, const Snapshot& snapshot) {
  const auto mob = firstMob(previewRoot);
  if (!mob) return;
  ApplyLootToMob(mob, snapshot);
  const Props props = DeathLoot::EnsureEditorProperties(previewRoot, mob);
  lootOf(*props) = lootOf(snapshot);
}

void Utility::ApplyToPreview(const Root& previewRoot, const Snapshot& snapshot) {
  ApplyLootToPreview(previewRoot, snapshot);
  if (const Props props = ResolveEditorProperties(previewRoot)) showProperties(props, snapshot);
}

void Utility::CaptureLootFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen) {
  if (!previewRoot) return;
  const auto isOverride = [&](const auto& owner) {
    return !atOpen.mapBaseline || atOpen.lootConfigured ||
           !LootMatchesBaseline(owner, *atOpen.mapBaseline);
  };
  if (const Props props = previewRoot->get<EditorProperties_Creature>())
    isOverride(props) ? CaptureLootFromEditorProperties(props, snapshot)
                      : ClearLootFields(snapshot);
  else if (const auto mob = firstMob(previewRoot))
    isOverride(mob) ? CaptureLootFromMob(mob, snapshot) : ClearLootFields(snapshot);
}

void Utility::CaptureFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                 const AtOpen& atOpen) {
  CaptureLootFromPreview(previewRoot, snapshot, atOpen);
  const Props props = ResolveEditorProperties(previewRoot);
  if (!props) return;
  if (atOpen.propertiesConfigured ||
      (atOpen.propertyBaseline && !PropertiesMatchBaseline(props, *atOpen.propertyBaseline)))
    CapturePropertiesFromEditorProperties(props, snapshot);
  else
    snapshot.creaturePropertiesConfigured = false;
}

// --- In the game ---

void Utility::ApplyToSpawnedCreature(const Root& spawnedRoot, const Snapshot& snapshot) {
  if (!spawnedRoot || !snapshot.creaturePropertiesConfigured) return;
  const auto creature = spawnedRoot->getInChildren<Creature>(Inactive::Include);
  if (!creature) return;
  const auto mob = firstMob(spawnedRoot);
  const Nature before = mob ? natureOf(*mob) : Nature();
  ApplyLevelToCreature(*creature, snapshot);
  ApplyTraitsToCreature(*creature, CloneSnapshot(snapshot));
  if (mob && !before.grows && isResized(mob->object())) mob->autoSetScale = false;
  if (!mob || natureOf(*mob) == before) return;
  const bool keepsSize = !before.grows && !mob->autoSetScale && before.affix == mob->upper;
  const auto size = mob->object().localScale();
  reapplyLevel(*mob);
  if (keepsSize) mob->object().localScale(size);
}

void Utility::ApplyLevelToCreature(Creature& creature, const Snapshot& snapshot) {
  creature.lvl = levelOf(creature, snapshot);
  auto* mob = dynamic_cast<Mob*>(&creature);
  if (!mob) return;
  mob->autoSetLvl = false;  // otherwise, the level would be rolled
  if (snapshot.creatureLevelingType > int(Levels::Auto)) ChosenLevel::keep(*mob);
}

void Utility::ApplyTraitsToCreature(Creature& creature, const Snapshot& snapshot) {
  auto mob = engine::as<Mob>(Ref<Creature>(&creature));
  if (!mob) mob = firstMob(&creature.object());
  if (mob) {
    mob->autoSetScale = snapshot.creatureUseAutoSize;
    mob->mobPriority = enumOr(snapshot.creatureMobPriority, mob->mobPriority);
    mob->upper = enumOr(snapshot.creatureMobUpper, MobUppers::normal);
  }
  takeSide(creature, enumOr(snapshot.creatureFaction, creature.faction));
  EditorProperties_Creature::UpdateColor(&creature, snapshot.creatureCustomColor);
}

void Utility::ApplyLootToMobAtRuntime(const Ref<Mob>& mob, const Snapshot& snapshot) {
  ApplyLootToMob(mob, snapshot);
  if (mob) mob->RegenerateRuntimeDeathLoot();
}

// --- Creatures in previews ---

void QD_EditorCreaturePreviewUtility::PrepareInstance(const Root& root) {
  if (!root) return;
  StripPathfinding(root);
  if (const auto mob = firstMob(root)) mob->initialed = false;
  for (const auto& body : root->getAllInChildren<engine::Body>(Inactive::Include))
    body->kind(engine::Body::Kind::Kinematic);
}

void QD_EditorCreaturePreviewUtility::StripPathfinding(const Root& root) {
  if (!root) return;
  for (const auto& agent : root->getAllInChildren<engine::PathAgent>(Inactive::Include))
    agent->object().remove(*agent);
  for (const auto& brain : root->getAllInChildren<AIController>(Inactive::Include))
    brain->object().remove(*brain);
}
