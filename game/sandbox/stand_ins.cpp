/*
 * Small components that let heroes and creatures act without a player. The fighter and the walker
 * first swap a player's controller for a plain one, then steer by physics steps or by a path
 * agent. The wardrobe, the patient, the caster and the companions run routines that wait before
 * they first act, which gives other objects time to start. They work through the controller,
 * creature or character on their own object, and the hero's equipment goes through the bag of the
 * game manager.
 */
#include "game/sandbox/stand_ins.h"

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/camp/kinds.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/inventory/inventory_manager.h"

COMPONENT(SandboxHero)
COMPONENT(SandboxFighter, sight, reach, attack)
COMPONENT(SandboxWalker, places)
COMPONENT(SandboxWardrobe, things, pause)
COMPONENT(SandboxPatient, effects, pause)
COMPONENT(SandboxCaster, skill, pause)
COMPONENT(SandboxCompanions, kinds)
COMPONENT(TempXP_Bonus)

using engine::Ref;
using engine::Vec2;

namespace {

// Replaces a player's controller with a plain one. Monsters keep theirs.
Ref<Controller> plainController(engine::SceneObject& object) {
  // Without a player's controller, the object's existing one is returned unchanged.
  Ref<PlayerController> old = object.get<PlayerController>();
  if (!old) return object.get<Controller>();
  Controller& plain = object.add<Controller>();
  plain.speed_move = old->speed_move;
  plain.targets = old->targets;
  plain.obstaclesLayer = old->obstaclesLayer;
  plain.arrowGo = old->arrowGo;
  // Must follow the copying, since the settings are read from the old controller.
  object.remove(*old);
  return &plain;
}

}  // namespace

void SandboxHero::started() { GameManager::Instance->veterans = 1; }

// The default sight of 3.5 gives a range of about 2.92.
void SandboxFighter::created() { plainController(object())->attackRotateRange = sight / 1.2f; }

void SandboxFighter::physicsStep() {
  Ref<Controller> ctrl = get<Controller>();
  // Names no target, then uses the one that the controller holds. If there is none, an empty move
  // makes the fighter stand still.
  ctrl->SetTarget({});
  if (!ctrl->target) return ctrl->Move({});
  Vec2 way = ctrl->target->position() - object().position();
  ctrl->RotateTo(ctrl->target->position());
  // With the default reach, it attacks at a distance of 0.85 and walks at 0.86. A target on the
  // same spot counts as near, so no direction is taken from a zero vector.
  const bool near = way.length() <= reach;
  ctrl->Move(near ? Vec2{} : way.unit());
  if (near) ctrl->Attack(attack);
}

void SandboxWalker::created() { plainController(object()); }

// At least one place is needed: at() throws on an empty list, and frame takes a remainder by its
// size.
void SandboxWalker::started() { get<engine::PathAgent>()->destination(places.at(0)); }

void SandboxWalker::frame() {
  auto agent = get<engine::PathAgent>();
  get<engine::Animator>()->set("Move", agent->velocity().length() > 0.1f);
  if (!agent->reachedEnd()) return;
  // Starts over after the last place: three places are visited as 0, 1, 2, 0.
  next_ = (next_ + 1) % places.size();
  agent->destination(places[next_]);
}

void SandboxWardrobe::started() { start(dress()); }

engine::Routine SandboxWardrobe::dress() {
  co_await engine::nextFrame();  // the hero has started by then
  const auto bag = GameManager::Instance->Inventory;
  // Without a pause the body runs once; with one it repeats for as long as the routine lives.
  do {
    for (const auto& thing : things) {
      // The bag is shared, and another wardrobe may point it at its own hero during a pause, so
      // the hero is set again for each item.
      bag->SetCharacter(get<Character>());
      bag->EquipItem(thing);
      // Keeps replaced things from piling up over the rounds.
      get<Character>()->inventory.clear();
      if (pause > 0) co_await engine::seconds(pause);
    }
  } while (pause > 0);
}

void SandboxPatient::started() { start(treat()); }

engine::Routine SandboxPatient::treat() {
  co_await engine::nextFrame();
  const auto patient = get<Creature>();
  for (std::size_t i = 0;; ++i) {
    // Healing comes first, so each effect begins at full health. With three effects, the fourth
    // round uses the first again.
    patient->HP = patient->HP_max();
    patient->AddEffect(effects.at(i % effects.size()));
    co_await engine::seconds(pause);
  }
}

void SandboxCaster::started() { start(cast()); }

// Summoned creatures are moved by their master.
void SandboxCaster::physicsStep() {
  // Loops over a copy, because an update may change the list. The second check is there because
  // the first update may remove the summon.
  for (const auto& summon : std::vector(get<Controller>()->SpawnedMobs)) {
    if (summon) summon->get<AIController>()->FixedUpdateTick();
    if (summon) summon->get<Creature>()->FixedUpdateTick();
  }
}

engine::Routine SandboxCaster::cast() {
  for (const auto caster = get<Creature>(); caster->alive;) {
    co_await engine::seconds(pause);
    skill.Activate(caster->DamageFull(), get<Controller>(), 1, true);
  }
}

void SandboxCompanions::started() {
  for (const Pets kind : kinds) get<PlayerController>()->BringPet(kind);
  start(spread());
}

engine::Routine SandboxCompanions::spread() {
  co_await engine::seconds(0.1);  // by then, the arriving hero has gathered them
  float angle = 0;
  for (const Ref<engine::SceneObject>& pet : get<PlayerController>()->Pets) {
    pet->position(Vec2(object().position()) + Vec2::fromAngle(angle));
    // Four kinds put the companions at 0, 90, 180 and 270 degrees around the hero.
    angle += 360 / float(kinds.size());
  }
}

void TempXP_Bonus::created() { object().setActive(false); }
