#pragma once

#include <functional>

class Friend;
class Partner;

// Plays a shared run automatically: the player fights, loots and votes until `isDone`. After
// `patience` seconds on a floor, he goes to the stairs. Nobody can die, so luck doesn't matter.
void playUntil(Partner& partner, Friend& me, double patience, const std::function<bool()>& isDone);

bool isOnFloor(int floor);
