#pragma once

// Draws, saves, renames, tests, creates and opens maps at random. At random moments, the game is
// killed or its window closed, `ends` times in all. The next start must offer the map as last saved
// or backed up, and no map may be dropped or overwritten without a question.
void expectNoMapIsLost(unsigned seed, int ends);
