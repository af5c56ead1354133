#pragma once

// The mouse wheel turns things, by steps that the keys beside it choose.
float editorWheelTurn();  // degrees; 0: it does something else
bool editorWheelTurns();  // one of them is held

// Ctrl or Command, also in the frame that lets it go: after a slow one, other keys were faster.
bool editorCtrlHeld();

// A letter that was pressed together with Ctrl chooses no tool, also when Ctrl is let go first.
void noteEditorShortcuts();  // in each frame
bool editorToolKeyReleased(const char* key);
