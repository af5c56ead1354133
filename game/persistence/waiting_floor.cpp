#include "game/persistence/waiting_floor.h"

#include <limits>

#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/run/scores.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/places.h"
#include "game/flow/world_map.h"
#include "game/foundation/json_helper.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/statistics.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

using engine::texts::isBlank;
using Prefs = FileBasedPrefs;

namespace {

const char* keyOf(WaitingFloor::Save save) {
  using enum WaitingFloor::Save;
  return save == Left        ? keys::NeedLoading
         : save == Automatic ? keys::NeedLoadingAutosave
                             : keys::NeedLoadingAutosaveReserve;
}

}  // namespace

bool WaitingFloor::has(Save save) { return Prefs::GetInt(keyOf(save)) == 1; }

void WaitingFloor::keep(Save save) { Prefs::SetInt(keyOf(save), 1); }

void WaitingFloor::forget(Save save) { Prefs::SetInt(keyOf(save), 0); }

void WaitingFloor::forget() {
  forget(Save::Left);
  forget(Save::Automatic);
}

void WaitingFloor::forgetAll() {
  forget();
  forget(Save::Reserve);
}

bool WaitingFloor::isWaiting() { return has(Save::Left) || has(Save::Automatic); }

bool WaitingFloor::isInCamp() { return Prefs::GetString(keys::loc, "") == "_shop"; }

namespace {

constexpr const char* worthOfBags = "worthOfBags";

std::optional<Dung> waitingPlace() {
  const char* key = WaitingFloor::isInCamp() ? keys::staticData_data : keys::dungData_data;
  Dung record;
  return engine::json::load(record, Prefs::GetString(key, "")) ? std::optional(record)
                                                               : std::nullopt;
}

bool isForTwo(const Dung& place) { return place.posSecChar != engine::Vec2{}; }

// The heroes keep their equipment, and the fortress pays for the other items.
void bringHome(const Dung& camp) {
  JsonHelper::Wrapper<DungItem> bags;  // the heroes are restored even if it is damaged
  engine::json::load(bags, Prefs::GetString(keys::staticData_invData, ""));
  std::vector<engine::Ref<SO_Item>> things[2];
  for (int i = 0; i < std::ssize(bags.Items); ++i)
    for (const auto& item : DungeonSaving::itemsOf(bags.Items[std::size_t(i)]))
      things[isForTwo(camp) && i >= camp.firstCharInvSize].push_back(item);
  KeptRaid::keepSaved(camp, 0, DungeonSaving::GetInventoryString(things[0]));
  if (isForTwo(camp)) KeptRaid::keepSaved(camp, 1, DungeonSaving::GetInventoryString(things[1]));
  Prefs::SetInt(keys::sharedBag, Prefs::GetInt(worthOfBags));
}

void leaveGear(const Dung& floor) {
  const c::MapTypes place = WorldManager::ConvertFromLocation(Locations(floor.location));
  const auto leave = [&](int heroClass, const Dung& gear) {
    DeadCharacterData::storeBody(heroClass, gear, place, floor.deep);
    GameManager::RemoveCurrentRaidData(true, heroClass);
  };
  leave(classOfPlayer(0), floor);
  if (isForTwo(floor)) leave(classOfPlayer(1), Dung::CreateDungForSecondCharacter(floor));
}

}  // namespace

bool WaitingFloor::isForTwo() {
  const auto place = waitingPlace();
  return place && ::isForTwo(*place);
}

void WaitingFloor::noteBags(int worth) { Prefs::SetInt(worthOfBags, worth); }

void WaitingFloor::giveUp() {
  if (const auto place = waitingPlace()) {
    recordRun(KeptRaid::scoreOf(*place, 0), place->deep, WorldPlace::find(place->locationName));
    isInCamp() ? bringHome(*place) : leaveGear(*place);
  }
  using Kind = CharacterStatisticDatabase::StatisticTypesChilds;
  CharacterStatisticDatabase::AddValue_All_Simple(
      isInCamp() ? Kind::allRaids_withoutDeath : Kind::heroesDied_leaved, false);
  run_end::countRaid();
  DungeonSaving::dropSavedRun();
}

namespace {

// Values that change when a place is left, and are restored with the reserve.
std::vector<std::string> countersOfRun() {
  std::vector<std::string> all{keys::curDeep,
                               keys::realDeep,
                               keys::clearsList,
                               keys::Endless,
                               keys::FirstAwake,
                               keys::helloFromGates,
                               keys::lastShopFloor,
                               keys::autoLootCoins,
                               keys::autoLootGems,
                               keys::ObsidianTower_TimeToBossfight,
                               keys::ObsidianTowerMode_NextDeep,
                               keys::tower_oldLocation,
                               keys::tower_queueNumber,
                               keys::towerOldBoss,
                               keys::towerOldBoss_prev};
  for (int heroClass = 0; heroClass < 6; ++heroClass)
    for (const char* key : {keys::CurLocation_, keys::towerBossLvlCounter})
      all.push_back(key + std::to_string(heroClass));
  return all;
}

std::string reserveOf(const std::string& counter) { return counter + "Reserve"; }

constexpr int uncounted = std::numeric_limits<int>::min();  // because some values start at -1

}  // namespace

// An autosave that is still waiting is older than this reserve.
void WaitingFloor::keepReserveOfHere() {
  keep(Save::Reserve);
  forget(Save::Automatic);
  Prefs::SetString(keys::locReserve, Generation::GetActiveSceneName());
  if (Fading::isLeaving()) return;  // the values are already for the next place
  for (const std::string& counter : countersOfRun())
    Prefs::SetInt(reserveOf(counter), Prefs::GetInt(counter, uncounted));
}

// If the reserve is from the camp, a saved floor may also be waiting, for the way back.
bool WaitingFloor::recoverFromReserve() {
  const std::string left = Prefs::GetString(keys::locReserve, "");
  const bool isInCamp = left == "_shop";
  if (!has(Save::Reserve) || has(Save::Automatic) || (!isInCamp && has(Save::Left)) ||
      !(isInCamp ? DungeonSaving::HasStaticPrefs(true) : DungeonSaving::HasSavePrefs(true)))
    return false;
  for (const std::string& counter : countersOfRun()) {
    if (!Prefs::HasKey(reserveOf(counter))) continue;
    const int value = Prefs::GetInt(reserveOf(counter));
    value == uncounted ? Prefs::DeleteKey(counter) : Prefs::SetInt(counter, value);
  }
  if (!left.empty()) Prefs::SetString(keys::loc, left);
  keep(Save::Automatic);
  if (const std::string before = Prefs::GetString(keys::prevLoc_temp, "");
      isBlank(Prefs::GetString(keys::prevLocation, "")) && !isBlank(before))
    Prefs::SetString(keys::prevLocation, before);
  return true;
}
