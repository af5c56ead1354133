#pragma once

// Loot falls one by one. What still waits for its frame does so now: a save holds only what lies.
void dropWaitingLoot();
