#include "game/heroes/potions.h"

#include "game/combat/effects/effect_asset.h"
#include "game/foundation/percent.h"
#include "game/heroes/character.h"
#include "game/items/item.h"

engine::Ref<Buff> effectOfUsing(const SO_ItemUsable& item, const Character& hero) {
  if (!item.effect) return {};
  const auto effect = engine::clone(item.effect);
  if (item.usableType != SO_ItemUsable::UsableTypes::Potion) return effect;
  const float strength = 1 + shareOf(hero.GetPassiveParam(PerkEffectTypes::params_potionsEffs));
  const float length = 1 + shareOf(hero.GetPassiveParam(PerkEffectTypes::params_potionsDuration));
  effect->value(effect->value() * strength);
  effect->time(effect->time() * length);
  effect->timeReal(effect->timeReal() * length);
  return effect;
}
