#pragma once

constexpr int mostQuickSlots = 5;

// The number bought in the fortress, limited in case the store is damaged.
int quickSlotsOfFortress();
