#pragma once

constexpr int mostQuickSlots = 5;

// As the fortress gives them; a damaged store cannot ask for more.
int quickSlotsOfFortress();
