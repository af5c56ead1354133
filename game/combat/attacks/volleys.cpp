// Controller: several arrows at one shot.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"
#include "game/heroes/control/player_controller.h"

engine::Routine Controller::HUNTER_MultiArch(int count) {
  UNBUILT();
  co_return;
}

namespace {

// Two arrows of a fan, one to each side.
struct ArrowPair {
  int fanSize;
  float aside;  // cells for each cell ahead
  float damage;
};
constexpr ArrowPair arrowPairs[] = {{3, -1 / 3.f, 0.5f}, {5, -0.25f, 0.5f},    {5, 0.5f, 0.7f},
                                    {7, -0.2f, 0.5f},    {7, -1 / 3.5f, 0.5f}, {7, 0.5f, 0.7f}};

}  // namespace

engine::Routine Controller::MultiArchCoroutine(engine::Vec2 arrowPos, DamageStruct damage) {
  const bool isPlayer = dynamic_cast<PlayerController*>(this);
  SpawnArrow(arrowPos, object().forward(), damage, {.addPush = true, .addToCluster = isPlayer});
  const int fanSize = multiArch;
  for (const ArrowPair& pair : arrowPairs) {
    if (pair.fanSize != fanSize) continue;
    co_await engine::nextGameFrame();
    const engine::Vec2 ahead = object().forward(), aside = ahead.turned(90) * pair.aside;
    SpawnArrow(arrowPos, ahead + aside, damage * pair.damage, {});
    SpawnArrow(arrowPos, ahead - aside, damage * pair.damage, {});
  }
}
