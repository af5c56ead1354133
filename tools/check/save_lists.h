#pragma once

// Reports what the game has and its saves would lose, and lists of the saves whose order changed.
void checkSaveLists();
