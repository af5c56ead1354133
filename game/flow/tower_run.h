#pragma once

#include <map>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/constants.h"

// The places of a tower run, in the order that the player gave them.
class TowerMapManagerUI : public engine::Component {
 public:
  // By position; negative ones are left out of the run. temp: as the list is being edited.
  static std::map<int, Locations> GetSortedLocations(bool temp);
  static void SelectLocationSize();  // adds the floors of the next place to the run

  bool isOpen() const { return UNBUILT(false); }
  void But_Show() { UNBUILT(); }
  void But_Hide() { UNBUILT(); }
  void But_StartGame() { UNBUILT(); }
};
