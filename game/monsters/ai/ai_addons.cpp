/*
 * Runs the special abilities of monsters: breakable armour, a stomp, a roar and sleep. Initialize
 * stores the controller, through which an ability reaches its creature, its targets and its
 * faction. Invoke then does the work: one hit on the armour, one stomp, or waking up. The roar
 * instead has CallAllies and ShakeScene, which can be called separately. Effects that last several
 * frames, such as shaking, dust and waiting for a target, run as routines beside the normal
 * update.
 */
#include "game/monsters/ai/ai_addons.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_pet.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"

using engine::Ref;
using engine::Vec2;

// The lists also name methods: AnimatorEvent, CallAllies and ShakeScene. The private shaking_ and
// rest_ are left out, as they matter only during a shake.
COMPONENT(AI_Tag, _aiController, _beh, value)
COMPONENT(AI_DestroyableArmor, _reactionPart, _shakeTime, _shakePower, _particlesOnDestroyArmor,
          _sfxOnDamage, _sfxOnDestroyArmor, _armorHits, _effectWhileArmorActive)
COMPONENT(AI_ShakeScene, _dustTemplate, _dustRange, _dustOffsetLocal, _dustMin, _dustMax,
          _shakePower, _shakeTime, _shakeMaxDistanceSqrt, _damageIgnoreFaction, _damageRange,
          _damagePercent, _pushPower, _sfx_onShake, AnimatorEvent)
COMPONENT(AI_RoarCallAllies, template_roarParticles, offset_roarParticles, callRange, ignoreWalls,
          addBuffAllies, addDebuffEnemies, shakePower, shakeTime, shakeDistance, sfx_roar,
          CallAllies, ShakeScene)
COMPONENT(AI_Sleeping, rangeZone, go_audioSource, defRangeZone)
COMPONENT(AI_Pet)

static void shakeCamerasNear(engine::SceneObject& source, float seconds, float strength,
                             float squaredDistance) {
  // Without a camera controller nothing shakes. The limit is a squared distance: the stomp's
  // default of 25 reaches 5 units, the roar's 30 about 5.5.
  if (CameraController::Instance)
    CameraController::Instance->ShakeAll(seconds, strength, &source, squaredDistance);
}

// --- Armour that breaks ---

void AI_DestroyableArmor::Initialize(Ref<AIController> aiController) {
  AI_Tag::Initialize(aiController);
  if (!IsActive() && _reactionPart) _reactionPart->setActive(false);  // broken before saving
  if (!IsActive() || !_effectWhileArmorActive) return;
  // The field now holds this creature's own copy. Invoke later removes that same copy, so the
  // field must not be replaced in between.
  _effectWhileArmorActive = engine::clone(_effectWhileArmorActive);
  _effectWhileArmorActive->time(0);
  // Not sent, because each game adds the effect itself.
  _aiController->_creature->AddEffect(_effectWhileArmorActive, {.fromNet = true});
}

void AI_DestroyableArmor::Invoke() {
  // Hits on armour that is already broken change nothing, so the breaking effects below happen
  // once.
  if (_armorHits < 1) return;
  // Counted down before rattle(), which recognises the last hit by a count of 0. With 12 hits, the
  // first eleven shake the part and the twelfth hides it and ends the effect.
  --_armorHits;
  if (_reactionPart) rattle();
  if (_armorHits > 0) return;
  show::effect(_particlesOnDestroyArmor, object().position(), 1.5);
  if (!_effectWhileArmorActive) return;
  // Told before the removal, while the creature still has the effect.
  effect_ends::tell(*_aiController->_creature, _effectWhileArmorActive);
  _aiController->_creature->RemoveEffect(_effectWhileArmorActive);
}

void AI_DestroyableArmor::rattle() {
  if (_armorHits == 0) {
    _reactionPart->setActive(false);
    return show::sound(object().position(), _sfxOnDestroyArmor);
  }
  if (_shakeTime > 0 && _shakePower > 0) {
    if (!shaking_) rest_ = _reactionPart->localPosition();  // not in the middle of a shake
    // Two shakes at once would both move the part. The new one also ends at rest_, so stopping the
    // old one halfway leaves no lasting shift.
    stop(shaking_);
    shaking_ = start(shake());
  }
  show::sound(object().position(), _sfxOnDamage);
}

engine::Routine AI_DestroyableArmor::shake() {
  constexpr float step = 0.04f;
  // With the default 0.3 seconds this makes 8 jolts, at 0 to 0.28, and lasts about 0.32. Each is
  // measured from rest_, not from the previous position, so the part cannot drift away.
  for (float passed = 0; passed < _shakeTime; passed += step) {
    _reactionPart->localPosition(rest_ + engine::cosmeticRandom().inDisc() * _shakePower);
    co_await engine::seconds(step);
  }
  _reactionPart->localPosition(rest_);
}

// --- The stomp ---

Vec2 AI_ShakeScene::offset() const { return _dustOffsetLocal.turned(object().angle()); }

// Only this point is scaled. With an offset of 2 forward and a scale of 1.5, the hit area lies 3
// ahead, while dust and push start 2 ahead.
Vec2 AI_ShakeScene::centre() const {
  return Vec2(object().position()) + offset() * object().worldScale().x;
}

void AI_ShakeScene::Invoke() {
  if (!_aiController || !_aiController->object().isActive()) return;
  if (_dustTemplate && _dustRange > 0 && _dustMin > 0) {
    // A maximum below the minimum is raised to it, and equal values skip the random draw, whose
    // range would be empty. The defaults 3 and 5 give 3 or 4 puffs.
    _dustMax = std::max(_dustMax, _dustMin);
    start(raiseDust(_dustMin == _dustMax ? _dustMin : engine::random().range(_dustMin, _dustMax)));
  }
  if (_shakePower > 0 && _shakeTime > 0)
    shakeCamerasNear(object(), _shakeTime, _shakePower, _shakeMaxDistanceSqrt);
  // The default range of 0 makes the stomp mere show. A push without damage, or damage without a
  // push, is possible.
  if (_damageRange > 0 && (_damagePercent > 0 || _pushPower > 0)) {
    auto found = engine::physics::inCircle(centre(), _damageRange, _aiController->targets);
    if (found.size() > 8) found.resize(8);
    for (const Ref<engine::Collider>& thing : found)
      if (thing && thing->object().isActive() && &thing->object() != &object()) hit(*thing);
  }
  show::soundInView(object().position(), _sfx_onShake);
}

// One puff per frame. The position is read anew each time, so the dust follows a creature that
// moves on.
engine::Routine AI_ShakeScene::raiseDust(int puffs) {
  for (; puffs > 0; --puffs) {
    const Vec2 aside = engine::cosmeticRandom().inDisc() * _dustRange;
    show::effect(_dustTemplate, Vec2(object().position()) + offset() + aside, 1.5);
    co_await engine::nextFrame();
  }
}

void AI_ShakeScene::hit(const engine::Collider& thing) {
  const Creature& own = *_aiController->_creature;
  const auto victim = thing.get<Creature>();
  if (victim && (_damageIgnoreFaction || victim->faction != own.faction)) {
    if (_damagePercent > 0)
      victim->SetDamage(own.Damage() * _damagePercent, {.source = _aiController});
    // Comes after the damage, so the victim and its controller are tested again here.
    if (_pushPower > 0 && victim && victim->ctrl)
      victim->ctrl->PushMeFromPoint(Vec2(object().position()) + offset(), _pushPower);
  } else if (const auto container = thing.get<Container>();
             container && _damagePercent > 0 && !harm::isRemote(*_aiController->_creature)) {
    // A container loses 1 whatever the percentage, and only where the creature is not remote.
    container->SetDamage(1, true, false, {});
  }
}

// --- The roar ---

void AI_RoarCallAllies::ShakeScene() {
  shakeCamerasNear(object(), shakeTime, shakePower, shakeDistance);
}

void AI_RoarCallAllies::CallAllies() {
  // The roar can come before Initialize, so it finds the controller on its own object.
  if (!_aiController) Initialize(get<AIController>());
  if (template_roarParticles)
    show::effect(template_roarParticles, object().toWorld().point(offset_roarParticles), 3,
                 template_roarParticles->angle());
  for (const auto& thing :
       engine::physics::inCircle(object().position(), callRange, _aiController->targets)) {
    const auto listener = thing && &thing->object() != &object() ? thing->get<Creature>() : nullptr;
    if (listener && (ignoreWalls || brain::sees(*_aiController, listener->object().position())))
      affect(*listener);
  }
  show::soundInView(object().position(), {sfx_roar});
}

void AI_RoarCallAllies::affect(Creature& listener) {
  // Must stay above the remote check: every game shows the flinch, but effects and targets are
  // given only where the creature is not remote.
  if (listener.ctrl && listener.ctrl->EnsureAnim()) listener.ctrl->anim->trigger("GetDamage");
  if (harm::isRemote(*_aiController->_creature)) return;
  if (listener.faction != _aiController->_creature->faction) {
    listener.AddEffect(addDebuffEnemies);
  } else {
    if (const auto ally = as<AIController>(listener.ctrl)) {
      // Replaces any target the ally had, and is set before the call below so that the ally
      // already has it. Allies without an AIController get just the buff.
      ally->_target = _aiController->_target;
      ally->OnFirstTargetFounded();
    }
    listener.AddEffect(addBuffAllies);
  }
}

// --- Sleep ---

void AI_Sleeping::Initialize(Ref<AIController> aiController) {
  AI_Tag::Initialize(aiController);
  start(sleep());
}

engine::Routine AI_Sleeping::sleep() {
  AIController& ai = *_aiController;
  while (!ai._creature->initialed) co_await engine::nextFrame();
  // Monsters that already had a target would never be woken up.
  if (ai._creature->HP_persent() >= 100 && !ai.firstTarget) {
    // Saved before setAsleep shrinks the zone, as waking restores this value. A wounded creature,
    // or one with a target, skips sleep.
    if (rangeZone) defRangeZone = rangeZone->radius();
    setAsleep(true);
  }
  // A distant shot or a hero's control also wakes it, although it has not looked for a target.
  co_await engine::until([&ai] { return ai.firstTarget || ai._target || ai.friendly; });
  // Also reached by creatures that never slept.
  ai.OnFirstTargetFounded();
}

void AI_Sleeping::Invoke() {
  if (const auto animator = get<engine::Animator>()) animator->trigger("t_awake");
  setAsleep(false);
}

void AI_Sleeping::setAsleep(bool isAsleep) {
  // A zone of radius 6 shrinks to 1 during sleep and returns to 6. Without a zone, isSleeping is
  // still set below.
  if (const auto zone = rangeZone ? rangeZone->EnsureCollider() : nullptr)
    zone->radius(isAsleep ? 1 : defRangeZone);
  if (go_audioSource) go_audioSource->setActive(isAsleep);
  _aiController->_creature->isSleeping = isAsleep;
}
