// A hero from his first frame to his death.
#include "engine/physics/layers.h"
#include "engine/render/renderer.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "tests/combat/arena.h"

struct Growth : Arena {
  Character& warrior() {
    const auto model = engine::resources::find<engine::SceneObject>("Heroes/CharacterWarrior");
    Character& hero = *engine::spawn(model)->get<Character>();
    frames(1);
    return hero;
  }
};

TEST_F(Growth, startsWithWhatWasBuiltAndLearned) {
  FileBasedPrefs::SetInt("WARRIOR_endurance", 150);
  FileBasedPrefs::SetInt("WARRIOR_agility", -5);
  FileBasedPrefs::SetInt("curPoints0", 3);
  FileBasedPrefs::SetInt("curChar", 4);  // another hero was chosen by the first player
  FileBasedPrefs::SetInt("realLvl_0", 12);
  FileBasedPrefs::SetInt("bld_hsptl", 10);
  FileBasedPrefs::SetInt("bld_boat", 5);
  FileBasedPrefs::SetInt("bld_pockets", 2);
  const Character& hero = warrior();
  EXPECT_EQ(hero.Att_Endurance(), 100);
  EXPECT_EQ(hero.Att_Agility(), 0);
  EXPECT_EQ(hero.lvl, 3);
  EXPECT_EQ(hero.realLvl, 12);
  EXPECT_FLOAT_EQ(hero.hpMax, 78);     // 60 × 1.3
  EXPECT_FLOAT_EQ(hero.HP, 78 + 150);  // a warrior's endurance counts half as much again
  EXPECT_EQ(int(hero.invSize), 35);
  EXPECT_EQ(hero.usables.size(), 2u);
}

TEST_F(Growth, experienceFillsTheBarAndRaisesTheLevel) {
  FileBasedPrefs::SetInt("curPoints0", 1);
  Character& hero = warrior();
  hero.ring_xpPercentMod = 50;
  hero.AddXP(100, false, {}, false);
  frames(5);
  EXPECT_GT(hero.xp_cur, 0);
  EXPECT_LT(hero.xp_cur, 150);
  frames(40);
  EXPECT_FLOAT_EQ(hero.xp_cur, 150);
  EXPECT_EQ(hero.lvl, 1);

  hero.AddXP(90, false, {}, true);  // in steps of 3; the 17th goes beyond 200
  frames(40);
  EXPECT_EQ(hero.lvl, 2);
  EXPECT_FLOAT_EQ(hero.xp_cur, 39);
  EXPECT_FLOAT_EQ(hero.xp_max, 250);
  EXPECT_EQ(FileBasedPrefs::GetInt("curPoints0", 0), 2);
  EXPECT_EQ(FileBasedPrefs::GetInt("LvlUp", 0), 1);

  hero.AddXP(-20, false, {}, true);
  EXPECT_FLOAT_EQ(hero.xp_cur, 39) << "nothing is lost alone";
}

TEST_F(Growth, theDeadAreGhostsUntilRevived) {
  Character& hero = warrior();
  hero.SetDamage(DamageStruct(500));
  EXPECT_FALSE(hero.alive);
  hero.SetGhostState();
  EXPECT_EQ(engine::layers::name(hero.object().layer), "CharacterGhost");
  ASSERT_FALSE(hero.customBodySprites.empty());
  for (const auto& part : hero.customBodySprites)
    EXPECT_LT(part->colour.a, 1) << part->object().name;

  hero.AddXP(10, false, {}, true);
  EXPECT_EQ(hero.xp_localCounter, 0) << "ghosts learn nothing";
  hero.alive = true;
  hero.SetGhostState();
  EXPECT_EQ(engine::layers::name(hero.object().layer), "Character");
  EXPECT_EQ(hero.customBodySprites[0]->colour.a, 1);
}
