#include "game/persistence/records.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/persistence/dungeon_saving.h"

RECORD(DungItem, path, effects, count, quality, upgradeProgress, emptySlots, removedEffectsCount,
       wasCreatedInFortress, curses, isLocked, uniqueID)
RECORD(SavedRotation, x, y, z, w)
RECORD(DungObject, position, rotation, size, path, drop, dropItem, activeAltar, wallAsParent,
       scenarioSpawnZone, scenarioSpawnZoneId, scenarioSpawnZoneTriggerEnabled,
       scenarioSpawnZoneColorR, scenarioSpawnZoneColorG, scenarioSpawnZoneColorB,
       scenarioSpawnZoneColorA, notMovementObstacleMode, notMovementDestroyProjectiles,
       containerGuaranteedLootEnabled, containerGuaranteedLootPickMode,
       containerGuaranteedLootFixedCount, containerGuaranteedLoot, containerGuaranteedLootEntries,
       containerHpConfigured, containerHp, trapDamageConfigured, trapDamage, trapDamageType,
       trapAnimationSpeedConfigured, trapAnimationSpeed, trapRotationSpeedConfigured,
       trapRotationSpeed, objectSpriteColorConfigured, objectSpriteColorR, objectSpriteColorG,
       objectSpriteColorB, objectSpriteColorA, objectLightColorConfigured, objectLightColorR,
       objectLightColorG, objectLightColorB, objectLightColorA, posInt, rotZ, szInt, uniqueID,
       scenarioObjectId, scenarioDisplayLabel, tags)
RECORD(DungMob, lvl, hp_cur, hp_max, attackDamage, mercenary, mobUpgrade, autoSize, levelingType,
       leveling_var_1, leveling_var_2, mobPriority, c_r, c_g, c_b, c_a, faction,
       scenarioCreatureGroupKey, scenarioMapCreatureId, creatureGuaranteedLootEnabled,
       creatureGuaranteedLootPickMode, creatureGuaranteedLootFixedCount,
       creatureGuaranteedLootEntries)
RECORD(DungTrader, priceMarkup, inventory)
RECORD(DungSecretZone, manualRoomIndex, rootPos, tiles_secret, tiles_destr, n, e, s, w)
RECORD(Dung, position, rotation, head, body, shield, weapon, shieldWeapon, art1, art2, art3, ring1,
       ring2, hp_cur, mp_cur, xp_cur, inv_mod, fullSaving, deep, score, killedMobs, usableSlots,
       location, locationGen, locationName, sceneName, petAlive, floor, floorSize, staticLocation,
       maxMobs, wasCleared, healingAvailable, teleportAvailable, bonusChestActive, deepCleared,
       killedMobs_upper, killedMobs_elite, killedMobs_champions, killedMobs_bosses, endlessDung,
       customTilesList, hiddenZones, perksCounter, clearProgress, passiveSkillsList, skillsLvlsList,
       oneTimeBonusesList, bonusesCountList, firstCharInvSize, posSecChar, rotSecChar, headSecChar,
       bodySecChar, shieldSecChar, weaponSecChar, shieldWeaponSecChar, art1SecChar, art2SecChar,
       art3SecChar, ring1SecChar, ring2SecChar, hp_curSecChar, mp_curSecChar, xp_curSecChar,
       petAliveSecChar, usableSlotsSecChar, bonusChestActiveSecChar, killedMobs2, killedMobs2_upper,
       killedMobs2_elite, killedMobs2_champions, killedMobs2_bosses, unlocksProgress, petResCounter,
       perksCounter_2, clearProgress_2, passiveSkillsList_2, skillsLvlsList_2, oneTimeBonusesList_2,
       bonusesCountList_2, charRerollCounter, charRerollCounter_2, showedPerks)

DungObject::DungObject(const engine::SceneObject& object, std::string templatePath, bool isDrop) {
  UNBUILT();
}

DungObject::DungObject(const engine::SceneObject& object, DungItem item, bool isDrop) { UNBUILT(); }

void DungObject::SetTransform(const engine::SceneObject& object) { UNBUILT(); }

std::string DungObject::CaptureScenarioDisplayLabel(engine::Ref<engine::SceneObject> root) {
  return UNBUILT();
}

std::string DungObject::ResolveScenarioDisplayName(const std::string& defaultName) const {
  return UNBUILT();
}

void DungObject::SetScenarioSpawnZoneColor(engine::Colour color) { UNBUILT(); }

void DungObject::SetObjectSpriteColor(engine::Colour color) { UNBUILT(); }

void DungObject::SetObjectLightColor(engine::Colour color) { UNBUILT(); }

void DungObject::ClearObjectSpriteColor() { UNBUILT(); }

void DungObject::ClearObjectLightColor() { UNBUILT(); }

bool DungObject::TryGetScenarioSpawnZoneColor(engine::Colour& color) const { return UNBUILT(); }

bool DungObject::TryGetObjectSpriteColor(engine::Colour& color) const { return UNBUILT(); }

bool DungObject::TryGetObjectLightColor(engine::Colour& color) const { return UNBUILT(); }

void DungObject::PrepareToSave() { UNBUILT(); }

DungMob::DungMob(const engine::SceneObject& object, std::string templatePath, int level, float hp,
                 bool isMercenary, int upgradeIndex, float hpMax, float damage)
    : DungObject(object, std::move(templatePath)),
      lvl(level),
      hp_cur(hp),
      hp_max(hpMax),
      attackDamage(damage),
      mercenary(isMercenary),
      mobUpgrade(upgradeIndex) {}

void DungMob::SetColor(engine::Colour color) { UNBUILT(); }

Dung Dung::CreateDungForSecondCharacter(const Dung& dung) { return UNBUILT(); }

bool DungeonSaving::HasSavePrefs(bool checkReserve) { return UNBUILT(); }

bool DungeonSaving::HasStaticPrefs(bool checkReserve) { return UNBUILT(); }

void DungeonSaving::RemoveSaves() { UNBUILT(); }

void DungeonSaving::RemoveStaticSaves() { UNBUILT(); }

void DungeonSaving::RewriteFromFileToPrefs() { UNBUILT(); }

std::int64_t DungeonSaving::GetSaveDataSizeBytes() { return UNBUILT(); }
