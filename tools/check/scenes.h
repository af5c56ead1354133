#pragma once

// Reports names of missing scenes, in the code and in gates of content.
void checkScenes();
