// The game's own skills.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/variable.h"
#include "game/items/equipment.h"
#include "game/skills/character_skill.h"
#include "game/skills/skills_data_base.h"

namespace {

using engine::Ref;

struct Catalogue : testing::Test {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Ref<SkillsDataBase> skills = engine::resources::find<SkillsDataBase>("SkillsDB");
};

TEST_F(Catalogue, findsSkillsByNameAndBySlot) {
  const Ref<CharacterSkill> hide = skills->GetSkill("skill_spcArchHide");
  ASSERT_TRUE(hide);
  EXPECT_EQ(hide->GetID(), "skill_spcArchHide");
  EXPECT_EQ(hide->GetID_Short(), "skill_spcArchHid");
  EXPECT_EQ(skills->GetSkill("skill_spcArchHide"), hide);
  EXPECT_FALSE(skills->GetSkill("skill_nobodyKnows"));
  const Ref<CharacterSkill> any =
      skills->GetRandomSkill(CharacterClasses::ARCHER, SkillType::SpecialSkill);
  EXPECT_EQ(any->mainSkillSlot, SkillType::SpecialSkill);
  EXPECT_FALSE(skills->GetRandomSkill(CharacterClasses(6), SkillType::SpeedAttack));
  EXPECT_FALSE(skills->GetRandomSkill(CharacterClasses::ARCHER, SkillType(3)));
}

TEST_F(Catalogue, newPlayersKnowOneSkillForEachButton) {
  skills->Load();
  for (const auto* hero : {&skills->skills_warrior, &skills->skills_archer, &skills->skills_wizard,
                           &skills->skills_hunter, &skills->skills_berserk, &skills->skills_necrom})
    for (const auto* slot : {&hero->skills_Speed, &hero->skills_Power, &hero->skills_Special})
      for (std::size_t i = 0; i < slot->size(); ++i)
        EXPECT_EQ((*slot)[i].lvl, i == 0 ? 1 : 0) << (*slot)[i].skill->name;
}

// Other players' games only get the name of the skill that a weapon or book gives.
TEST_F(Catalogue, knowsTheSkillsOfAllEquipment) {
  int given = 0;
  for (const auto& item : engine::resources::all<SO_ItemEquip>())
    if (const auto skill = item->defaultSkill; skill && ++given)
      EXPECT_EQ(skills->GetSkill(skill->name), skill) << item->Name;
  EXPECT_GT(given, 0);
}

// Damage without a type has no effect, and a level saved under another skill's name gets lost.
TEST_F(Catalogue, everySkillNamesItsDamageAndStoresItsLevel) {
  std::set<std::string> names;
  for (const Ref<CharacterSkill>& skill : skills->GetAllSkills()) {
    ASSERT_TRUE(skill);
    EXPECT_EQ(skill->GetID(), skill->name);
    names.insert(skill->GetID());
    for (const SkillLvl& block : skill->skillCharges)
      EXPECT_NE(block.mainDamageType, c::DamageTypes::_none) << skill->name;
    EXPECT_NE(skill->skillLvls.mainDamageType, c::DamageTypes::_none) << skill->name;
    EXPECT_FALSE(skill->skillLvls.effectsList.empty()) << skill->name;
  }
  EXPECT_EQ(names.size(), 54u);
}

// Tested with the real hero, from as far as his weapon reaches.
TEST_F(Catalogue, everyAttackHurtsAnEnemyInFrontOfTheHero) {
  engine::createObject("run")->add<GameManager>();
  const struct {
    const char* hero;
    const SkillsDataBase::CharacterSkillsData& skills;
    float distance;
  } cases[] = {{"CharacterWarrior", skills->skills_warrior, 1.2f},
               {"CharacterArcher", skills->skills_archer, 4}};
  for (const auto& [name, own, distance] : cases)
    for (const auto* slot : {&own.skills_Speed, &own.skills_Power})
      for (const SkillHolder& holder : *slot) {
        const auto hero =
            engine::spawn(engine::resources::find<engine::SceneObject>(name), engine::Place{});
        const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Rat"),
                                       engine::Place{{distance, 0}});
        game.run(0.1);
        const auto victim = rat->get<Creature>();
        const float before = victim->HP;
        const auto source = hero->get<Controller>();
        holder.skill->Activate(holder.skill->skillLvls, hero->get<Creature>()->DamageFull(), source,
                               1, true, true);
        game.run(0.7);
        EXPECT_TRUE(!victim || victim->HP < before) << holder.skill->name;
        engine::destroy(hero);
        if (rat) engine::destroy(rat);
      }
}

}  // namespace
