#pragma once

// Reports what a generator can place but a saved floor would lose, or bring back twice.
void checkPlaced();
