#pragma once

#include <string>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/combat/kinds.h"
#include "game/heroes/kinds.h"

// Makes an effect line work in a circle around the hero.
struct AuraSettings {
  float radius = 3;
  engine::Ref<Buff> auraBuff;  // one of the two is enough
  engine::Ref<Debuff> auraDebuff;
  bool filterByType = false;  // false: all allies, whatever targetTypes says
  AuraTargetType targetTypes = AuraTargetType::AllAllies;
  AuraActivationCondition activationCondition = AuraActivationCondition::Always;
  bool excludeSource = false;

  bool IsValid() const { return auraBuff || auraDebuff; }
  bool AffectsEnemies() const { return int(targetTypes) & int(AuraTargetType::Enemies); }
  bool AffectsAllies() const { return int(targetTypes) & int(AuraTargetType::AllAllies); }
};

// One line of a perk: what it adds to one of the hero's parameters.
struct PassiveSkillEffect {
  using EffectTypes = PerkEffectTypes;

  EffectTypes type = EffectTypes::stats_END;
  int value = 0;
  engine::Ref<engine::SceneObject>
      customGO;                  // template that whoever uses the parameter asks the perk set for
  engine::LocalText customTerm;  // empty: the standard text of the parameter
  bool hideEffect = false;       // counts, but is not shown
  bool tenths = false;           // value counts tenths
  AuraSettings auraSettings;

  bool IsAura() const { return auraSettings.IsValid(); }

  // The arrow points up or down from the value of the level before.
  std::string GetString(int prevValue, bool showArrows) const;
  std::string GetString(int prevValue, bool showArrows, int prevTenths) const;
};
