/*
 * Packs the changeable state of a scene object into a DungObject record and applies it to a newly
 * created object. Both directions walk one table of kinds and stop at the first whose component
 * the object has. That entry's two functions reuse the same few fields, mainly activeAltar and
 * uniqueID, with a meaning of their own, so each pair must agree on the format. The same pairs
 * also produce and read a short text for other players, except for kinds of which each player has
 * his own. Places on walls are handled apart from the table, through the generator's cache.
 */
#include "game/persistence/object_states.h"

#include <optional>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/whole_number.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/blood_altar.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/services.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/torch.h"
#include "game/flow/notes.h"
#include "game/flow/tower/tower_mods.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/lesson.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/champions/boss_skeleton_giant.h"
#include "game/monsters/saveable.h"
#include "game/net/scene_copies.h"
#include "game/net/static_objects.h"
#include "game/persistence/records.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;

namespace {

constexpr int mostCoins = 1'000'000;  // in one pile
const std::string spent = "-";        // prefix of a shared state: used up

// --- Altars and fountains ---

template <class Altar>
void saveUse(const Altar& altar, DungObject& record) {
  // For these kinds, activeAltar means that the altar can still be used.
  record.activeAltar = !altar.used;
}

template <class Altar>
void restoreUse(Altar& altar, const DungObject& record) {
  // Only a used altar is changed. An unused one stays as it was created.
  if (!record.activeAltar) altar.DisableIUO();
}

template <class Altar>
void saveCursable(const Altar& altar, DungObject& record) {
  saveUse(altar, record);
  // Notes that the altar was cursed when saved, so that restoreCursable does not leave it to
  // chance.
  if (altar.template get<UO_Component_CursedAltar>()) record.AddTag(DungObject::SaveTags::CrsAlt);
}

template <class Altar>
void restoreCursable(Altar& altar, const DungObject& record) {
  restoreUse(altar, record);
  // The new altar can have a curse component although the saved one was not cursed. An unused
  // altar with the tag gets its curse for certain, and any other loses it. An altar without the
  // component stays as it is, even if tagged.
  const auto curse = altar.template get<UO_Component_CursedAltar>();
  if (!curse) return;
  if (record.activeAltar && std::ranges::count(record.tags, DungObject::SaveTags::CrsAlt))
    curse->SetEnableChance(1);
  else
    curse->DisableCurse();
}

// --- Doors, torches, paintings, blood altars, nests, drops, fires ---

// Otherwise, a hero who no longer has the key could be locked in.
void saveDoor(const UO_Door& door, DungObject& record) { record.activeAltar = !door.opened; }

// Here activeAltar means closed. A closed door needs no update, because it is created that way.
void restoreDoor(UO_Door& door, const DungObject& record) {
  door.opened = !record.activeAltar;
  if (door.opened) door.UpdateDoor();
}

void saveTorch(const UO_Torch& torch, DungObject& record) { record.activeAltar = torch.active; }

// Passes on both values, lit and unlit, so the torch does not keep whatever state it was created
// with.
void restoreTorch(UO_Torch& torch, const DungObject& record) {
  torch.manualLoaded = true;
  torch.Initialize(record.activeAltar);
}

void savePainting(const UO_TablePainting& painting, DungObject& record) {
  record.SetUniqueID(std::to_string(painting.GetSpriteIndex()));
}

void restorePainting(UO_TablePainting& painting, const DungObject& record) {
  // If the text is not a number, the painting keeps the picture it was created with.
  const auto index = engine::texts::wholeNumber(record.uniqueID);
  if (!index) return;
  engine::log::info("loaded index: " + std::to_string(*index));
  // An index outside the list is ignored: with 5 pictures, 4 is the last one accepted.
  if (*index >= 0 && *index < std::ssize(painting.allSpritesArray))
    painting.showImage = painting.allSpritesArray[std::size_t(*index)];
}

// The last rune burns for a moment before the altar gives its reward.
void saveSacrifices(const BloodAltar& altar, DungObject& record) {
  // Here activeAltar is false while a reward is still owed, not when the altar is used up.
  record.SetUniqueID(std::to_string(altar.GetSacrificeCounter()));
  record.activeAltar = !altar.owesReward();
}

void restoreSacrifices(BloodAltar& altar, const DungObject& record) {
  if (const auto count = engine::texts::wholeNumber(record.uniqueID))
    altar.SetSacrificeCounter(*count);
  if (record.activeAltar) return;
  // Set before the delayed call, so that the altar counts as having added its reward while the
  // payment is pending.
  altar._wasAdded = true;  // until it has paid
  altar.later("pay", 0.1, [&altar] { altar.SpawnLootManually(); });
}

// Two values are kept, because the count alone does not tell whether the nest was finished.
void saveBrood(const Spawner& nest, DungObject& record) {
  record.SetUniqueID(std::to_string(nest.spawnedCount));
  record.activeAltar = !nest.IsFinished();
}

void restoreBrood(Spawner& nest, const DungObject& record) {
  nest.spawnedCount = engine::texts::wholeNumber(record.uniqueID).value_or(0);
  // The new nest may have a higher limit than the saved count. With 3 creatures saved and a limit
  // of 5, the limit becomes 3, so the nest does not go on. This must come before IsFinished is
  // asked below.
  if (!record.activeAltar) nest.maxCreatures_All = nest.spawnedCount;  // the nest was finished
  if (nest.IsFinished() && nest.activateOnFinish) nest.activateOnFinish->setActive(true);
}

void saveSpawnCount(const SpawnerByLocation& stairs, DungObject& record) {
  record.SetUniqueID(std::to_string(stairs.spawnedCount));
}

void restoreSpawnCount(SpawnerByLocation& stairs, const DungObject& record) {
  // A missing or unreadable count starts again from 0.
  stairs.spawnedCount = engine::texts::wholeNumber(record.uniqueID).value_or(0);
}

void saveValue(const ItemDrop& drop, DungObject& record) {
  const auto brought = lesson::of(drop);
  // The field has two formats: the resource path of a lesson, or otherwise the value as a number.
  record.SetUniqueID(brought ? engine::resources::pathOf(*brought) : std::to_string(drop.Value));
}

void restoreValue(ItemDrop& drop, const DungObject& record) {
  drop.wasLoaded = true;
  // The lesson is tried first, and a number is read only if the text names none.
  if (const auto brought = lesson::named(record.uniqueID, drop.effect))
    return lesson::put(drop, brought);
  const auto value = engine::texts::wholeNumber(record.uniqueID);
  // A text that is not a number leaves the drop as created, and so does an equal value.
  if (!value || *value == drop.Value) return;
  // A saved -5 becomes 0, and 2'000'000 becomes 1'000'000. The look of the pile is then chosen
  // from the clamped value.
  drop.Value = std::clamp(*value, 0, mostCoins);
  drop.UpgradeCoinsState(drop.Value);
}

// Saves visible items and the key of a lock. Other contents are rolled again.
void saveShelf(const Container& shelf, DungObject& record) {
  // The key must be the first entry, because restoreShelf takes entry 0 as the key when the
  // container shows no items.
  if (const auto lost = shelf.get<LostKey>())
    record.containerGuaranteedLootEntries.push_back({.itemName = lost->key});
  // Containers that do not show their contents stop here, with the key as their only possible
  // entry.
  if (shelf.ShowItemsSRs.empty()) return;
  record.containerGuaranteedLootEnabled = true;  // needed even if there are only coins
  int coins = 0;
  for (const auto& thing : shelf.droped) {
    const auto drop = thing ? thing->get<ItemDrop>() : nullptr;
    if (!drop) continue;
    // The coins of all piles are added up: piles of 30 and 20 are saved as "50" and come back as
    // one pile.
    if (drop->effect == DropEffect::ADD_GOLD) coins += drop->Value;
    if (!drop->item) continue;
    // A quality of -1 marks an item that is not equipment.
    const auto gear = engine::as<SO_ItemEquip>(drop->item);
    record.containerGuaranteedLootEntries.push_back(
        {.itemName = drop->item->Name, .equipQuality = gear ? int(gear->Quality) : -1});
  }
  if (coins > 0) record.SetUniqueID(std::to_string(coins));
}

// Handles two cases: a container without visible items only gets its key back, while a shelf gets
// its saved items and coins instead of newly rolled ones.
void restoreShelf(Container& shelf, const DungObject& record) {
  if (const auto& kept = record.containerGuaranteedLootEntries;
      shelf.ShowItemsSRs.empty() && !kept.empty())
    LostKey::hideIn(shelf.object(), kept[0].itemName);
  // Without the flag, the shelf keeps its own contents. An empty shelf that was saved has the flag
  // but no entries, so it stays empty.
  if (shelf.ShowItemsSRs.empty() || !record.containerGuaranteedLootEnabled) return;
  for (const auto& entry : record.containerGuaranteedLootEntries)
    shelf.TryAddGuaranteedLootDrop(entry);
  // The model for the pile comes from coinsDrop, so that list may only be cleared after this.
  if (!record.uniqueID.empty() && !shelf.coinsDrop.empty()) {
    const auto coins =
        shelf.droped.emplace_back(engine::spawn(shelf.coinsDrop[0], engine::Place{}));
    restoreValue(*coins->get<ItemDrop>(), record);
  }
  // Reads the list of drops, so the items and the coins must already be in it.
  shelf.ApplyShowItemsSpritesFromDroped();
  shelf.NormalizeLootRPC();
  shelf.itemsList.clear();  // otherwise, they would be added at the start
  shelf.coinsDrop.clear();
}

void saveFire(const UO_ItemSmelting& fire, DungObject& record) {
  record.SetUniqueID(fire.savedState());
}

void restoreFire(UO_ItemSmelting& fire, const DungObject& record) {
  // The format belongs to the fire itself, which both writes and reads the text.
  fire.restoreState(record.uniqueID);
}

// Parts that a lever has stopped stay inactive. In shared runs, the lever is a separate object.
void saveParts(const StaticObjectCustomController& thing, DungObject& record) {
  // The lever is looked for in the template, as the object itself may no longer contain it.
  const auto model = sharing::templateOf(thing.object());
  if (!model || !model->getInChildren<UO_Switch>()) return;
  std::string parts;
  // One character for each part, in order: an active, a missing and an inactive part give "100".
  // Missing parts must be written too, or the positions would shift.
  for (const auto& part : thing.customObjectsArray) parts += part && part->isActive() ? '1' : '0';
  record.SetUniqueID(parts);
}

void restoreParts(StaticObjectCustomController& thing, const DungObject& record) {
  const auto lever = thing.object().getInChildren<UO_Switch>();
  const auto& parts = thing.customObjectsArray;
  // If the lengths differ, the characters cannot be matched to the parts, and the object stays as
  // created.
  if (!lever || parts.empty() || record.uniqueID.size() != parts.size()) return;
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (parts[i]) parts[i]->setActive(record.uniqueID[i] == '1');
  lever->ignoreStartState = true;
  lever->defaultActive = parts[0]->isActive();
}

// Saves the object that others see instead of a statue that was only used by this game's heroes.
void saveSharedLook(const UO_SacrificeCompanion& statue, DungObject& record) {
  record.SetUniqueID(statue.get<engine::net::Entity>()->sharedName);
}

void restoreSharedLook(UO_SacrificeCompanion& statue, const DungObject& record) {
  // The name is taken over only if a model can be loaded for it. Otherwise, the statue keeps its
  // own.
  if (SavingObject::LoadPrefabFromStoredPath(record.uniqueID))
    statue.get<engine::net::Entity>()->sharedName = record.uniqueID;
}

// --- Monsters ---

void savePlates(const AI_DestroyableArmor& plates, DungObject& record) {
  record.SetUniqueID(std::to_string(plates._armorHits));
}

void restorePlates(AI_DestroyableArmor& plates, const DungObject& record) {
  // Loading can lower the number but not raise it. If the new creature has 3, a saved 2 gives 2, a
  // saved 9 gives 3, and an unreadable text gives 3.
  plates._armorHits = std::min(
      plates._armorHits, engine::texts::wholeNumber(record.uniqueID).value_or(plates._armorHits));
}

void saveBlades(const BossAI_H_SkeletonGiant& giant, DungObject& record) {
  // False only if the phase has started and the swords are gone. If it is saved while the swords
  // are there, the phase counts as not started after loading, and can begin again.
  record.activeAltar = !giant.firePhaseTriggered || giant.fireSwords;
}

void restoreBlades(BossAI_H_SkeletonGiant& giant, const DungObject& record) {
  giant.firePhaseTriggered = !record.activeAltar;
}

// --- The kinds ---

// `save` and `restore` return whether the object is of this kind.
enum class Players { SeeTheSame, HaveTheirOwn };
// One row of the table. Plain function pointers allow different components to share one array that
// is built at compile time.
struct Kind {
  Players players;
  bool (*save)(const SceneObject&, DungObject&);
  bool (*restore)(SceneObject&, const DungObject&);
};

// Wraps a pair of functions for one component so that both first look for it on the object. If it
// is missing, they return false and touch nothing, which lets the search go on to the next row.
template <class Part, void (*save)(const Part&, DungObject&),
          void (*restore)(Part&, const DungObject&), Players players = Players::SeeTheSame>
constexpr Kind kind{players,
                    [](const SceneObject& object, DungObject& record) {
                      const auto part = object.get<Part>();
                      if (part) save(*part, record);
                      return bool(part);
                    },
                    [](SceneObject& object, const DungObject& record) {
                      const auto part = object.get<Part>();
                      if (!part) return false;
                      restore(*part, record);
                      return true;
                    }};

// The first match is used.
constexpr Kind kinds[] = {
    kind<UO_Altar, saveCursable, restoreCursable>,
    kind<UO_AltarRandomEffect, saveCursable, restoreCursable>,
    kind<UO_AltarSpawnCreature, saveCursable, restoreCursable>,
    kind<UO_HealMe, saveUse, restoreUse>,
    kind<UO_SpawnObject, saveUse, restoreUse>,
    kind<UO_ItemSmelting, saveFire, restoreFire, Players::HaveTheirOwn>,
    kind<UO_SacrificeCompanion, saveSharedLook, restoreSharedLook, Players::HaveTheirOwn>,
    kind<UO_Door, saveDoor, restoreDoor>,
    kind<UO_Torch, saveTorch, restoreTorch>,
    kind<UO_TablePainting, savePainting, restorePainting>,
    kind<BloodAltar, saveSacrifices, restoreSacrifices>,
    kind<Spawner, saveBrood, restoreBrood>,
    kind<SpawnerByLocation, saveSpawnCount, restoreSpawnCount>,
    kind<ItemDrop, saveValue, restoreValue>,
    kind<Container, saveShelf, restoreShelf, Players::HaveTheirOwn>,
    kind<StaticObjectCustomController, saveParts, restoreParts>,
    kind<AI_DestroyableArmor, savePlates, restorePlates>,
    kind<BossAI_H_SkeletonGiant, saveBlades, restoreBlades>,
};

// --- Things on walls ---

Ref<Generation> generatorWithWalls() {
  // Null if there is no generator or it has no wall cache. Callers then skip everything about
  // walls.
  const auto manager = GenerationManager::Instance;
  return manager && manager->GEN && manager->GEN->HasObjectsOnWallCache() ? manager->GEN : nullptr;
}

// Finds the cell of the wall from the object's position and angle, one step away. At (5.5, 3.5),
// an angle of 90 gives (5.5, 2.5) and so cell (5, 2); an angle of 0, like any not listed, gives
// cell (4, 3).
Int2 wallBehind(const DungObject& record) {
  const int angle = engine::toIntNearest(record.rotation.degrees());
  const engine::Vec2 wall = record.position + (angle == 90    ? engine::Vec2{0, -1}
                                               : angle == 180 ? engine::Vec2{1, 0}
                                               : angle == 270 ? engine::Vec2{0, 1}
                                                              : engine::Vec2{-1, 0});
  return {engine::toIntTowardZero(wall.x), engine::toIntTowardZero(wall.y)};
}

}  // namespace

void object_states::save(const SceneObject& object, DungObject& record) {
  for (const Kind& candidate : kinds)
    if (candidate.save(object, record)) break;
  const auto generator = generatorWithWalls();
  // The record's position and angle are read here, so they must be filled in before this call.
  const auto* mounted = generator ? generator->GetObjectsOnWallCache(wallBehind(record)) : nullptr;
  // Compares addresses, so another object on the same wall does not count. Without a list for that
  // cell, the result is false.
  record.wallAsParent = mounted && std::ranges::any_of(*mounted, [&](const auto& thing) {
                          return thing.get() == &object;
                        });
}

void object_states::restore(SceneObject& object, const DungObject& record) {
  // Must go before it can act, or it would turn the object away from its saved angle.
  if (const auto turning = object.get<RandomRotationOnStart>()) object.remove(*turning);
  for (const Kind& candidate : kinds)
    if (candidate.restore(object, record)) break;
  // Puts the object back into the cache, where the next save looks for it. Otherwise, wallAsParent
  // would be lost after one load.
  if (const auto generator = generatorWithWalls(); generator && record.wallAsParent)
    generator->TryAddObjectToPosCache(wallBehind(record), &object);
}

// --- For other players ---

std::string object_states::sharedState(const SceneObject& object) {
  DungObject record;
  for (const Kind& candidate : kinds)
    if (candidate.save(object, record)) {
      // An empty text is returned for these kinds, so that one player's state is not imposed on
      // another.
      if (candidate.players == Players::HaveTheirOwn) return {};
      break;
    }
  // A used altar gives "-", a finished nest with 3 creatures "-3", and an unfinished one "3". Tags
  // and loot entries are not part of the text.
  return (record.activeAltar ? "" : spent) + record.uniqueID;
}

// Reverses sharedState: "-3" becomes activeAltar false and uniqueID "3". Walls and random rotation
// are left alone, unlike in restore.
void object_states::applySharedState(SceneObject& object, const std::string& kept) {
  DungObject record;
  record.activeAltar = !kept.starts_with(spent);
  record.SetUniqueID(kept.substr(record.activeAltar ? 0 : spent.size()));
  for (const Kind& candidate : kinds)
    if (candidate.restore(object, record)) break;
}
