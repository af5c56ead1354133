#include "game/heroes/perks/perk_set.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "game/heroes/perks/perk.h"

namespace {

using Perks = PerkEffectTypes;

PassiveSkillEffect adds(Perks type, int value) {
  PassiveSkillEffect effect;
  effect.type = type;
  effect.value = value;
  return effect;
}

engine::Ref<PassiveSkill> perk(PassiveSkillTypes type, std::vector<int> healthByLevel, int level) {
  const auto skill = engine::makeAsset<PassiveSkill>();
  skill->type = type;
  skill->skillLvls.clear();
  for (const int health : healthByLevel)
    skill->skillLvls.push_back({{adds(Perks::stats_HP, health)}});
  skill->_lvl = level;
  skill->penaltyValue.effects = {Perks::stats_moveSpeed};
  skill->penaltyValue.value = 5;
  return skill;
}

}  // namespace

TEST(PerkSet, upgradeReplacesWhatTheLowerLevelGave) {
  CharacterPassiveSkills set;
  set.AddParams(Perks::stats_HP, 10);  // from a buff
  set.AddSkill(perk(PassiveSkillTypes::Sprint, {20, 35}, 0));
  set.AddSkill(perk(PassiveSkillTypes::HeroPath, {7}, 0));
  EXPECT_EQ(set.GetValue(Perks::stats_HP), 37);

  const auto better = perk(PassiveSkillTypes::Sprint, {20, 35}, 1);
  set.AddSkill(better);
  EXPECT_EQ(set.GetValue(Perks::stats_HP), 52);
  EXPECT_EQ(set.GetValue(Perks::stats_moveSpeed), -10);
  EXPECT_EQ(set.skills().front(), better) << "it keeps its place";
  EXPECT_EQ(set.GetSkillLvl(*better), 1);

  set.RemovePerk(0);
  set.RemovePerk(0);
  EXPECT_EQ(set.GetValue(Perks::stats_HP), 10) << "the buff's part stays";
  EXPECT_EQ(set.GetValue(Perks::stats_moveSpeed), 0);
  EXPECT_EQ(set.GetSkillLvl(*better), -1);

  set.RemovePerk(0);
  EXPECT_EQ(engine::log::recent().back().text, "Index out of range: 0");
}

TEST(PerkSet, isDoneWithEightFullSlotsAndNothingLeftToRaise) {
  CharacterPassiveSkills set;
  for (int i = 1; i <= 7; ++i) set.AddSkill(perk(PassiveSkillTypes(i), {1}, 0));
  EXPECT_FALSE(set.SkillsProgressDone());

  const auto modifier = perk(PassiveSkillTypes::Synergy_Alch_Gold, {1, 2}, 0);
  modifier->perkType = PassiveSkill::PerkTypes::SkillModifier;
  set.AddSkill(modifier);
  EXPECT_EQ(set.perkSlots(), 7) << "it takes no slot";

  set.AddSkill(perk(PassiveSkillTypes::GoldCollect, {1}, 0));  // added again
  set.AddSkill(perk(PassiveSkillTypes::HeroPath, {1}, 0));
  EXPECT_EQ(set.perkSlots(), 8);
  EXPECT_FALSE(set.SkillsProgressDone()) << "the modifier can still be raised";
  modifier->_lvl = 1;
  EXPECT_TRUE(set.SkillsProgressDone());
}

TEST(PerkSet, countsPermanentBonusesInCopiesOfItsOwn) {
  CharacterPassiveSkills set;
  const auto card = engine::makeAsset<OneTimeBonus>();
  card->type = OneTimeBonus::Types::AddHP;
  for (int i = 0; i < 3; ++i) set.AddPerk(card);
  ASSERT_EQ(set.PerksToSave().size(), 1u);
  EXPECT_EQ(set.PerksToSave()[0]->count(), 3);
  EXPECT_EQ(set.GetValue(Perks::stats_HP), 3);
  EXPECT_EQ(card->count(), 1) << "the card that others are offered";
}
