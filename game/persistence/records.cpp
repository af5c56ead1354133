/*
 * Turns live objects, creatures and heroes into records for a save, and back where a value needs
 * converting. Floats become whole numbers through a few shared helpers, which are built so that
 * repeated saving does not make values drift. An object's record is filled first, and
 * PrepareToSave then moves its transform into the compact fields as the last step. For the second
 * hero, a single list of matching fields serves both directions between his own record and the
 * shared one.
 */
#include "game/persistence/records.h"

#include <algorithm>
#include <cmath>

#include "engine/core/colour32.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"

// These lists name the fields of each record. A derived record such as DungMob names just what it
// adds, while the settings that DungObject inherits are listed with DungObject.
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
       creatureGuaranteedLootEntries, master, order, held, experience, price, isExtra)
RECORD(DungTrader, priceMarkup, inventory)
RECORD(DungSecretZone, manualRoomIndex, rootPos, tiles_secret, tiles_destr, n, e, s, w)
RECORD(DungLayer, tiles, runs)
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
       bonusesCountList_2, charRerollCounter, charRerollCounter_2, showedPerks, openedCells, start,
       showedPerks_2, cells, builtCells, ground, surface, skills, skills_2, petHealth, chosenSkills,
       chosenSkills_2, deepCleared_2, healingAvailable_2, teleportAvailable_2, cornerLights,
       score_2)

namespace {

using engine::Colour;

// Marks a colour channel without a value. Stored channels are 0 or more, so a negative one cannot
// be mistaken for a colour.
constexpr int unset = -1;

void storeColour(Colour colour, int& r, int& g, int& b, int& a) {
  const engine::Colour32 c = engine::toEvenColour32(colour);
  r = c.r;
  g = c.g;
  b = c.b;
  a = c.a;
}

bool readColour(Colour& colour, int r, int g, int b, int a) {
  // One negative channel is enough to make the whole colour unset. The caller then gets false and
  // a transparent black. Otherwise 255 becomes 1 and 51 becomes 0.2.
  const bool isSet = std::min({r, g, b, a}) >= 0;
  colour = isSet ? Colour{r / 255.f, g / 255.f, b / 255.f, a / 255.f} : Colour{0, 0, 0, 0};
  return isSet;
}

}  // namespace

// --- Numbers ---

int hundredths(float value) {
  const float product = value * 100;
  // The small push away from zero repairs float errors before the fraction is cut off: 28.9999
  // becomes 29.0099 and then 29, and -28.9999 becomes -29. A real fraction is still dropped, as
  // 28.98 gives 28.
  return engine::toIntTowardZero(product + std::copysign(0.01f, product));
}

int wholeDegrees(float angle) {
  // fmod keeps the sign, so a negative remainder needs a full turn added: -90 becomes 270. The
  // last % 360 is for angles just below a full turn: 359.995 plus 0.01 is cut to 360, which has to
  // be stored as 0.
  const float turn = std::fmod(angle, 360.f);
  return engine::toIntTowardZero((turn < 0 ? turn + 360 : turn) + 0.01f) % 360;
}

// --- Rotations ---

SavedRotation SavedRotation::aboutZ(float degrees) {
  // A quaternion holds the sine and cosine of half the angle. For 90 degrees, z and w are both
  // about 0.707, and for 180 degrees z is 1 and w is 0.
  const engine::Vec2 half = engine::Vec2::fromAngle(degrees / 2);
  return {0, 0, half.y, half.x};
}

// Rounded to thousandths, so that 90 does not become 89.99999, and lose a degree when saved.
float SavedRotation::degrees() const {
  // The vector holds the cosine and sine of the full angle, so the half angle does not have to be
  // undone. Adding 360'000 before the remainder makes negative angles positive: -90 becomes
  // 270'000 thousandths and so 270. A rotation of zeros, as in a default record, gives 0.
  const float angle = engine::Vec2{1 - 2 * (x * x + z * z), 2 * (x * y + w * z)}.angle();
  return float((engine::toIntNearest(angle * 1000) + 360'000) % 360'000) / 1000;
}

// --- Objects ---

DungObject::DungObject(const engine::SceneObject& object, std::string templatePath, bool isDrop)
    : path(std::move(templatePath)) {
  // Assigned here because the field belongs to the base class, which the initializer list cannot
  // reach.
  drop = isDrop;
  SetTransform(object);
}

DungObject::DungObject(const engine::SceneObject& object, DungItem item, bool isDrop)
    : DungObject(object, item.path, isDrop) {
  // The path was copied by the other constructor before this move, so the record and its item both
  // have it.
  dropItem = std::move(item);
}

void DungObject::SetTransform(const engine::SceneObject& object) {
  position = object.position();
  rotation = SavedRotation::aboutZ(object.angle());
  size = object.localScale();
}

// Without an object the label is empty, and ResolveScenarioDisplayName then goes on to the default
// name.
std::string DungObject::CaptureScenarioDisplayLabel(engine::Ref<engine::SceneObject> root) {
  return root ? std::string(engine::texts::trimmed(root->name)) : "";
}

std::string DungObject::ResolveScenarioDisplayName(const std::string& defaultName) const {
  // Takes the first name that is not blank after trimming: a label of spaces with the default
  // "Chest " gives "Chest".
  for (const std::string* name : {&scenarioDisplayLabel, &defaultName})
    if (const auto text = engine::texts::trimmed(*name); !text.empty()) return std::string(text);
  return "Object";
}

void DungObject::SetScenarioSpawnZoneColor(Colour color) {
  storeColour(color, scenarioSpawnZoneColorR, scenarioSpawnZoneColorG, scenarioSpawnZoneColorB,
              scenarioSpawnZoneColorA);
}

void DungObject::SetObjectSpriteColor(Colour color) {
  storeColour(color, objectSpriteColorR, objectSpriteColorG, objectSpriteColorB,
              objectSpriteColorA);
}

void DungObject::SetObjectLightColor(Colour color) {
  storeColour(color, objectLightColorR, objectLightColorG, objectLightColorB, objectLightColorA);
}

void DungObject::ClearObjectSpriteColor() {
  // All four channels are reset together, and TryGetObjectSpriteColor returns false from then on.
  objectSpriteColorR = objectSpriteColorG = objectSpriteColorB = objectSpriteColorA = unset;
}

void DungObject::ClearObjectLightColor() {
  objectLightColorR = objectLightColorG = objectLightColorB = objectLightColorA = unset;
}

bool DungObject::TryGetScenarioSpawnZoneColor(Colour& color) const {
  return readColour(color, scenarioSpawnZoneColorR, scenarioSpawnZoneColorG,
                    scenarioSpawnZoneColorB, scenarioSpawnZoneColorA);
}

bool DungObject::TryGetObjectSpriteColor(Colour& color) const {
  return readColour(color, objectSpriteColorR, objectSpriteColorG, objectSpriteColorB,
                    objectSpriteColorA);
}

bool DungObject::TryGetObjectLightColor(Colour& color) const {
  return readColour(color, objectLightColorR, objectLightColorG, objectLightColorB,
                    objectLightColorA);
}

// Each value is converted before its original is cleared, so the order within each pair matters. A
// position of (1.25, -3) becomes {125, -300}. Call this once, when the record is complete: a
// second call would overwrite the compact values with those of the cleared fields.
void DungObject::PrepareToSave() {
  posInt = {hundredths(position.x), hundredths(position.y)};
  position = {};
  rotZ = wholeDegrees(rotation.degrees());
  rotation = {0, 0, 0, 1};
  szInt = {hundredths(size.x), hundredths(size.y)};
  size = {};
}

// --- Creatures ---

DungMob::DungMob(const engine::SceneObject& object, std::string templatePath, int level, float hp,
                 bool isMercenary, int upgradeIndex, float hpMax, float damage)
    : DungObject(object, std::move(templatePath)),
      lvl(level),
      hp_cur(hp),
      hp_max(hpMax),
      attackDamage(damage),
      mercenary(isMercenary),
      mobUpgrade(upgradeIndex) {}

// Percent instead of 255 steps, to match GetColor, which divides by 100. There is no unset state
// here: the default of 100 in each channel means white.
void DungMob::SetColor(Colour color) {
  c_r = hundredths(color.r);
  c_g = hundredths(color.g);
  c_b = hundredths(color.b);
  c_a = hundredths(color.a);
}

// --- Floors ---

// Passes each field of a hero's record to `pair`, with the matching field for the second hero.
static void pairFieldsOfSecond(auto& own, auto& both, auto pair) {
  // Saving and loading both go through this list, so a new field for each hero needs just one line
  // here, and a forgotten one is lost in both directions. `own` keeps the second hero in the
  // fields of the first. The rotation is missing because the two sides store it in different
  // types, so the callers convert it.
  pair(own.position, both.posSecChar);
  pair(own.head, both.headSecChar);
  pair(own.body, both.bodySecChar);
  pair(own.shield, both.shieldSecChar);
  pair(own.weapon, both.weaponSecChar);
  pair(own.shieldWeapon, both.shieldWeaponSecChar);
  pair(own.art1, both.art1SecChar);
  pair(own.art2, both.art2SecChar);
  pair(own.art3, both.art3SecChar);
  pair(own.ring1, both.ring1SecChar);
  pair(own.ring2, both.ring2SecChar);
  pair(own.hp_cur, both.hp_curSecChar);
  pair(own.mp_cur, both.mp_curSecChar);
  pair(own.xp_cur, both.xp_curSecChar);
  pair(own.petAlive, both.petAliveSecChar);
  pair(own.bonusChestActive, both.bonusChestActiveSecChar);
  pair(own.killedMobs, both.killedMobs2);
  pair(own.killedMobs_upper, both.killedMobs2_upper);
  pair(own.killedMobs_elite, both.killedMobs2_elite);
  pair(own.killedMobs_champions, both.killedMobs2_champions);
  pair(own.killedMobs_bosses, both.killedMobs2_bosses);
  pair(own.charRerollCounter, both.charRerollCounter_2);
  pair(own.perksCounter, both.perksCounter_2);
  pair(own.clearProgress, both.clearProgress_2);
  pair(own.passiveSkillsList, both.passiveSkillsList_2);
  pair(own.skillsLvlsList, both.skillsLvlsList_2);
  pair(own.oneTimeBonusesList, both.oneTimeBonusesList_2);
  pair(own.bonusesCountList, both.bonusesCountList_2);
  pair(own.showedPerks, both.showedPerks_2);
  pair(own.skills, both.skills_2);
  pair(own.chosenSkills, both.chosenSkills_2);
  pair(own.deepCleared, both.deepCleared_2);
  pair(own.score, both.score_2);
}

// Without quick slots, because those of both heroes are restored from the whole record.
Dung Dung::CreateDungForSecondCharacter(const Dung& dung) {
  // Starts from an empty record, so what is not paired, such as the tiles of the floor, keeps its
  // default.
  Dung second;
  pairFieldsOfSecond(second, dung, [](auto& own, const auto& kept) { own = kept; });
  second.rotation = SavedRotation::aboutZ(dung.rotSecChar);
  // Has to come after the pairing, which copies the -1 of older saves. With -1 for him and 7 for
  // the first hero, he gets 7.
  if (second.deepCleared < 0) second.deepCleared = dung.deepCleared;
  return second;
}

void Dung::keepSecondCharacter(const Dung& second) {
  // The same pairs with the direction reversed. Fields of the floor and of the first hero are not
  // touched.
  pairFieldsOfSecond(second, *this, [](const auto& own, auto& kept) { kept = own; });
  rotSecChar = second.rotation.degrees();
  // Copied separately, since the shared list leaves quick slots out for the sake of loading.
  usableSlotsSecChar = second.usableSlots;
}
