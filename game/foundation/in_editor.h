#pragma once

// Whether the map editor is open. Objects are then only shown, and nobody plays.
bool isInEditor();
