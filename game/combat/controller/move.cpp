// Controller: walking, sprinting, and holding the creature in place.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;
using engine::Vec3;

namespace {

void sprint(Controller& c, Character& hero, bool walks) {
  const float step = engine::time::step();
  auto player = dynamic_cast<PlayerController*>(&c);
  if (c.run && walks) {
    if (player && player->stealth && !player->canRunInStealth) player->StopSkills();
    float perk = 1 + float(hero.GetPassiveParam(PerkEffectTypes::stats_sprintSpeed)) * 0.01f;
    c.runSpeed = std::clamp(c.runSpeed + 0.6f * perk * step, 1.f, std::max(1.5f * perk, 1.f));
    c.animSpeed = 1.32f;
    c.stepTime = 0.2f;
  } else {
    c.runSpeed = std::clamp(c.runSpeed - 1.4f * step, 1.f, 1.35f);
    c.animSpeed = 1;
    c.stepTime = 0.45f;
    c.run = false;
  }
  if (c.anim) c.anim->set("speed", c.animSpeed);
}

void showSprintTrails(Controller& c) {
  auto player = dynamic_cast<PlayerController*>(&c);
  if (!player || !player->sprintTrails) return;
  bool shown = player->sprintTrailsActive && c.run && !c._creature->Immortal;
  if (player->sprintTrails->isEnabled() != shown) player->sprintTrails->setEnabled(shown);
}

void pushAside(Controller& c, float strength) {
  Vec2 here = c.object().position();
  for (const Ref<engine::Collider>& coll : engine::physics::inCircle(here, 0.45f, c.targets)) {
    Ref<Creature> other = coll->get<Creature>();
    if (!other || other == c._creature || other->faction == c._creature->faction) continue;
    // Another player's creature gets one message per push, not one per step.
    if (other->ctrl && harm::isRemote(*other) && other->ctrl->PushCoroutineTemp) continue;
    harm::push(*other, here, strength);
  }
}

void animateDirections(Controller& c) {
  engine::Animator& anim = *c.anim;
  const float step = engine::time::step(), facing = c.object().angle();
  Vec2 v = c.rigid->velocity();
  if (v.squaredLength() > 1) v = v.unit();
  Vec2 r = Vec2{v.y, v.x}.turned(facing);
  float side = -r.x;
  if (v.squaredLength() <= 0.0001f && c._hasPrevAnimRotation) {
    float turn = engine::turnBetween(c._prevAnimRotationZ, facing);
    if (std::abs(turn) > 0.01f) side = std::clamp(turn * 0.125f, -1.f, 1.f);
  }
  c._prevAnimRotationZ = facing;
  c._hasPrevAnimRotation = true;
  anim.ease("Move_H", side, 0.1f, step);
  anim.ease("Move_F", c.run ? 1.5f : r.y, 0.1f, step);
  anim.set("Move", std::abs(r.x) + std::abs(r.y) > 0.1f);
}

void animate(Controller& c) {
  if (!c.anim) return;
  if (c.anim_directionalMove) return animateDirections(c);
  float fast = c.rigid->velocity().squaredLength() * 1000;
  c.anim->set("Move", fast >= 1 && std::isfinite(fast) && c.staing != 0);
}

}  // namespace

void Controller::Move(Vec3 direction) {
  if (!canMove) {
    if (anim && anim_directionalMove) anim->set("Move_H", 0.f), anim->set("Move_F", 0.f);
    if (anim) anim->set("Move", false);
    return;
  }
  canRotate = true;
  Ref<Mob> mob = as<Mob>(_creature);
  if (anim && !_lockAttacks && (!mob || mob->mobPriority != MobPriority::boss))
    anim->set("speed", animSpeed);
  if (direction.squaredLength() > 1) direction = direction.unit();

  float mod = 0, heroFactor = 1;
  if (Ref<Character> hero = as<Character>(_creature)) {
    mod = addedSpeed(*hero);
    heroFactor = 1 + hero->moveSpeedMod * 0.01f;
    if (controlled && !_lockAttacks)
      engine::guarded("sprint", this, [&] { sprint(*this, *hero, direction != Vec3{}); });
    showSprintTrails(*this);
    if (int push = 0; run && hero->HasPassiveParam(PerkEffectTypes::special_sprintPush, push))
      pushAside(*this, 0.05f * float(push));
  }
  float speed = speed_move * (1 + mod * 0.01f) * speed_mod * speed_mod_isFacingTarget *
                std::max(speedModBySkill, 0.05f) * speed_modSlowly * speed_modFloor *
                speedMod_arrowStucks * heroFactor;
  rigid->velocity(Vec2(direction) * (14 * staing * speed * runSpeed * engine::time::step()));
  if (rigid->velocity() != Vec2{}) MovementEffects();
  animate(*this);
}

// --- Sound and dust of footsteps ---

namespace {

struct StepSound {
  const std::vector<Ref<engine::Sound>>* clips;
  float volume;
};

StepSound stepSound(const Creature& creature, bool isHero) {
  const float loud = isHero ? 1 : 0.6f;
  StepSound plain{&creature.StepsSound, loud}, special = plain;
  switch (creature.currentFloorType) {
    case FloorSurfaceTypes::Bones:
      special = {&creature.AltStepsSounds_bones, isHero ? 0.8f : 0.4f};
      break;
    case FloorSurfaceTypes::Snow:
      special = {&creature.AltStepsSounds_snow, isHero ? 0.35f : 0.15f};
      break;
    case FloorSurfaceTypes::Water:
      special = {&creature.AltStepsSounds_water, isHero ? 0.8f : 0.4f};
      break;
    default:
      break;
  }
  return special.clips->empty() ? plain : special;
}

}  // namespace

void Controller::MovementEffects() {
  const auto now = engine::time::nowSeconds();
  const float pace = 1 - _creature->moveSpeedMod * 0.01f;
  Vec3 here = object().position();
  if (!_creature->StepsSound.empty() && now > stepNext) {
    auto [clips, volume] = stepSound(*_creature, dynamic_cast<PlayerController*>(this));
    show::sound(here, *clips, volume);
    stepNext = now + stepTime * pace;
  }
  const std::vector<Ref<engine::SceneObject>>& particles = _creature->StepsParticles;
  if (!particles.empty() && now > stepNextParticles) {
    int& next = _creature->_stepParticlesCounter;
    if (next < 0 || next >= int(particles.size())) next = 0;
    if (const auto& one = particles[std::size_t(next)])
      engine::spawn(one, engine::Place{here, object().angle()});
    if (particles.size() > 1) ++next;
    stepNextParticles = now + stepTimeParticles * pace;
  }
}

// --- Holding and releasing ---

void Controller::UpdateSpeedModifier(float value) {
  speed_mod = value;
  if (EnsureAnim()) anim->set("speed", std::clamp(value * 1.5f, 0.5f, 1.f));
  _lockAttacks = value != 1;
  auto ai = dynamic_cast<AIController*>(this);
  if (ai && ai->_ai) ai->_ai->canTurn = !_lockAttacks;
}

bool Controller::IsLockAttacks() const { return _lockAttacks; }

static void endChannel(Controller& c, const engine::RoutineHandle& routine,
                       const Ref<engine::SceneObject>& flame) {
  if (!routine) return;
  c.stop(routine);
  if (flame) flame->setActive(false);
  if (c.anim) c.anim->set("WizSpecial", false);
}

void Controller::Staing(float mod) {
  if (!_creature || (_creature->NetEntityCreature() && !_creature->NetConfirm())) return;
  // During a stun, the end of an earlier hold must not release the creature.
  if (_creature->BuffsContainsType(DebuffTypes::Stun)) mod = 0;
  staing = mod;
  auto ai = dynamic_cast<AIController*>(this);
  if (ai && ai->_ai) ai->_ai->canMove = mod > 0;
  if (staing != 0) return;
  endChannel(*this, _wizFireCoroutine, darkFlame);
  endChannel(*this, _necroHealCoroutine, necroFire);
}

void Controller::SetPhysicsLocked(bool locked) {
  if (!rigid) rigid = get<engine::Body>();
  if (!rigid) return;
  if (locked) {
    stop(PushCoroutineTemp);
    PushCoroutineTemp = {};
  }
  rigid->velocity({});
  rigid->spin(0);
  canMove = !locked;
  rigid->kind(locked ? engine::Body::Kind::Kinematic : engine::Body::Kind::Dynamic);
}

void Controller::ResetVelocity() {
  if (rigid) rigid->velocity({});
}

void Controller::MoveFromNet(Vec2 velocity) { rigid->velocity(velocity); }
