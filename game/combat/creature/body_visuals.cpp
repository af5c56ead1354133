// Creature: temporary states of its body, footsteps, and visuals of equipment and perks.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/figure.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/visuals.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- Temporary states ---

engine::Routine Creature::ImmortalCoroutine() {
  // If the flag is already set, whoever set it also ends it. Going on would let this run clear it
  // too early, so a second call within the second does not prolong the protection.
  if (Immortal) co_return;
  Immortal = true;
  // The guard clears the flag at the end of the wait, and also if the routine is destroyed while
  // it waits.
  const engine::OnExit over([this] { Immortal = false; });
  co_await engine::seconds(1);
}

// Shakes the body, less and less. Also while the game is paused.
engine::Routine Creature::ShakeCoroutine(float duration, float magnitude) {
  const auto body = heroSpriteTransform();
  if (!body) co_return;
  const auto figure = get<engine::Figure>();  // a figure positions its parts itself
  const engine::Vec3 rest = body->localPosition();
  // Offsets count from the rest position captured at the start, not from the current one, so they
  // never add up to a drift.
  const auto move = [=](Vec2 by) {
    if (figure)
      figure->shake = by;
    else
      body->localPosition(rest + engine::Vec3(by));
  };
  // A zero offset puts the body back however the routine ends. The body is checked again because
  // it may have gone during the shaking.
  const engine::OnExit over([&] {
    if (body) move({});
  });
  // With duration 0.5 and magnitude 0.2, the factor at 0.25 s is 1 - 0.25 / 0.5 = 0.5, so each
  // axis stays within 0.1 of rest. A duration of 0 skips the loop and so the division.
  for (float elapsed = 0; elapsed < duration; elapsed += engine::time::unscaledDelta()) {
    engine::Random& random = engine::cosmeticRandom();
    move(Vec2{random.range(-1.f, 1.f), random.range(-1.f, 1.f)} * magnitude *
         (1 - elapsed / duration));
    co_await engine::frameEnd();
  }
}

engine::Routine Creature::AnimatorReset() {
  co_await engine::seconds(1);
  // The controller is looked at only after the wait, since it may have changed or gone by then.
  if (ctrl && ctrl->anim) ctrl->anim->rebind();
}

// --- Footsteps ---

namespace {

// Takes its arguments by value because it outlives the call that starts it. When the time is up
// the list is left empty.
engine::Routine leaveTracks(Ref<Creature> creature, std::vector<Ref<SceneObject>> tracks,
                            float time) {
  creature->StepsParticles = tracks;
  co_await engine::seconds(time);
  creature->StepsParticles.clear();
}

}  // namespace

// The earlier routine must be stopped first, or its clear() would cut the new tracks short: with 5
// s started at 0 and again at 3, they would vanish at 5 instead of 8.
void Creature::TempChangeFootsteps(std::vector<Ref<SceneObject>> newFootsteps, float time) {
  TempChangeFootstepsStop();
  _tempChangeFootstepsCoroutine = start(leaveTracks(this, std::move(newFootsteps), time));
}

void Creature::TempChangeFootstepsStop() { stop(_tempChangeFootstepsCoroutine); }

// --- Visuals of equipment and perks ---

namespace {

using Visuals = std::map<ArmorEffect, Ref<SceneObject>>;

// Keeps a visual that is already shown, whatever the model, so repeated calls do not stack copies.
// The lookup inserts an empty entry, which is erased again if nothing could be spawned.
void ensureVisual(Creature& creature, Visuals& visuals, ArmorEffect kind,
                  const Ref<SceneObject>& model) {
  Ref<SceneObject>& shown = visuals[kind];
  if (!shown && model) shown = engine::spawn(model, Ref(&creature.object()));
  if (!shown) visuals.erase(kind);
}

void clear(Visuals& visuals) {
  // The map is emptied before the objects are destroyed, so it never holds references to them
  // afterwards.
  for (const auto& [kind, shown] : std::exchange(visuals, {}))
    if (shown) engine::destroy(shown);
}

bool showsPerks(const Creature& creature) {
  using Kinds = MobPet::companionTypes;
  const auto* companion = dynamic_cast<const MobPet*>(&creature);
  return companion && (companion->companionType == Kinds::constantPet ||
                       companion->companionType == Kinds::mercenary);
}

}  // namespace

void Creature::EnsurePlayerEquipmentVisual(ArmorEffect effectType,
                                           Ref<SceneObject> effectTemplate) {
  ensureVisual(*this, activePlayerEquipVisuals, effectType, effectTemplate);
}

void Creature::RemovePlayerEquipmentVisual(ArmorEffect effectType) {
  removeVisual(activePlayerEquipVisuals, effectType);
}

void Creature::ClearPlayerEquipmentVisuals() { clear(activePlayerEquipVisuals); }

// Uses a map of its own, so one effect type can be shown for player and companion equipment at the
// same time.
void Creature::EnsureCompanionEquipmentVisual(ArmorEffect effectType,
                                              Ref<SceneObject> effectTemplate) {
  ensureVisual(*this, activeCompanionEquipVisuals, effectType, effectTemplate);
}

void Creature::RemoveCompanionEquipmentVisual(ArmorEffect effectType) {
  removeVisual(activeCompanionEquipVisuals, effectType);
}

void Creature::ClearCompanionEquipmentVisuals() { clear(activeCompanionEquipVisuals); }

void Creature::AddPerkVisualEffect(PassiveSkillTypes perkType, int skillLvl,
                                   const std::vector<PassiveVisualEffect>& visualEffects) {
  auto& shown = activePerkVisualEffects[perkType];
  // The perk's old visuals go first, even if the creature shows none now, so a call replaces them
  // rather than adding to them.
  for (const auto& old : std::exchange(shown, {}))
    if (old) engine::destroy(old);
  if (!showsPerks(*this)) return;
  const engine::Place place{object().position(), object().angle()};
  for (const PassiveVisualEffect& effect : visualEffects) {
    // Every effect up to the skill level is shown, not just the highest: at level 2, those
    // requiring 1 and 2 appear and one requiring 3 is skipped.
    if (effect.target != VisualEffectTarget::MercenariesAndPets ||
        effect.requiredLevel > skillLvl || !effect.effectPrefab)
      continue;
    if (const auto copy = engine::spawn(effect.effectPrefab, place, Ref(&object()))) {
      copy->setActive(true);
      shown.push_back(copy);
    }
  }
}
