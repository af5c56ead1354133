#pragma once

// Reports ways that lead to a scene which does not exist: names in the code, and gates in content.
void checkScenes();
