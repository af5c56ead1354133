#pragma once

class Generation;

// Pools lie where the place and its depth want them, whatever stands there. So trifles go from
// them, and everything else that stands on the ground gets a dry spot.
void keepThingsDry(Generation& floor);
