#pragma once

// The mouse wheel turns things, by steps that the keys beside it choose.
float editorWheelTurn();  // degrees; 0: it does something else
