#pragma once

#include <functional>
#include <string>

#include "game/foundation/constants.h"

class Partner;

// How players of a party (party.h) start to play together.

// Partner 0 opens a room, and the others join it. Returns when all are in it.
struct Guest {
  std::string name;  // empty: "Player 1" and so on
  CharacterClasses hero = CharacterClasses::WARRIOR;
};
void meetInRoom(Partner& partner, int count, const Guest& guest = {});

// Takes all players from the room to the same floor: "floor_catacombs", or a place like "_shop".
void goDownTogether(Partner& partner, const std::string& scene, int depth = 1);
// The same, but the guests load slowly, and the host does `deed` before they arrive.
void goDownAhead(Partner& partner, const std::string& scene, int depth,
                 const std::function<void()>& deed);

// Leaves an ended run with the button of its result screen.
void comeHome(Partner& partner, double patience = 60);

// The floor's size and its walkable cells, as text; empty if the place has no generated floor.
std::string cellsOfFloor();
// The cells with shallow water, which slows heroes down, followed by those that block them.
std::string waterOfFloor();
