#include "game/dungeon/objects/circle_of_spheres.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/heroes/character.h"

COMPONENT(CircleOfSpheresController, parentCharacter, spheresList, sphereDamagePercent)

constexpr float restingTime = 5;  // seconds

void CircleOfSpheresController::enabled() {
  timers.clear();
  for (const auto& sphere : spheresList) {
    timers.push_back(-2 * float(timers.size() + 1));
    if (!sphere) continue;
    sphere->ParentCircleOfSpheresController = this;
    sphere->object().setActive(false);
  }
}

void CircleOfSpheresController::physicsStep() {
  if (!parentCharacter) return engine::destroy(engine::Ref(&object()));
  for (std::size_t i = 0; i < timers.size(); ++i) {
    const auto sphere = spheresList[i];
    if (!sphere || sphere->object().isActive()) continue;
    timers[i] += engine::time::step();
    if (timers[i] <= 0) continue;
    sphere->object().setActive(true);
    sphere->damage = float(parentCharacter->DamageFull()) * sphereDamagePercent * 0.01f;
    timers[i] = -restingTime;
    if (i + 1 < timers.size()) timers[i + 1] -= 4;
  }
}

void CircleOfSpheresController::ResetTimer(engine::Ref<ArrowForTrap> arrow) {
  for (std::size_t i = 0; i < timers.size(); ++i)
    if (spheresList[i] == arrow) timers[i] = -restingTime;
}
