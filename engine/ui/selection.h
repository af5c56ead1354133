#pragma once

#include "engine/core/types/values.h"

// What the whole interface has selected: one control or none. It never selects by itself, and
// without a selection keys and gamepads neither move nor click. Only what a press beside it took
// away comes back, with the first key or button.
namespace engine::selection {

Ref<SceneObject> get();
void set(const Ref<SceneObject>& object);  // raises deselected and selected inside the call
void clear();
// What is selected, or would come back: for a dialog to return to.
Ref<SceneObject> last();
// Players steer by keys or gamepad now, and want to see what is selected.
bool isShown();
// This frame's Escape, or B on a gamepad, closed a list or ended an edit: windows stay open.
bool tookCancel();
void reveal();  // as if they had steered: a button of a gamepad has opened something

// Arrows and sticks lead only to controls below this object. None: to all.
void confine(const Ref<SceneObject>& root);
bool reaches(const SceneObject& object);

// While this window is active, the interface obeys only the devices of one player; or everybody's,
// when he has lost his.
void reserve(const Ref<SceneObject>& window, int player);
bool obeysPointer();

}  // namespace engine::selection
