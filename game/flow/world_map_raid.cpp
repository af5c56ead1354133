// WorldManager: starting a raid.
#include "engine/core/log.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "game/flow/analytics.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/raid.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/split_screen_canvas.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/rows/location_row.h"

using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

std::string sceneOf(const LocationsClass& entry) {
  return "floor_" + engine::enumName(entry.location);
}

void markNewRaids() {
  for (const int hero : localClasses()) RaidSessionTracker::MarkNewRaidPending(hero);
}

}  // namespace

std::string WorldManager::skippedFloorsKey(int heroClass, int place) {
  return keys::addClearedFloors_ + std::to_string(heroClass) + "_" + std::to_string(place);
}

bool WorldManager::canBeStarted() const {
  return selected().location == Locations::obsidianTower ||
         engine::scenes::exists(sceneOf(selected()));
}

// Starts the last run again, with the same choices.
void WorldManager::restartRun() {
  Prefs::SetInt(keys::curDeep, 1);
  Prefs::SetInt(keys::newDungeon, 0);
  if (selected().Endless) Prefs::SetInt(keys::Endless, 1);
  if (selected().location == Locations::obsidianTower) return TowerManager->But_StartGame();
  if (const int floor = Prefs::GetInt(keys::oldCurDeep); floor > 0) return ButtonStartDeep(floor);
  markNewRaids();
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::allRaids, false);
  engine::scenes::load(sceneOf(selected()));
}

void WorldManager::ButStartGame() { ButContinue(); }

void WorldManager::ButContinue() {
  if (isLeaving_) return;
  const LocationsClass& entry = selected();
  if (entry.location == Locations::obsidianTower) return StartObisidianTower();
  Prefs::SetInt(keys::ObsidianTowerMode, 0);
  if (entry.Endless) Prefs::SetInt(keys::Endless, 1);
  const KeptRaid own = KeptRaid::deepestHere(locationIndex);
  const int floor = own.floor;
  if (floor > 0) {
    Prefs::SetInt(keys::curDeep, floor);
    for (const int hero : localClasses())
      if (KeptRaid::of(hero, locationIndex).floor == -1)
        Prefs::SetInt(skippedFloorsKey(hero, locationIndex), own.skippedFloors());
  }
  beginRaid(sceneOf(entry));

  AnalyticsManager::OnSelectLocation(engine::enumName(entry.location),
                                     Prefs::GetInt(keys::oldCurDeep), floor < 1);
  EventAnalyticsManager::SendEvent("Map:Location:" + engine::enumName(entry.location), -9999);
  EventAnalyticsManager::SendEvent("StartDeep", Prefs::GetInt(keys::oldCurDeep));
}

void WorldManager::beginRaid(const std::string& scene) {
  for (const int hero : localClasses()) KeptRaid::choosePlace(hero, locationIndex);
  markNewRaids();
  leave(scene);
  if (const auto players = SplitScreenCanvas::Instance) engine::destroy(&players->object());
}

void WorldManager::leave(const std::string& scene) {
  isLeaving_ = true;
  for (const auto& button : {btn_Next, btn_Continue})
    if (button) button->interactable(false);
  Prefs::SetString(keys::locationStringBckp, scene);
  Fading::LoadScene(scene, false, true, true);
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::allRaids, false);
  show::menuSound(sfx_startGame);
}

void WorldManager::ButtonStartDeep(int floor) {
  using engine::texts::translate, engine::texts::upper;
  if (isLeaving_) return;
  const auto question = engine::findFirst<WarningPopup>(engine::SceneObject::Inactive::Include);
  if (const int waiting = KeptRaid::deepestHere(locationIndex).floor;
      waiting > floor && !question->IsActive())
    return question->ShowWarning(
        engine::texts::format(translate("UI/World/WaitsDeeper"), {waiting, floor}),
        upper(translate("UI/Warning/Cancel")), upper(translate("UI/Warning/Confirm")), {},
        [this, floor] { ButtonStartDeep(floor); }, true, false);
  Prefs::SetInt(keys::oldCurDeep, floor);
  ButContinue();
  for (const int hero : localClasses()) {
    const std::string skipped = skippedFloorsKey(hero, locationIndex);
    if (KeptRaid::of(hero, locationIndex).floor == -1 || floor < Prefs::GetInt(skipped))
      Prefs::SetInt(skipped, floor);
  }
  // The floor is loaded after fading and reads these values.
  Prefs::SetInt(keys::curDeep, floor);
  Prefs::SetInt("tutorial_wasUseShortcut", 1);
}

void WorldManager::StartLocation(int index, bool endless, int floor) {
  locationIndex = index;
  Prefs::SetInt(keys::ObsidianTowerMode, 0);
  Prefs::SetInt(keys::Endless, endless);
  if (const int kept = KeptRaid::deepestHere(index).floor; floor >= 1 && kept > 0) {
    floor = kept;
    engine::log::info("CurDeepChar_: " + std::to_string(kept));
  }
  Prefs::SetInt(keys::curDeep, std::max(floor, 1));
  leave(sceneOf(selected()));
}
