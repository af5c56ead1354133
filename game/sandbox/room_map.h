#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A room drawn with letters, for scenes that are not a floor of a dungeon.
class RoomMap : public engine::Component {
 public:
  static constexpr int createdOrder = 2;  // before objects that need the walls when they start

  // From top to bottom: '#' wall, '%' wall that can fall, '.' floor, '~' deep water, '=' shallow
  // water. The upper left letter is cell (0, top).
  std::vector<std::string> rows;
  int top = 0;
  int margin = 6;  // cells of wall around all rows, which hide where the rock ends
  engine::Ref<engine::Tile> floor, wall, water;
  engine::Ref<engine::Tile> minimapFloor;       // empty: not shown on the minimap
  engine::Ref<engine::SceneObject> floorLayer;  // template of the layer for '.'; may be empty
  engine::Ref<engine::SceneObject>
      wallLayer;                           // disabled template of the layer for '#'; may be empty
  engine::Ref<engine::SceneObject> walls;  // instead of wallLayer: disabled object of the scene
  engine::Ref<engine::SceneObject> shallows;  // template of the layer for '='
  engine::Ref<engine::Tile> shallowWater;

  void created() override;

 private:
  void paintWalls();
  void paintMargin(engine::Tilemap& map) const;
  engine::Ref<engine::SceneObject> paint(const std::string& letters, const char* layer);
  void paint(const std::string& letters, engine::Tilemap& map) const;
  void paint(const std::string& letters, const engine::Ref<engine::Tile>& tile,
             engine::Tilemap& map) const;
};
