#pragma once

#include <functional>
#include <string>

#include "game/foundation/constants.h"

class Partner;

// How players who are in step (party.h) come to play together.

// Partner 0 opens a room, and the others join him. Afterwards all know all.
struct Guest {
  std::string name;  // empty: "Player 1" and so on
  CharacterClasses hero = CharacterClasses::WARRIOR;
};
void meetInRoom(Partner& partner, int count, const Guest& guest = {});

// From the room down to a floor that all have: "floor_catacombs", or a place like "_shop".
void goDownTogether(Partner& partner, const std::string& scene, int depth = 1);
// The others load it slowly, and the host does that before they are there.
void goDownAhead(Partner& partner, const std::string& scene, int depth,
                 const std::function<void()>& deed);

// By the button of the result, when a run has ended.
void comeHome(Partner& partner, double patience = 60);

// Those on which one can walk, with the size of their grid; empty: the place needs no floor.
std::string cellsOfFloor();
// Those with water, which slows heroes down, and then those with pools, which stop them.
std::string waterOfFloor();
