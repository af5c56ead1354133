#pragma once

#include "engine/core/component.h"

struct DungObject;

// Saves what makes an object different from its template: whether it is used up, its value, or the
// wall that it hangs on. For each kind, saving and restoring are next to each other.
namespace object_states {

void save(const engine::SceneObject& object, DungObject& record);
void restore(engine::SceneObject& object, const DungObject& record);  // before the object starts

// The state for copies in other games. Empty if it is unchanged, or each player has his own.
std::string sharedState(const engine::SceneObject& object);
void applySharedState(engine::SceneObject& object, const std::string& kept);

// Values for items on the floor
constexpr const char* recipe = "recipe";  // only teaches the recipe
constexpr const char* quest = "quest";    // unlocks a place when taken
constexpr const char* thrown = "thrown";  // dropped by a hero

}  // namespace object_states
