// Projectiles in flight, and what happens when they hit.
#include "arena.h"
#include "engine/physics/layers.h"
#include "game/combat/projectiles/arrow_controller.h"

using engine::Ref;
using engine::Vec2;

// Lets arrows fly through whole frames instead of calling the stages of a hit. The helpers must
// agree on layers: targets are on Mobs, arrows on Projectile, and walls on the layer that arrow()
// lists as an obstacle.
class Projectiles : public Arena {
 protected:
  Mob& target(Vec2 at) {
    Mob& mob = monster(at);
    mob.object().layer = engine::layers::number("Mobs");
    return mob;
  }

  // Flies right from the origin.
  static ArrowController& arrow() {
    const auto object = engine::createObject("arrow");
    object->layer = engine::layers::number("Projectile");
    object->add<engine::Body>();
    object->add<engine::CircleCollider>().radius(0.1f);
    object->get<engine::CircleCollider>()->isTrigger(true);
    ArrowController& arrow = object->add<ArrowController>();
    // The same number as in wall(); if the two differ, walls no longer stop the arrow.
    arrow.obstacles = engine::LayerMask::of({8});
    return arrow;
  }
  // Arrows belong to the Human faction, so default monsters are enemies and a Human mob is passed
  // over. No critical chance means that damage can be compared between victims.
  static ArrowLaunch to(int targets, Vec2 direction = {1, 0}) {
    return {.parent = c::Factions::Human,
            .direction = direction,
            .maxTargets = targets,
            .criticalChance = 0};
  }
  static Ref<engine::SceneObject> wall(Vec2 at) {
    const auto object = engine::createObject("wall");
    object->position(at);
    object->layer = 8;
    object->add<engine::BoxCollider>().size({1, 4});
    return object;
  }
};

// A pierced victim leaves 0.8 of the damage for the next, so the third gets 0.8 * 0.8 = 0.64. The
// friendly mob in front uses up none of the three targets. The arrow ends in the third, and the
// fourth is unhurt.
TEST_F(Projectiles, pierceWithLessDamageEachTime) {
  const Mob *first = &target({2, 0}), *second = &target({3, 0}), *third = &target({4, 0}),
            *fourth = &target({5, 0});
  Mob& friendly = target({1, 0});
  friendly.faction = c::Factions::Human;
  const Ref<ArrowController> arrow = &this->arrow();
  arrow->Init(DamageStruct(10), to(3));
  frames(40);
  EXPECT_EQ(friendly.HP, 100);
  const float damage = 100 - first->HP;
  EXPECT_GE(damage, 10);
  EXPECT_NEAR(100 - second->HP, damage * 0.8f, 1e-3);
  EXPECT_NEAR(100 - third->HP, damage * 0.64f, 1e-3);
  EXPECT_EQ(fourth->HP, 100);
  EXPECT_EQ(third->GetArrowsStuckCount(), 1);
}

// The blast has a radius of 1.5 around the struck mob: one cell away is inside, three cells are
// not.
TEST_F(Projectiles, explodeWithHalfTheDamageForThoseAround) {
  const Mob &struck = target({2, 0}), &near = target({2, 1}), &far = target({2, -3});
  const Ref<ArrowController> arrow = &this->arrow();
  arrow->explOnDestr = true;
  ArrowLaunch launch = to(1);
  launch.explRadius = 1.5f;
  arrow->Init(DamageStruct(10), launch);
  frames(15);
  EXPECT_GE(100 - struck.HP, 10);
  EXPECT_NEAR(100 - near.HP, (100 - struck.HP) / 2, 1e-3);
  EXPECT_EQ(far.HP, 100);
  // A Ref turns false once its object is destroyed, which a plain reference could not show.
  EXPECT_FALSE(arrow);
}

TEST_F(Projectiles, flyOnWhenTheirVictimDodges) {
  const Mob& dodger = target({2, 0});
  ArrowController& arrow = this->arrow();
  arrow.Init(DamageStruct(10), to(1));
  arrow.SetMissChance(100);
  frames(15);
  EXPECT_EQ(dodger.HP, 100);
  EXPECT_EQ(arrow.maxTargets, 2);
}

TEST_F(Projectiles, stickInWallsOrLeapFromThemToAnEnemy) {
  wall({4, 0});
  const Mob& bystander = target({3, 1.5f});
  // Both arrows exist from the start, but the second waits unharmed through 335 frames: its
  // lifetime does not run before Init.
  const Ref<ArrowController> plain = &arrow(), leaping = &arrow();
  plain->Init(DamageStruct(10), to(2));
  frames(25);
  // The wall is one cell wide, so its near face is at 4 - 0.5 = 3.5.
  EXPECT_NEAR(plain->object().position().x, 3.5f, 0.4f);
  EXPECT_EQ(bystander.HP, 100);
  frames(310);
  EXPECT_FALSE(plain) << "gone after six seconds";

  leaping->findNeighbours = true;
  leaping->getsStuck = false;
  ArrowLaunch launch = to(3);
  // The bystander is about 1.6 cells from the point of impact, well within the radius of 3 set
  // next.
  launch.maxNeighbours = 2;
  launch.explRadius = 3;
  leaping->Init(DamageStruct(10), launch);
  frames(40);
  EXPECT_LT(bystander.HP, 100);
  EXPECT_FALSE(leaping);
}

TEST_F(Projectiles, endWhereTheirFlightIsLimited) {
  const Ref<ArrowController> arrow = &this->arrow();
  arrow->EnableDistanceLimit(true);
  arrow->SetMaxFlightDistance(3);
  arrow->Init(DamageStruct(10), to(1));
  float farthest = 0;
  for (int i = 0; i < 60 && arrow; ++i) {
    // Read before the frame, since the arrow may be gone after it; the last value is thus the
    // farthest point seen.
    farthest = arrow->object().position().x;
    frames(1);
  }
  EXPECT_FALSE(arrow);
  EXPECT_NEAR(farthest, 3, 0.3f);
}

TEST_F(Projectiles, comeBackToTheirThrower) {
  Mob& thrower = target({0, 0});
  // Shares the faction of the shield, which starts on top of him and would otherwise strike him.
  thrower.faction = c::Factions::Human;
  wall({4, 0});
  const Ref<ArrowController> shield = &arrow();
  shield->returnToFather = true;
  shield->getsStuck = false;
  // Ties the shield to the thrower, who has none to throw until it returns and is destroyed.
  thrower.ctrl->shieldThrowTemp = shield;
  ArrowLaunch launch = to(2);
  launch.source = thrower.ctrl;
  shield->Init(DamageStruct(10), launch);
  frames(10);
  EXPECT_FALSE(thrower.ctrl->HasShieldToThrow());
  frames(60);
  EXPECT_TRUE(thrower.ctrl->HasShieldToThrow());
  EXPECT_FALSE(shield);
}

TEST_F(Projectiles, scatterTheirObjectsWhereThereIsRoom) {
  ArrowController& arrow = this->arrow();
  arrow.spawnObjectOnExplosion = engine::createTemplate("ember");
  arrow.spawnObjectOnExplosion->add<engine::Animator>();
  arrow.spawnObjectsCount = 40;
  arrow.spawnObjectsRange = 2;
  wall({1.2f, 0});
  arrow.ExplosionSpawnObject();
  const auto embers = engine::findAll<engine::Animator>();
  EXPECT_EQ(embers.size(), 40u) << "each has its own tries";
  // The wall begins at 1.2 - 0.5 = 0.7. No ember may lie behind it either, although the range of 2
  // reaches past its far side at 1.7.
  for (const auto& ember : embers) EXPECT_LT(ember->object().position().x, 0.75f);

  wall({-1.2f, 0});
  // Stretched to three cells, these close the top and bottom, leaving a room of 1.4 by 0.8 around
  // the arrow. With a range of 100 a random spot hardly ever falls inside, so 40 embers grow by
  // one, not by 40.
  for (const float y : {-2.4f, 2.4f}) wall({0, y})->localScale(engine::Vec3{3, 1, 1});
  arrow.spawnObjectsRange = 100;
  arrow.ExplosionSpawnObject();
  EXPECT_EQ(engine::findAll<engine::Animator>().size(), 41u) << "walled in, it gives up after one";
}
