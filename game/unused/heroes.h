#pragma once

#include "engine/animation/animator.h"
#include "game/heroes/kinds.h"
#include "game/items/forward.h"

// A dash is in roll.cpp.
class DashEffects : public engine::StateBehaviour {};

// MovementSlowdown keeps off other attacks.
class DisableSkills : public engine::StateBehaviour {};

// CharacterPassiveSkills sums up what perks give.
struct PerkParam {
  PerkEffectTypes type{};
  int value = 0;
};

// The forge copies effects by CraftingForgeUI::CopyEffectsLvls.
struct SO_ItemEquipExtensions {
  static void CopyEffects(engine::Ref<SO_ItemEquip> item,
                          engine::Ref<SO_ItemEquip> effectsItem);  // appends them to item
};
