#pragma once

// The mouse wheel rotates things while certain keys are held, which determine the step.
float editorWheelTurn();  // degrees; 0: no rotation
bool editorWheelTurns();  // one of these keys is held

// Whether Ctrl or Command is held. Still true in the frame in which it is released, because in a
// slow frame, other keys may have been pressed before.
bool editorCtrlHeld();

// Letters pressed together with Ctrl do not select a tool, even if Ctrl is released first.
void noteEditorShortcuts();  // to be called every frame
bool editorToolKeyReleased(const char* key);
