#pragma once

// Called when the player leaves a floor for the next one, alone or with friends. Updates the depth
// and the number of consecutive cleared floors, and resets what is counted per floor.
void countFloor();
