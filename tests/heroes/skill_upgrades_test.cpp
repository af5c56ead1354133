// What skills gain at their later levels, pressed by a hero against a living monster.
#include "bout.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/skills/character_skill.h"

class SkillUpgrades : public Bout {
 protected:
  struct Row {
    const char *hero, *skill;
    int lvl;  // the first one with the upgrade
    Says says;
    std::function<float()> measure;
    float promised = 0;
    float scatter = 0.1f;
  };

  void check(const Row& row) {
    SCOPED_TRACE(row.skill + (" at level " + std::to_string(row.lvl)));
    float measured[2];
    for (const bool isGrown : {false, true}) {
      newHero(row.hero);
      const auto skill = engine::resources::find<CharacterSkill>(row.skill);
      learn(skill->mainSkillSlot, row.skill, isGrown ? row.lvl : row.lvl - 1);
      measured[isGrown] = row.measure();
    }
    expect(row.says, measured[0], measured[1], row.promised, row.scatter);
  }
};

TEST_F(SkillUpgrades, areWhatTheirCardsSay) {
  using enum Says;
  const std::vector<Row> rows = {
      {"CharacterArcher", "skill_spcArchHide", 12, OnlyThatItRises,
       [this] {
         Mob& victim = foe({4, 0});
         press(SkillType::SpecialSkill);
         fake::mouseButton(0, true);
         while (!engine::findFirst<ArrowController>()) frames();
         fake::mouseButton(0, false);
         victim.object().position({4, 0.9f});  // he steps aside
         frames(10);
         return engine::findFirst<ArrowController>()->object().position().y;
       }},
  };
  for (const Row& row : rows) check(row);
}
