#pragma once

#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"

// A creature to be placed in the arena.
struct Fighter {
  engine::Vec2 at;
  c::Factions faction = c::Factions::Monster;
  float angle = 0;  // 0: looks to the right
  int layer = 10;
};

// A headless game without content, for fights of any creatures. Each frame is one physics step.
class Fight : public testing::Test {
 protected:
  engine::Game game{{.headless = true, .seed = 1, .frameSeconds = 0.02}};

  void steps(int n) {
    for (int i = 0; i < n; ++i) game.frame();
  }

  // Adds a creature with 100 health and 100 stamina.
  template <class Mover = Controller, class Body = Creature>
  engine::Ref<Mover> enter(const Fighter& fighter) {
    engine::Ref<engine::SceneObject> object = place(fighter);
    Body& creature = object->template add<Body>();
    Mover& controller = object->template add<Mover>();
    prepare(creature, controller, fighter);
    return &controller;
  }
  engine::Ref<engine::SceneObject> wall(engine::Vec2 at, engine::Vec2 size = {1, 1});

 private:
  static engine::Ref<engine::SceneObject> place(const Fighter& fighter);
  static void prepare(Creature& creature, Controller& controller, const Fighter& fighter);
};
