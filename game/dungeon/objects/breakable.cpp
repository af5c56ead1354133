#include "game/dungeon/objects/breakable.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/furnishing/dressing.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/net/run_events.h"
#include "game/ui/settings/settings_manager.h"

RECORD(DestroyableWall::CustomHealthSprite, hpValue, sprite)
COMPONENT(DestroyableWall, HP, destrStates, damageParticles, destroyParticles, SR, SFX_OnHit,
          SFX_OnDestroy, maxMobs, spawnChance_mob, spawnOnDestroy_mobs, maxLoot, spawnChance_loot,
          spawnOnDestroy_loot, spawnOnDestroy_lootItems)
COMPONENT(DestroyWall_Beam, positionInt, particlesOnDestroy, spawnObjectsCount, spawnOnDestroy,
          targetsLayer, range, pushPower, damagePercentFromMaxHP, damageDefault)

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

Ref<Generation> generator() {
  return GenerationManager::Instance ? GenerationManager::Instance->GEN : nullptr;
}

bool isInside(const Generation& floor, Int2 cell, int margin) {
  return cell.x > margin && cell.x < floor.sizeX - margin && cell.y > margin + 1 &&
         cell.y < floor.sizeY - margin - 1;
}

// Boss halls and players' maps have no generator. There, breaking a wall only removes its tile.
void openWall(Int2 cell) {
  if (const auto floor = Generation::Instance; floor && floor->tilemap_Walls)
    return floor->DestroyTile(cell.x, cell.y);
  for (const Ref<SceneObject>& walls : engine::findByTag("Wall")) {
    const auto tiles = walls->get<engine::Tilemap>();
    if (!tiles || !tiles->has(cell)) continue;
    tiles->set(cell, {});
    if (const auto shadows = walls->get<GenerateShadowsUnderTilemap>()) shadows->UpdateShadow();
  }
  if (const auto map = CustomMapManager::Current()) map->openWall(cell);
  if (const auto paths = engine::PathGrid::Instance)
    paths->scanLater({float(cell.x) - 1, float(cell.y) - 1, 2, 2});
}

// For the player whose hero strikes, or is nearest. Online friends feel their own hits.
void vibrateForBlow(Vec2 from, bool breaks) {
  const auto run = GameManager::Instance;
  const auto hero = run ? run->Player_Nearest(from) : nullptr;
  if (!hero || !hero->NetConfirm()) return;
  if (SettingsManager::NeedVibration(false))
    engine::input::phoneVibration(breaks ? 0.1f : 0.03f, hero->playerID());
  KeyBinding::Vibrate(breaks ? 0.5f : 0.2f, breaks ? 0.2f : 0.12f, false, hero->playerID());
  breaks ? show::shake(0.3f, 0.14f) : show::shake(0.1f, 0.08f);
}

Vec2 pointNear(const SceneObject& wall) {
  return Vec2(wall.position()) +
         Vec2{engine::random().range(-0.3f, 0.3f), engine::random().range(-0.3f, 0.3f)};
}

void letOut(const Ref<SceneObject>& monster) {
  const auto ai = monster->get<AIController>();
  const auto mob = monster->get<Mob>();
  mob->faction = c::Factions::Demons;
  if (const auto blood = mob->cachedBloodParticle) {
    blood->position(monster->position());
    blood->setActive(true);
  }
  GameManager::Instance->AddMob(ai, true);
  ai->OverlapTargets(false);
}

void letFall(const Ref<SceneObject>& loot, Vec2 place) {
  loot->position(place);
  loot->get<ItemDrop>()->DefInit(false);
  loot->get<ItemDrop>()->Init(0.3f);
}

}  // namespace

// --- Walls ---

void DestroyableWall::created() {
  // In the grotto, all walls can be dug, but they are harder near the edge, and unbreakable at it.
  const auto floor = generator();
  const Int2 cell = cellAt(object().position());
  if (floor && GameManager::Instance->location == Locations::dirtDung &&
      !isInside(*floor, cell, 7)) {
    HP *= 1.5f;
    if (!isInside(*floor, cell, 4)) {
      for (const auto& collider : object().getAllInChildren<engine::Collider>())
        engine::destroy(Ref<engine::Component>(collider));
      return engine::destroy(Ref<engine::Component>(this));
    }
  }
  if (!SR) SR = object().getInChildren<engine::Sprite>();
  std::ranges::stable_sort(destrStates, {}, &CustomHealthSprite::hpValue);
  if (ClustersManager::Instance) ClustersManager::Instance->AddObject(&object());
}

static constexpr float reach = 2.5f;  // squared

void DestroyableWall::strike(const SceneObject& attacker, float damage, bool ignoreSpawnOnDestroy) {
  if (!engine::net::decides(attacker)) return;
  const engine::Vec3 from = attacker.position();
  if (HP <= 0 || (from - object().position()).squaredLength() >= reach) return;
  GlobalEventListener_Dungeon::SendEvent_WallDamage(object().position(), damage,
                                                    ignoreSpawnOnDestroy);
  vibrateForBlow(from, damage >= HP);
  SetDamage(damage, from, ignoreSpawnOnDestroy);
}

void DestroyableWall::SetDamage(float damage, engine::Vec3 sourcePosition,
                                bool ignoreSpawnOnDestroy) {
  const engine::Vec3 place = object().position(), toSource = sourcePosition - place;
  if (HP <= 0 || toSource.squaredLength() >= reach) return;
  HP -= damage;
  if (HP <= 0) return collapse(ignoreSpawnOnDestroy);

  show::sound(place, SFX_OnHit);
  for (const auto& particles : damageParticles)
    show::effect(particles, Vec2(place) + Vec2(toSource).unit() * 0.4f, 1);
  for (const CustomHealthSprite& state : destrStates)
    if (SR && state.hpValue <= HP) SR->picture = state.sprite;
}

void DestroyableWall::collapse(bool ignoreSpawnOnDestroy) {
  const Vec2 place = object().position();
  openWall(cellAt(place));
  show::sound(place, SFX_OnDestroy);
  show::effect(destroyParticles, place, 10);
  if (!ignoreSpawnOnDestroy && !engine::net::isClient()) SpawnOnDestroy();  // once, for all players
  engine::destroy(Ref(&object()));
}

void DestroyableWall::SpawnOnDestroy() {
  auto& dice = engine::random();
  for (int rolls = spawnOnDestroy_mobs.empty() ? 0 : maxMobs; rolls > 0; --rolls)
    if (dice.shareChance(spawnChance_mob))
      letOut(CustomNetwork::Instantiate(dice.pick(spawnOnDestroy_mobs), pointNear(object())));

  for (int rolls = spawnOnDestroy_loot.empty() ? 0 : maxLoot; rolls > 0; --rolls) {
    if (!dice.shareChance(spawnChance_loot)) continue;
    const Vec2 place = pointNear(object());
    letFall(CustomNetwork::Instantiate(dice.pick(spawnOnDestroy_loot), place), place);
    --maxLoot;
  }
  for (int rolls = spawnOnDestroy_lootItems.empty() ? 0 : maxLoot; rolls > 0; --rolls)
    if (dice.shareChance(spawnChance_loot))
      letFall(dice.pick(spawnOnDestroy_lootItems)->CreateDrop(), pointNear(object()));
}

// --- Beams ---

void DestroyWall_Beam::started() { start(findWall()); }

engine::Routine DestroyWall_Beam::findWall() {
  while (!generator() || !generator()->HasObjectsOnWallCache()) co_await engine::frameEnd();
  positionInt = cellAt(Vec2(object().position()) - object().forward());
}

void DestroyWall_Beam::blast() {
  const Vec2 place = object().position();
  const auto reached = engine::physics::inCircle(place, range, targetsLayer);
  for (auto collider = reached.rbegin(); collider != reached.rend(); ++collider) {
    if (!*collider) continue;  // already destroyed with an earlier one
    if (const auto creature = (*collider)->get<Creature>()) {
      if (creature->ctrl) creature->ctrl->PushMeFromPoint(place, pushPower);
      const float flat = engine::is<Character>(creature) ? 1 : damageDefault;
      creature->SetDamage(flat + damagePercentFromMaxHP * 0.01f * creature->HP_max(),
                          {.critical = 10,
                           .notPlayerDamage = true,
                           .source = this,
                           .strAttack = true,
                           .ignoreShield = true});
    } else if (const auto container = (*collider)->get<Container>();
               container && container->canBeDestroyedByTrap) {
      container->SetDamage(10, true, false, {});
    }
  }
}

// On a guest's side, the host has broken it, so the wall must fall here as well.
void DestroyWall_Beam::destroyed() {
  const auto scene = object().scene();
  if (engine::net::isClient() && generator() && generator()->floor && scene &&
      !engine::scenes::isUnloading(scene) && engine::time::now() > scene->loadedAt() + 1)
    DestroyVoid();
}

void DestroyWall_Beam::DestroyVoid() {
  if (std::exchange(hasFallen_, true)) return;
  blast();
  const Vec2 place = object().position(), wall = place - object().forward();
  positionInt = cellAt(wall);  // set here too, since it may fall before `findWall` is done
  openWall(positionInt);
  if (const auto floor = generator()) {
    engine::destroy(floor->GetDestroyableWallsCache(positionInt));
    floor->RemoveDestroyableWallsCache(positionInt);
  }
  for (const Vec2 at : {place, wall}) show::effect(particlesOnDestroy, at, 10);

  auto& dice = engine::random();
  for (; !spawnOnDestroy.empty() && spawnObjectsCount > 0; --spawnObjectsCount)
    for (const auto& [centre, radius] : {std::pair{place, 1.5f}, {wall, 1.25f}})
      if (dice.shareChance(0.75f))
        engine::spawn(dice.pick(spawnOnDestroy),
                      {centre + dice.inDisc() * radius, float(dice.range(0, 360))});
  show::shake(0.12f, 0.2f);
}
