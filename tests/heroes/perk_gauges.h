#pragma once

#include <functional>
#include <map>

#include "game/heroes/kinds.h"
#include "tests/input/duel.h"

// Measures in a fight what the lines of perks promise, in the units of their texts.
class PerkGauges : public Duel {
 protected:
  // What the number on the card is, between a measure without the line and one with it.
  enum class Says { Plus, PercentMore, PercentLess, Times, Itself, OnlyThatItRises };
  struct Gauge {
    Says says;
    std::function<float()> measure;
    float scatter = 0;  // how far luck may move it, beside a twelfth of the number
  };

  engine::Ref<PlayerController> player;
  engine::Ref<Character> hero;
  std::map<PerkEffectTypes, Gauge> gauges;

  PerkGauges();
  void newHero(const char* name);  // alone on the field

 private:
  void clear();
  void addAttackGauges();
  void addDefenceGauges();
  void addManaAndSpeedGauges();
  void addRewardGauges();
  void addChestGauges();
  void addWarriorGauges();
  void addArcherGauges();
  void addHunterGauges();
  void addBerserkerGauges();
  void addKindGauges();
  void addStrengthGauges();
  void addRecoveryGauges();
  void addDrawbackGauges();

  Mob& foe(MobClassess kind = MobClassess::OTHER, engine::Vec2 at = {0.9f, 0});
  Mob& companion(MobClassess kind);
  float dealt(Mob& victim, const DamageStruct& damage, float critical = -100);
  float taken(const DamageStruct& damage);
  float struck(Mob& victim, const DamageStruct& damage);
  float manaAfter(int steps);
  float walked(bool sprinting);
  void kill(Mob& victim);
  void levelUp();
  void wear(const char* armour);
  void raiseShield();
  engine::OnExit<std::function<void()>> underAura();
  void shoot(int arrows);
  engine::Ref<IEffect> drink();
  engine::Ref<IEffect> ailment();

  std::vector<engine::Ref<engine::SceneObject>> others_;
};
