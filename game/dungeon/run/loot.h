#pragma once

// Loot drops one thing per frame. This drops the rest at once, so that saves contain it.
void dropWaitingLoot();
