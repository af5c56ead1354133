#pragma once

#include <vector>

#include "game/combat/forward.h"
#include "game/dungeon/usables/altars.h"

// Heals whoever uses it. A negative timeUseOffset: only once.
class UO_HealMe : public Altar {
 public:
  float healPersent = 0;  // share of the whole health
  float healValue = 0;    // and so much more
  std::vector<DebuffTypes> removeEffects_OnUse;
  std::vector<engine::Ref<Buff>> randomEffects_buff;  // one of both lists comes on top
  std::vector<engine::Ref<Debuff>> randomEffects_debuff;
  float randomEffectsChance = 0;  // 0 to 1

  float restLeft() const override;
  bool refuses() override;  // while nobody needs it
  void OnUse() override;
  void DisableIUO() override;
  void HealCreature(engine::Ref<Creature> creature);
};

// Whoever lies down first gets well in it, slowly.
class UO_SleepingBag : public IUO {
 public:
  engine::Ref<Character> _sleepingCharacter;

  bool Condition(engine::Ref<Creature> hero) override;
  void OnStay() override;
  void OnExit() override { _sleepingCharacter = {}; }
  void OnUse() override;

 private:
  int steps_ = 0;
};
