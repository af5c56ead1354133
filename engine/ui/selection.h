#pragma once

#include "engine/core/values.h"

// What the whole interface has selected: one control or none. It never selects by itself, and
// without a selection keys and gamepads neither move nor click.
namespace engine::selection {

Ref<SceneObject> get();
void set(const Ref<SceneObject>& object);  // raises deselected and selected inside the call
void clear();
// Players steer by keys or gamepad now, and want to see what is selected.
bool isShown();
// This frame's Escape, or B on a gamepad, closed a list or ended an edit: windows stay open.
bool tookCancel();
void reveal();  // as if they had steered: a button of a gamepad has opened something

// Arrows and sticks lead only to controls below this object. None: to all.
void confine(const Ref<SceneObject>& root);
bool reaches(const SceneObject& object);

}  // namespace engine::selection
