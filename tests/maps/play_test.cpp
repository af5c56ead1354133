#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/maps/map_model.h"
#include "game/maps/play.h"
#include "game/monsters/saveable.h"

TEST(OwnMap, isBuiltAndEnteredFromItsText) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::log::forget();
  engine::scenes::load("sandbox_map");
  for (int i = 0; i < 30; ++i) game.frame();
  const auto manager = CustomMapManager::Current();
  ASSERT_TRUE(manager);
  ASSERT_EQ(manager->tilemap_Floor.size(), 4u);
  EXPECT_TRUE(manager->tilemap_Walls->has({5, 2}));
  EXPECT_TRUE(manager->tilemap_Floor[2]->has({14, 15}));  // the water's edge
  EXPECT_EQ(manager->tilemap_Floor[3]->object().layer, 21);
  EXPECT_GT(manager->shadowsColliders->childCount(), 0);
  const auto hero = GameManager::Instance->Player_Mine();
  ASSERT_TRUE(hero);
  EXPECT_EQ(engine::Vec2(hero->object().position()), engine::Vec2(11, 16));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);

  // The text of a map can name any file of the game, yet only things that maps may hold appear.
  EXPECT_TRUE(SavingObject::LoadPrefabFromStoredPath("Objects/Barrel"));
  EXPECT_FALSE(SavingObject::LoadPrefabFromStoredPath("Run/Controller"));
}
