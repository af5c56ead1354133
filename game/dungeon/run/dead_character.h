#pragma once

#include <string>
#include <vector>

#include "game/foundation/constants.h"
#include "game/persistence/forward.h"

// What a fallen hero leaves for the next one to find.
struct DeadCharacterData {
  c::MapTypes location = c::MapTypes::CATACOMBS;
  bool endlessDung = false;
  int floor = 0;
  std::vector<std::string> equipment;  // items as saved
  std::vector<std::string> artifacts;

  // He fell there, or has given up. His gear is that of the record.
  static void leave(int heroClass, const Dung& gear, c::MapTypes place, int floor);
  static std::string placeOf(int heroClass);  // as players read it; empty: he has lost nothing
  // There is one body of each class: what another one costs these players, or nothing.
  static std::string costOfAnother(int players);
};
