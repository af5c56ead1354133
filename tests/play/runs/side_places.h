#pragma once

// Places beside the way, fought through by the machine player.
namespace sides {

void surviveAmbush(const char* scene);

// Through a gate on a floor, back, and in again: the floor is as it was, and what was killed and
// looted in the lair stays gone.
void plunderLair(const char* scene);

// Who leaves the chest of his victory closed finds it again.
void leaveReward(const char* scene);

}  // namespace sides
