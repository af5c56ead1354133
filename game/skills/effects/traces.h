#pragma once

#include "engine/core/types/values.h"

class Event_SkillTrace;

// Short-lived traces of a strike or a spell: sparks, a cloud, burning ground. Only the attacker's
// game knows about them, so it informs the others.
namespace traces {

void show(const engine::Ref<engine::SceneObject>& model, engine::Vec2 at, float seconds);
void tell(const engine::SceneObject& model, const engine::SceneObject& trace, float seconds);
void hear(const Event_SkillTrace& event);

}  // namespace traces
