/*
 * Checks when a sleeping boss wakes, what an officer's shield does to friend and foe, and when a
 * blow in a duel fits. The first two tests place a boss in Den's hall and steer it through its own
 * members and the shared run.mobsGo list. The last one is a table over duel::fits and needs no
 * game.
 */
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/monsters/champions/boss_dead_eater.h"
#include "game/monsters/champions/boss_officer.h"
#include "game/monsters/masters/boss_duel.h"
#include "tests/monsters/den.h"

using engine::Ref;

TEST_F(Den, deadEaterSleepsUntilItsPitBreaksOrFewAreLeft) {
  for (const bool breaks : {true, false}) {
    // Five others on the list let the boss sleep. In the second round, taking one away must wake
    // it.
    for (int i = 0; i < 5; ++i) run.mobsGo.push_back(engine::createObject("another"));
    auto& eater = *as<BossAI_H_DeadEater>(monster("Bosses/H_DeadEater", {10, 10}));
    pass(1);
    EXPECT_FALSE(eater.FightStarted || eater.visualsRoot->isActive() ||
                 eater.get<engine::CircleCollider>()->isEnabled());
    ASSERT_TRUE(eater.deadEaterPit);
    if (breaks)
      eater.deadEaterPit->SetDamage(9, false, false, {});
    else
      run.mobsGo.pop_back();
    const double woke = engine::time::now();
    pass(0.5);
    EXPECT_TRUE(eater.FightStarted && eater.visualsRoot->isActive());
    EXPECT_NEAR(eater.nextAttack, woke + 2, 0.1);
    destroy(Ref(&eater.object()));
    // The list belongs to the fixture, so leftovers would raise the count in the second round.
    run.mobsGo.clear();
  }
}

TEST_F(Den, officerBashesFoesAndHeartensHisOwn) {
  auto& officer = *as<BossAI_H_GoblinOfficer>(monster("Bosses/H_GoblinOfficer", {10, 10}));
  pass(0.1);
  // The officer must not act by itself. The test sets off the bash and the block directly.
  officer.setEnabled(false);
  // They stand 3 and 4 away, and the reach of the bash must end between them.
  Creature &near = hero({13, 10}), &far = hero({14, 10});
  const auto goblin = monster("Mobs/GoblinSwordsman", {10, 12});
  pass(0.1);
  officer.ShieldBumEvent();
  EXPECT_LT(near.HP, 1000);
  EXPECT_EQ(far.HP, 1000);
  EXPECT_TRUE(goblin->_creature->BuffsContainsType(BuffTypes::damageMod));
  EXPECT_FALSE(officer._creature->BuffsContainsType(BuffTypes::damageMod));

  for (const bool raised : {true, false}) {
    officer.SetBlockState(raised);
    EXPECT_EQ(officer.speed_mod, raised ? 0.5f : 1);
    EXPECT_EQ(officer.sr_block->object().isActive(), raised);
  }
}

TEST(Duel, blowsFitByReachFacingAndChange) {
  // The cases show that the long blow fits from 3 to below 12 and below 25 degrees, but not after
  // a last blow of 4. The near one may follow its own number 2, because its final flag is set.
  const duel::Blow long_{"", 3, 12, 25, 1, 4}, near{"", -1, 4, 50, 1, 2, true};
  const struct {
    const duel::Blow& blow;
    float distance, degrees;
    int last;
    bool fits;
  } cases[] = {{long_, 4, 20, 0, true},  {long_, 2.9f, 20, 0, false}, {long_, 12, 20, 0, false},
               {long_, 4, 25, 0, false}, {long_, 4, 20, 4, false},    {near, 0, 49, 2, true}};
  for (const auto& c : cases)
    EXPECT_EQ(duel::fits(c.blow, c.distance, c.degrees, c.last), c.fits)
        << c.distance << ", " << c.degrees << ", " << c.last;
}
