// Creature: blood, corpses, and visuals when it leaves the scene.
#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/champions/boss_dead_eater.h"
#include "game/monsters/mob.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;

// --- Blood ---

namespace {

constexpr float secondsBetweenBlood = 0.1f;

// Returns a place in front of the body, so that the camera sees it.
engine::Vec3 aboveBody(const Creature& creature) {
  const engine::Vec3 at = (creature.ctrl && creature.ctrl->myTransform)
                              ? creature.ctrl->myTransform->position()
                              : creature.object().position();
  return {at.x, at.y, at.z - 1};
}

void replay(const Ref<SceneObject>& particles, engine::Vec3 at) {
  particles->setActive(false);
  particles->position(at);
  particles->setActive(true);
}

void sprayBlood(const Creature& creature, engine::Vec2 source) {
  const engine::Vec3 at = aboveBody(creature);
  const auto& directed = creature.cachedBloodParticleDirected;
  if (source == engine::Vec2() || !directed) {
    if (creature.cachedBloodParticle) replay(creature.cachedBloodParticle, at);
    return;
  }
  directed->angle((source - engine::Vec2(at)).angle());
  replay(directed, at);
}

void leavePuddle(const Creature& creature) {
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  if (creature.bloodType == BloodType::_none || !BloodManager::Instance ||
      (monster && monster->mobClass == MobClassess::undead))
    return;
  const bool dying = creature.HP <= 0;
  for (int i = 0; i < (dying ? 2 : 1); ++i)
    BloodManager::Instance->SpawnBlood(creature.bloodType, aboveBody(creature), dying ? 1.5f : 1);
}

}  // namespace

void Creature::CreateBlood(bool forced, engine::Vec2 sourcePosition) {
  const auto now = engine::time::nowSeconds();
  if (!forced && now < bloodTimer) return;
  bloodTimer = now + secondsBetweenBlood;
  const bool spray = forced || engine::cosmeticRandom().shareChance(0.7f);
  if (spray && show::showsBlood()) sprayBlood(*this, sourcePosition);
  leavePuddle(*this);
}

// --- Corpses ---

namespace {

constexpr int lowestCorpse = 56;  // in the drawing order
constexpr engine::Colour gone{0, 0, 0, 0};

struct Corpse {
  Ref<SceneObject> object;
  Ref<engine::Sprite> sprite;
  bool fades = false;  // not a corpse of flesh
  engine::Vec2 diedAt;
  bool stunStars = false;
  engine::Vec2 starsOffset;
};

// Corpses move in game time, so that they stop while the game is paused.
engine::Tween& onGameTime(engine::Tween&& tween) { return tween.clock(engine::Clock::Game); }

void sink(const Corpse& corpse) {
  onGameTime(engine::tween::scale(corpse.object, {0.3f, 0.3f}, 0.2f));
  onGameTime(engine::tween::colour(corpse.sprite, gone, 0.25f)).onEnd([object = corpse.object] {
    if (object) engine::destroy(object, 0.1);
  });
}

// Corpses sink in water and holes, but not on bridges.
bool overObstacle(const Generation& floor, engine::Vec2 at) {
  const auto& layers = floor.gridController;
  if (!layers || !layers->HasMovementObstaclesLayer()) return false;
  const engine::Int2 cell = cellAt(at);
  return layers->tilemap_movementObstacles()->has(cell) &&
         std::ranges::find(floor.bridgeTiles, cell) == floor.bridgeTiles.end();
}

// Returns true if the corpse sinks.
bool trySink(const Corpse& corpse) {
  const auto floor =
      GenerationManager::Instance ? GenerationManager::Instance->GEN : Ref<Generation>();
  if (!floor) return false;
  if (hasHero() && overObstacle(*floor, corpse.object->position())) {
    sink(corpse);
    return true;
  }
  const auto& stairs = floor->stairsOnThisFloor;
  if (!stairs || (engine::Vec2(stairs->position()) - corpse.diedAt).squaredLength() >= 0.64f)
    return false;
  onGameTime(engine::tween::move(corpse.object, stairs->position(), 0.2f));
  sink(corpse);
  return true;
}

void settle(const Corpse& corpse) {
  if (!corpse.object || !corpse.sprite) return;
  if (corpse.fades) {
    onGameTime(engine::tween::colour(corpse.sprite, gone, 3))
        .ease(engine::Ease::InOutSine)
        .onEnd([object = corpse.object] { engine::destroy(object); });
  } else if (trySink(corpse)) {
    return;
  }
  engine::tween::kill(corpse.object);
  const auto assets = AssetsContainerManager::Instance();
  if (!corpse.stunStars || !assets || !assets->particles_stun_stars) return;
  const auto stars = engine::spawn(assets->particles_stun_stars, corpse.object);
  stars->localPosition(corpse.starsOffset);
  stars->setActive(true);
}

// Throws the corpse away from the killer, but not into a wall. Without a killer it falls over.
void throwCorpse(const Creature& dead, SceneObject& corpse, const Ref<engine::Object>& source,
                 float strength) {
  engine::Random& random = engine::cosmeticRandom();
  const engine::Vec2 at = dead.object().position();
  engine::Vec2 target;
  if (const auto killer = engine::as<Controller>(source)) {
    const engine::Vec2 toKiller = engine::Vec2(killer->object().position()) - at;
    corpse.angle(toKiller.angle() + 90);
    const float size = std::clamp(dead.object().localScale().x, 0.8f, 1.2f);
    target = at - toKiller.unit() * (random.range(0.4f, 0.9f) * size * strength);
    if (engine::physics::atPoint(target, Controller::WallsLayerMask)) return;
  } else {
    corpse.angle(corpse.angle() + 90);
    target = at - dead.object().forward() * (random.range(0.4f, 0.9f) * strength);
  }
  onGameTime(engine::tween::move(&corpse, target, 0.24f * strength));
}

}  // namespace

void Creature::CreateDeadBody(Ref<engine::Object> source) {
  const auto assets = AssetsContainerManager::Instance();
  if (!SettingsManager::Instance || !SettingsManager::vid_deadBodies() || !GameManager::Instance ||
      !assets || !assets->template_dec_deadBodyObject)
    return;
  if (engine::is<BossAI_H_DeadEater>(source)) deadBodySprites.clear();
  if (deadBodySprites.empty()) return;

  const engine::Vec3 at = object().position();
  const auto body = engine::spawn(assets->template_dec_deadBodyObject, {at, object().angle()});
  if (!body) return;  // the scene is being unloaded
  body->localScale(object().localScale());
  const float strength = engine::is<BossAI>(ctrl) ? 2 : 1;
  throwCorpse(*this, *body, source, strength);
  const auto sprite = body->getInChildren<engine::Sprite>();
  if (!sprite) return;

  engine::Random& random = engine::cosmeticRandom();
  if (deadBody_randomFlip && random.shareChance(0.5f)) sprite->flipX = true;
  sprite->colour = _defColor;
  sprite->picture = random.pick(deadBodySprites);
  sprite->order = lowestCorpse + GameManager::Instance->deadBodyCounter++;
  const bool bodiless = object().layer == engine::layers::number("MonNoBody");
  const Corpse corpse{body,
                      sprite,
                      isShadow || isSummoned || bodiless,
                      at,
                      deadBodyStunParticles,
                      deadBodyStunParticlesOffset};
  onGameTime(engine::tween::punchScale(body, {0.2f * strength, 0.2f * strength}, 0.3f, 1, 1))
      .onEnd([corpse] { settle(corpse); });
}

// --- The creature leaves the scene ---

namespace {

// The host has removed the monster, so its death is only shown here.
void showRemoteDeath(Mob& monster) {
  const engine::Vec3 at = monster.object().position();
  if (show::showsBlood() && monster.cachedBloodParticle) {
    replay(monster.cachedBloodParticle, aboveBody(monster));
    engine::destroy(monster.cachedBloodParticle, 2);
  }
  GameManager& run = *GameManager::Instance;
  if (monster.mobClass != MobClassess::undead) show::blood(run, at, 2);
  show::effect(monster.deadParticles, {at.x, at.y, at.z - 1}, 25);
  if (!std::exchange(monster.wasCheckedInGM, true))
    run.CheckMobsOnFloor(&monster.object(), !monster.uncheckInGM, false);
  monster.CreateDeadBody({});
  show::sound(at, monster.DeathSound, monster.deathSFX_volume);
}

// Shows the death of a monster. Friendly creatures and escaping monsters just disappear.
void showDeathOrEscape(Creature& creature) {
  auto* monster = dynamic_cast<Mob*>(&creature);
  if (!monster || monster->faction == c::Factions::Human) return;
  const auto ai = engine::as<AIController>(monster->ctrl);
  if (!ai || !ai->escapeFromFloor) return showRemoteDeath(*monster);
  if (!std::exchange(monster->wasCheckedInGM, true))
    GameManager::Instance->CheckMobsOnFloor(&monster->object(), true, true);
}

}  // namespace

void Creature::destroyed() {
  ClearCompanionEquipmentVisuals();
  ClearPlayerEquipmentVisuals();
  if (const auto player = engine::as<PlayerController>(ctrl);
      player && dynamic_cast<Character*>(this) && CameraScreenFxService::Instance) {
    const auto watching = GameManager::localHero(player->playerID());  // not a friend's hero
    if (!watching || &watching->object() == &object())
      CameraScreenFxService::Instance->ClearPlayer(player->playerID());
  }

  const auto run = GameManager::Instance;
  const auto network = DungeonNetworkManager::Instance;
  const bool goesWithScene = engine::scenes::isUnloading(object().scene());
  const bool diesHere = dynamic_cast<Mob*>(this) && HP <= 0;  // dead, or dies when it is removed
  if (run && run->IsConnected() && !run->IsServer() && network && network->DungIsActive() &&
      !goesWithScene && !diesHere)
    showDeathOrEscape(*this);
}
