/*
 * Moves the heroes on when they use stairs or a gate: to the next floor, a boss hall, the camp or
 * a side location, and back. Most of the routing state lives in the saved preferences (depth,
 * previous scene, gate flag, tower flags), because it must outlive the change of scene. Stairs
 * close the floor, raise the depth, let LoadLocation choose the scene, and then clear the gate
 * flag and count the loot. A gate saves the floor instead and notes its scene name, so that goBack
 * can load it again. The order matters, since later steps overwrite preferences that earlier ones
 * read.
 */
#include "game/dungeon/usables/stairs.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/floor_count.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/analytics.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/object_memory.h"
#include "game/flow/places.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/maps/play.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/character_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/usable.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/result/death_screen.h"

COMPONENT(UO_Stairs, TSM, mustBeKilled)
COMPONENT(UO_Move_to_Location, targetSceneID, savingPath_afterUse, altRandomScenes,
          _returnToDungeon, conditionPrefs, afterFirstUsePrefs, removeAfterUse)

using engine::Ref;
using Prefs = FileBasedPrefs;
using Music = MusicController::MUSIC_STATE;

namespace {

GameManager& run() { return *GameManager::Instance; }

void play(Music state) {
  if (MusicController::Instance) MusicController::Instance->ChangeState(state);
}

// Unlocks a place if it is still locked.
void unlock(Locations place) {
  const std::string name = engine::enumName(place);
  // The early return keeps a value that is already stored and stops the same place from being
  // reported twice.
  if (Prefs::GetInt(name) != 0) return;
  Prefs::SetInt(name, 1);
  AnalyticsManager::OnLevelUnlocked(name);
}

void calmHeroes() {
  for (const Ref<Character>& hero : run().playerList)
    if (const auto animator = hero ? hero->get<engine::Animator>() : nullptr)
      animator->trigger("Reset");
}

// Callers run this before they load a scene, while the heroes of the old one still exist. Each
// local hero must have a PlayerController, as it is used without a check.
void storeHeroes() {
  run().SaveCounters();
  if (run().veterans > 3) run().HealIfCan();
  for (const Ref<Character>& hero : run().Player_Local())
    hero->get<PlayerController>()->ResetLastStablePosition();
}

// Reads the depth of the running floor, not the stored one. On floor 5, IncrementLocation has
// already stored 6 when LoadLocation asks, but the comparison here still sees 5.
bool endsStory() { return run().curDungLvl >= 5 && !GameManager::isEndless(); }

// Returns null if another floor follows.
const BossHall* hallBehind(Locations location) {
  const WorldPlace* place = WorldPlace::find(location);
  return place && place->boss && endsStory() ? &*place->boss : nullptr;
}

// Whether the heroes have come back through a gate. Guests do not have this in their store.
bool cameThroughGate() {
  const auto shared = DungeonNetworkManager::Instance;
  return engine::net::isClient() ? shared && shared->remembersFloor()
                                 : Prefs::GetInt(keys::helloFromGates) == 1;
}

void setTitleOfWayHome(IUO& way) {
  if (CustomMapManager::Current()) way.titleLocalized = {"UI/ResultLines/GoHome"};
}

}  // namespace

// --- Conditions for the stairs ---

void UO_Stairs::started() {
  if (const auto spawner = get<SpawnerByLocation>();
      spawner && GameManager::Instance && !run().BossArena)
    spawner->setEnabled(TowerMod::isActive(TowerMod::ModTypes::MobsOnStairs));
}

// A boss hall gives its name first, then the way back from a special floor; on a player's map, the
// last call replaces either. In the tower the hall is not looked up, because the route there does
// not depend on the end of a place.
void UO_Stairs::Initialize() {
  NetController = get<UsableObjectNetController>();
  if (const BossHall* hall = GameManager::isTower() ? nullptr : hallBehind(run().location))
    titleLocalized = {"Locations/Titles/" + engine::enumName(hall->location)};
  else if (CheckSpecialFloor() && cameThroughGate())
    titleLocalized = {"Objects/Usables/WayBack"};
  setTitleOfWayHome(*this);
}

bool UO_Stairs::Condition(Ref<Creature> hero) {
  if (!hero || !NetworkCondition(hero)) return false;
  // Offline there is no network entity, so the check for a vote is skipped.
  const auto entity = GameManager::isOnline() ? hero->get<CharacterNetController>() : nullptr;
  if (entity && entity->PlayerInfo && entity->PlayerInfo->Ready()) return false;  // has voted
  return !DeathScreenNew::isOpen();
}

bool UO_Stairs::showRefusal() {
  const char* term = nullptr;
  // The captain is tested first, so his message wins if both reasons apply.
  if (mustBeKilled && mustBeKilled->object().isActiveInHierarchy())
    term = "UI/Warning/NeedDestroyCaptain";
  else if (DungeonNetworkManager::isDescentForbidden())
    term = "Network/UI/NeedCleared";
  // No reason to refuse, so nothing is shown and the caller learns that from the result.
  if (!term) return false;
  const engine::Colour red{1, 0, 0, 1};
  show::answer(object().position(), engine::texts::translate(term), red);
  // Peers are sent the term itself, not the text translated into this player's language.
  show::textForPeers(object().position(), term, red);
  return true;
}

// --- To the next floor ---

namespace {

// Deletes the saved floor, which the heroes have now left.
void dropSavedFloor() {
  // Places between two floors and sublocations must not delete the save, because it belongs to the
  // floor that the heroes still return to.
  if (UO_Stairs::CheckSpecialFloor() || run().locationType == LocationTypes::generatedSublocation)
    return;
  DungeonSaving::RemoveSaves();
  WaitingFloor::forget();
}

void fightTowerBoss() {
  // This path does not go through LoadLocation, so the call for leaving by stairs and the healing
  // further down are made here.
  run().OnUseStairs();
  Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 1);
  const std::vector<std::string> bosses = WorldManager::AllAvailableBosses();
  const int last = Prefs::GetInt(keys::towerOldBoss, -1),
            before = Prefs::GetInt(keys::towerOldBoss_prev, -1);
  int index = 0;
  // Tries to avoid the last two bosses, but gives up after 15 draws and takes the last one drawn,
  // so a list of one or two bosses cannot hang the loop. The default of -1 matches no index. The
  // list must not be empty, because an index into it is used in any case.
  for (int tries = 0; tries < 15; ++tries) {
    index = engine::random().range(0, static_cast<int>(bosses.size()));
    if (index != last && index != before) break;
  }
  if (run().veterans > 3) run().HealIfCan();
  for (const int hero : localClasses())
    Prefs::Increment(keys::towerBossLvlCounter + std::to_string(hero));
  // Shifts the history by one: with 2 as the last boss and 0 before it, a draw of 1 stores 2 as
  // the older and 1 as the newer entry.
  Prefs::SetInt(keys::towerOldBoss_prev, last);
  Prefs::SetInt(keys::towerOldBoss, index);
  Fading::LoadScene(bosses[std::size_t(index)], false, true, false);
  play(Music::BOSS);
}

void goToNextTowerFloor() {
  const int depth = run().curDungLvl, end = Prefs::GetInt(keys::ObsidianTowerMode_NextDeep);
  const bool special = UO_Stairs::CheckSpecialFloor();
  // A special floor comes before the floor of its depth, so an equal depth still leaves one to
  // play. With an end of 3, an ordinary floor 3 is the last one, while a shop at depth 3 still
  // leads on.
  if (Prefs::GetInt(keys::ObsidianTower_TimeToBossfight) != 1 &&
      (special ? depth <= end : depth < end)) {
    Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
    UO_Stairs::LoadLocation(run().location, true);
  } else if ((!run().BossArena || special) &&
             run().locationType == LocationTypes::generatedDungeon &&
             Prefs::GetInt(keys::ObisidianTower_BossMod) == 1) {
    fightTowerBoss();
  } else if (Prefs::GetInt(keys::helloFromGates) == 0) {
    Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
    UO_Stairs::NextTowerLocation();
    TowerMapManagerUI::SelectLocationSize();
    UO_Stairs::LoadLocation(run().location, false);
  } else {
    // Here the gate flag is set, so the place stays the same. The boss flag is cleared only below
    // the final depth; at the end it keeps its value.
    if (depth < end) Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
    UO_Stairs::LoadLocation(run().location, false);
  }
}

}  // namespace

// Must run before run().location changes, because dropSavedFloor decides by the place that the
// heroes are leaving. In the tower, NextTowerLocation replaces it soon afterwards.
void UO_Stairs::leaveFloor() {
  if (TSM) TSM->OnDestroyFunction();
  Prefs::DeleteKey("SeedJSON");
  run().SavePrefs();
  Prefs::SetInt(keys::FirstAwake, 1);
  dropSavedFloor();
  countFloor();
  calmHeroes();
}

// On a player's map, stairs end the game, because raids and maps are not connected.
void UO_Stairs::OnUse() {
  // Ignores another use while the screen is already fading out, which would otherwise count the
  // floor and raise the depth again.
  if (Fading::isLeaving()) return;
  GameManager::isOnPlayersMap() ? run_end::confirmGoingHome(run()) : goDown();
}

void UO_Stairs::goDown() {
  if (GameManager::isOnPlayersMap()) return run().ReturnToTheFortress();  // all players have agreed
  run().autoSaveEnabled = false;  // from now on, everything counts for the next place
  if (DungeonNetworkManager::Instance) DungeonNetworkManager::Instance->ChangeDungState(false);
  leaveFloor();
  if (run().location == Locations::tutorial) {
    Prefs::SetInt(keys::tutorialComplete, 1);
    if (const auto screen = PassiveSkillsUI::Instance) {
      screen->SetData(heroOfLeader(), screen->customCards_characters,
                      engine::texts::translate("PassiveSkills/UI/ChoseYourClass"),
                      engine::texts::translate("PassiveSkills/UI/ChoseYourClass_descr"));
      screen->ShowUI();
    }
    // The tutorial neither raises the depth nor calls LoadLocation. The routine owns a copy of the
    // scene name, so the name is still valid after goDown has returned.
    start(LoadAfterPause("floor_catacombs"));
  } else {
    // The new depth is stored before the scene is chosen, because goToBoss may have to replace it.
    IncrementLocation();
    if (GameManager::isTower()) {
      goToNextTowerFloor();
    } else {
      Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
      LoadLocation(run().location, true);
    }
  }
  // Has to come after goToNextTowerFloor, which still reads the gate flag that is cleared here. In
  // the tutorial it runs while the routine is still waiting.
  StairsUseFinish();
}

void UO_Stairs::IncrementLocation() {
  // Boss arenas, sublocations and other places that are not generated floors leave the depth as it
  // is. From floor 2, the stored value becomes 3.
  if (run().locationType == LocationTypes::generatedDungeon && !run().BossArena)
    Prefs::SetInt(keys::curDeep, run().curDungLvl + 1);
}

bool UO_Stairs::CheckSpecialFloor() {
  return run().location == Locations::_shop || run().location == Locations::_ambush ||
         run().location == Locations::_treasury;
}

void UO_Stairs::NextTowerLocation() {
  Locations next = WorldManager::GetNextLocation();
  const auto last = Locations(Prefs::GetInt(keys::tower_oldLocation, -1));
  // With a single location a repetition cannot be avoided, so no new draw is made. Otherwise there
  // are at most 15 draws, the first included, and then a repetition is accepted.
  if (TowerMapManagerUI::GetSortedLocations(false).size() > 1)
    for (int tries = 0; next == last && tries < 14; ++tries) next = WorldManager::GetNextLocation();
  Prefs::SetInt(keys::tower_oldLocation, static_cast<int>(next));
  // Callers must read run().location after this call to get the new place.
  run().location = next;
}

// Loads the scene after the player has chosen a class. The choice stops the time.
engine::Routine UO_Stairs::LoadAfterPause(std::string sceneName) {
  if (!run().IsConnected()) engine::time::scale(0);
  // While the time stands still, this wait does not end, which holds the loading back until the
  // choice is made.
  co_await engine::seconds(0.2);
  // Counted now, because the raid belongs to the class that was just chosen.
  using Statistics = CharacterStatisticDatabase;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::allRaids, false);
  if (UO) show::menuSound(UO->SFX_OnUse);
  Fading::LoadScene(sceneName, false, true, true);
}

// --- Next place ---

namespace {

// Unlocks the next place, unless it or its endless version is already open.
void unlockBehind(const BossHall& hall) {
  const std::string name = engine::enumName(hall.opens);
  // The preference is named after what the hall opens, while the report names the next place, so
  // the two names can differ.
  if (Prefs::GetInt(name) != 0 || Prefs::GetInt(name + "Endless") != 0) return;
  Prefs::SetInt(name, 1);
  AnalyticsManager::OnLevelUnlocked(engine::enumName(hall.next));
}

void goToBoss(const BossHall& hall) {
  if (!hall.beginsQuietly) play(Music::BOSS);
  // Replaces the depth that IncrementLocation has just raised: leaving floor 5 stores 6 first, and
  // then 1 for the hall.
  Prefs::SetInt(keys::curDeep, 1);
  unlock(hall.location);
  Fading::LoadScene(hall.scene(), false, true, false);
}

// The key also stores the record of cleared floors, so another victory must not change it.
void unlockDepths(const WorldPlace& place) {
  if (Prefs::GetInt(place.endlessKey()) == 0) Prefs::SetInt(place.endlessKey(), 1);
}

// Heroes who go home from the next place continue their raid there.
void moveRaid(int mapEntry) {
  for (const int hero : localClasses()) KeptRaid::choosePlace(hero, mapEntry);
}

// After the first victory, the way from a boss to the next place goes through the camp.
void leaveHall(const WorldPlace& from) {
  // The place must have a boss, and the boss's next place must exist in the table; neither is
  // checked here.
  const std::string next = WorldPlace::find(from.boss->next)->scene();
  play(Music::DUNGEON);
  unlockBehind(*from.boss);
  moveRaid(from.boss->nextEntry);
  // The endless key is still 0 at the first victory, because unlockDepths sets it at the very end.
  // If that call came earlier, the first victory would already skip the camp.
  if (Prefs::GetInt(keys::NeedLoading_BossMod) != 1 && Prefs::GetInt(from.endlessKey()) != 0) {
    Fading::LoadScene(next, false, true, true);
  } else {
    Fading::LoadScene("_shop", false, true, true);
    // The stairs of the camp read these keys in goBackToFloor: the previous location first, and
    // the other one if that is empty.
    Prefs::SetString(keys::prevLocation, next);
    Prefs::SetString(keys::loc, next);
    if (from.location == Locations::catacombs) Prefs::SetInt(keys::Endless, 0);
  }
  unlockDepths(from);
}

// After the story's end in the ruins, the heroes can continue there endlessly.
void enterEndlessRuins(const WorldPlace& ruins) {
  // unlock() has its own check against repetition, but the report to the analytics has none, so
  // both depend on the story not being over.
  if (!WorldPlace::isStoryOver()) {
    unlock(Locations::altarOfLight);
    AnalyticsManager::OnLevelUnlocked(engine::enumName(Locations::obsidianTower));
  }
  unlockDepths(ruins);
  Prefs::SetInt(keys::Endless, 1);
  constexpr int endlessRuins = 12;  // index in the map's list
  moveRaid(endlessRuins);
}

// Returns from a side location.
void goBackToFloor() {
  const std::string before = Prefs::GetString(keys::prevLocation, "");
  play(Music::DUNGEON);
  if (!before.empty()) {
    Fading::LoadScene(before, false, true, true);
    // Used once and then deleted, so that a later return does not lead to an old scene but falls
    // through to the stored continuation.
    return Prefs::DeleteKey(keys::prevLocation);
  }
  // If the camp was opened because loading had failed, it must not lead to itself.
  const std::string target = Prefs::GetString(keys::loc, "");
  // The stored scene must exist and differ from the current one. If both are "_shop", for example,
  // the heroes go to "Base" instead of loading the camp again.
  const bool hasContinuation =
      engine::scenes::exists(target) && target != Generation::GetActiveSceneName();
  Fading::LoadScene(hasContinuation ? target : "Base", false, true, true);
}

}  // namespace

void UO_Stairs::LoadLocation(Locations location, bool enableRandomEvents) {
  if (GameManager::Instance) run().OnUseStairs();
  Prefs::SetInt(keys::genFails, 0);
  if (hasHero()) storeHeroes();
  // The tests go from the special to the general, and the first match returns. A hall leads to
  // what follows it, and a location without an entry counts as a side location.
  if (const WorldPlace* crossed = WorldPlace::ofHall(location)) return leaveHall(*crossed);
  const WorldPlace* own = WorldPlace::find(location);
  if (!own) return goBackToFloor();
  // For a place with a boss, floor 4 loads the place's own scene again, while floor 5 leads to the
  // hall, unless the run is endless.
  if (const BossHall* hall = hallBehind(location)) return goToBoss(*hall);
  if (endsStory() && location == Locations::ruins) {
    enterEndlessRuins(*own);
    enableRandomEvents = true;
  }
  Fading::LoadScene(own->scene(), false, true, enableRandomEvents);
}

void UO_Stairs::StairsUseFinish() {
  // The flag describes one return through a gate. If it stayed set, the next special floor would
  // be titled as a way back and the tower would not move to a new location.
  Prefs::SetInt(keys::helloFromGates, 0);
  AutoFloorLoot();
}

// --- Loot gathered by a machine of the fortress ---

namespace {

// Level 0 gathers nothing, level 1 gathers coins, and from level 2 items are turned into coins as
// well.
int machineLevel() { return Prefs::GetInt("bld_autoLoot"); }

bool gathersCoins() { return machineLevel() >= 1; }

bool gathersItems() { return machineLevel() > 1; }

bool isGold(const ItemDrop& drop) { return drop.effect == DropEffect::ADD_GOLD; }

bool isGoods(const ItemDrop& drop) {
  return engine::is<SO_ItemEquip>(drop.item) || engine::is<SO_ItemTrash>(drop.item);
}

bool isFetched(const ItemDrop& drop) { return isGold(drop) || isGoods(drop); }

std::vector<Ref<ItemDrop>> dropsOnGround(const GameManager& run,
                                         bool (*isWanted)(const ItemDrop&)) {
  // Filters a copy, so the run's own list stays complete. The null check comes first because the
  // later conditions use the drop.
  auto drops = run.allItems;
  std::erase_if(drops, [&](const Ref<ItemDrop>& drop) {
    return !drop || !drop->object().isActiveInHierarchy() || !isWanted(*drop);
  });
  return drops;
}

int coinsOn(const GameManager& run) {
  int sum = 0;
  for (const auto& drop : dropsOnGround(run, isGold)) sum += drop->Value;
  // Coins recorded in a container's list count too, even if the drop itself is not active. Entries
  // may be null.
  for (const auto& container : engine::findAll<Container>())
    for (const auto& object : container->droped)
      if (const auto drop = object ? object->get<ItemDrop>() : nullptr; drop && isGold(*drop))
        sum += drop->Value;
  return sum;
}

int priceOfItems(const GameManager& run) {
  const float bonus = InventoryManager::GetLandfillBonus();
  int sum = 0;
  for (const auto& drop : dropsOnGround(run, isGoods)) {
    const int price = drop->item->Price();
    // Equipment counts for a fifth of its price. With a bonus of 1, equipment at 100 gives 20 *
    // 0.12 = 2.4, so 2 coins, and trash at 100 gives 12. Fractions are cut for each item, so trash
    // at 8 (0.96) adds nothing, however much of it lies there.
    const int whole = engine::is<SO_ItemEquip>(drop->item) ? price / 5 : price;
    sum += engine::toIntTowardZero(bonus * (static_cast<float>(whole) * 0.12f));
  }
  return sum;
}

}  // namespace

// In a shared run, only the host's game gathers loot, and all players are paid.
bool UO_Stairs::AutoFloorLoot() {
  // Nothing is gathered in the camp or on a floor that was not cleared, but a boss arena counts
  // without being cleared.
  if (!GameManager::Instance || engine::net::isClient() || run().location == Locations::_shop ||
      (!run().floorWasCleared && !run().BossArena))
    return false;
  // An error here must not keep the heroes from leaving. The sum is finished before it is stored,
  // so a failure while counting leaves the earlier total unchanged.
  try {
    const int coins =
        (gathersCoins() ? coinsOn(run()) : 0) + (gathersItems() ? priceOfItems(run()) : 0);
    // Earlier loot may not be paid out yet, for example because of an ambush.
    Prefs::SetInt(keys::autoLootCoins, Prefs::GetInt(keys::autoLootCoins) + coins);
    Prefs::SetInt(keys::autoLootGems, 0);
    // Tells whether the machine works at all, not whether it found something: a floor without
    // coins still returns true at level 1.
    return gathersCoins();
  } catch (const std::exception& e) {
    engine::log::error(std::string("<color=red>Error in AutoFloorLoot:</color> ") + e.what());
    return false;
  }
}

// --- Gates ---

void UO_Move_to_Location::Initialize() {
  if (conditionPrefs && !conditionPrefs->IsPerformed())
    return engine::destroy(Ref<engine::SceneObject>(&object()));
  // Looks at the target before a random scene may replace it, so a camp that is picked from the
  // alternatives does not count here.
  if (targetSceneID == "_shop" && TowerMod::isActive(TowerMod::ModTypes::RareCamp))
    removeAfterUse = true;
  if (!altRandomScenes.empty()) targetSceneID = engine::random().pick(altRandomScenes);
  setTitleOfWayHome(*this);
}

void UO_Move_to_Location::goBack() {
  const auto memory = engine::findFirst<TempSavingManager>();
  if (memory) memory->OnDestroyFunction();
  storeHeroes();
  // A place that was already paid is not counted again, because wasPaid is tested before
  // AutoFloorLoot runs. Without a memory the coins are still added, but there is nothing to mark.
  if ((!memory || !memory->wasPaid) && UO_Stairs::AutoFloorLoot() && memory) {
    // Drops that were paid for are marked inactive in the save, so they cannot be collected as
    // well. The filter follows the machine's level, so items stay at level 1.
    for (const auto& drop : dropsOnGround(run(), gathersItems() ? isFetched : isGold))
      if (const auto saved = drop->get<SavingObject>()) saved->active = false;
    memory->notePayment();
  }
  run().SavePrefs();
  // Heroes with a tower boss flag move to a new location instead of the stored scene. LoadLocation
  // calls OnUseStairs itself, so this path returns before the call below.
  if (GameManager::isTower() && Prefs::GetInt(keys::ObsidianTower_TimeToBossfight) == 1) {
    Prefs::SetInt(keys::ObsidianTower_TimeToBossfight, 0);
    UO_Stairs::NextTowerLocation();
    TowerMapManagerUI::SelectLocationSize();
    return UO_Stairs::LoadLocation(run().location, false);
  }
  run().OnUseStairs();
  Fading::LoadScene(Prefs::GetString(keys::prevLocation, ""), false, true, true);
  Prefs::SetInt(keys::helloFromGates, 0);
}

void UO_Move_to_Location::rememberFloor() {
  Prefs::SetInt(keys::helloFromGates, 1);
  WaitingFloor::keep(WaitingFloor::Save::Left);
  const auto controller = target() ? target()->get<PlayerController>() : Ref<PlayerController>();
  // Without a target or its controller, the floor is saved for player 0.
  if (const auto saving = engine::findFirst<DungeonSaving>())
    saving->SaveFloor(false, controller ? controller->playerID() : 0, "");
}

void UO_Move_to_Location::OnUse() {
  if (Fading::isLeaving()) return;
  if (GameManager::isOnPlayersMap()) return run_end::confirmGoingHome(run());
  const auto saved = get<SavingObject>();
  // Has to be set before goBack or rememberFloor, so that the state they save already contains the
  // removal. The template path further down follows the same rule.
  if (removeAfterUse && saved) saved->active = false;
  if (UO) UO->OverlapTarget();
  calmHeroes();
  if (_returnToDungeon) return goBack();

  if (!savingPath_afterUse.empty() && saved) saved->path = savingPath_afterUse;
  // Activated on the first use only, and before SavePrefs, so that the change is part of what is
  // saved.
  if (afterFirstUsePrefs && !afterFirstUsePrefs->IsPerformed()) afterFirstUsePrefs->Activate();
  run().SavePrefs();
  if (!engine::net::isClient())
    rememberFloor();  // the host's floor, to which all players return
  else if (run().locationType == LocationTypes::generatedDungeon)
    DungeonNetworkManager::Instance->saveOwnSide();
  // Read before loading starts, while this floor is still the active scene. goBack later loads the
  // scene stored under this name.
  const std::string here = engine::scenes::active()->name();
  Fading::LoadScene(targetSceneID, false, true, false);
  Prefs::SetString(keys::prevLocation, here);
  Prefs::SetString(keys::prevLoc_temp, here);
}
