#include "tests/heroes/perk_cards.h"
#include "tests/heroes/perk_effects.h"

using PerkLevels = PerkEffects;

TEST_F(PerkLevels, areWhatTheirCardsSay) {
  for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray())
    for (int lvl = 0; lvl <= perk->maxLvl(); ++lvl) check(*perk, lvl);
}
