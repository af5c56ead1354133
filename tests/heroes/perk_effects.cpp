#include "perk_effects.h"

#include <set>

#include "perk_cards.h"

namespace {

using enum PerkEffectTypes;

const std::set<PerkEffectTypes> withoutGauge = {
    comp_mersenary_priceModReduce,  // not used in the game yet
};

// Returns the yellow number of a line; for hidden lines, their value.
float promiseOf(const PassiveSkillEffect& line) {
  if (line.hideEffect) return float(line.value);
  const std::string text = line.GetString(0, false), yellow = "<color=yellow>";
  const auto start = text.find(yellow);
  return start == text.npos ? 0 : std::stof(text.substr(start + yellow.size()));
}

}  // namespace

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

// Measures with only the first lines of the level.
float PerkEffects::measure(const Gauge& gauge, const PassiveSkill& perk, int lvl,
                           std::size_t lines) {
  const auto card = perkCard(perk.type, lvl);
  card->skillLvls[std::size_t(lvl)].effects.resize(lines);
  card->penaltyValue = {};
  newHero(gauge.who ? gauge.who : heroFor(card->name));
  hero->AddPassiveSkill(card);
  return gauge.measure();
}

void PerkEffects::check(const PassiveSkill& perk, int lvl, std::size_t index) {
  const PassiveSkillEffect& line = perk.skillLvls[std::size_t(lvl)].effects[index];
  if (withoutGauge.contains(line.type)) return;
  SCOPED_TRACE(engine::enumName(line.type) + " at level " + std::to_string(lvl + 1));
  const Gauge& gauge = gauges.at(line.type);
  const float with = measure(gauge, perk, lvl, index + 1);
  const float without = gauge.says == Says::Itself ? 0 : measure(gauge, perk, lvl, index);
  const float promised = promiseOf(line);
  expect(gauge.says, without, with, promised,
         gauge.scatter > 0 ? gauge.scatter + promised / 12 : 0.1f);
}

void PerkEffects::check(const PassiveSkill& perk, int lvl) {
  for (std::size_t line = 0; line < perk.skillLvls[std::size_t(lvl)].effects.size(); ++line)
    EXPECT_NO_THROW(check(perk, lvl, line)) << perk.name << ", line " << line + 1;
}
