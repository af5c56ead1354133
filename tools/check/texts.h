#pragma once

// Reports texts that address the player as several people, or as a stranger.
void checkTexts();
