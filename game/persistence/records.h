#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/persistence/object_settings.h"

// Records of a saved floor. Their JSON is the save format: do not rename or move fields.

// Rounds toward zero, but tolerates small errors, so that values do not shrink with each save.
int hundredths(float value);
int wholeDegrees(float angle);  // 0 to 359

// A saved item. There is none if the path is empty.
struct DungItem {
  std::string path;
  std::vector<std::string> effects;
  int count = 0;
  int quality = 0;
  int upgradeProgress = 0;
  int emptySlots = 0;
  int removedEffectsCount = 0;
  bool wasCreatedInFortress = false;
  std::vector<std::string> curses;
  bool isLocked = false;
  int uniqueID = 0;
};

// A 3D rotation, as required by the save format.
struct SavedRotation {
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 0;

  static SavedRotation aboutZ(float degrees);
  float degrees() const;  // around the z axis, 0 to below 360
};

// A saved object. Fields that only maps use keep their defaults in the saves of a run.
struct DungObject : PlacedObjectSettings {
  // CrsAlt: an altar whose curse is active
  NESTED_ENUM(SaveTags, CrsAlt = 0)

  engine::Vec2 position;
  SavedRotation rotation;
  engine::Vec2 size;
  std::string path;
  DungItem dropItem;

  // Maps
  std::string scenarioSpawnZoneId;
  std::vector<std::string> containerGuaranteedLoot;  // older maps: names only
  std::vector<QD_ContainerGuaranteedLootEntryData> containerGuaranteedLootEntries;

  // Compact form: hundredths of a unit, whole degrees
  engine::Int2 posInt;
  int rotZ = 0;
  engine::Int2 szInt;

  std::string uniqueID;  // meaning depends on the kind of object
  std::string scenarioObjectId;
  std::string scenarioDisplayLabel;
  std::vector<SaveTags> tags;

  DungObject() = default;
  DungObject(const engine::SceneObject& object, std::string templatePath, bool isDrop = false);
  DungObject(const engine::SceneObject& object, DungItem item, bool isDrop);

  void SetTransform(const engine::SceneObject& object);
  void SetUniqueID(std::string id) { uniqueID = std::move(id); }
  void SetScenarioObjectId(std::string id) { scenarioObjectId = std::move(id); }
  void SetScenarioDisplayLabel(std::string label) { scenarioDisplayLabel = std::move(label); }
  static std::string CaptureScenarioDisplayLabel(engine::Ref<engine::SceneObject> root);
  std::string ResolveScenarioDisplayName(const std::string& defaultName) const;
  void AddTag(SaveTags tag) { tags.push_back(tag); }
  void SetScenarioSpawnZoneColor(engine::Colour color);
  void SetObjectSpriteColor(engine::Colour color);
  void SetObjectLightColor(engine::Colour color);
  void ClearObjectSpriteColor();
  void ClearObjectLightColor();
  bool TryGetScenarioSpawnZoneColor(engine::Colour& color) const;
  bool TryGetObjectSpriteColor(engine::Colour& color) const;
  bool TryGetObjectLightColor(engine::Colour& color) const;
  void PrepareToSave();
};

struct DungMob : DungObject {
  int lvl = 0;
  float hp_cur = 0;
  float hp_max = 0;
  float attackDamage = 0;
  bool mercenary = false;
  int mobUpgrade = 0;  // affix
  bool autoSize = true;
  int levelingType = 0;
  int leveling_var_1 = 0;
  int leveling_var_2 = 0;
  int mobPriority = 0;
  int c_r = 100;  // tint in percent
  int c_g = 100;
  int c_b = 100;
  int c_a = 100;
  std::uint8_t faction = 255;  // 255: unchanged
  std::string scenarioCreatureGroupKey;
  std::string scenarioMapCreatureId;
  bool creatureGuaranteedLootEnabled = false;
  int creatureGuaranteedLootPickMode = 0;
  int creatureGuaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> creatureGuaranteedLootEntries;
  int master = 0;              // number of its master's player
  int order = 0;               // its PetBehaviours
  std::vector<DungItem> held;  // items it has picked up
  // Rewards, which are lower for summons and parts of other creatures. -1: default
  int experience = -1;
  int price = -1;
  bool isExtra = false;  // not needed to clear the floor

  DungMob() = default;
  DungMob(const engine::SceneObject& object, std::string templatePath, int level, float hp,
          bool isMercenary, int upgradeIndex, float hpMax, float damage);

  engine::Colour GetColor() const { return {c_r / 100.f, c_g / 100.f, c_b / 100.f, c_a / 100.f}; }
  void SetColor(engine::Colour color);
};

struct DungTrader : DungMob {
  using DungMob::DungMob;

  int priceMarkup = 0;                 // -1: no goods yet
  std::vector<std::string> inventory;  // "path" or "path:count"
};

// A hidden zone of a generated floor.
struct DungSecretZone {
  int manualRoomIndex = 0;  // from 1, in the list of secret rooms; negative: of all rooms
  engine::Vec2 rootPos;
  std::vector<engine::Int2> tiles_secret;
  std::vector<engine::Int2> tiles_destr;
  bool n = false;
  bool e = false;
  bool s = false;
  bool w = false;
};

// The tiles of one layer of a floor.
struct DungLayer {
  std::vector<std::string> tiles;  // names; empty: no tile
  std::vector<int> runs;           // pairs of an index in `tiles` and a number of cells, by columns
};

// A floor and its heroes.
struct Dung {
  // First hero
  engine::Vec2 position;
  SavedRotation rotation;
  DungItem head;
  DungItem body;
  DungItem shield;
  DungItem weapon;
  DungItem shieldWeapon;
  DungItem art1;
  DungItem art2;
  DungItem art3;
  DungItem ring1;
  DungItem ring2;
  int hp_cur = 0;  // -1: dead
  int mp_cur = 0;
  int xp_cur = 0;
  int inv_mod = 0;
  bool fullSaving = false;  // contains the full state of the heroes
  int deep = 0;
  int score = 0;
  int killedMobs = 0;
  std::array<int, 5> usableSlots{};  // indices in his bag; -1: empty

  // Floor
  int location = 0;
  int locationGen = 0;
  std::string locationName;
  std::string sceneName;
  bool petAlive = false;
  std::vector<engine::Int2> floor;
  engine::Int2 floorSize;
  bool staticLocation = false;
  int maxMobs = 0;
  bool wasCleared = false;
  bool healingAvailable = false;
  bool teleportAvailable = false;
  bool bonusChestActive = false;
  int deepCleared = 0;
  int killedMobs_upper = 0;
  int killedMobs_elite = 0;
  int killedMobs_champions = 0;
  int killedMobs_bosses = 0;
  bool endlessDung = false;
  std::vector<PaintedTile> customTilesList;
  std::vector<DungSecretZone> hiddenZones;
  int perksCounter = 0;
  int clearProgress = 0;
  std::vector<int> passiveSkillsList;
  std::vector<int> skillsLvlsList;
  std::vector<int> oneTimeBonusesList;
  std::vector<int> bonusesCountList;
  int firstCharInvSize = 0;  // number of saved items that belong to the first hero

  // Second hero
  engine::Vec2 posSecChar;
  float rotSecChar = 0;
  DungItem headSecChar;
  DungItem bodySecChar;
  DungItem shieldSecChar;
  DungItem weaponSecChar;
  DungItem shieldWeaponSecChar;
  DungItem art1SecChar;
  DungItem art2SecChar;
  DungItem art3SecChar;
  DungItem ring1SecChar;
  DungItem ring2SecChar;
  int hp_curSecChar = 0;
  int mp_curSecChar = 0;
  int xp_curSecChar = 0;
  bool petAliveSecChar = false;
  std::array<int, 5> usableSlotsSecChar{};
  bool bonusChestActiveSecChar = false;
  int killedMobs2 = 0;
  int killedMobs2_upper = 0;
  int killedMobs2_elite = 0;
  int killedMobs2_champions = 0;
  int killedMobs2_bosses = 0;

  // Both heroes
  std::string unlocksProgress;
  int petResCounter = 0;
  int perksCounter_2 = 0;
  int clearProgress_2 = 0;
  std::vector<int> passiveSkillsList_2;
  std::vector<int> skillsLvlsList_2;
  std::vector<int> oneTimeBonusesList_2;
  std::vector<int> bonusesCountList_2;
  int charRerollCounter = 0;
  int charRerollCounter_2 = 0;
  std::vector<int> showedPerks;

  // In older saves: cells that were dug. z is the previous kind of cell.
  std::vector<PaintedTile> openedCells;

  engine::Vec2 start;  // where the heroes arrived; zero in older saves

  std::vector<int> showedPerks_2;  // for the second hero

  // Like DungLayer::runs, but with kinds of cells. Empty in older saves.
  std::vector<int> cells;
  std::vector<int> builtCells;  // before any digging; needed for lights and litter
  std::vector<DungLayer> ground;
  int surface = 0;  // a FloorSurfaceTypes, for special ground

  // Skills chosen by the tower for each hero, by slot. Empty if he has his own.
  std::vector<std::string> skills;
  std::vector<std::string> skills_2;
  // For each slot, the skill chosen by the player, and the one that he would have otherwise.
  std::vector<std::string> chosenSkills;
  std::vector<std::string> chosenSkills_2;
  float petHealth = 0;  // companion of the first hero, as a share; 0 in older saves

  int deepCleared_2 = -1;  // -1 in older saves: same as the first hero
  // What a cleared floor still offers the second hero. -1 in older saves: same as the first.
  int healingAvailable_2 = -1;
  int teleportAvailable_2 = -1;

  std::vector<engine::Vec2> cornerLights;  // empty in older saves
  int score_2 = 0;

  static Dung CreateDungForSecondCharacter(const Dung& dung);
  void keepSecondCharacter(const Dung& second);  // opposite of CreateDungForSecondCharacter
};
