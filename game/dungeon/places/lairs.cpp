/*
 * Runs three kinds of place from the events of the current run. A wave starts once, releases its
 * monsters in a routine, and is then watched in the physics step until the secret chest may
 * appear. The altar's lair builds on that: robbing starts the wave, robbing and praying together
 * bring the curse and close the doors, and the chest's appearance opens them again. Its flag
 * `_wasActivated` lets only the first outcome take effect. The treasury unlocks its doors and
 * counts the floor when neither needs a key.
 */
#include "game/dungeon/places/lairs.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/places/robbery.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/flow/fading.h"
#include "game/flow/object_memory.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/net/custom_network.h"

COMPONENT(LocationManager_SpawnOnClear, spawnCreaturesEvent, spawnCreaturesPosition, spawnCreatures,
          onSpawnCreature_Particles, onEvent_Player_Particles, spawnCount_min, spawnCount_max,
          lvlModifier, autoFindPlayer, spawnCreaturesDelay, maxSpawnEvents, OnLocationCleared)
COMPONENT(LocationManager_AltarLair, _altar, _door, cursedAltar, sfx_onActivateGhosts,
          sfx_onFinishSafe, ChangeDoorState, ActivateAltarCurse)
COMPONENT(LM_TreasuryManager, doorLeft, doorRight, OpenDoorLeft, OpenDoorRight, CheckOtherDoors)

using engine::Ref;
using engine::Vec2;

// --- A wave ---

void LocationManager_SpawnOnClear::started() {
  // With `_none`, nothing is subscribed here, and a derived class or the scene has to call
  // `OnLocationCleared`. The altar's lair does so through its own events.
  const auto handler = &LocationManager_SpawnOnClear::OnLocationCleared;
  if (const auto run = GameManager::Instance) {
    if (spawnCreaturesEvent == SpawnCreaturesEvent::OnFloorCleared)
      run->OnFloorCleared.add(this, handler);
    if (spawnCreaturesEvent == SpawnCreaturesEvent::OnEveryChestDestroy)
      run->OnEveryChestDestroy.add(this, handler);
  }
  start(prepare());
}

engine::Routine LocationManager_SpawnOnClear::prepare() {
  co_await hideSecretChest();
  // Until the chest is hidden, `physicsStep` must not show it. For NearPlayer, `secretChest` is
  // still the template before that.
  inited = true;
}

void LocationManager_SpawnOnClear::OnLocationCleared() {
  // Several events may lead here, but while this flag is set, no second wave starts. A limit of 0
  // forbids even the first one, and -1 skips the counting.
  if (ambushSpawnStarted) return;
  if (maxSpawnEvents != -1) {
    if (maxSpawnEvents < 1) return;
    --maxSpawnEvents;
  }
  ambushSpawnStarted = true;
  wave_ = start(sendWave());
}

engine::Routine LocationManager_SpawnOnClear::sendWave() {
  const int count = engine::random().rangeInclusive(spawnCount_min, spawnCount_max);
  const Ref<Character> hero = robbery::robber();
  // Ending here still lets the chest appear once the floor is cleared, because an empty list of
  // monsters holds nothing back.
  if (spawnCreatures.empty() || count < 1 || !hero) co_return;
  Vec2 point = hero->object().position();
  // Relies on the order of the enum: this covers both `Player` and `PlayerIgnoreWalls`.
  if (spawnCreaturesPosition >= SpawnCreaturesPosition::Player)
    show::effect(onEvent_Player_Particles, point, 2);
  // The hero is tested before each monster, because he may disappear during a wait. That ends the
  // wave early.
  for (int i = 0; i < count && hero; ++i) {
    point = nextPoint(point, hero->object().position());
    release(point, *hero);
    co_await engine::seconds(engine::random().range(spawnCreaturesDelay.x, spawnCreaturesDelay.y));
  }
}

Vec2 LocationManager_SpawnOnClear::nextPoint(Vec2 last, Vec2 hero) const {
  switch (spawnCreaturesPosition) {
    case SpawnCreaturesPosition::Stairs: {
      const auto stairs = GenerationManager::Instance->GEN->stairsOnThisFloor;
      // Without stairs, the last point is kept, which at first is the hero's own position.
      return stairs ? Vec2(stairs->position()) : last;
    }
    case SpawnCreaturesPosition::Player:
      return GameManager::Instance->GetPositionAround(hero, 1, 4, 0);
    case SpawnCreaturesPosition::PlayerIgnoreWalls: {
      const Vec2 way = engine::random().inDisc();
      // The unit vector keeps the monster at least 1 away from the hero, and the rest spreads it
      // further. A way of (0.5, 0) gives 1 + 1.5 = 2.5. Walls are not looked at.
      return hero + way.unit() + way * 3;
    }
    default:
      return last;
  }
}

void LocationManager_SpawnOnClear::release(Vec2 at, Creature& hero) {
  const auto object = CustomNetwork::Instantiate(engine::random().pick(spawnCreatures), at);
  const auto creature = spawnedMobs.emplace_back(object->get<Creature>());
  // Rounded up, so a modifier of 1.5 turns level 5 into 8 (from 7.5).
  creature->lvl = int(std::ceil(lvlModifier * float(Generation::GetRandomMobLvl(true))));
  const auto ai = object->get<AIController>();
  GameManager::Instance->AddMob(ai, true);
  show::effect(onSpawnCreature_Particles, at, 2);
  if (!autoFindPlayer || !ai) return;
  // Gives the monster its target at once, and lists the hero in its trigger too, so it need not
  // find him first.
  ai->pursuitDistance = 999;
  ai->_target = &hero.object();
  if (ai->trigger) ai->trigger->targetsList.push_back(&hero);
}

void LocationManager_SpawnOnClear::physicsStep() {
  const auto breeds = [](const Ref<Spawner>& den) {  // spawners of heroes never end
    return den->addToGameManager && !den->IsFinishedAndCompleted();
  };
  // Monsters that are gone, inactive, dead or on the human side do not hold back the chest.
  const auto threatens = [](const Ref<Creature>& mob) {
    return mob && mob->object().isActiveInHierarchy() && mob->alive &&
           mob->faction != c::Factions::Human;
  };
  // The running wave is tested as well as its monsters, since those released so far may all be
  // dead while others are still to come. The search through the scene's spawners stands last, so
  // it is only made when everything else allows the chest. `SpawnSecretChest` clears
  // `secretChest`, which ends these checks.
  if (!secretChest || !inited || wave_ || !GameManager::Instance->floorWasCleared ||
      std::ranges::any_of(spawnedMobs, threatens) ||
      std::ranges::any_of(engine::findAll<Spawner>(), breeds))
    return;
  SpawnSecretChest();
  OnSpawnChestAction();
}

// --- The altar's lair ---

void LocationManager_AltarLair::started() {
  LocationManager_SpawnOnClear::started();
  start(connect());
}

engine::Routine LocationManager_AltarLair::connect() {
  // The altar, the doors and their `UO` may appear later than this script, so both are looked for
  // every 0.2 seconds. No event of the lair is connected before they are there.
  co_await engine::nextFrame();
  while (!(_altar = engine::findFirst<UO_Altar>()) || !_altar->UO) co_await engine::seconds(0.2);
  const auto memory = engine::findFirst<TempSavingManager>();
  // A prayer from an earlier visit still counts towards the curse, unless the place has been won
  // since or has no cursed altar.
  hasPrayedBefore_ = _altar->used && cursedAltar && !(memory && memory->wasWon);
  _altarWasUsed = hasPrayedBefore_;
  _altar->UO->OnUseAction.add(this, &LocationManager_AltarLair::OnAltarUsed);
  while (true) {
    if (_door.empty()) _door = engine::findAll<UO_Door>();
    if (!_door.empty() && _door[0]->UO) break;
    co_await engine::seconds(0.2);
  }
  ChangeDoorState(true);
  // Started after the doors are opened, because `followDoors` takes a closed first door as the
  // sign of the curse.
  if (engine::net::isClient()) start(followDoors());
  GameManager& run = *GameManager::Instance;
  // Tombs and chests count alike. A single robbery may bring the curse and also starts the wave,
  // and both handlers ignore repetitions.
  for (engine::Event<>* robbery : {&run.OnEveryTombOpened, &run.OnEveryChestDestroy}) {
    robbery->add(this, &LocationManager_AltarLair::OnDestroyChest);
    robbery->add(this, &LocationManager_SpawnOnClear::OnLocationCleared);
  }
  run.OnUseStairs.add(this, &LocationManager_AltarLair::OnUseStairs);
  OnSpawnChestAction.add(this, &LocationManager_AltarLair::OnSpawnChest);
}

void LocationManager_AltarLair::ChangeDoorState(bool open) {
  for (const Ref<UO_Door>& door : _door) {
    // `OnUse` is not told which state is wanted, so doors already in that state are left out. The
    // need for a key is lifted during the call and put back afterwards, so the lock itself is
    // unchanged.
    if (!door || door->opened == open) continue;
    const bool neededKey = std::exchange(door->needKey, false);
    door->OnUse();
    door->needKey = neededKey;
  }
}

void LocationManager_AltarLair::OnAltarUsed() {
  if (std::exchange(_altarWasUsed, true)) return;
  _altar->UO->OnUseAction.remove(this, &LocationManager_AltarLair::OnAltarUsed);
  // The curse needs both deeds in either order. Here the robbery came first; `OnDestroyChest`
  // handles the other case.
  if (_chestWasDestroyed) ActivateAltarCurse();
}

void LocationManager_AltarLair::OnDestroyChest() {
  if (std::exchange(_chestWasDestroyed, true)) return;
  if (_altarWasUsed) {
    ActivateAltarCurse();
  } else {
    _altar->showUse();
    // The cursed altar stays off when the heroes come back, because they owe nothing.
    if (cursedAltar) cursedAltar->object().setActive(false);
  }
  show::notice(engine::texts::translate("Tips/PopupMessages/altarLair_activateCurse"), {1, 0, 0, 1},
               {}, 5);
  show::menuSound(sfx_onActivateGhosts);
}

void LocationManager_AltarLair::ActivateAltarCurse() {
  if (std::exchange(_wasActivated, true)) return;
  cursedAltar->object().position(_altar->object().position());
  cursedAltar->Initialize();
  // The hero nearest to the last robbery bears the curse, even if another one has just used the
  // altar.
  cursedAltar->OnUse(robbery::robber());
  ChangeDoorState(false);
  gatherHeroes();
}

// Brings the local heroes and their companions to the altar. Outside the closed doors, they could
// neither help nor be helped. Ghosts come along, and can be revived there.
void LocationManager_AltarLair::gatherHeroes() {
  GameManager& run = *GameManager::Instance;
  for (const Ref<Character>& hero : run.Player_Local()) {
    // A hero playing alone stays where he is, and only his companions are moved.
    if (run.playerList.size() > 1)
      hero->object().position(run.GetPositionAround(_altar->object().position(), 1, 2, 0.5f));
    hero->ctrl->SetSpawnedMobsPositions(false, true);
  }
}

// The host closes the doors, so a guest's game waits for that.
engine::Routine LocationManager_AltarLair::followDoors() {
  // A first door that no longer exists also ends the wait, and then nobody is moved.
  co_await engine::until([this] { return !_door[0] || !_door[0]->opened; });
  if (_door[0]) gatherHeroes();
}

void LocationManager_AltarLair::OnSpawnChest() {
  // From now on, a late prayer or robbery cannot bring the curse and shut the doors again.
  _wasActivated = true;
  ChangeDoorState(true);
}

void LocationManager_AltarLair::OnUseStairs() {
  // After a curse, a chest or an earlier use of the stairs, there is nothing left to announce, so
  // loading is not delayed.
  if (std::exchange(_wasActivated, true)) {
    Fading::Instance->loadDelay = 0;
    return;
  }
  // Only a prayer on this visit without any robbery is rewarded with a cleared floor. A prayer
  // from an earlier visit does not clear it again.
  if (!_altarWasUsed || _chestWasDestroyed || hasPrayedBefore_) return;
  Fading::Instance->loadDelay = 2;
  GameManager::Instance->customOnClearLocalized.term = "Tips/PopupMessages/altarLair_OnUseStairs";
  GameManager::Instance->FloorCleared();
  show::menuSound(sfx_onFinishSafe);
}

// --- The treasury ---

engine::Routine LM_TreasuryManager::showTitle() {
  co_await engine::seconds(1);
  GameManager& run = *GameManager::Instance;
  FloorMessages::ShowMessage(run.GetCurrentFloorName(), run.ShowLevelClearedSound, 2.2f);
}

// The door may be missing, if it is buried.
void LM_TreasuryManager::OpenDoorLeft() {
  if (doorLeft) doorLeft->ChangeNeedKeyState(false);
}

void LM_TreasuryManager::OpenDoorRight() {
  if (doorRight) doorRight->ChangeNeedKeyState(false);
}

void LM_TreasuryManager::CheckOtherDoors() {
  // Has to run after the doors' states were changed. While one vault is still locked, nothing is
  // counted; a missing door does not stand in the way.
  if ((doorLeft && doorLeft->needKey) || (doorRight && doorRight->needKey)) return;
  using Statistics = CharacterStatisticDatabase;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::floors_treasutres, false);
}
