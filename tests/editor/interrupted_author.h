#pragma once

// Somebody draws, saves, renames, tests, makes and opens maps at random. At random moments of that
// his program is killed, or its window closed; so many times. The next start must offer the map as
// it was last saved or backed up, and no map may be dropped or written over without a question.
void expectNoMapIsLost(unsigned seed, int ends);
