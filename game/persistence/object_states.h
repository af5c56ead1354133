#pragma once

#include "engine/core/component.h"

struct DungObject;

// What a save keeps of an object beside its template and place: whether it is used up, its value,
// the wall that it hangs on. Each kind's two directions stand side by side.
namespace objectStates {

void save(const engine::SceneObject& object, DungObject& record);
void restore(engine::SceneObject& object, const DungObject& record);  // before it has started

constexpr const char* recipe = "recipe";  // the own value of an item that only teaches

}  // namespace objectStates
