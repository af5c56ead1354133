#include "game/dungeon/floor/blood.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"

using engine::Vec2;

class Puddles : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  BloodManager& blood =
      *engine::spawn(engine::resources::find<engine::SceneObject>("Run/Controller"))
           ->get<BloodManager>();

  int shown() const {
    return int(
        std::ranges::count_if(blood.bloodsPool, [](const auto& p) { return p->isActive(); }));
  }
};

TEST_F(Puddles, theNewestTakesThePlaceOfTheOldestAndAllDry) {
  for (int i = 0; i < 36; ++i) blood.SpawnBlood(BloodType::normal, {float(i), 0}, 0);
  EXPECT_EQ(shown(), 35);
  EXPECT_EQ(Vec2(blood.bloodsPool[0]->position()), Vec2(35, 0));
  game.run(11);
  EXPECT_EQ(shown(), 35);
  game.run(15);
  EXPECT_EQ(shown(), 0);
}

TEST_F(Puddles, canBeSoakedUpFiveAtATimeUntilTheyAreEmpty) {
  for (int i = 0; i < 6; ++i) blood.SpawnBlood(BloodType::normal, {}, 0);
  blood.SpawnBlood(BloodType::normal, {3, 0}, 0);
  blood.SpawnBlood(BloodType::plasma, {}, 0);
  EXPECT_EQ(blood.CheckStaingOnBlood({0.3f, 0}, 0.4f), 5);
  int soaked = 5;
  for (int i = 0; i < 120; ++i) soaked += blood.CheckStaingOnBlood({0.3f, 0}, 0.4f);
  EXPECT_EQ(soaked, 6 * 50);
  EXPECT_EQ(shown(), 2);
}
