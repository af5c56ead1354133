#include "companion_skills.h"

#include <set>

#include "game/camp/people/pet_skills.h"
#include "game/combat/effects/effect_asset.h"

using engine::resources::find;

TEST_F(CompanionSkills, areWhatTheirCardsSay) {
  assets.eff_d_stun = find<Debuff>("eff_d_stun");
  assets.eff_d_hunterSign = find<Debuff>("Effects/Shared/eff_d_hunterSign");
  for (const Row& row : rows())
    for (const int lvl : {0, 1, 2}) check(row, lvl);
}

// Skills without a row are tested with several companions: see tests/monsters/companion_test.cpp.
TEST_F(CompanionSkills, haveARowEach) {
  std::set<std::string> known = {"revive", "collector", "rescuer"};
  for (const Row& row : rows()) known.insert(row.skill);
  for (const auto& skill : PetSkillsDB::Instance()->GetAllSkills(false))
    EXPECT_TRUE(known.contains(skill->identifier)) << skill->identifier;
}
