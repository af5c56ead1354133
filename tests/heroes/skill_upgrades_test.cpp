#include "skill_upgrades.h"

#include <set>

#include "game/skills/character_skill.h"

TEST_F(SkillUpgrades, areWhatTheirCardsSay) {
  for (const Row& row : rows()) check(row);
}

// Upgrades without a row are tested in tests/play/skill_growth_test.cpp and
// tests/skills/spells_test.cpp.
TEST_F(SkillUpgrades, haveARowEach) {
  std::set<std::pair<std::string, int>> known = {
      {"skill_spcArchRoll", 6},   {"skill_spcArchRoll", 12},     {"skill_spcArchRoll", 18},
      {"skill_bersSpecAngry", 6}, {"skill_bersSpecBloodHP", 6},  {"skill_bersSpecBloodHP", 12},
      {"skill_bersSpecMad", 6},   {"skill_bersSpecMad", 12},     {"skill_bersStrRotate", 6},
      {"skill_block", 6},         {"skill_block", 12},           {"skill_block", 18},
      {"skill_blockIron", 6},     {"skill_blockIron", 12},       {"skill_blockIron", 18},
      {"blockWalkable", 6},       {"blockWalkable", 12},         {"blockWalkable", 18},
      {"skill_wizBlackFire", 6},  {"skill_necrSpd_Flame", 6},    {"skill_necrStr_Blood", 12},
      {"skill_necrStr_Ress", 12}, {"skill_necrStr_Spawner", 12}, {"skill_necrSpec_Zombies", 8},
  };
  for (const Row& row : rows()) known.insert({row.skill, row.lvl});
  const auto expectRow = [&](const CharacterSkill& skill, int lvl, bool isShown) {
    if (lvl > 1 && isShown)
      EXPECT_TRUE(known.contains({skill.name, lvl})) << skill.name << " at level " << lvl;
  };
  for (const auto& skill : engine::resources::all<CharacterSkill>()) {
    for (const auto* block : {&skill->skillLvls, &skill->onDeactivate})
      for (const auto& line : block->damageInjectors)
        expectRow(*skill, line.GetMinLvl(), line.showDescriptionLine);
    for (const auto& state : skill->skillStates)
      expectRow(*skill, state.defaultValue.lvlsInterval.x, state.showDescriptionLine);
  }
}
