/*
 * Spawns and removes the visual effects of one hero's perks. The event methods pick effects by
 * their trigger and pass them to TriggerEffect, which finds an anchor, spawns the prefab there and
 * records it in activeEffects under the perk's type and the effect's address. Because of that
 * address, the effect records must not move in memory while they are shown. perkReadyStates links
 * the events: OnPerkReady sets the flag, and OnPerkUsed acts only while it is set and then clears
 * it.
 */
#include "game/heroes/perks/perk_visuals.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/scenery/frame_anim.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_looks.h"

RECORD(PassiveVisualEffect, effectPrefab, target, trigger, scope, looped, duration, requiredLevel,
       offset, isLocalOffset, inheritRotation, additionalRotation, camShakePower, camShakeDuration,
       sfx_onActivate)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Trigger = VisualEffectTrigger;

namespace {

Ref<SceneObject> objectOf(const Ref<engine::Sprite>& sprite) {
  return sprite ? &sprite->object() : nullptr;
}

Ref<SceneObject> showAt(const PassiveVisualEffect& effect, const Ref<SceneObject>& anchor) {
  const bool follows = effect.scope == VisualEffectScope::Local;
  // With an anchor at 90 degrees and an additional 45, the result is 135 if rotation is inherited
  // and 45 if not.
  const float angle = (effect.inheritRotation ? anchor->angle() : 0) + effect.additionalRotation;
  // Only a local effect gets the anchor as its parent. It is spawned on the anchor itself and
  // moved by the offset afterwards, either along the anchor's own axes or along those of the
  // world.
  const Ref<SceneObject> shown = engine::spawn(
      effect.effectPrefab, engine::Place{anchor->position(), angle}, follows ? anchor : nullptr);
  // A global effect has no parent, but its offset is still relative to the anchor.
  if (shown)
    shown->position(effect.isLocalOffset ? anchor->pointToWorld(effect.offset)
                                         : Vec2(anchor->position()) + effect.offset);
  return shown;
}

}  // namespace

PassiveVisualEffectManager::PassiveVisualEffectManager(Ref<Character> character)
    : character(character) {}

// --- Showing ---

void PassiveVisualEffectManager::TriggerEffect(PassiveSkillTypes skillType,
                                               const PassiveVisualEffect* effect) {
  const Ref<PassiveSkill> perk = character->PassiveSkills().GetSkill(skillType);
  const bool isTold = effect && !character->NetConfirm();  // by the hero's own game
  // Effects toggled without a perk pass only through isTold.
  if (!perk && !isTold) return;
  // perk is set here, since isTold requires an effect.
  if (!effect) {
    for (const PassiveVisualEffect& each : perk->visualEffects)
      if (each.trigger == Trigger::OnManual) TriggerEffect(skillType, &each);
    return;
  }
  const Key key{skillType, effect};
  // A running loop is left alone, while any other effect starts again from the beginning,
  // replacing its earlier copy.
  if (effect->looped && isActive(key)) return;
  remove(key);
  const Ref<SceneObject> anchor = GetTargetTransform(effect->target);
  // Without an anchor or a prefab there is no sound or camera shake either.
  if (!anchor || !effect->effectPrefab) return;
  // The entry is made even if spawning fails, so a key in the map does not prove that something is
  // shown; isActive() also tests the reference.
  const Ref<SceneObject> shown = activeEffects[key] = showAt(*effect, anchor);
  if (!shown) return;
  perk_looks::tell(*character, skillType, *effect);
  // Looped effects and those with a duration of 0 or less get no timer and stay until remove() is
  // called.
  if (!effect->looped && effect->duration > 0)
    engine::destroy(shown, effect->duration);
  else if (const auto frames = shown->get<SimpleSpriteAnimator>())
    frames->RegisterCharacter(character);

  if (effect->camShakePower > 0 && CameraController::Instance)
    CameraController::Instance->Shake(character->playerID(), effect->camShakeDuration,
                                      effect->camShakePower);
  show::sound(character->object().position(), effect->sfx_onActivate);
}

Ref<SceneObject> PassiveVisualEffectManager::GetTargetTransform(VisualEffectTarget target) {
  switch (target) {
    case VisualEffectTarget::Weapon:
      return objectOf(character->RightHandSprite);
    case VisualEffectTarget::ActiveHand:
    case VisualEffectTarget::SecondaryHand:
      return GetActiveHandTransform(target == VisualEffectTarget::SecondaryHand);
    case VisualEffectTarget::HitPoint:
      EnsureHitPointObject();
      // SetHitPoint sets only the position, so the angle is taken from the hero each time, for
      // effects that inherit rotation.
      if (hitPointObject) hitPointObject->angle(character->object().angle());
      return hitPointObject;
    case VisualEffectTarget::MercenariesAndPets:
      return {};  // shown by the companions themselves
    // Projectile and Summons also end up here and use the hero as their anchor.
    default:
      return &character->object();
  }
}

// Returns the hand that is in front; altHand: the left one.
Ref<SceneObject> PassiveVisualEffectManager::GetActiveHandTransform(bool altHand) const {
  const auto left = objectOf(character->LeftHandSprite),
             right = objectOf(character->RightHandSprite);
  // The left hand is returned for altHand even if it is missing; otherwise the one hand that
  // exists is used.
  if (altHand || !left || !right) return altHand || left ? left : right;
  const Vec2 apart = Vec2(right->position()) - Vec2(left->position());
  // Positive if the right hand lies further along the hero's view. With left at (0, 0) and right
  // at (1, 0), facing (1, 0) gives 1 and the right hand, facing (-1, 0) gives -1 and the left.
  return dot(apart, character->object().forward()) > 0 ? right : left;
}

// Created when first needed on a floor, and destroyed with it.
void PassiveVisualEffectManager::EnsureHitPointObject() {
  if (hitPointObject) return;
  hitPointObject = engine::createObject("HitPoint");
  if (hitPointObject) hitPointObject->position(character->object().position());
}

// Call this before triggering an effect on HitPoint, which otherwise appears where the object was
// last placed, or at the hero if it is new.
void PassiveVisualEffectManager::SetHitPoint(Vec2 hitPoint) {
  lastHitPoint = hitPoint;
  EnsureHitPointObject();
  if (hitPointObject) hitPointObject->position(hitPoint);
}

// --- Events of a perk ---

void PassiveVisualEffectManager::OnPerkReady(PassiveSkillTypes skillType) {
  const Ref<PassiveSkill> perk = character->PassiveSkills().GetSkill(skillType);
  // exchange() sets the flag and returns the old one, so repeated calls do nothing until the perk
  // is used. The perk is tested first, so that one not held is never marked ready.
  if (!perk || std::exchange(perkReadyStates[skillType], true)) return;
  for (const PassiveVisualEffect& effect : perk->visualEffects)
    if (effect.trigger == Trigger::OnPerkReady && effect.requiredLevel <= perk->lvl() &&
        !isActive({skillType, &effect}))
      TriggerEffect(skillType, &effect);
}

void PassiveVisualEffectManager::OnPerkUsed(PassiveSkillTypes skillType) {
  const Ref<PassiveSkill> perk = character->PassiveSkills().GetSkill(skillType);
  const auto ready = perkReadyStates.find(skillType);
  if (!perk || ready == perkReadyStates.end() || !ready->second) return;
  // Removes everything listed under this perk, so it has to come before the effects of use are
  // triggered.
  RemoveAllEffectsForSkill(skillType);
  perk->TriggerVisualEffect(Trigger::OnPerkUsed, *character);
  ready->second = false;
}

void PassiveVisualEffectManager::OnGetHit(PassiveSkillTypes skillType) {
  const Ref<PassiveSkill> perk = character->PassiveSkills().GetSkill(skillType);
  // Asks only whether there is an entry, not whether it is true, so hits still show after the perk
  // was used.
  if (!perk || !perkReadyStates.contains(skillType)) return;
  for (const PassiveVisualEffect& effect : perk->visualEffects)
    if (effect.trigger == Trigger::OnHit) TriggerEffect(skillType, &effect);
}

// --- Lasting effects ---

void PassiveVisualEffectManager::ToggleEffect(PassiveSkillTypes skillType, bool enable) {
  // An unknown perk starts as disabled, so disabling it does nothing.
  if (std::exchange(effectStates[skillType], enable) == enable) return;
  if (enable) return TriggerEffect(skillType);
  RemoveAllEffectsForSkill(skillType);
  // OnPerkUsed ignores perks that are not ready, so the flag is set to let the effects of use play
  // as the ending.
  perkReadyStates[skillType] = true;
  OnPerkUsed(skillType);
}

// The effect is recognised by its address, so disabling needs the same object that was enabled; an
// equal copy would not be found.
void PassiveVisualEffectManager::ToggleEffect(const PassiveVisualEffect& effect, bool enable) {
  if (!enable)
    remove({PassiveSkillTypes::_Null, &effect});
  else if (!IsEffectActive(effect))
    TriggerEffect(PassiveSkillTypes::_Null, &effect);
}

bool PassiveVisualEffectManager::IsEffectActive(const PassiveVisualEffect& effect) const {
  return isActive({PassiveSkillTypes::_Null, &effect});
}

void PassiveVisualEffectManager::RemoveAllEffectsForSkill(PassiveSkillTypes skillType) {
  bool wasShown = false;
  // Loops over a copy, because remove() takes entries out of activeEffects and would invalidate
  // the iterator.
  for (const auto& [key, shown] : std::map(activeEffects)) {
    if (key.first != skillType) continue;
    // Must be asked before the removal, after which it would be false.
    wasShown |= isActive(key);
    remove(key);
  }
  if (wasShown) perk_looks::tellEnd(*character, skillType);
}

bool PassiveVisualEffectManager::isActive(const Key& key) const {
  const auto shown = activeEffects.find(key);
  return shown != activeEffects.end() && shown->second;
}

void PassiveVisualEffectManager::remove(const Key& key) {
  // extract() takes the entry out and hands over its object; for an unknown key it returns an
  // empty node and nothing happens.
  if (const auto shown = activeEffects.extract(key); shown && shown.mapped())
    engine::destroy(shown.mapped());
}
