#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "tests/fight.h"

using engine::Ref;
using engine::Vec2;

TEST_F(Fight, walksByDirectionAndAllFactors) {
  Ref<Controller> walker = enter({});
  const struct {
    const char* what;
    engine::Vec3 direction;
    float Controller::*factor;
    float value;
    Vec2 velocity;
  } cases[] = {
      {"long directions are cut", {3, 4, 0}, &Controller::speed_mod, 1, {1.344f, 1.792f}},
      {"short ones walk slowly", {0.3f, 0.4f, 0}, &Controller::speed_mod, 1, {0.672f, 0.896f}},
      {"slowed", {1, 0, 0}, &Controller::speed_modSlowly, 0.5f, {1.12f, 0}},
      {"a skill never quite stops it", {1, 0, 0}, &Controller::speedModBySkill, 0, {0.112f, 0}},
      {"held", {1, 0, 0}, &Controller::staing, 0, {0, 0}},
  };
  for (const auto& c : cases) {
    float before = (*walker).*c.factor;
    (*walker).*c.factor = c.value;
    walker->Move(c.direction);
    EXPECT_EQ(walker->Direction(), c.velocity) << c.what;
    (*walker).*c.factor = before;
  }
}

TEST_F(Fight, heroIsSlowedByArmourAndHastenedByThings) {
  Ref<Controller> hero = enter<Controller, Character>({.faction = c::Factions::Human});
  Ref<Character> character = as<Character>(hero->_creature);
  character->Body = engine::makeAsset<SO_ItemBody>();
  character->Body->Speed = -10;
  auto speed = [&] {
    hero->Move({1, 0, 0});
    return hero->Direction().x;
  };
  EXPECT_NEAR(speed(), 2.24f * 0.9f, 1e-4f);
  character->ring_slowModForArmor = -50;
  EXPECT_NEAR(speed(), 2.24f * 0.95f, 1e-4f);
  character->art_armorSpeedAnti = 20;
  EXPECT_NEAR(speed(), 2.24f * 0.96f, 1e-4f);
  character->art_armorSpeedAnti = 140;
  EXPECT_NEAR(speed(), 2.24f, 1e-4f) << "heavy armour hastens nobody";
  character->Body->Speed = 20;
  EXPECT_NEAR(speed(), 2.24f * 1.2f, 1e-4f) << "what light armour gives stays";
  character->Body->Speed = -10;
  character->art_armorSpeedAnti = 20;
  character->art_moveSpeed = 14;
  character->eff_speedOutOfBattle = 10;
  EXPECT_NEAR(speed(), 2.24f * 1.2f, 1e-4f);
  character->moveSpeedMod = -50;
  EXPECT_NEAR(speed(), 2.24f * 0.6f, 1e-4f);
  character->_attAgility = 20;
  EXPECT_NEAR(speed(), 2.24f * 0.65f, 1e-4f);
  character->charClass = CharacterClasses::HUNTER;
  EXPECT_NEAR(speed(), 2.24f * 0.67f, 1e-4f);
}

TEST_F(Fight, heroSprintsUpAndSlowsDownAtOnce) {
  Ref<Controller> hero = enter<Controller, Character>({.faction = c::Factions::Human});
  hero->run = true;
  hero->Move({1, 0, 0});
  EXPECT_NEAR(hero->runSpeed, 1.012f, 1e-5f);
  for (int i = 0; i < 60; ++i) hero->Move({1, 0, 0});
  EXPECT_NEAR(hero->Direction().x, 2.24f * 1.5f, 1e-4f);

  hero->run = false;
  hero->Move({1, 0, 0});
  EXPECT_FLOAT_EQ(hero->runSpeed, 1.35f);
  for (int i = 0; i < 20; ++i) hero->Move({1, 0, 0});
  EXPECT_FLOAT_EQ(hero->runSpeed, 1);
}

TEST_F(Fight, lockedBodiesStandAndAreFreedAgain) {
  Ref<Controller> walker = enter({});
  walker->PushMe(1);
  walker->SetPhysicsLocked(true);
  walker->Move({1, 0, 0});
  steps(20);
  EXPECT_EQ(Vec2(walker->object().position()), Vec2());
  EXPECT_FALSE(walker->canMove);
  walker->SetPhysicsLocked(false);
  walker->Move({1, 0, 0});
  EXPECT_GT(walker->Direction().x, 2);
}
