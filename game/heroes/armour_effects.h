#pragma once

#include <array>

#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// The worn items that can have such effects; empty references for free slots.
inline std::array<engine::Ref<SO_ItemEquip>, 3> armourOf(const Character& hero) {
  return {hero.Body, hero.Head, hero.Shield};
}

// Calls a function with each effect of this kind on a body armour, helmet or shield.
void forEffects(const engine::Ref<SO_ItemEquip>& item, ArmorEffect kind, auto toDo) {
  const auto look = [&](const auto& armour) {
    if (!armour) return;
    for (const auto& effect : armour->effects)
      if (effect && effect->effect == kind) toDo(effect);
  };
  look(engine::as<SO_ItemBody>(item));
  look(engine::as<SO_ItemHead>(item));
  look(engine::as<SO_ItemShield>(item));
}

// Adds up the values of all effects of this kind, each according to its level on the item.
inline int sumOfEffects(const engine::Ref<SO_ItemEquip>& item, ArmorEffect kind) {
  int sum = 0;
  forEffects(item, kind, [&](const auto& effect) {
    int level = 0;
    item->TryGetEffectLevel(effect, level);
    if (level < std::ssize(effect->customLvlValues))
      sum += effect->customLvlValues[static_cast<std::size_t>(level)];
  });
  return sum;
}
