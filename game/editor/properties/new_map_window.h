#pragma once

#include <vector>

#include "engine/core/component.h"

class InEditor_TilesDropdown;

// Asks for the size of a new map, its floor and its walls.
class InEditor_UI_CreateNewMapWindow : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> _dd_sizeX, _dd_sizeY;
  engine::Ref<InEditor_TilesDropdown> _dd_fillFloor, _dd_fillWalls;

  void created() override;
  void ShowUI(bool show);
  void Btn_CreateNewMap();

 private:
  std::vector<int> mapSizes;  // in cells, as the dropdowns list them
};
