#pragma once

#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/skills/forward.h"

// The price of one use, in stamina or mana.
struct SkillSTPrice {
  float defaultPriceModifier = 1;  // multiplied with the price of the caster's usual attack
  float additionalPrice = 0;

  // `source` is null for previews.
  float GetPrice(engine::Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const;
  bool CheckST(engine::Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const;
  float UseST(engine::Ref<Controller> source, const SkillLvl& skillLvl,
              int lvl) const;  // what was paid
  // With a certain perk, wizards gain overload by casting with little mana left.
  static void GatherCharge(engine::Ref<Controller> source);
  static float ModifierPrice(engine::Ref<Controller> source, c::DamageTypes damageType);
};
