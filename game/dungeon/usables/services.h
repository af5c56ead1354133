#pragma once

#include <vector>

#include "game/combat/forward.h"
#include "game/dungeon/usables/altars.h"

// Heals heroes who use it. If timeUseOffset is negative, it only works once.
class UO_HealMe : public Altar {
 public:
  float healPersent = 0;  // share of the maximum health
  float healValue = 0;    // health, added to that share
  std::vector<DebuffTypes> removeEffects_OnUse;
  std::vector<engine::Ref<Buff>> randomEffects_buff;  // may add one effect from either list
  std::vector<engine::Ref<Debuff>> randomEffects_debuff;
  float randomEffectsChance = 0;  // 0 to 1

  float cooldownLeft() const override;
  bool showRefusal() override;  // if nobody needs healing
  void OnUse() override;
  void DisableIUO() override;
  void HealCreature(engine::Ref<Creature> creature);
};

// Slowly heals the hero who lies in it.
class UO_SleepingBag : public IUO {
 public:
  engine::Ref<Character> _sleepingCharacter;

  bool Condition(engine::Ref<Creature> hero) override;
  void OnStay() override;
  void StayWithoutTarget() override { OnStay(); }  // another hero may have passed by
  void OnUse() override;

 private:
  int steps_ = 0;
};
