#pragma once

#include <vector>

#include "engine/core/component.h"

class InEditor_TilesDropdown;

// Asks for the size, floor and walls of a new map.
class InEditor_UI_CreateNewMapWindow : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> _dd_sizeX, _dd_sizeY;
  engine::Ref<InEditor_TilesDropdown> _dd_fillFloor, _dd_fillWalls;

  void created() override;
  void ShowUI(bool show);
  void Btn_CreateNewMap();

 private:
  std::vector<int> mapSizes;  // in cells, in the order of the dropdowns
};
