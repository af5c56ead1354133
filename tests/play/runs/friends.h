#pragma once

#include <functional>

class Friend;
class Partner;

// One of a party in a run, played by the machine: he fights, loots and votes until it is done. For
// so many seconds on a floor, then he makes for the stairs. Nobody dies, so that it takes no luck.
void playUntil(Partner& partner, Friend& me, double patience, const std::function<bool()>& isDone);

bool isOnFloor(int floor);
