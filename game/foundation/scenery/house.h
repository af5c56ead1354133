#pragma once

#include <vector>

#include "engine/render/renderer.h"

class Creature;

// A roof that fades while a hero is in the trigger below it.
class House : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> roofGo;
  std::vector<engine::Ref<engine::Sprite>> houseShadows;  // appear as the roof fades
  bool changeCreaturesLayerOnEnter = false;               // of creatures inside, except heroes
  engine::SortingLayer changeCreaturesLayer = engine::SortingLayer::Default;

  float alpha = 1;  // of the roof
  bool hide = false;
  std::vector<std::pair<engine::Ref<Creature>, engine::SortingLayer>> cachedLayers;
  std::vector<engine::Ref<engine::Sprite>> roofSprites;

  void enabled() override;
  void lateFrame() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
};
