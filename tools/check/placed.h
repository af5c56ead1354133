#pragma once

// Reports things that a generator can place, but that a saved floor would lose or contain twice.
void checkPlaced();
