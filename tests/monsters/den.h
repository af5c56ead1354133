/*
 * Builds a bare arena in code instead of loading a scene. One services object carries the managers
 * and the path grid, SetUp prepares the grid, and the helpers add monsters, heroes and walls.
 * Tests place their fighters, call pass to let time go by and then read the state. The game is
 * declared first because members are built in that order, and the references below point into the
 * services object.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"

// A hall of 20 by 20 cells for fights with the game's own monsters. Each frame is one physics step.
class Den : public testing::Test {
 protected:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 1, .frameSeconds = 0.02}};
  engine::Ref<engine::SceneObject> services = engine::createObject("services");
  GameManager& run = services->add<GameManager>();
  AssetsContainerManager& assets = services->add<AssetsContainerManager>();
  SettingsManager& settings = services->add<SettingsManager>();
  engine::PathGrid& paths = services->add<engine::PathGrid>();

  void SetUp() override {
    // The same layer that wall() gives to its objects.
    paths.obstacles = engine::LayerMask::of({8});
    paths.resize({10, 10}, {20, 20});
    paths.scan();
  }

  // Part of a step counts as a whole frame: 0.05 seconds make 3 frames.
  void pass(double seconds) {
    for (int i = 0; i < seconds / 0.02; ++i) game.frame();
  }

  // Removes everything, including drops and projectiles. Uses a copy of the list, because destroyed
  // objects may leave others behind.
  void sweep() {
    // The services object is spared, because run, assets, settings and paths refer to its
    // components.
    const auto roots = engine::scenes::active()->roots();
    for (const auto& root :
         std::vector<engine::Ref<engine::SceneObject>>(roots.begin(), roots.end()))
      if (root && root != services) destroy(root);
    game.frame();
  }

  engine::Ref<AIController> monster(const char* name, engine::Vec2 at, float angle = 0) {
    const auto model = engine::resources::find<engine::SceneObject>(name);
    return engine::spawn(model, {at, angle})->get<AIController>();
  }

  // A hero that stands still, with 1000 health.
  Creature& hero(engine::Vec2 at) {
    const auto object = engine::createObject("hero");
    object->position(at);
    object->layer = 11;
    engine::createObject("Hero_warrior", object);
    object->add<engine::Body>().mass(1000);
    object->add<engine::CircleCollider>().radius(0.28f);
    Creature& creature = object->add<Creature>();
    creature.faction = c::Factions::Human;
    // Set before Init, so that the hero starts with the full 1000 that the tests compare against.
    creature.hpMax = creature.stMax = 1000;
    creature.Init();
    return creature;
  }

  void wall(engine::Vec2 at, engine::Vec2 size) {
    const auto object = engine::createObject("wall");
    object->position(at);
    object->layer = 8;
    object->add<engine::BoxCollider>().size(size);
    // The grid knows only the obstacles of its last scan, so without this monsters would plan
    // paths through the new wall.
    paths.scan();
  }
};
