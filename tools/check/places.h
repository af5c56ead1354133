#pragma once

// Whether scenes, world map, bestiary and texts know every place of the world.
void checkPlaces();
