#pragma once

// The map editor is open: things are only looked at, and nobody plays.
bool isInEditor();
