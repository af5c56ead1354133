#pragma once

#include <functional>
#include <map>

#include "bout.h"
#include "game/heroes/kinds.h"

// Tests in fights whether perks do what their lines promise, in the units of their texts.
class PerkGauges : public Bout {
 protected:
  struct Gauge {
    Says says;
    std::function<float()> measure;
    float scatter = 0;  // tolerance for random results, in addition to a twelfth of the number
    const char* who = nullptr;  // the hero to test with; null: any who can have the perk
  };

  std::map<PerkEffectTypes, Gauge> gauges;

  PerkGauges();

 private:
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
  void addWizardGauges();
  void addNecromancerGauges();

  Mob& companion(MobClassess kind);
  float dealt(Mob& victim, const DamageStruct& damage, float critical = -100);
  float taken(const DamageStruct& damage);
  float struckBare(Mob& victim);  // the hero's own damage, without the weapon's
  float manaAfter(int steps);
  float walked(bool sprinting);
  void kill(Mob& victim);
  void levelUp();
  void wear(const char* armour);
  void raiseShield();
  engine::OnExit<std::function<void()>> underAura();
  void roll(engine::Vec2 direction);
  engine::Ref<ArrowController> shoot(SkillType slot = SkillType::SpeedAttack);
  engine::Ref<IEffect> potion();
  engine::Ref<IEffect> ailment();
  std::function<float()> forAll(float (*measure)());
};
