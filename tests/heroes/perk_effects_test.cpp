#include "perk_effects.h"

#include "game/combat/effects/effect_asset.h"
#include "perk_cards.h"

using enum PerkEffectTypes;

// The last level has all lines.
TEST_F(PerkEffects, areWhatTheirCardsSayAtTheirLastLevel) {
  for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) check(*perk, perk->maxLvl());
}

TEST_F(PerkEffects, helpTheSecondPlayerAsMuch) {
  sitDownSecond();
  for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) check(*perk, perk->maxLvl());
}

// Special drawbacks raise prices or damage taken. The others lower a value.
TEST_F(PerkEffects, drawbacksAreWhatTheirCardsSay) {
  for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) {
    if (perk->penaltyValue.effects.empty()) continue;
    SCOPED_TRACE(perk->name);
    const PerkEffectTypes type = perk->penaltyValue.effects.front();
    const Gauge& gauge = gauges.at(type);
    const auto measure = [&](bool burdened) {
      const auto card = perkCard(perk->type);
      card->skillLvls[0].effects.clear();
      if (!burdened) card->penaltyValue = {};
      newHero(heroFor(card->name));
      hero->AddPassiveSkill(card);
      return gauge.measure();
    };
    const float with = measure(true), without = measure(false);
    const float change =
        gauge.says == Says::PercentMore ? 100 * (with / without - 1) : with - without;
    const auto value = float(perk->penaltyValue.value);
    const bool isBurden = type >= penalties_spheresToCoin && type <= penalties_heavyArmor;
    EXPECT_NEAR(change, isBurden ? std::abs(value) : -value, std::max(gauge.scatter, 0.1f))
        << without << " without, " << with << " with it";
  }
}

TEST_F(PerkEffects, adaptationPreventsBleedingToDeath) {
  newHero("CharacterWarrior");
  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Adaptability, 3));
  hero->getDamageModPersent = 50;
  hero->HP = 2;  // no single hit can kill a healthy hero
  int deaths = 0;
  hero->OnDieEvent.add(hero.get(), [&] { ++deaths; });
  const auto wound = engine::resources::find<Debuff>("eff_d_damageBleeding");
  assets.eff_d_damageBleeding = wound;
  hero->AddEffect(wound);
  EXPECT_LT(hero->HP, 2);
  frames(100);
  EXPECT_EQ(deaths, 0);
}
