#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/persistence/object_settings.h"

// The records of a saved floor. Their JSON is the save format: names and order of the fields stay.

// Cut toward zero, but for the errors of floats: else a value would shrink at every save.
int hundredths(float value);
int wholeDegrees(float angle);  // 0 to 359

// A saved item; without a path there is none.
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

// A rotation in space, as saves hold it.
struct SavedRotation {
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 0;

  static SavedRotation aboutZ(float degrees);
  float degrees() const;  // about the z axis, from 0 to below 360
};

// A saved object. What only maps use keeps its default in the saves of a run.
struct DungObject : PlacedObjectSettings {
  // CrsAlt: an altar whose curse is at work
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

  std::string uniqueID;  // a value of its kind's own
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
  std::uint8_t faction = 255;  // 255: its own
  std::string scenarioCreatureGroupKey;
  std::string scenarioMapCreatureId;
  bool creatureGuaranteedLootEnabled = false;
  int creatureGuaranteedLootPickMode = 0;
  int creatureGuaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> creatureGuaranteedLootEntries;
  int master = 0;              // number of the player whom a companion follows
  int order = 0;               // the PetBehaviours that he gave it
  std::vector<DungItem> held;  // what it has picked up
  // What it is worth: whoever was summoned, or is part of another, brings less. -1: its usual worth
  int experience = -1;
  int price = -1;
  bool isExtra = false;  // the floor can be cleared without it

  DungMob() = default;
  DungMob(const engine::SceneObject& object, std::string templatePath, int level, float hp,
          bool isMercenary, int upgradeIndex, float hpMax, float damage);

  engine::Colour GetColor() const { return {c_r / 100.f, c_g / 100.f, c_b / 100.f, c_a / 100.f}; }
  void SetColor(engine::Colour color);
};

struct DungTrader : DungMob {
  using DungMob::DungMob;

  int priceMarkup = 0;                 // -1: has not been stocked yet
  std::vector<std::string> inventory;  // "path" or "path:count"
};

// A hidden zone of a generated floor.
struct DungSecretZone {
  int manualRoomIndex = 0;  // from 1 in the list of secret rooms, negative in that of all rooms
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
  std::vector<std::string> tiles;  // by name; empty: none
  std::vector<int> runs;           // column by column: which of them, and on how many cells
};

// A floor and the heroes on it.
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
  bool fullSaving = false;  // holds the heroes' full state
  int deep = 0;
  int score = 0;
  int killedMobs = 0;
  std::array<int, 5> usableSlots{};  // places in his bag; -1: empty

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
  int firstCharInvSize = 0;  // items of the first hero among those saved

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

  // Both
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

  // Of older saves: floor that was dug free; z is what the cell was before.
  std::vector<PaintedTile> openedCells;

  engine::Vec2 start;  // where the heroes entered it; zero: an older save

  std::vector<int> showedPerks_2;  // of the second hero

  // None: an older save. Runs of equal cells as in a layer, here of kinds.
  std::vector<int> cells;
  std::vector<int> builtCells;  // before anybody dug; lights and litter go by that
  std::vector<DungLayer> ground;
  int surface = 0;  // how its special ground acted: FloorSurfaceTypes

  // The skills that the tower has dealt to each hero, by slot; empty: he has those of his own.
  std::vector<std::string> skills;
  std::vector<std::string> skills_2;
  // For each slot what its player has chosen, and what would be there without that.
  std::vector<std::string> chosenSkills;
  std::vector<std::string> chosenSkills_2;
  float petHealth = 0;  // share of all, of the first hero's own companion; 0: an older save

  int deepCleared_2 = -1;  // -1: an older save, as many as the first
  // What a cleared floor still offers the second hero, 0 or 1; -1: an older save, the same as both.
  int healingAvailable_2 = -1;
  int teleportAvailable_2 = -1;

  std::vector<engine::Vec2> cornerLights;  // none: an older save
  int score_2 = 0;

  static Dung CreateDungForSecondCharacter(const Dung& dung);
  void keepSecondCharacter(const Dung& second);  // the other way
};
