#pragma once

#include "engine/core/component.h"

struct DungObject;

// What a save keeps of an object beside its template and place: whether it is used up, its value,
// the wall that it hangs on. Each kind's two directions stand side by side.
namespace objectStates {

void save(const engine::SceneObject& object, DungObject& record);
void restore(engine::SceneObject& object, const DungObject& record);  // before it has started

// The same in a shared run, for the copies in other players' games. Empty: it is as it was made, or
// each player has his own.
std::string kept(const engine::SceneObject& object);
void follow(engine::SceneObject& object, const std::string& kept);

// The own value of an item on the floor
constexpr const char* recipe = "recipe";  // it only teaches
constexpr const char* quest = "quest";    // whoever takes it opens a place
constexpr const char* thrown = "thrown";  // by a hero: it is no find

}  // namespace objectStates
