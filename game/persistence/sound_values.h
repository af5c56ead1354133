#pragma once

// A damaged store or save may hold numbers with which the game cannot count, such as two thousand
// million potions. This brings them back to what a player can have.
void makeStoredValuesSound();
