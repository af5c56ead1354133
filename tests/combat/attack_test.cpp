// Attacks by index: who may start one, with which movement and how strong.
#include "arena.h"
#include "engine/core/time.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/trap_arrows.h"

using engine::Ref;

// Collects the names of the animator's triggers, which tell what movement an attack chose without
// playing it.
class Attacks : public Arena {
 protected:
  std::vector<std::string> triggers;

  // All fighters of a test write into the same list, in the order of their triggers.
  Mob& fighter(engine::Vec2 at = {}) {
    Mob& mob = monster(at);
    engine::Animator& animator = mob.object().add<engine::Animator>();
    mob.ctrl->anim = &animator;
    animator.onTrigger.add(&mob, [this](const std::string& name) { triggers.push_back(name); });
    return mob;
  }
};

// Stamina can change the result. Index 3 gives 2.35 with 50 stamina, but no movement and a factor
// of 1 with only 1 left. Index 29 keeps its movement when tired and merely drops from 1.5 to
// 1.325.
TEST_F(Attacks, playTheMovementOfTheirIndex) {
  const struct {
    int index;
    float stamina;
    const char* trigger;
    float damage;
  } cases[] = {{0, 50, "AttackSlow", 1.3f},
               {3, 50, "AttackStr", 2.35f},
               {3, 1, "", 1},
               {5, 1, "Attack360", 2.1f},
               {9, 50, "Arch", 1},
               {12, 50, "ArchStr", 1},
               {18, 50, "WizAtckSpd", 1},
               {29, 50, "AttackStr", 1.5f},
               {29, 1, "AttackStr", 1.325f},
               {40, 50, "DarkOn", 1},
               {6, 50, "", 1},
               {48, 50, "", 1}};
  Mob& mob = fighter();
  Controller& c = *mob.ctrl;
  // The expected factors in the table hold for these skills at 10.
  c.warSpAtck1 = c.warStrAtck1 = c.warStrAtck3 = c.huntSpAtck3 = 10;
  for (const auto& [index, stamina, trigger, damage] : cases) {
    triggers.clear();
    // The wait after the previous case would otherwise swallow this attack. Starting below zero
    // also shows that Attack() sets a new time.
    c.nextAttack = -1;
    mob.ST = stamina;
    c.Attack(index);
    // An empty name in the table means that no trigger may fire at all.
    EXPECT_EQ(triggers, trigger[0] ? std::vector<std::string>{trigger} : std::vector<std::string>{})
        << index;
    EXPECT_FLOAT_EQ(c.attackDamageMod, damage) << index;
    EXPECT_GT(c.nextAttack, 0) << "even a missing attack takes its time";
  }
}

TEST_F(Attacks, waitForTheLastOneAndUntilTheBodyIsFree) {
  Mob& mob = fighter();
  mob.attackCD = 0.5f;
  frames(1);
  mob.ctrl->Attack(0);
  mob.ctrl->Attack(0);
  EXPECT_EQ(triggers.size(), 1u);
  // 30 frames of 0.02 s are 0.6 s, just past the wait of 0.5 s, so from here on only staing can
  // hold the attack back.
  frames(30);
  mob.ctrl->staing = 0;
  mob.ctrl->Attack(0);
  EXPECT_EQ(triggers.size(), 1u) << "it is held";
  mob.ctrl->staing = 1;
  mob.ctrl->Attack(0);
  EXPECT_EQ(triggers.size(), 2u);
}

TEST_F(Attacks, strikeEnemiesAheadButNoFriends) {
  Mob& mob = fighter();
  mob.attackDamage = 10;
  // Every layer can be hit, which leaves the choice to faction and direction.
  mob.ctrl->targets = engine::LayerMask::all();
  Mob &ahead = monster({0.7f, 0}), &second = monster({0.7f, 0.3f}), &behind = monster({-1, 0}),
      &ally = monster({0.7f, -0.3f});
  for (Mob* enemy : {&ahead, &second, &behind}) enemy->faction = c::Factions::Human;
  mob.ctrl->AttackEvent(1);
  // Not all victims are hit in the same frame, as standStillInAPause shows, so the blows get 0.2 s
  // to land.
  frames(10);
  EXPECT_LT(ahead.HP, 100);
  EXPECT_LT(second.HP, 100);
  EXPECT_EQ(behind.HP, 100);
  EXPECT_EQ(ally.HP, 100);
  EXPECT_LT(mob.ST, 50);
}

TEST_F(Attacks, dealTheDamageWithWhichTheyBegan) {
  Mob& mob = fighter();
  const auto swing = [&](float mod) {
    Mob& victim = monster({0.7f, 0});
    victim.faction = c::Factions::Human;
    mob.ctrl->attackDamageMod = mod;
    // The victim is passed by hand. The one from the earlier swing stands at the same place but
    // isn't struck again.
    mob.ctrl->OverlapAttackEvent({victim.get<engine::Collider>()}, 10, false);
    return 100 - victim.HP;
  };
  const float plain = swing(1);
  EXPECT_GE(plain, 10);
  EXPECT_NEAR(swing(2), 2 * plain, 1e-3);
}

TEST_F(Attacks, ofSpidersCareForAHerosLevelAndNotForItsUnspentPoints) {
  Mob& spider = fighter();
  spider.ctrl->get<AIController>()->behaviorsMask =
      AIController::BehaviorBit(BEHAVIORS::POISON_ATTACK) |
      AIController::BehaviorBit(BEHAVIORS::BLEED_ATTACK);
  // The level that counts is realLvl, 30 in both rounds. Poison and bleeding therefore have to
  // come out equal whether lvl is 0 or 30.
  for (const int unspent : {0, 30}) {
    Character& victim = hero({0.7f, 0});
    victim.object().add<engine::CircleCollider>();
    // hero() returns an inactive object, so it is switched on once its collider is there.
    victim.object().setActive(true);
    victim.faction = c::Factions::Human;
    victim.realLvl = 30;
    victim.lvl = unspent;
    spider.ctrl->OverlapAttackEvent({victim.get<engine::Collider>()}, 1, false);
    EXPECT_NEAR(victim.pois, 2.8f, 0.01f) << unspent;
    EXPECT_NEAR(victim.bleed, 6, 0.01f) << unspent;
    engine::destroy(Ref(&victim.object()));
  }
}

TEST_F(Attacks, shootWeakerWhenTiredAndPayMoreForAStrongShot) {
  Mob& mob = fighter();
  mob.attackDamage = 10;
  mob.attackSTPrice = 4;
  mob.ctrl->arrowGo = engine::resources::find<engine::SceneObject>("Projectiles/Arrow");
  // A plain shot costs 2, half of the price of 4, and a strong one costs 8. With only 1.4 stamina
  // the shot still leaves, takes what there is down to 0 and deals 4 instead of 10.
  const struct {
    float mod, stamina, damage, left;
  } cases[] = {{1, 50, 10, 48}, {1, 1.4f, 4, 0}, {2, 50, 8, 42}};
  for (const auto& [mod, stamina, damage, left] : cases) {
    mob.ST = stamina;
    mob.ctrl->ArchEvent(mod);
    const auto arrows = engine::findAll<ArrowController>();
    ASSERT_FALSE(arrows.empty());
    // Arrows of earlier cases are still around, so the last one found is taken as the new one.
    EXPECT_FLOAT_EQ(float(arrows.back()->damageStruct), damage) << mod << " " << stamina;
    EXPECT_FLOAT_EQ(mob.ST, left) << mod << " " << stamina;
  }
}

TEST_F(Attacks, standStillInAPause) {
  Mob& mob = fighter();
  mob.attackDamage = 10;
  Mob &first = monster({0.7f, 0.3f}), &second = monster({0.7f, -0.3f});
  first.faction = second.faction = c::Factions::Human;
  frames(1);  // the run's clock starts
  // The collider at the end of the list is struck at once and the other one later, which leaves a
  // blow pending for the pause.
  mob.ctrl->OverlapAttackEvent({second.get<engine::Collider>(), first.get<engine::Collider>()}, 10,
                               false);
  EXPECT_LT(first.HP, 100);
  engine::time::scale(0);
  // At a time scale of 0 frames pass but the pending blow must not land. Two frames at normal
  // speed are then enough for it.
  frames(5);
  EXPECT_EQ(second.HP, 100);
  engine::time::scale(1);
  frames(2);
  EXPECT_LT(second.HP, 100);
}

TEST_F(Attacks, throwTheMissilesOfTrapsStraightAtTheTarget) {
  Mob& mob = fighter();
  mob.ctrl->arrowGo = engine::createTemplate("spear");
  mob.ctrl->arrowGo->add<ArrowForTrap>();
  // The target at (3, 4) is 5 away, which gives the direction (0.6, 0.8). The spear starts 0.25
  // along it, at (0.15, 0.2).
  engine::as<AIController>(mob.ctrl)->_target = &monster({3, 4}).object();
  mob.ctrl->ArchToAnyDirectionEvent();
  const auto spear = engine::findFirst<ArrowForTrap>();
  ASSERT_TRUE(spear);
  EXPECT_FALSE(spear->rotate);
  EXPECT_EQ(engine::Vec2(spear->direction), engine::Vec2(0.6f, 0.8f));
  EXPECT_EQ(engine::Vec2(spear->object().position()), engine::Vec2(0.15f, 0.2f));
}

TEST_F(Attacks, thrustThroughFriendsButNotThroughWalls) {
  Mob& mob = fighter();
  mob.attackDamage = 10;
  mob.attackDistance = 2;
  mob.ctrl->targets = engine::LayerMask::all();
  mob.ctrl->obstaclesLayer = engine::LayerMask::of({8});
  // All stand in one row: the friend at 0.8, the enemy at 1.6, the wall at 2.4 and the hidden
  // enemy behind it at 3.2. Only the enemy in front of the wall may lose health.
  Mob &ally = monster({0.8f, 0}), &enemy = monster({1.6f, 0}), &hidden = monster({3.2f, 0});
  enemy.faction = hidden.faction = c::Factions::Human;
  const auto wall = engine::createObject("wall");
  wall->position({2.4f, 0});
  wall->layer = 8;
  wall->add<engine::BoxCollider>().size({0.4f, 2});
  frames(1);
  mob.ctrl->HunterAttack();
  EXPECT_EQ(ally.HP, 100);
  EXPECT_LT(enemy.HP, 100);
  EXPECT_EQ(hidden.HP, 100);
  EXPECT_LT(mob.ST, 50);
}

TEST_F(Attacks, throwMoreKnivesTheMoreSkilled) {
  Mob& mob = fighter();
  mob.ctrl->controlled = true;
  mob.ctrl->arrowGo = engine::resources::find<engine::SceneObject>("Projectiles/Knife");
  const struct {
    float skill;
    std::size_t knives;
  } cases[] = {{0, 3}, {5, 5}, {10, 7}, {15, 9}, {20, 11}};
  // Each 5 points of skill add two knives to the first three, so 20 points give 3 + 2 * 4 = 11.
  for (const auto& [skill, knives] : cases) {
    mob.ctrl->huntSpec2 = skill;
    mob.ctrl->ThrowKnives();
    const auto thrown = engine::findAll<ArrowController>();
    EXPECT_EQ(thrown.size(), knives) << skill;
    // The count covers all knives in the scene. If the 3 of the first case stayed, the second
    // would find 8 instead of 5.
    for (const auto& knife : thrown) engine::destroy(Ref(&knife->object()));
  }
}
