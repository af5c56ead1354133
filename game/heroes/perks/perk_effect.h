#pragma once

#include <string>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/combat/kinds.h"
#include "game/heroes/kinds.h"

// Applies an effect to creatures around the hero.
struct AuraSettings {
  float radius = 3;
  engine::Ref<Buff> auraBuff;  // at least one of the two is needed
  engine::Ref<Debuff> auraDebuff;
  bool filterByType = false;  // false: all allies, regardless of targetTypes
  AuraTargetType targetTypes = AuraTargetType::AllAllies;
  AuraActivationCondition activationCondition = AuraActivationCondition::Always;
  bool excludeSource = false;

  bool IsValid() const { return auraBuff || auraDebuff; }
  bool AffectsEnemies() const { return int(targetTypes) & int(AuraTargetType::Enemies); }
  bool AffectsAllies() const { return int(targetTypes) & int(AuraTargetType::AllAllies); }
};

// A change to one of the hero's parameters by a perk.
struct PassiveSkillEffect {
  using EffectTypes = PerkEffectTypes;

  EffectTypes type = EffectTypes::stats_END;
  int value = 0;
  engine::Ref<engine::SceneObject>
      customGO;  // template for code that uses the parameter; see CharacterPassiveSkills
  engine::LocalText customTerm;  // empty: the default text
  bool hideEffect = false;       // has an effect, but is not shown
  bool tenths = false;           // `value` is in tenths
  AuraSettings auraSettings;

  bool IsAura() const { return auraSettings.IsValid(); }

  // The arrow shows whether the value is higher or lower than at the previous level.
  std::string GetString(int prevValue, bool showArrows) const;
  std::string GetString(int prevValue, bool showArrows, int prevTenths) const;
};
