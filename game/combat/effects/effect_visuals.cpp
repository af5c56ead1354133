// Objects attached to a creature while an effect lasts.
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/visuals.h"
#include "game/combat/effects/effect_asset.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"

using engine::Ref;
using engine::SceneObject;

namespace {

// Places the particles along the blade.
void placeOnWeapon(const Character& hero, SceneObject& visual) {
  // Without a weapon, offset and angle go back to zero, so the placement for an earlier weapon
  // does not linger.
  const auto& weapon = hero.Weapon;
  visual.localPosition(weapon ? weapon->childEffect_offset : engine::Vec2{});
  visual.localAngle(weapon ? weapon->childEffect_rotation : 0);
  const auto sparks = visual.getInChildren<engine::Particles>();
  // A size of 0 means that the particles keep their own radius and rate.
  if (!sparks || !weapon || weapon->childEffect_size == 0) return;
  sparks->radius = weapon->childEffect_size;
  // The rate grows in step with the radius: a size of 2 gives 170.
  sparks->rate = weapon->childEffect_size * 85;
}

}  // namespace

// An effect without an object changes nothing here, not even an object already shown for its kind.
void Creature::ActivateEffectVisuals(Ref<IEffect> effect) {
  if (!effect->OnUseGo()) return;
  // The maps hold one object per kind, so the previous one must go before its entry is
  // overwritten; afterwards it could no longer be found through the map.
  DeactivateEffectVisuals(effect);
  const auto buff = engine::as<Buff>(effect);
  const auto* hero = dynamic_cast<const Character*>(this);
  const bool onWeapon = buff && buff->applyChildToWeapon() && hero && hero->RightHandSprite;
  const auto visual = engine::spawn(
      effect->OnUseGo(), onWeapon ? Ref(&hero->RightHandSprite->object()) : Ref(&object()));
  if (!visual) return;
  if (onWeapon) placeOnWeapon(*hero, *visual);
  if (buff)
    activeEffectsGo_Buffs[buff->buffType] = visual;
  else
    activeEffectsGo_Debuffs[engine::as<Debuff>(effect)->debuffType] = visual;
  // This does not erase the map entry, which stays until the kind is deactivated or shown again.
  // With a time of 0 or less, no end is scheduled at all.
  if (effect->timeReal() > 0) engine::destroy(visual, effect->timeReal());
}

void Creature::ResetWeaponEffectVisual() {
  const auto* hero = dynamic_cast<const Character*>(this);
  // Looks the kind up with find, since operator[] would add an empty entry for heroes who have no
  // such effect.
  const auto shown = activeEffectsGo_Buffs.find(BuffTypes::damageMod_Elemental);
  if (hero && shown != activeEffectsGo_Buffs.end() && shown->second)
    placeOnWeapon(*hero, *shown->second);
}

// Whatever is not a Buff is taken for a Debuff and used without a check, so callers must pass one
// of the two, not null.
void Creature::DeactivateEffectVisuals(Ref<IEffect> effect) {
  if (const auto buff = engine::as<Buff>(effect))
    DeactivateEffectVisuals(buff->buffType);
  else
    DeactivateEffectVisuals(engine::as<Debuff>(effect)->debuffType);
}

void Creature::DeactivateEffectVisuals(BuffTypes type) {
  removeVisual(activeEffectsGo_Buffs, type);
}

void Creature::DeactivateEffectVisuals(DebuffTypes type) {
  removeVisual(activeEffectsGo_Debuffs, type);
}
