// What companions cost, learn and keep.
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/people/pets_db.h"
#include "game/foundation/prefs.h"
#include "game/heroes/kinds.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/unused/heroes.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// Each test gets a fresh headless game. Pets are loaded through PetsDB from saved preferences, so
// a test writes the preferences first and then calls load to see their effect.
class Kennel : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};

  static Ref<MobPet> load(Pets kind) { return PetsDB::Instance()->LoadPet(kind)->get<MobPet>(); }
  static Ref<PetSkill> skill(const char* id) {
    return PetSkillsDB::Instance()->GetByIdentifier(id);
  }
};

// Level is 1 plus the points spent, at most 50, so only 49 points can stay. The nth point of a
// stat costs n, and surplus points are taken from health first, then from damage. With 30, 15 and
// 10 points, six are too many: health falls to 24 and 30+29+28+27+26+25 = 165 is refunded. With 40
// each, all the health goes (820) and then 31 damage points (775), which makes 1595.
TEST_F(Kennel, pointsMakeACompanionStrongerUpToLevel50) {
  const struct {
    int health, damage, defence;  // points spent
    int level, refund;
    // A health point adds 0.12 of the base life and a damage point 0.2 of the base force: 10 and 5
    // points give 2.2 and 2.
    float life, force;  // relative to level 1
    // Eight for each defence point.
    int armour;         // added since level 1
  } cases[] = {{0, 0, 0, 1, 0, 1, 1, 0},
               {10, 5, 5, 21, 0, 2.2f, 2, 40},
               {30, 15, 10, 50, 165, 3.88f, 4, 80},
               {20, 20, 20, 50, 165, 2.08f, 5, 160},
               {40, 40, 40, 50, 1595, 1, 2.8f, 320}};
  const Ref<MobPet> dog = load(Pets::dog);
  // The base values must be read before the loop, because load returns this same object and
  // changes it in place.
  const float life = dog->HP_max(), force = dog->attackDamage;
  const int armour = dog->Armor;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.health);
    Prefs::SetInt("dog0_hp", c.health);
    Prefs::SetInt("dog0_dmg", c.damage);
    Prefs::SetInt("dog0_def", c.defence);
    // Cleared so that what is found here afterwards is this case's refund alone.
    Prefs::SetInt("curPoints0", 0);
    EXPECT_EQ(load(Pets::dog), dog);
    EXPECT_EQ(dog->lvl, c.level);
    EXPECT_EQ(Prefs::GetInt("curPoints0"), c.refund);
    EXPECT_NEAR(dog->HP_max(), life * c.life, 0.01f);
    EXPECT_NEAR(dog->attackDamage, force * c.force, 0.01f);
    EXPECT_EQ(dog->Armor, armour + c.armour);
    EXPECT_EQ(dog->ResistStruct.fire, c.armour / 8);
  }
}

TEST_F(Kennel, skillsAreKeptAndBrokenListsRead) {
  // An entry's position is the skill and its value the level. The unreadable x becomes -9, and the
  // short list is filled up to eleven entries, with level 0 for the default skill, entry 6.
  Prefs::SetString("all_0_lynx", "2~x~1");
  Prefs::SetString("cur_0_lynx", "~2~99~0~-1~3~1");
  const Ref<MobPet> lynx = load(Pets::lynx);
  // The default skill takes the empty first slot. Unknown skills and a sixth slot are ignored.
  EXPECT_EQ(Prefs::GetString("cur_0_lynx", ""), "6~2~-1~0~-1");
  EXPECT_EQ(Prefs::GetString("all_0_lynx", ""), "2~-9~1~-9~-9~-9~0~-9~-9~-1~-9");
  EXPECT_EQ(lynx->PetSkills()->GetSkillLvl(skill("bloodthirst")), 1);
  EXPECT_EQ(lynx->PetSkills()->GetValue(PetBonusTypes::VampirePower), 18);

  // Emptying the slots must also be saved: the next load finds only the default skill, and the
  // bonus is gone.
  lynx->DisableAllSkills();
  EXPECT_EQ(load(Pets::lynx)->PetSkills()->GetValue(PetBonusTypes::VampirePower), 0);
  EXPECT_EQ(Prefs::GetString("cur_0_lynx", ""), "6~-1~-1~-1~-1");
}

TEST_F(Kennel, aSkillTakesBackOnlyWhatNothingElseGives) {
  const Ref<MobPet> dog = load(Pets::dog), golem = load(Pets::golem);
  const auto isImmortal = [](const Ref<MobPet>& pet) {
    return pet->get<AIController>()->HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
  };
  EXPECT_TRUE(isImmortal(dog));  // its default skill makes it immortal
  dog->SetPetSkill(1, skill("revive"), 2);
  // Applying the skills once more must not count their behaviours twice, or clearing the slots
  // below would leave the dog immortal.
  dog->LoadPetSkills();
  // An empty skill with level -1 clears the slot.
  dog->SetPetSkill(1, {}, -1);
  EXPECT_TRUE(isImmortal(dog));
  dog->SetPetSkill(0, {}, -1);
  EXPECT_FALSE(isImmortal(dog));

  // This immortality comes from no skill, so taking a skill away must not remove it.
  golem->get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL);
  golem->SetPetSkill(1, skill("revive"), 0);
  golem->SetPetSkill(1, {}, -1);
  EXPECT_TRUE(isImmortal(golem));
}

TEST_F(Kennel, skillsForSpeedAndQuillsEndWhenForgotten) {
  const Ref<MobPet> dog = load(Pets::dog);
  const auto control = dog->get<AIController>();
  const float speed = control->speed_move, wait = dog->attackCD;
  dog->SetPetSkill(1, skill("sharpClaws"), 2);
  dog->SetPetSkill(2, skill("tracker"), 2);
  dog->SetPetSkill(3, skill("thickHide"), 2);
  // Loading applies the stored skills again, so the factors must still appear once, not multiplied
  // twice.
  load(Pets::dog);
  EXPECT_NEAR(dog->attackCD, wait * 0.85f, 0.01f);
  EXPECT_NEAR(control->speed_move, speed * 1.15f, 0.01f);
  EXPECT_EQ(dog->PetSkills()->GetValue(PerkEffectTypes::stats_DefArrowsDist), 50);

  dog->DisableAllSkills();
  load(Pets::dog);
  EXPECT_FLOAT_EQ(dog->attackCD, wait);
  EXPECT_FLOAT_EQ(control->speed_move, speed);
}

TEST_F(Kennel, skillsAreFoundAndPaidFor) {
  const Ref<PetSkill> known = skill("revive"), hidden = skill("rescuer");
  EXPECT_TRUE(known->IsAvailable());
  EXPECT_FALSE(hidden->IsAvailable());
  hidden->Activate();
  EXPECT_TRUE(hidden->IsAvailable());

  // Exactly the price of level 1, the step up from level 0. Levels count from 0, so 2 is the last
  // and is shown as III.
  Prefs::SetInt("curPoints2", known->GetPricePoints(1));
  Prefs::SetInt("gems", known->GetPriceGems(1));
  EXPECT_TRUE(known->CanUpgrade(0, 2));
  EXPECT_FALSE(known->CanUpgrade(1, 2));  // costs more
  EXPECT_FALSE(known->CanUpgrade(0, 1));  // that hero has no points
  Prefs::SetInt("curPoints2", 999);
  Prefs::SetInt("gems", 9999);
  EXPECT_TRUE(known->CanUpgrade(1, 2));
  // No amount of points or gems buys a level after the last.
  EXPECT_FALSE(known->CanUpgrade(2, 2));

  EXPECT_EQ(known->GetTitle(2), "Nine lives (III)");
  EXPECT_EQ(hidden->GetDescription(-1),
            "When you would die within <color=yellow>3</color> cells of it, it dies for you.");

  PetSkillsDB_Parser row;
  EXPECT_EQ(row.State(), "-EMPTY-");
  // The text before the first comma becomes the row's id, which is then used to look up the skill.
  row.ReadCell("rescuer,,hospital");
  row.skill = skill(row.id.c_str());
  EXPECT_EQ(row.State(), "AVAILABLE");
  PetSkillsDB_Parser::Sheet sheet;
  PetSkillsDB_Parser::ParseTo(sheet, {known, hidden});
  EXPECT_EQ(sheet.at(1).at(2), "Rescuer");
}
