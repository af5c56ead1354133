#include "game/dungeon/objects/spawners.h"

#include "engine/core/random.h"
#include "engine/core/squared_distance.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/places.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(Spawner, mobs, timer, firstSpawnTimer, next, range, spawnChance, ignoreMobsCountOnFloor,
          addToGameManager, autoFindPlayer, setAsShadow, maxCreatures_OneTime, maxCreatures_All,
          killAllOnDestroy, obstacles, maxDistance, targetLvl, mobsList, mobsFriendly, spawnedCount,
          player, particles_onSpawnActivate, sfx_onSpawn, activateOnFinish, sfx_onFinish,
          shakeOnFinish)
COMPONENT(SpawnerByLocation, chanceToGenerateFromOtherLocation, mobsCatacombs, mobsCrypt,
          mobsPrison, mobsGarden, mobsHill, mobsBorderlands, mobsGrotto, MobUpper, timer, next,
          incrementNextTimer, range, spawnChance, ignoreForClear, maxCreatures_OneTime,
          maxCreatures_All, enableOnSpawn, addToGM, killAllOnDestroy, mobsAutoLvl,
          mobsAutoFindPlayer, autoFindChance, obstacles, maxSqrDistance, activateOnFinish,
          sfx_onFinish, isFinished, loc, mobsList, mobsFriendly, spawnedCount, player)
COMPONENT(SpawnObjectsOnCreate, range, chanceCurve, objPrefab, obstacles)
COMPONENT(SpawnOnDestroy, obj, chance, minMobsCount, maxMobsCount, range, obstacles,
          spawnedSizeModifier, spawnOnStart, spawnOnlyIfNotClear, autoSpawnZone)
COMPONENT(SpawnOnDestroyExtended, customLvl, spawnFaction, behs_add, behsAdditional_add,
          behs_remove, removeTargets, customBehaviour, OnDestroyMessage, notificationDuration,
          sfx_message, notificationShowed)

using engine::LayerMask;
using engine::Ref;
using engine::SceneObject;
using engine::squaredDistance;
using engine::Vec2;
using engine::time::nowSeconds;
namespace physics = engine::physics;

// --- What the timed spawners share ---

namespace {

engine::Random& dice() { return engine::random(); }

Vec2 randomOffset(float range) {
  return {dice().range(-range, range), dice().range(-range, range)};
}

bool isFree(Vec2 at, float radius, LayerMask obstacles) {
  return physics::inCircle(at, radius, obstacles).empty();
}

bool isPresent(const Ref<SceneObject>& thing) { return thing && thing->isActiveInHierarchy(); }

// Returns a free place visible from the spawner's edge, else the spawner's own, else nothing.
std::optional<Vec2> findPlace(const auto& spawner, float room, float rim) {
  const Vec2 here = spawner.object().position();
  for (int attempt = 0; attempt < 5; ++attempt) {
    const Vec2 offset = randomOffset(spawner.range), from = here + offset.unit() * rim;
    if (isFree(from + offset, room, spawner.obstacles) &&
        !physics::line(from, from + offset, spawner.obstacles))
      return here + offset;
  }
  if (!isFree(here, 0.15f, spawner.obstacles)) return {};
  return here;
}

bool hasSpawnedAll(const auto& spawner) {
  return spawner.maxCreatures_All >= 1 && spawner.spawnedCount >= spawner.maxCreatures_All;
}

void forgetTheGone(auto& spawner) {
  if (std::erase_if(spawner.mobsList, std::not_fn(isPresent)) > 0)
    spawner.next = nowSeconds() + spawner.timer;
}

// Forgets creatures that are gone. Returns whether another one may appear.
bool tryMakingRoom(auto& spawner) {
  if (spawner.maxCreatures_OneTime == 0 || spawner.mobsList.empty()) return true;
  spawner.ClearList();
  return std::ssize(spawner.mobsList) < spawner.maxCreatures_OneTime;
}

bool isDue(const auto& spawner, float squaredReach) {
  return nowSeconds() > spawner.next && dice().shareChance(spawner.spawnChance) && spawner.player &&
         squaredDistance(spawner.object().position(), spawner.player->position()) < squaredReach;
}

void tick(std::vector<Ref<AIController>> friends) {
  for (const auto& ai : friends) {
    if (ai && ai->object().isActiveInHierarchy()) ai->FixedUpdateTick();
    if (ai && ai->object().isActiveInHierarchy()) ai->_creature->FixedUpdateTick();
  }
}

void showBlood(const Creature& creature, engine::Vec3 at) {
  if (!creature.cachedBloodParticle) return;
  creature.cachedBloodParticle->position(at);
  creature.cachedBloodParticle->setActive(true);
}

void replay(const Ref<SceneObject>& effect) {
  if (!effect) return;
  effect->setActive(false);
  effect->setActive(true);
}

void showEnd(const auto& spawner, float squaredEarshot) {
  if (spawner.activateOnFinish) spawner.activateOnFinish->setActive(true);
  const Vec2 at = spawner.object().position();
  if (SFXController::Instance)
    SFXController::Instance->PlaySFX(spawner.sfx_onFinish, at.x, at.y, 0, 1, squaredEarshot);
}

// Whether the spawner ends with its scene, or because the host has left, instead of being broken.
bool isSceneOver(const engine::Component& spawner) {
  const auto scene = spawner.object().scene();
  return !scene || engine::scenes::isUnloading(scene) ||
         (GameManager::isOnline() && !engine::net::connected());
}

void killBrood(const auto& spawner, float overkill, float ignoredDefence) {
  if (!spawner.killAllOnDestroy || isSceneOver(spawner)) return;
  for (const auto& one : std::vector(spawner.mobsList))
    if (const auto creature = isPresent(one) ? one->template get<Creature>() : nullptr)
      creature->SetDamage(
          creature->HP + overkill,
          {.notPlayerDamage = true, .ignoreShield = true, .ignoreDefencePersent = ignoredDefence});
}

void setTargetIfNear(AIController& ai, SceneObject& hero) {
  const float reach = ai.agrRange > 0 ? ai.agrRange : 12;
  if (squaredDistance(hero.position(), ai.object().position()) > reach * reach) return;
  ai._target = &hero;
  if (const auto prey = hero.get<Creature>();
      prey && ai.trigger && !contains(ai.trigger->targetsList, prey))
    ai.trigger->targetsList.push_back(prey);
  ai.OnFirstTargetFounded();
}

}  // namespace

// --- Spawner ---

void Spawner::enabled() {
  mobsList.clear();
  mobsFriendly.clear();
  next = nowSeconds() + firstSpawnTimer;
}

void Spawner::physicsStep() {
  if (!engine::net::decides(object())) return;
  const auto run = GameManager::Instance;
  const auto hero = run ? run->Player_Nearest(object().position()) : nullptr;
  if (!hero) return;
  player = &hero->object();
  const Ref<Spawner> self = this;
  tick(mobsFriendly);
  if (!self || IsFinished() || !tryMakingRoom(*this) || !isDue(*this, maxDistance)) return;
  if (mobs.empty() || (!ignoreMobsCountOnFloor && run->mobsGo.size() > 34)) return;
  const auto place = findPlace(*this, 0.5f, 0);
  if (!place) return;
  const auto brought = spawnAt(*place);
  announce();
  if (self && entity() && entity()->isAttached()) tell(*brought);
}

Ref<SceneObject> Spawner::spawnAt(Vec2 at) {
  const auto model = dice().pick(mobs);
  const auto made = CustomNetwork::Instantiate(model, {at.x, at.y, object().position().z},
                                               float(dice().range(0, 360)));
  const auto mob = made->get<Mob>();
  const auto ai = made->get<AIController>();
  mob->hpMax = healthShare * mob->HP_max();
  mob->lvl = targetLvl > 0 ? targetLvl : Generation::GetRandomMobLvl(true);
  mob->Init();
  mob->isSummoned = true;
  mob->deathSFX_volume *= 0.25f;
  mobsList.push_back(made);
  showBlood(*mob, made->position());

  brain::leaveRun(*ai);
  if (mob->faction == c::Factions::Human) {
    mobsFriendly.push_back(ai);
  } else {
    GameManager& run = *GameManager::Instance;
    addToGameManager ? run.AddMob(ai, true) : run.mobsAI.push_back(ai);
    ai->OverlapTargets(false);
  }
  ++spawnedCount;
  next = nowSeconds() + timer;
  if (autoFindPlayer) setTargetIfNear(*ai, *player);
  if (setAsShadow) mob->SetAsShadow(mob, false);
  return made;
}

void Spawner::tell(const SceneObject& brought) const {
  Event_NestOpened news(entity());
  const auto shared = brought.get<net::Entity>();
  if (shared && shared->isAttached()) news.Brought(shared);
  news.Count(spawnedCount);
  news.IsSpent(IsFinished());
  news.Send();
}

void Spawner::Attached() {
  if (!entity()->isOwner()) killAllOnDestroy = false;  // its owner does that
}

void Spawner::OnEvent(Event_NestOpened& event) {
  if (event.FromSelf()) return;
  spawnedCount = event.Count();
  // This spawner may have another limit than its template.
  maxCreatures_All = event.IsSpent() ? spawnedCount : 0;
  std::erase_if(mobsList, std::not_fn(isPresent));
  if (const auto brought = event.Brought()) {
    mobsList.push_back(&brought->object());
    if (const auto creature = brought->get<Creature>())
      showBlood(*creature, creature->object().position());
  }
  announce();
}

void Spawner::announce() {
  replay(particles_onSpawnActivate);
  show::sound(object().position(), sfx_onSpawn);
  if (!IsFinished()) return;
  if (shakeOnFinish && CameraController::Instance)
    CameraController::Instance->ShakeAll(0.1f, 0.1f, &object(), 36);
  showEnd(*this, 72);
}

void Spawner::destroyed() { killBrood(*this, 10, 100); }

bool Spawner::IsFinished() const { return hasSpawnedAll(*this); }

bool Spawner::IsFinishedAndCompleted() const {
  return IsFinished() && std::ranges::none_of(mobsList, [](const Ref<SceneObject>& one) {
           const auto creature = isPresent(one) ? one->get<Creature>() : nullptr;
           return creature && creature->alive;
         });
}

void Spawner::ClearList() { forgetTheGone(*this); }

// --- SpawnerByLocation ---

void SpawnerByLocation::enabled() {
  mobsList.clear();
  mobsFriendly.clear();
  next = nowSeconds() + timer;
}

void SpawnerByLocation::physicsStep() {
  const auto run = GameManager::Instance;
  if (!run || isInEditor()) return;
  if (const auto hero = run->Player_Nearest(object().position())) {
    player = &hero->object();
  } else if (!player) {
    const auto tagged = engine::findByTag("Player");
    if (!tagged.empty()) player = tagged[0];
  }
  const Ref<SpawnerByLocation> self = this;
  if (!addToGM) tick(mobsFriendly);
  if (!self || hasSpawnedAll(*this) || !tryMakingRoom(*this)) return;
  if (!isFinished && run->mobsGo.empty()) SpawnerComplete();
  if (engine::net::isClient() || !isDue(*this, maxSqrDistance) || run->mobsGo.empty() ||
      run->mobsGo.size() > 39)
    return;
  const auto body = get<engine::CircleCollider>();
  if (const auto place = findPlace(*this, 0.3f, body ? body->radius() + 0.15f : 0)) spawnAt(*place);
}

const SpawnerByLocation::Templates& SpawnerByLocation::choosePool() {
  if (loc == Locations::CUSTOM_MAP) loc = GameManager::Instance->location;
  if (dice().shareChance(chanceToGenerateFromOtherLocation))
    loc = GetRandomLocation();
  else if (loc == Locations::_ambush)
    loc = GetLocation("");
  const WorldPlace* crossed = WorldPlace::ofHall(loc);
  const WorldPlace* place = crossed ? crossed : WorldPlace::find(loc);
  return place ? this->*place->monsters : mobsPrison;
}

void SpawnerByLocation::spawnAt(Vec2 at) {
  const Templates& pool = choosePool();
  if (pool.empty()) return;
  const auto made = engine::spawn(dice().pick(pool), {at});
  const auto mob = made->get<Mob>();
  const auto ai = made->get<AIController>();
  const bool isEnemy = mob->faction != c::Factions::Human;
  if (mobsAutoLvl) {
    mob->lvl = Generation::GetRandomMobLvl(isEnemy) + dice().rangeInclusive(5, 9);
    mob->uncheckInGM = !addToGM;
    mob->Init();
  } else {
    mob->hpMax = 0.7f * mob->HP_max();
  }
  if (!ignoreForClear) mobsList.push_back(made);
  showBlood(*mob, made->position());
  if (mob->upper == MobUppers::normal) mob->upper = MobUpper;

  brain::leaveRun(*ai);
  if (isEnemy) {
    mob->faction = c::Factions::Monster;
    GameManager::Instance->AddMob(ai, true);
  } else {
    mobsFriendly.push_back(ai);
  }
  if (mobsAutoFindPlayer && dice().shareChance(autoFindChance)) {
    ai->pursuitDistance = 9999;
    ai->_target = player;
    ai->ignoreClusters = true;
  } else {
    ai->OverlapTargets(false);
  }
  next = nowSeconds() + timer + incrementNextTimer * float(spawnedCount++);
  replay(enableOnSpawn);
  if (hasSpawnedAll(*this) && !isFinished) SpawnerComplete();
}

void SpawnerByLocation::destroyed() { killBrood(*this, 0, 0); }

void SpawnerByLocation::ClearList() { forgetTheGone(*this); }

void SpawnerByLocation::SpawnerComplete() {
  isFinished = true;
  showEnd(*this, 64);
}

Locations SpawnerByLocation::GetRandomLocation() {
  std::vector<Locations> places;
  for (const WorldPlace& place : WorldPlace::all())
    if (place.monstersTravel) places.push_back(place.location);
  return dice().pick(places);
}

Locations SpawnerByLocation::GetLocation(std::string sceneName) {
  if (sceneName.empty()) sceneName = FileBasedPrefs::GetString(keys::loc, "");
  for (const std::string& name : {sceneName, FileBasedPrefs::GetString(keys::prevLocation, "")})
    if (const WorldPlace* place = WorldPlace::find(name)) return place->location;
  return GetRandomLocation();
}

// --- SpawnObjectsOnCreate ---

void SpawnObjectsOnCreate::started() {
  if (!isInEditor()) SpawnObjects();
}

void SpawnObjectsOnCreate::SpawnObjects() {
  if (!objPrefab) return;
  const auto generator = GenerationManager::Instance ? GenerationManager::Instance->GEN : nullptr;
  const Floor* floor = generator ? generator->floor.get() : nullptr;
  const Vec2 centre{std::ceil(object().position().x), std::ceil(object().position().y)};
  for (int i = -range; i <= range; ++i)
    for (int j = -range; j <= range; ++j) {
      const Vec2 step = engine::Int2{i, j}, cell = centre + step;
      if (dice().shareChance(chanceCurve.at(step.length() / float(std::max(1, range)))) &&
          (!floor || floor->TileEquals(int(cell.x), int(cell.y), c::TileTypes::floor)) &&
          !physics::line(centre, cell, obstacles))
        engine::spawn(objPrefab, {cell});
    }
}

// --- SpawnOnDestroy ---

namespace {

Vec2 hidingPlace(const SpawnOnDestroy& shell) {
  const Vec2 here = shell.object().position();
  for (int attempt = 0; attempt < 30; ++attempt) {
    const Vec2 offset = randomOffset(shell.range);
    if (isFree(here + offset, 0.3f, shell.obstacles) &&
        !physics::ray(here, offset.unit(), shell.range, shell.obstacles))
      return here + offset;
  }
  return here;
}

// The monster is never active while it is created, so the run does not count it yet.
Ref<SceneObject> spawnAsleep(const Ref<SceneObject>& model, Vec2 at) {
  const auto bed = engine::createObject("bed");
  bed->setActive(false);
  const auto made = engine::spawn(model, {at}, bed);
  made->setActive(false);
  made->setParent({});
  engine::destroy(bed);
  return made;
}

}  // namespace

void SpawnOnDestroy::started() {
  if (spawnOnStart) SpawnObjects();
}

// Guests get the host's objects.
void SpawnOnDestroy::SpawnObjects() {
  objects.clear();
  if (engine::net::isClient()) return;
  if (chance < 100 && !dice().percentChance(chance)) {
    if (!autoSpawnZone) return;
    autoSpawnZone->stopAllRoutines();
    return autoSpawnZone->setEnabled(false);
  }
  for (int count = dice().range(minMobsCount, maxMobsCount); count > 0 && !obj.empty(); --count) {
    const Vec2 at = hidingPlace(*this);
    const auto made = spawnAsleep(dice().pick(obj), at);
    made->localScale(made->localScale() * spawnedSizeModifier);
    objects.push_back(made);
  }
}

void SpawnOnDestroy::destroyed() {
  const auto run = GameManager::Instance;
  if (!run || isSceneOver(*this) || engine::time::now() < object().scene()->loadedAt() + 1) return;
  if (!spawnOnStart) SpawnObjects();
  if (engine::time::scale() != 0 && !(spawnOnlyIfNotClear && run->floorWasCleared)) release();
}

void SpawnOnDestroy::release() {
  const Vec2 here = object().position();
  for (Ref<SceneObject>& hidden : objects) {
    if (!hidden) continue;
    if (physics::ray(here, (Vec2(hidden->position()) - here).unit(), range, obstacles))
      hidden->position(here);
    hidden->setActive(true);
    const auto mob = hidden->get<Mob>();
    if (!mob) continue;
    showBlood(*mob, here);
    setFree(hidden);
  }
}

void SpawnOnDestroy::setFree(Ref<SceneObject>& monster) {
  GameManager::Instance->AddMob(monster->get<AIController>(), true);
}

// Delayed calls run on other objects, because this one is destroyed by then.
void SpawnOnDestroyExtended::UseExteded(Ref<SceneObject>& monster) {
  GameManager& run = *GameManager::Instance;
  const auto mob = monster->get<Mob>();
  const auto ai = monster->get<AIController>();
  for (BEHAVIORS one : behs_add) ai->AddBehavior(one);
  for (ADDITIONAL_BEHAVIORS one : behsAdditional_add) ai->AddAdditionalBehavior(one);
  for (BEHAVIORS one : behs_remove) ai->RemoveBehavior(one);
  mob->lvl = customLvl == -1 ? Generation::GetRandomMobLvl(true) / 2 : customLvl;
  if (removeTargets) ai->targets = {};
  if (spawnFaction != c::Factions::Human) {
    run.AddMob(ai, true);
  } else {
    brain::leaveRun(*ai);
    mob->Init();
    if (const auto hero = ownHeroNear(monster->position()))
      befriend(*ai, *hero->get<PlayerController>());
  }
  if (const auto pet = engine::as<MobPet>(mob); pet && customBehaviour != PetBehaviours{})
    pet->later(
        "behaviour", 0.1, [pet, mode = customBehaviour] { pet->ChangeBegaviour(mode, true); },
        engine::Clock::Real);
  notify(*mob);
}

void SpawnOnDestroyExtended::notify(const Mob& mob) {
  const std::string text =
      replaceAll(OnDestroyMessage.text(), "{NAME}", mob.creatureLocalizedName.text());
  const auto toasts = NotificationsManager::Instance;
  if (text.empty() || !toasts || std::exchange(notificationShowed, true)) return;
  toasts->later(
      "released", 0.65,
      [toasts, text, sound = sfx_message, seconds = notificationDuration] {
        toasts->ShowMessage(NotificationsManager::PenMessages::other, text, {}, sound, seconds);
      },
      engine::Clock::Real);
}
