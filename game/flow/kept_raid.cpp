#include "game/flow/kept_raid.h"

#include "engine/core/types/values.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

using Prefs = FileBasedPrefs;

namespace {

void storeProgress(const KeptRaid& raid) {
  const auto set = [&](const char* key, int value) {
    Prefs::SetInt(placeKey(key, raid.heroClass, raid.place), value);
  };
  set(keys::CurDeepChar_, raid.floor);
  set(keys::CurClearedChar_, raid.clearedFloors);
  set(keys::CurScoreChar_, raid.score);
}

void forgetHero(int heroClass) {
  Prefs::SetString(classKey(keys::CurInventory_, heroClass), "");
  Prefs::SetString(classKey(keys::NeedLoading_ReturnToTheFortress_, heroClass), "");
}

}  // namespace

KeptRaid KeptRaid::of(int heroClass) { return of(heroClass, placeOf(heroClass)); }

KeptRaid KeptRaid::of(int heroClass, int place) {
  const auto progress = [&](const char* key, int otherwise) {
    return Prefs::GetInt(placeKey(key, heroClass, place), otherwise);
  };
  return {.heroClass = heroClass,
          .hero = Prefs::GetString(classKey(keys::NeedLoading_ReturnToTheFortress_, heroClass), ""),
          .bag = Prefs::GetString(classKey(keys::CurInventory_, heroClass), ""),
          .isShared = Prefs::GetInt(classKey(keys::sharedRaid_, heroClass)) != 0,
          .place = place,
          .floor = progress(keys::CurDeepChar_, -1),
          .clearedFloors = progress(keys::CurClearedChar_, 0),
          .score = progress(keys::CurScoreChar_, 0)};
}

KeptRaid KeptRaid::deepestHere(int place) {
  KeptRaid deepest = of(classOfLeader(), place);
  for (const int heroClass : localClasses())
    if (KeptRaid raid = of(heroClass, place); raid.floor > deepest.floor) deepest = std::move(raid);
  return deepest;
}

bool KeptRaid::isWaiting() const { return !engine::texts::isBlank(hero); }

bool KeptRaid::isSetAside() const {
  return GameManager::isOnPlayersMap() || (GameManager::isOnline() && !isShared && isWaiting());
}

int KeptRaid::skippedFloors() const {
  if (GameManager::isOnPlayersMap() || (floor >= 1 && isSetAside()))
    return 0;  // these belong to the other raid
  return Prefs::GetInt(WorldManager::skippedFloorsKey(heroClass, place));
}

void KeptRaid::skipFloors(int depth, int record) const {
  const int skipped = depth > 1 ? std::min(depth, record) : 0;
  const std::string key = WorldManager::skippedFloorsKey(heroClass, place);
  const bool isOfThisRaid = isShared || !isWaiting();
  if (floor < 1 || (isOfThisRaid && skipped < Prefs::GetInt(key))) Prefs::SetInt(key, skipped);
}

int KeptRaid::scoreOf(const Dung& hero, int player) {
  return engine::toIntTowardZero(TowerMapManagerUI::modifier() * float(hero.score)) +
         Prefs::GetInt(player == 1 ? keys::towerScoreOnStart_2 : keys::towerScoreOnStart);
}

static void keepHero(const Dung& hero, int player, const std::string& bag) {
  KeptRaid raid = KeptRaid::of(classOfPlayer(player));
  raid.hero = engine::json::save(hero);
  raid.bag = bag;
  raid.isShared = GameManager::isOnline();
  raid.floor = hero.deep;
  raid.clearedFloors = hero.deepCleared;
  raid.score = KeptRaid::scoreOf(hero, player);
  raid.store();
}

bool KeptRaid::keep(int player) {
  if (of(classOfPlayer(player)).isSetAside()) return false;
  std::string bag;
  const Dung own = DungeonSaving::GetCharacterData(player, bag);
  keepHero(own, player, bag);
  return true;
}

void KeptRaid::keepSaved(const Dung& place, int player, const std::string& bag) {
  Dung both = place;
  if (player == 0) both.keepSecondCharacter(place);
  Dung own = Dung::CreateDungForSecondCharacter(both);
  own.endlessDung = GameManager::isEndless();
  own.deep = place.deep;
  own.location = place.location;
  own.locationGen = place.locationGen;
  own.locationName = engine::texts::isBlank(place.sceneName) ? place.locationName : place.sceneName;
  keepHero(own, player, bag);
}

void KeptRaid::spendExperience() const {
  Dung record;
  if (isSetAside() || !engine::json::load(record, hero)) return;
  record.xp_cur = 0;
  Prefs::SetString(classKey(keys::NeedLoading_ReturnToTheFortress_, heroClass),
                   engine::json::save(record));
}

void KeptRaid::store() const {
  Prefs::SetString(classKey(keys::NeedLoading_ReturnToTheFortress_, heroClass), hero);
  Prefs::SetString(classKey(keys::CurInventory_, heroClass), bag);
  Prefs::SetInt(classKey(keys::sharedRaid_, heroClass), isShared);
  storeProgress(*this);
}

void KeptRaid::forget() const {
  forgetHero(heroClass);
  storeProgress({.heroClass = heroClass, .place = place});
}

// -1 cleared floors mean that the progress was lost. Places that were never visited have 0.
void KeptRaid::forgetAllOf(int heroClass) {
  forgetHero(heroClass);
  for (int place = 0; place < Prefs::GetInt(keys::maxLocationsInWM, 16); ++place)
    storeProgress({.heroClass = heroClass, .place = place, .clearedFloors = -1});
}

int KeptRaid::placeOf(int heroClass) {
  return Prefs::GetInt(classKey(keys::CurLocation_, heroClass));
}

void KeptRaid::choosePlace(int heroClass, int place) {
  Prefs::SetInt(classKey(keys::CurLocation_, heroClass), place);
}
