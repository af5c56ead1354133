#pragma once

// Reports controls of the map editor that do nothing, and parts that its classes do not find.
void checkEditor();
