#pragma once

// The player leaves a floor for the next one, alone or with friends: how deep he came, how many
// cleared floors he left in a row, and what is counted anew on each.
void countFloor();
