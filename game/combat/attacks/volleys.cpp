// Controller: several arrows at one shot.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"

engine::Routine Controller::HUNTER_MultiArch(int count) {
  UNBUILT();
  co_return;
}

engine::Routine Controller::MultiArchCoroutine(engine::Vec2 arrowPos, DamageStruct damage) {
  UNBUILT();
  co_return;
}
