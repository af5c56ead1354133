/*
 * Applies the effect of a used item to the hero, plays its sound and takes one piece away, with
 * potions first scaled by the hero's perks.
 */
#include "game/heroes/potions.h"

#include "game/combat/effects/effect_asset.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/item.h"

namespace {

engine::Ref<Buff> effectOfUsing(const SO_ItemUsable& item, const Character& hero) {
  if (!item.effect) return {};
  // Scaling works on a clone, so the item's own effect keeps its values for the next use.
  const auto effect = engine::clone(item.effect);
  if (item.usableType != SO_ItemUsable::UsableTypes::Potion) return effect;
  // A share of 0.2 gives the factor 1.2, so a value of 50 becomes 60; a share of 0 changes
  // nothing.
  const float strength = 1 + shareOf(hero.GetPassiveParam(PerkEffectTypes::params_potionsEffs));
  const float length = 1 + shareOf(hero.GetPassiveParam(PerkEffectTypes::params_potionsDuration));
  effect->value(effect->value() * strength);
  effect->time(effect->time() * length);
  effect->timeReal(effect->timeReal() * length);
  return effect;
}

}  // namespace

void useUp(Character& hero, const engine::Ref<SO_ItemUsable>& item) {
  hero.AddEffect(effectOfUsing(*item, hero));
  show::menuSound(item->useSound);
  carried::giveAway(hero, item, 1);
}
