#pragma once

#include <string>

#include "engine/core/types/enums.h"
#include "game/camp/kinds.h"
#include "game/foundation/constants.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"

// Connects keys of the store with fields of a snapshot, for creating and restoring it.
namespace snapshot {

using Record = SavingDataClass;

constexpr int classes = 6, pets = int(Pets::_MAX), affixes = int(MobUppers::_endValue) - 1;
constexpr int chestSlots = 15, firstChestSlots = 5;

template <class Value>
struct Field {
  Value Record::*field;
  const char* key;
};

constexpr const char* communityGift = "inviteNew";
constexpr Field<int> numbers[] = {{&Record::gold, keys::money},
                                  {&Record::gems, keys::gems},
                                  {&Record::join, communityGift},
                                  {&Record::rate, "rate"},
                                  {&Record::maxRaids, keys::maxRaids},
                                  {&Record::tutorial, "tutorial"},
                                  {&Record::chekcTutorial, keys::tutorialCheck}};
constexpr const char* oblivionPrice = "oblivionPriceMod";

// --- Lists of names ---

struct NamedList {
  SavingData::Names SavingData::*names;
  Record::Numbers Record::*values;
  const char* prefix = "";
};
constexpr NamedList levels[] = {{&SavingData::buildings, &Record::buildingsLvls},
                                {&SavingData::heroes, &Record::heroSkillsLvls},
                                {&SavingData::locations, &Record::locationsLvls},
                                {&SavingData::itemsEquipment, &Record::itemsEquipmentValues},
                                {&SavingData::itemsUsed, &Record::itemsUsedValues},
                                {&SavingData::itemsArtifacts, &Record::itemsArtifactsValues}};
constexpr NamedList collections[] = {
    {&SavingData::score, &Record::locationsScore},
    {&SavingData::achievements, &Record::achievements},
    {&SavingData::towerModifiers, &Record::towerModifiers, keys::towerMods_},
    {&SavingData::petSkills, &Record::petSkillsFounded, "PetSkl_"}};
constexpr NamedList bestiary[] = {
    {&SavingData::mobs, &Record::mobs, keys::besty_count_},
    {&SavingData::mobs, &Record::mobsMax, keys::besty_max_},
    {&SavingData::mobs, &Record::bestiaryRewards, keys::besty_rankReward_}};

inline std::string affixPrefix(int block) {
  return keys::besty_upper_ + engine::enumName(MobUppers(block + 1)) + "_";
}
inline std::size_t affixEntries(std::size_t creatures) {
  return creatures ? (affixes + 1) * creatures - 1 : 0;
}

// Default for keys that are not stored: heroes know their first skills from the start.
inline int defaultOf(const std::string& name) {
  constexpr std::string_view startingSkills[] = {
      "skill_block",           "skill_spdAtck",
      "skill_strAtck",         "skill_spdArch",
      "skill_strArch",         "skill_spcArchHide",
      "skill_wizBlackFire",    "skill_wizFireball",
      "skill_wizShield",       "skill_huntArchMain",
      "skill_huntAtckSpd",     "skill_huntSpecStep",
      "skill_bersAtckStun",    "skill_bersStrRotate",
      "skill_bersSpecAngry",   "skill_necrSpd_DarkSphere",
      "skill_necrStr_Spawner", "skill_necrSpec_Skeletons"};
  return contains(startingSkills, name) ? 1 : 0;
}

// The SavingData asset contains the key.
constexpr std::pair<std::string SavingData::*, std::string Record::*> discoveries[] = {
    {&SavingData::forgeProgress_stoneEffects, &Record::forgeProgress_stoneEffects},
    {&SavingData::forgeProgress_knownRecipes, &Record::forgeProgress_knownRecipes},
    {&SavingData::forgeProgress_knownRecipesDuplicates,
     &Record::forgeProgress_knownRecipesDuplicates},
    {&SavingData::forgeProgress_knownRecipesWithSteel,
     &Record::forgeProgress_knownRecipesWithSteel},
    {&SavingData::notesProgress_founded, &Record::notesProgress_founded}};

// --- For each hero ---

inline std::string numbered(const char* key, auto number) { return key + std::to_string(number); }

constexpr int Record::*chosenSkills[classes][3] = {
    {&Record::defaultSkill_warrior1, &Record::defaultSkill_warrior2,
     &Record::defaultSkill_warrior3},
    {&Record::defaultSkill_archer1, &Record::defaultSkill_archer2, &Record::defaultSkill_archer3},
    {&Record::defaultSkill_wizard1, &Record::defaultSkill_wizard2, &Record::defaultSkill_wizard3},
    {&Record::defaultSkill_hunter1, &Record::defaultSkill_hunter2, &Record::defaultSkill_hunter3},
    {&Record::defaultSkill_berserk1, &Record::defaultSkill_berserk2,
     &Record::defaultSkill_berserk3},
    {&Record::defaultSkill_necr1, &Record::defaultSkill_necr2, &Record::defaultSkill_necr3}};
inline std::string chosenSkillKey(int hero, int slot) {
  constexpr const char* slots[] = {"_spd", "_str", "_spc"};
  return numbered("curSkill", hero) + slots[slot];
}

constexpr Field<Record::Numbers> attributes[] = {{&Record::attributes_End, "_endurance"},
                                                 {&Record::attributes_Str, "_strength"},
                                                 {&Record::attributes_Agl, "_agility"},
                                                 {&Record::attributes_Int, "_intelegence"}};
inline std::string attributeKey(int hero, const char* end) {
  return engine::enumName(CharacterClasses(hero)) + end;
}

constexpr Field<Record::Texts> raidTexts[] = {
    {&Record::characters_progress, keys::NeedLoading_ReturnToTheFortress_},
    {&Record::characters_inventory, keys::CurInventory_},
    {&Record::deadCharacters, keys::DeadCharacterData_},
    {&Record::huntersPrey, keys::besty_prey_}};  // by slot, as there are fewer than heroes

// A number for each place on the world map.
struct PlaceList {
  Record::Texts Record::*texts;
  const char *prefix, *middle;
  int otherwise;

  std::string key(int hero, int place) const {
    return numbered(prefix, hero) + numbered(middle, place);
  }
};
constexpr PlaceList placeLists[] = {
    {&Record::characters_currentFloor, keys::CurDeepChar_, "_location_", -1},
    {&Record::characters_clearedFloor, keys::CurClearedChar_, "_location_", -1},
    {&Record::characters_clearedMod, keys::addClearedFloors_, "_", 0},
    {&Record::characters_currentScore, keys::CurScoreChar_, "_location_", 0}};
inline int places() { return std::min(FileBasedPrefs::GetInt(keys::maxLocationsInWM, 16), 999); }

constexpr const char* chosenPet = "pet";
constexpr std::pair<int PetData::*, const char*> petNumbers[] = {{&PetData::opened, ""},
                                                                 {&PetData::hp, "_hp"},
                                                                 {&PetData::dmg, "_dmg"},
                                                                 {&PetData::spd, "_def"}};
constexpr std::pair<std::string PetData::*, const char*> petTexts[] = {
    {&PetData::curSkills, "cur_"}, {&PetData::allSkills, "all_"}};
inline std::string petNumberKey(int hero, int pet, const char* end) {
  return engine::enumName(Pets(pet)) + std::to_string(hero) + end;
}
inline std::string petTextKey(int hero, int pet, const char* prefix) {
  return numbered(prefix, hero) + "_" + engine::enumName(Pets(pet));
}

// --- The fortress ---

struct Chest {
  Record::Texts Record::*content;
  int Record::*size;
  const char *slotKey, *sizeKey;
};
constexpr Chest chests[] = {
    {&Record::chestContent, &Record::chestSize, "chest", "chestSlots"},
    {&Record::chestContent2, &Record::chestSize2, "chest_Second", "chestSlots_Second"},
    {&Record::chestContent3, &Record::chestSize3, "chest_Third", "chestSlots_Third"}};

constexpr const char* todaysQuests = "radiantToday";            // ids, each followed by "*"
constexpr const char* questEnds[] = {"", "_value", "_reward"};  // appended to a quest's id
constexpr const char* questDays[] = {"radiantQuest_DAY", "radiantQuest_DAY_COMPLETED",
                                     "consecutive", "todayCompleted"};

constexpr const char* statistics = "Character_Statistic_Database";

}  // namespace snapshot
