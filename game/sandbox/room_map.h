#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A room drawn with letters, for scenes that are no floor of a dungeon.
class RoomMap : public engine::Component {
 public:
  static constexpr int createdOrder = 2;  // whoever starts in the room finds its walls

  // From above: '#' wall, '%' wall that can fall, '.' floor, '~' deep water, '=' shallow water. The
  // upper left letter is cell (0, top).
  std::vector<std::string> rows;
  int top = 0;
  int margin = 6;  // cells of wall around all rows, so that nobody sees where the rock ends
  engine::Ref<engine::Tile> floor, wall, water;
  engine::Ref<engine::Tile> minimapFloor;       // none: the minimap does not show the room
  engine::Ref<engine::SceneObject> floorLayer;  // template of the layer for '.'; or none
  engine::Ref<engine::SceneObject>
      wallLayer;                           // template of the layer for '#', switched off; or none
  engine::Ref<engine::SceneObject> walls;  // in its place: one of the scene's own, switched off
  engine::Ref<engine::SceneObject> shallows;  // template of the layer that '=' is painted on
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
