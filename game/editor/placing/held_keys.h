#pragma once

// The mouse wheel turns things, by steps that the keys beside it choose.
float editorWheelTurn();  // degrees; 0: it does something else

// Ctrl or Command, also in the frame that lets it go: after a slow one, other keys were faster.
bool editorCtrlHeld();
