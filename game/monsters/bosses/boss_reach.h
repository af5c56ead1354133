#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"

class BossAI;

// Everything within a circle, for attacks that hit an area.
struct BossReach {
  std::vector<engine::Ref<Creature>> enemies, allies;  // without the boss itself
  std::vector<engine::Ref<Container>> containers;

  BossReach(const BossAI& boss, engine::Vec2 centre, float radius,
            engine::LayerMask layers = engine::LayerMask::all());
};
