#pragma once

#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "game/foundation/keys/progress.h"

// A companion of one hero.
struct PetData {
  int opened = 0, hp = 0, dmg = 0;
  int spd = 0;  // defence
  std::string curSkills, allSkills;
};

struct AllPets {
  std::vector<PetData> pets;  // in the order of Pets
};

// All permanent progress as one record. Its JSON is stored in the save file, the platform's saved
// game and the account. Lists of numbers are in the order of the names in SavingData; lists of six
// are by hero class. New fields are added at the end.
struct SavingDataClass {
  using Numbers = std::vector<int>;
  using Texts = std::vector<std::string>;

  std::string gameVersion;
  int date_year = 0, date_month = 0, date_day = 0, date_hour = 0, date_minute = 0;  // local time

  Numbers buildingsLvls, heroSkillsLvls, freeSkillPoints, locationsLvls;
  Numbers itemsEquipmentValues, itemsUsedValues, itemsArtifactsValues;
  int gold = 0, gems = 0, tutorial = 0, chekcTutorial = 0;
  std::string questsDaily;  // "id:state:progress:reward*" for each
  std::string questDate;    // four numbers, separated by ":"
  int join = 0, rate = 0, maxRaids = 0;

  // Chosen skills: speed, strength, special
  int defaultSkill_warrior1 = 0, defaultSkill_warrior2 = 0, defaultSkill_warrior3 = 0;
  int defaultSkill_archer1 = 0, defaultSkill_archer2 = 0, defaultSkill_archer3 = 0;
  int defaultSkill_wizard1 = 0, defaultSkill_wizard2 = 0, defaultSkill_wizard3 = 0;
  int defaultSkill_hunter1 = 0, defaultSkill_hunter2 = 0, defaultSkill_hunter3 = 0;
  int defaultSkill_berserk1 = 0, defaultSkill_berserk2 = 0, defaultSkill_berserk3 = 0;
  int defaultSkill_necr1 = 0, defaultSkill_necr2 = 0, defaultSkill_necr3 = 0;

  std::vector<AllPets> allPets;
  Texts curPet;
  Numbers attributes_End, attributes_Str, attributes_Agl, attributes_Int;

  // 15 slots each; the size is the number of open slots
  Texts chestContent;
  int chestSize = 0;
  Texts chestContent2;
  int chestSize2 = 0;
  Texts chestContent3;
  int chestSize3 = 0;

  Numbers locationsScore, achievements, mobs, mobsMax;
  Numbers mobsUppers;  // for each affix, the counts of all creatures, and some zeros
  Numbers towerModifiers, petSkillsFounded, towerBossLvls;
  std::string forgeProgress_stoneEffects, forgeProgress_knownRecipes;
  std::string forgeProgress_knownRecipesDuplicates, forgeProgress_knownRecipesWithSteel;
  std::string notesProgress_founded;
  int oblivionPriceMob = 0;

  Texts character_statistics, character_statistics_current;  // "value:part:part|" for each
  Texts characters_progress, characters_inventory;           // of a raid that can be continued
  // "number:" for each place on the world map
  Texts characters_currentFloor, characters_clearedFloor, characters_clearedMod;
  Texts characters_currentScore;
  Texts serializedVariables, dialogueVariables;
  Texts deadCharacters;
  bool manualEdited = false;  // never replaced by an automatic upload
  Numbers characters_place;   // place that the world map shows first
  Numbers bestiaryRewards;    // for each creature, the highest rank with a paid reward
  Texts huntersPrey;
  Numbers characters_shared;  // 1: the hero's raid is a shared one

  int guildLvl() const;
  bool isAheadOf(int otherGuildLvl, int otherMaxRaids) const;  // in one of the two

  // Throw if the text is invalid. Return nothing if it is blank or "null", or there is no file.
  static std::optional<SavingDataClass> LoadFromCloud(const std::string& text);
  static std::optional<SavingDataClass> Load(const std::string& path);  // plain or scrambled
  static std::istringstream GenerateStreamFromString(const std::string& text);

  // Returns 1 if the first has more progress, -1 if the second has. Raids count before guild
  // levels.
  static int CompareProgress(const std::optional<SavingDataClass>& a,
                             const std::optional<SavingDataClass>& b);
  static int CompareLocalProgressTo(const std::optional<SavingDataClass>& cloud, int localGuildLvl,
                                    int localMaxRaids);
};

// For each creature, the highest rank whose reward was claimed. The account also stores it
// separately, for older versions of the game.
struct BestiaryRewardsData {
  static constexpr const char* PrefsPrefix = keys::besty_rankReward_;
  static constexpr const char* BackendKey = "BestiaryRewards";

  std::vector<int> claimedRanks;

  static BestiaryRewardsData CollectFromPrefs(const std::vector<std::string>& ids);
  static std::string CollectJsonFromSaveAsset();
  static std::optional<BestiaryRewardsData> FromJson(const std::string& text);
  void ApplyToPrefs(const std::vector<std::string>& ids) const;
  static void ApplyFromJson(const std::string& text);  // no valid text: nothing was claimed
};
