#pragma once

// Limits stored values to what a player can have. A damaged save may contain numbers that the game
// cannot handle, such as two billion potions.
void repairStoredValues();
