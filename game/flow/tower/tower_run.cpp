/*
 * Turns the choices made in the tower's window into the stored values of a run. But_StartGame is
 * the path through it: it fixes the reward bonus, sets the tower mode, picks the first place and
 * the starting floor, adds that place's floors and then begins the raid. The steps hand their
 * results to each other through the store, so their order matters. The order of places and the
 * reward factor are static and can be asked for without the window.
 */
#include "game/flow/tower/tower_run.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/dropdown.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/analytics.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_choices.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"

COMPONENT(TowerMapManagerUI, towerScreen, locationsPreviewRoot, locationsPreviewPrefab,
          locationsPreviewRandomQueueIcon, locationPreviewWarningText, toggle_bosses, txt_bosses,
          dd_locationStartFloor, dd_locationSize, btn_startGame, locationsListScreen,
          locScreenItemRoot, locScreenItemPrefab, toggle_randomQueue, text_modsCount,
          modifiersListScreen, modScreenItemRoot, modScreenItemPrefab, modScreenPreviewPrefab,
          modScreenPreviewMain, modScreenPreviewAlt, modScreenProgress1, modScreenProgress2,
          modScreenProgressResult1, modScreenProgressResult2, _debugLoadAllMods, sfx_onClick,
          sfx_onEnableItem, sfx_onDisableItem, sfx_onWarningBuyItem, But_StartGame, Toggle_Bosses,
          Dropdown_SelectLocationSize, Dropdown_SelectLocationStartFloor, But_LocScreenShow,
          But_LocScreenAccept, But_LocScreenCancel, Toggle_RandomQueue, But_ModScreenShow,
          But_ModScreenAccept, But_ModScreenCancel)

using Prefs = FileBasedPrefs;

// --- The places ---

TowerMapManagerUI::Queue TowerMapManagerUI::GetSortedLocations(bool temp) {
  const std::string prefix = temp ? keys::towerLocs_temp_ : keys::towerLocs_;
  Queue queue;
  // A place and an excluded place cannot share a number, so 2 and -2 count as the same position.
  const auto isTaken = [&](int position) {
    return queue.contains(position) || queue.contains(-position);
  };
  for (const Locations place : WorldManager::AllAvailableLocations()) {
    const std::string key = prefix + engine::enumName(place);
    int position = Prefs::GetInt(key, 0);
    // 0 means that nothing is stored for this place yet, so it looks for a free position from 1
    // on.
    if (position == 0) position = 1;
    // Moves away from 0, so an excluded place stays excluded. If 1 and 2 are taken, a new place
    // gets 3; a second -2 becomes -3. The new position is stored, so the next call finds the same
    // order.
    if (isTaken(position)) {
      while (isTaken(position)) position += position > 0 ? 1 : -1;
      Prefs::SetInt(key, position);
    }
    queue[position] = place;
  }
  return queue;
}

void TowerMapManagerUI::SelectLocationSize() {
  // A stored choice outside the list gives 3 floors.
  const auto& [least, most] = tower::sizeOf(Prefs::GetInt(keys::tower_locationSize, 0));
  // The upper end is most + 1 so that the largest size can be drawn too. With choice 3, which is 3
  // to 5 floors, a depth of 9 becomes 12, 13 or 14.
  Prefs::SetInt(keys::ObsidianTowerMode_NextDeep, Prefs::GetInt(keys::ObsidianTowerMode_NextDeep) +
                                                      engine::random().range(least, most + 1));
}

// But_StartGame stores the bonus as a fraction: 25 percent is 0.25, which gives a factor of 1.25.
float TowerMapManagerUI::modifier() {
  return GameManager::isTower() ? 1 + Prefs::GetFloat("towerModifiersValue", 0) : 1;
}

// --- The run begins ---

void TowerMapManagerUI::But_StartGame() {
  // Adds up the temp states and keeps the sum for the whole run, so later switches do not change
  // its rewards.
  int bonus = 0;
  for (const auto& mod : TowerModsDB::Instance()->GetAllMods())
    if (mod->isActive(true)) bonus += mod->modScoreValue;
  Prefs::SetFloat("towerModifiersValue", float(bonus) / 100);
  Prefs::SetInt(keys::ObsidianTowerMode, 1);
  Prefs::SetInt(keys::Endless, 1);
  Prefs::SetInt(keys::tower_queueNumber, 0);
  const Locations first = WorldManager::GetNextLocation();
  Prefs::SetInt(keys::tower_oldLocation, int(first));
  // Sets curDeep, from which the skipped floors are worked out next.
  SelectLocationStartFloor();
  const int skipped = Prefs::GetInt(keys::curDeep, 1) - 1;
  // Otherwise, a run that starts deeper would have a camp too early.
  if (TowerMod::isActive(TowerMod::ModTypes::RareCamp)) Prefs::SetInt(keys::lastShopFloor, skipped);
  // Replaces the depth of an earlier run and must come before SelectLocationSize, which adds to
  // it. A start on floor 25 skips 24, so a first place with 3 floors brings the depth to 27.
  Prefs::SetInt(keys::ObsidianTowerMode_NextDeep, skipped);
  Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
  SelectLocationSize();

  // Keeps a second press from starting the run again.
  btn_startGame->interactable(false);
  WorldManager& map = *WorldManager::Instance;
  map.beginRaid("floor_" + engine::enumName(first));
  AnalyticsManager::OnSelectLocation("obsidian_tower", skipped,
                                     KeptRaid::of(classOfLeader(), map.locationIndex).floor < 1);
}

namespace {

// Heroes who resume a raid keep its bosses and skipped floors, even if they start on another floor.
void beginFrom(int skippedFloors, int bosses) {
  const int place = WorldManager::Instance->locationIndex;
  for (const int hero : localClasses()) {
    // A floor of -1 means that this hero has no raid to resume here.
    if (KeptRaid::of(hero, place).floor != -1) continue;
    Prefs::SetInt(keys::towerBossLvlCounter + std::to_string(hero), bosses);
    Prefs::SetInt(WorldManager::skippedFloorsKey(hero, place), skippedFloors);
  }
}

}  // namespace

void TowerMapManagerUI::SelectLocationStartFloor() {
  int chosen = Prefs::GetInt(keys::tower_locationStartFloor, 0);
  // With a raid to resume, the list has it as entry 0 and the usual floors move down by one. A
  // stored 3 then means starts[2], which is floor 10.
  if (alivedCharacter) {
    if (dd_locationStartFloor->value() == 0) {
      const KeptRaid own = KeptRaid::deepestHere(WorldManager::Instance->locationIndex);
      // Local heroes without a raid of their own join the deepest one, with its skipped floors and
      // its number of bosses.
      beginFrom(own.skippedFloors(),
                Prefs::GetInt(keys::towerBossLvlCounter + std::to_string(own.heroClass)));
      return Prefs::SetInt(keys::curDeep, own.floor);
    }
    --chosen;
  }
  // The stored choice may be from a longer list, but players must have reached the floor before.
  while (chosen > 0 && !tower::isReached(tower::startOf(chosen).floor)) --chosen;
  // When the run is restarted, the list has no entry for the hero's own raid.
  Prefs::SetInt(keys::tower_locationStartFloor, chosen);
  // If choice 4, floor 50, is stored but the player has reached just floor 30, the loop above goes
  // back to choice 3. The run then starts on floor 25 with 25 floors cleared and 11 bosses met.
  const auto& [floor, cleared, bosses] = tower::startOf(chosen);
  beginFrom(cleared, bosses);
  Prefs::SetInt(keys::oldCurDeep, floor);
  Prefs::SetInt(keys::curDeep, floor);
}
