#pragma once

#include "engine/core/types/values.h"

// The selected control, of which there is at most one for all players. The interface never selects
// anything by itself, and without a selection, keys and gamepads neither move nor click. Only a
// selection removed by a press elsewhere returns with the first key or button.
namespace engine::selection {

Ref<SceneObject> get();
void set(const Ref<SceneObject>& object);  // raises onSelected and onDeselected immediately
void clear();
// Returns the selection, or the one that would return. Dialogs restore it when they close.
Ref<SceneObject> last();
// Whether players are using keys or a gamepad, and need to see the selection.
bool isShown();
// Whether Escape, or B on a gamepad, has already closed a list or ended editing in this frame.
bool tookCancel();
void reveal();  // shows the selection, e.g. after a gamepad has opened a window

// Limits arrow keys and sticks to controls below this object. Empty: no limit.
void confine(const Ref<SceneObject>& root);
bool reaches(const SceneObject& object);

// While this window is active, only this player's devices (if any) control the interface.
void reserve(const Ref<SceneObject>& window, int player);
bool obeysPointer();

}  // namespace engine::selection
