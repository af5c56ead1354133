#include "game/persistence/snapshot_record.h"

#include <limits>
#include <numeric>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/storage/trimmed.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"

RECORD(PetData, opened, hp, dmg, spd, curSkills, allSkills)
RECORD(AllPets, pets)
RECORD(SavingDataClass, gameVersion, date_year, date_month, date_day, date_hour, date_minute,
       buildingsLvls, heroSkillsLvls, freeSkillPoints, locationsLvls, itemsEquipmentValues,
       itemsUsedValues, itemsArtifactsValues, gold, gems, tutorial, chekcTutorial, questsDaily,
       questDate, join, rate, maxRaids, defaultSkill_warrior1, defaultSkill_warrior2,
       defaultSkill_warrior3, defaultSkill_archer1, defaultSkill_archer2, defaultSkill_archer3,
       defaultSkill_wizard1, defaultSkill_wizard2, defaultSkill_wizard3, defaultSkill_hunter1,
       defaultSkill_hunter2, defaultSkill_hunter3, defaultSkill_berserk1, defaultSkill_berserk2,
       defaultSkill_berserk3, defaultSkill_necr1, defaultSkill_necr2, defaultSkill_necr3, allPets,
       curPet, attributes_End, attributes_Str, attributes_Agl, attributes_Int, chestContent,
       chestSize, chestContent2, chestSize2, chestContent3, chestSize3, locationsScore,
       achievements, mobs, mobsMax, mobsUppers, towerModifiers, petSkillsFounded, towerBossLvls,
       forgeProgress_stoneEffects, forgeProgress_knownRecipes, forgeProgress_knownRecipesDuplicates,
       forgeProgress_knownRecipesWithSteel, notesProgress_founded, oblivionPriceMob,
       character_statistics, character_statistics_current, characters_progress,
       characters_inventory, characters_currentFloor, characters_clearedFloor,
       characters_clearedMod, characters_currentScore, serializedVariables, dialogueVariables,
       deadCharacters, manualEdited, characters_place, bestiaryRewards, huntersPrey,
       characters_shared)
RECORD(BestiaryRewardsData, claimedRanks)

namespace {

// Throws on any error, because a skipped value would be restored as 0.
template <class Record>
std::optional<Record> parse(const std::string& text) {
  if (const auto bare = engine::texts::trimmed(text); bare.empty() || bare == "null") return {};
  Record record;
  if (std::string error; !engine::json::loadMap(record, text, &error))
    throw std::runtime_error(error);
  return record;
}

int compare(std::pair<int, int> a, std::pair<int, int> b) { return (a > b) - (a < b); }

std::vector<std::string> creatureIds() {
  const auto save = engine::resources::find<SavingData>(SavingData::resource);
  return save ? save->mobs : std::vector<std::string>();
}

}  // namespace

int SavingDataClass::guildLvl() const {
  using Limits = std::numeric_limits<int>;
  const auto sum = std::accumulate(buildingsLvls.begin(), buildingsLvls.end(), std::int64_t());
  return int(std::clamp<std::int64_t>(sum, Limits::min(), Limits::max()));
}

bool SavingDataClass::isAheadOf(int otherGuildLvl, int otherMaxRaids) const {
  return guildLvl() > otherGuildLvl || maxRaids > otherMaxRaids;
}

std::optional<SavingDataClass> SavingDataClass::LoadFromCloud(const std::string& text) {
  return parse<SavingDataClass>(text);
}

std::optional<SavingDataClass> SavingDataClass::Load(const std::string& path) {
  const auto text = engine::files::read(path);
  if (!text) {
    engine::log::info("<color=red>pc_disableDataLoad</color>");
    if (const auto fortress = BaseManager::Instance; fortress && fortress->LoadGameNotFoundWarning)
      fortress->LoadGameNotFoundWarning->setActive(true);
    return {};
  }
  try {
    return LoadFromCloud(FileBasedPrefs::DataScramblerCustom(*text));
  } catch (const std::runtime_error&) {
    return LoadFromCloud(*text);
  }
}

std::istringstream SavingDataClass::GenerateStreamFromString(const std::string& text) {
  return std::istringstream(text);
}

int SavingDataClass::CompareProgress(const std::optional<SavingDataClass>& a,
                                     const std::optional<SavingDataClass>& b) {
  if (!a) return b ? -1 : 0;
  return CompareLocalProgressTo(b, a->guildLvl(), a->maxRaids);
}

int SavingDataClass::CompareLocalProgressTo(const std::optional<SavingDataClass>& cloud,
                                            int localGuildLvl, int localMaxRaids) {
  return cloud ? compare({localMaxRaids, localGuildLvl}, {cloud->maxRaids, cloud->guildLvl()}) : 1;
}

// --- Rewards of the bestiary ---

BestiaryRewardsData BestiaryRewardsData::CollectFromPrefs(const std::vector<std::string>& ids) {
  BestiaryRewardsData record;
  for (const std::string& id : ids)
    record.claimedRanks.push_back(id.empty() ? 0 : FileBasedPrefs::GetInt(PrefsPrefix + id));
  return record;
}

std::string BestiaryRewardsData::CollectJsonFromSaveAsset() {
  return engine::json::save(CollectFromPrefs(creatureIds()));
}

std::optional<BestiaryRewardsData> BestiaryRewardsData::FromJson(const std::string& text) {
  try {
    return parse<BestiaryRewardsData>(text);
  } catch (const std::runtime_error& e) {
    engine::log::warning(std::string("[BestiaryRewards] FromJson failed: ") + e.what());
    return {};
  }
}

void BestiaryRewardsData::ApplyToPrefs(const std::vector<std::string>& ids) const {
  for (std::size_t i = 0; i < ids.size(); ++i)
    if (!ids[i].empty())
      FileBasedPrefs::SetInt(PrefsPrefix + ids[i], i < claimedRanks.size() ? claimedRanks[i] : 0);
}

void BestiaryRewardsData::ApplyFromJson(const std::string& text) {
  FromJson(text).value_or(BestiaryRewardsData()).ApplyToPrefs(creatureIds());
}
