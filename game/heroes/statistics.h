/*
 * Declares two levels of achievements, main values and their details, and the static methods that
 * read and change them. The counters live in the preferences, so these methods need no instance of
 * the asset. The asset itself holds just the table that groups details under main values. Reading
 * and writing come in pairs of overloads, where the enum passed decides the level and an optional
 * class replaces that of the leader.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"

// The achievements of each class: in total, and in the current raid. Each value is stored under a
// key that ends with the member's name.
class CharacterStatisticDatabase : public engine::Asset {
 public:
  // The numbers leave gaps for the details: killedCreatures is 20 and its details are 21 to 25,
  // maxFloor is 150 and its details are 151 to 158. Stored keys use the names, so renumbering
  // keeps saved values, but renaming a member does not.
  NESTED_ENUM(StatisticTypes, timeInGame = 0, allRaids = 10, killedCreatures = 20,
              floorsCleared = 30, reputation = 40, skillPoints = 50, coins = 60, gems = 70,
              quests = 80, itemsSell = 90, heroesDied = 100, foundedSecrets = 110,
              craftingItems = 120, creaturesSummoned = 130, killedNPCs = 140, maxFloor = 150,
              maxScore = 190)

  // Details of the values above
  NESTED_ENUM(StatisticTypesChilds, _none = 0, allRaids_withoutDeath = 11, allRaids_asRaid = 12,
              killed_normal = 21, killed_upper = 22, killed_elite = 23, killed_champions = 24,
              killed_bosses = 25, floors_ambushes = 31, floors_camps = 32, floors_treasutres = 33,
              floors_sublocations = 34, quests_killMonsters = 81, quests_killMonsterType = 82,
              quests_goToFloor = 83, itemsSell_rare0 = 91, itemsSell_rare1 = 92,
              itemsSell_rare2 = 93, itemsSell_rare3 = 94, itemsSell_rare4 = 95,
              itemsSell_usable = 96, itemsSell_artifacts = 97, itemsSell_crafting = 98,
              heroesDied_monster = 101, heroesDied_bosses = 102, heroesDied_traps = 103,
              heroesDied_effects = 104, heroesDied_leaved = 105, heroesDied_crossesUsed = 106,
              secrets_chests = 111, secrets_altars = 112, secrets_monsters = 113,
              secrets_petsKill = 114, crafting_rare1 = 121, crafting_rare2 = 122,
              crafting_rare3 = 123, crafting_rare4 = 124, crafting_potions = 125,
              crafting_unique = 126, crafting_ingots = 127, crafting_gems = 128,
              crafting_removedEffects = 129, crafting_gemsUpgraded = 130, summon_skill = 131,
              summon_items = 132, summon_altarts = 133, npcs_traderAttack = 141,
              npcs_trapperAttack = 142, maxFloor_Tower = 151, maxFloor_Catacombs = 152,
              maxFloor_Crypt = 153, maxFloor_Prison = 154, maxFloor_Garden = 155,
              maxFloor_TombHill = 156, maxFloor_Borderlands = 157, maxFloor_Grotto = 158,
              maxScore_Tower = 191, maxScore_Catacombs = 192, maxScore_Crypt = 193,
              maxScore_Prison = 194, maxScore_Garden = 195, maxScore_TombHill = 196,
              maxScore_Borderlands = 197, maxScore_Grotto = 198)

  struct CharStatsData {
    std::vector<StatisticTypesChilds> childsData;  // listed below the main value
  };
  using CharStatsDataDictionary = SerializedDictionary<StatisticTypes, CharStatsData>;

  // Describes the grouping and holds no counts. The counting methods do not consult it, so moving
  // a detail to another main value changes no stored number.
  CharStatsDataDictionary _statsData;

  // Hands out a reference to the asset's own table, so it must not be used after the asset is
  // gone.
  const CharStatsDataDictionary& Data() const { return _statsData; }

  // Reading. Without a class: for the current hero.
  static int GetValue_Main(StatisticTypes type);
  // Reads the same value as the overload above when characterClass is the leader's class.
  static int GetValue_Main(StatisticTypes type, CharacterClasses characterClass);
  // Starts again from 0 once RemoveCurrentRaidData has run for this class.
  static int GetValue_CurrentRaid(StatisticTypes type);
  static int GetValue_CurrentRaid(StatisticTypes type, CharacterClasses characterClass);
  // Details are stored values of their own and are not worked out from the main value, so the
  // details of a group need not add up to it.
  static int GetValue_Main(StatisticTypesChilds type);
  static int GetValue_Main(StatisticTypesChilds type, CharacterClasses characterClass);
  static int GetValue_CurrentRaid(StatisticTypesChilds type);
  static int GetValue_CurrentRaid(StatisticTypesChilds type, CharacterClasses characterClass);

  // For all classes together; records are those of the best.
  static int GetValue_AllHeroes(StatisticTypes type);
  // Details for maxFloor and maxScore give the best class's value, and the others give the sum
  // over the classes.
  static int GetValue_AllHeroes(StatisticTypesChilds type);

  // Writing. onlyLarger: for records, which never decrease.
  static void UpdateValue_Main(StatisticTypes type, int newValue, bool onlyLarger);
  // Writes the total of the given class without touching its raid value. There is no form with a
  // class that changes both, so that takes two calls.
  static void UpdateValue_Main(StatisticTypes type, CharacterClasses characterClass, int newValue,
                               bool onlyLarger);
  // Leaves the total as it is, even when the raid value passes it.
  static void UpdateValue_CurrentRaid(StatisticTypes type, int newValue, bool onlyLarger);
  static void UpdateValue_CurrentRaid(StatisticTypes type, CharacterClasses characterClass,
                                      int newValue, bool onlyLarger);
  // Changes the total and the raid value of the leader's class. The larger-only test is made for
  // each of them separately.
  static void UpdateValue_All(StatisticTypes type, int newValue, bool onlyLarger);
  static void UpdateValue_Main(StatisticTypesChilds type, int newValue, bool onlyLarger);
  // The main value above this detail is not updated along with it.
  static void UpdateValue_Main(StatisticTypesChilds type, CharacterClasses characterClass,
                               int newValue, bool onlyLarger);
  static void UpdateValue_CurrentRaid(StatisticTypesChilds type, int newValue, bool onlyLarger);
  static void UpdateValue_CurrentRaid(StatisticTypesChilds type, CharacterClasses characterClass,
                                      int newValue, bool onlyLarger);
  static void UpdateValue_All(StatisticTypesChilds type, int newValue, bool onlyLarger);

  // Counting
  static void AddValue_Main(StatisticTypes type, int newValue);
  // Here onlyLarger compares the new sum with the old value, so zero or negative amounts change
  // nothing: 10 plus -3 stays 10. Without the flag it becomes 7.
  static void AddValue_CurrentRaid(StatisticTypes type, int newValue, bool onlyLarger);
  // The same amount is added to two stored values, which can differ: a total of 40 and a raid
  // value of 3 become 45 and 8 after adding 5.
  static void AddValue_All(StatisticTypes type, int newValue, bool onlyLarger);
  // Shorthand for an amount of 1, for events counted one at a time.
  static void AddValue_All_Simple(StatisticTypes type, bool onlyLarger);
  static void AddValue_Main(StatisticTypesChilds type, int newValue);
  static void AddValue_CurrentRaid(StatisticTypesChilds type, int newValue, bool onlyLarger);
  static void AddValue_All(StatisticTypesChilds type, int newValue, bool onlyLarger);
  static void AddValue_All_Simple(StatisticTypesChilds type, bool onlyLarger);

  // Works on the leader's class and takes no other. The totals are kept, so values meant to last
  // must have been added there too.
  static void RemoveCurrentRaidData();
  // Builds a new list at each call, with one key for each member of both enums, including _none.
  // It reads and changes no stored value.
  static std::vector<std::string> keysOfRaid(CharacterClasses hero);
};
