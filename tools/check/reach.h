#pragma once

// Reports things of the game's world that players cannot find, because nothing refers to them.
void checkReach();
