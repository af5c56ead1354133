#pragma once

#include "engine/core/types/values.h"

class Event_SkillTrace;

// What a strike or a spell leaves for a moment: sparks, a cloud, burning ground. Only the game of
// who struck can know of it, so it tells the others.
namespace traces {

void show(const engine::Ref<engine::SceneObject>& model, engine::Vec2 at, float seconds);
void tell(const engine::SceneObject& model, const engine::SceneObject& trace, float seconds);
void hear(const Event_SkillTrace& event);

}  // namespace traces
