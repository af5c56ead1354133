#include "game/persistence/waiting_floor.h"

#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/dungeon/generation/generation.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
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

bool WaitingFloor::isForTwo() {
  const bool isInCamp = Prefs::GetString(keys::loc, "") == "_shop";
  Dung record;
  return engine::json::load(
             record,
             Prefs::GetString(isInCamp ? keys::staticData_data : keys::dungData_data, "")) &&
         record.posSecChar != engine::Vec2{};
}

// An autosave that is still marked as pending is older than this reserve.
void WaitingFloor::keepReserveOfHere() {
  keep(Save::Reserve);
  forget(Save::Automatic);
  Prefs::SetInt(keys::curDeepReserve, Prefs::GetInt(keys::curDeep, 1));
  Prefs::SetString(keys::locReserve, Generation::GetActiveSceneName());
}

// In the camp a floor may be waiting besides, for the way back.
bool WaitingFloor::recoverFromReserve() {
  const std::string left = Prefs::GetString(keys::locReserve, "");
  const bool isInCamp = left == "_shop";
  if (!has(Save::Reserve) || has(Save::Automatic) || (!isInCamp && has(Save::Left)) ||
      !(isInCamp ? DungeonSaving::HasStaticPrefs(true) : DungeonSaving::HasSavePrefs(true)))
    return false;
  Prefs::SetInt(keys::autoLootCoins, Prefs::GetInt(keys::autoLootReserve));
  if (!left.empty()) Prefs::SetString(keys::loc, left);
  keep(Save::Automatic);
  if (const std::string before = Prefs::GetString(keys::prevLoc_temp, "");
      isBlank(Prefs::GetString(keys::prevLocation, "")) && !isBlank(before))
    Prefs::SetString(keys::prevLocation, before);
  if (const int depth = Prefs::GetInt(keys::curDeepReserve); Prefs::GetInt(keys::curDeep) < depth)
    Prefs::SetInt(keys::curDeep, depth);
  return true;
}
