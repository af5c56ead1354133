#pragma once

class Generation;

// Pools are placed regardless of what stands on the floor. So this removes small things that lie in
// water, and dries the ground under all others.
void keepThingsDry(Generation& floor);
