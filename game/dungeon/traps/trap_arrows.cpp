#include "game/dungeon/traps/trap_arrows.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ArrowForTrap, rotate, direction)

void ArrowForTrap::physicsStep() { UNBUILT(); }

void ArrowForTrap::InitDontRotate(engine::Vec2 way) {
  rotate = false;
  direction = engine::Vec3(way);
}
