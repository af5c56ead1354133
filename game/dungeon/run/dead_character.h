#pragma once

#include <string>
#include <vector>

#include "game/foundation/constants.h"
#include "game/persistence/forward.h"

// What a fallen hero leaves behind for a later run.
struct DeadCharacterData {
  c::MapTypes location = c::MapTypes::CATACOMBS;
  bool endlessDung = false;
  int floor = 0;
  std::vector<std::string> equipment;  // items in their saved form
  std::vector<std::string> artifacts;

  // Stores the body of a hero who has died or given up. `gear` has the hero's equipment.
  static void storeBody(int heroClass, const Dung& gear, c::MapTypes place, int floor);
  // Whether the body has equipment that is not borrowed. The fortress keeps what it has lent.
  bool hasLostGear() const;
  // Returns the name of the place where a hero lost gear. Empty if there is none to win back.
  static std::string placeOf(int heroClass);
  // There is one body per class. Returns which gear these players would lose by leaving another.
  static std::string earlierGearWarning(int players);
};
