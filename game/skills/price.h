#pragma once

#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/skills/forward.h"

// What one use costs, in stamina or mana.
struct SkillSTPrice {
  float defaultPriceModifier = 1;  // times the price of the caster's plain attack
  float additionalPrice = 0;

  // source: none for previews
  float GetPrice(engine::Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const;
  bool CheckST(engine::Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const;
  float UseST(engine::Ref<Controller> source, const SkillLvl& skillLvl,
              int lvl) const;  // what was paid
  // An overcharged wizard does when he casts with little mana left.
  static void GatherCharge(engine::Ref<Controller> source);
  static float ModifierPrice(engine::Ref<Controller> source, c::DamageTypes damageType);
};
