#include <set>

#include "game/combat/effects/effect_asset.h"
#include "perk_cards.h"
#include "perk_gauges.h"

namespace {

using engine::Ref;
using enum PerkEffectTypes;

// What these lines change is not in the game yet.
const std::set<PerkEffectTypes> withoutGauge = {comp_mersenary_priceModReduce};

const char* heroFor(const std::string& perk) {
  constexpr std::pair<const char*, const char*> heroes[] = {{"Archer", "CharacterArcher"},
                                                            {"Hunter", "CharacterHunter"},
                                                            {"Berserk", "CharacterBerserker"},
                                                            {"Wizard", "CharacterWizard"},
                                                            {"Necr", "CharacterNecromancer"}};
  for (const auto& [name, hero] : heroes)
    if (perk.starts_with(name)) return hero;
  return "CharacterWarrior";
}

// The one in yellow. A hidden line goes without saying.
float promiseOf(const PassiveSkillEffect& line) {
  if (line.hideEffect) return float(line.value);
  const std::string text = line.GetString(0, false), yellow = "<color=yellow>";
  const auto start = text.find(yellow);
  return start == text.npos ? 0 : std::stof(text.substr(start + yellow.size()));
}

}  // namespace

class PerkEffects : public PerkGauges {
 protected:
  // With the first lines of a level only.
  float measure(const Gauge& gauge, PassiveSkillTypes type, int lvl, std::size_t lines) {
    const auto card = perkCard(type, lvl);
    card->skillLvls[std::size_t(lvl)].effects.resize(lines);
    card->penaltyValue = {};
    newHero(gauge.who ? gauge.who : heroFor(card->name));
    hero->AddPassiveSkill(card);
    return gauge.measure();
  }

  void check(const PassiveSkill& perk, int lvl, std::size_t index) {
    const PassiveSkillEffect& line = perk.skillLvls[std::size_t(lvl)].effects[index];
    if (withoutGauge.contains(line.type)) return;
    SCOPED_TRACE(engine::enumName(line.type) + " at level " + std::to_string(lvl + 1));
    const Gauge& gauge = gauges.at(line.type);
    const float with = measure(gauge, perk.type, lvl, index + 1);
    const float without = gauge.says == Says::Itself ? 0 : measure(gauge, perk.type, lvl, index);
    const float promised = promiseOf(line);
    expect(gauge.says, without, with, promised,
           gauge.scatter > 0 ? gauge.scatter + promised / 12 : 0.1f);
  }
};

TEST_F(PerkEffects, areWhatTheirCardsSay) {
  for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) {
    for (const int lvl : {0, perk->maxLvl()})
      for (std::size_t line = 0; line < perk->skillLvls[std::size_t(lvl)].effects.size(); ++line)
        EXPECT_NO_THROW(check(*perk, lvl, line)) << perk->name << ", line " << line + 1;
  }
}

// Those of their own kinds make things dearer and hits worse; the others take a number away.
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

TEST_F(PerkEffects, whoAdaptsNeverBleedsToDeath) {
  newHero("CharacterWarrior");
  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Adaptability, 3));
  hero->getDamageModPersent = 50;
  hero->HP = 2;  // no blow takes all of it from a healthy one
  int deaths = 0;
  hero->OnDieEvent.add(hero.get(), [&] { ++deaths; });
  const auto wound = engine::resources::find<Debuff>("eff_d_damageBleeding");
  assets.eff_d_damageBleeding = wound;
  hero->AddEffect(wound);
  EXPECT_LT(hero->HP, 2);
  frames(100);
  EXPECT_EQ(deaths, 0);
}
