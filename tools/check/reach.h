#pragma once

// Each thing of the game's world must be named by something that a player gets to.
void checkReach();
