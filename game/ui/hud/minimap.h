#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"

// Adds a marker for its object to the minimap, if the map building has the level for this type.
class MinimapTarget : public engine::Component {
 public:
  NESTED_ENUM(MinimapTypes, floor = 0, environment = 1, enemy = 2, character = 3, friendly = 4)

  engine::Ref<engine::SceneObject> MinimapIcon;  // template
  engine::Colour customColor{1, 1, 1, 1};        // white: default colour of the type
  MinimapTypes minimapType = MinimapTypes::floor;
  engine::Ref<engine::Sprite> _minimapIcon;
  float rotateOffset = 0;

  void started() override;
  void UpdateIcon();
  void Replace(MinimapTypes newType);
  void CreateIcon();
  // For code that colours all sprites of a creature: markers must be skipped.
  static bool isMarker(const engine::Sprite& sprite);
};

// Keeps a marker upright when the object that it marks turns.
class UprightMarker : public engine::Component {
 public:
  void lateFrame() override;
};

// Which parts of a floor have been seen. The CPU calculates it, so that nothing is drawn while the
// heroes stand still, and saving does not wait for the graphics card.
class FogOfWarMode : public engine::Component {
 public:
  bool isDynamic = false;                   // only the surroundings of the masks are clear
  engine::Ref<engine::CameraView> _camera;  // never draws: its area and picture are the fog's
  float maskRadius = 7, softEdge = 2;       // cells, for a mask with scale 1

  void Cover(engine::Int2 floorSize);  // starts with full fog if the size has changed
  void ClearAround(const std::vector<engine::Ref<engine::SceneObject>>& masks);
  float ClearAt(engine::Vec2 place) const;  // 0 (fog) to 1 (clear)

  bool isCreated() const { return !clear_.empty(); }
  const std::vector<std::uint8_t>& clear() const { return clear_; }  // by rows, top first
  void clear(std::vector<std::uint8_t> texels);

 private:
  void Stamp(const engine::SceneObject& mask);
  void Upload();

  engine::Int2 floorSize_;
  std::vector<std::uint8_t> clear_;
  std::vector<engine::Vec2> stampedAt_;
  bool changed_ = false;
};

// The fog over everything that no hero has seen yet.
class MinimapFowController : public engine::Component {
 public:
  static constexpr int createdOrder = 3;  // before the top bar, which may hide the fog
  static engine::Ref<MinimapFowController> Instance;

  engine::Ref<engine::SceneObject> _fowMaskTemplate;
  engine::Ref<engine::SceneObject> _minimapFowLayer;
  engine::Ref<engine::SceneObject> _autoClear;             // has the FogOfWarMode and its camera
  std::vector<engine::Ref<engine::SceneObject>> fowMasks;  // one for each hero

  void created() override;
  void started() override;
  void lateFrame() override;
  void UpdateTargets();
  void ShowFow(bool show);
  engine::Ref<FogOfWarMode> Fog();  // adapted to the floor; empty without a floor

  void SaveMinimap();
  void LoadMinimap();  // loads the saved fog and deletes it from the store
  static void ClearSavedMinimap();
  std::string SaveRenderTextureAsPng();  // empty: no fog
  bool LoadRenderTexture(std::string_view png);
};

// The colours of a place's map.
class Minimap : public engine::Component {
 public:
  engine::Colour BG_color, Floor_color, Wall_color;  // not read
};
