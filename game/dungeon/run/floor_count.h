#pragma once

// The player leaves a floor for the next one, alone or with friends: how deep he came, and how many
// cleared floors he left in a row.
void countFloor();
