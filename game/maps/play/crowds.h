#pragma once

class QuarrydeepMap;

// A file of some kilobytes can pile up so many things that the game stands still, and the player
// could not even leave. Leaves out what nobody would place.
void leaveOutCrowds(QuarrydeepMap& map);
