#pragma once

#include <vector>

#include "engine/core/component.h"

// Marks a place of the world map where heroes have fallen: a marker for each class, with the floor.
class WorldMap_DeadCharPreview : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> charPreview;
  std::vector<engine::Ref<engine::Label>> floorNumbers;

  void ActivatePreview(int charIndex, int floor);
  void RecalculateSpaces();

  void created() override;
};
