#pragma once

// Reports places that the scenes, the world map, the bestiary or the texts do not know.
void checkPlaces();
