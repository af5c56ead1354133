#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"

// Puts a marker for its object on the minimap, once the map building is good enough for its kind.
class MinimapTarget : public engine::Component {
 public:
  NESTED_ENUM(MinimapTypes, floor = 0, environment = 1, enemy = 2, character = 3, friendly = 4)

  engine::Ref<engine::SceneObject> MinimapIcon;  // template
  engine::Colour customColor{1, 1, 1, 1};        // white: the colour of the type
  MinimapTypes minimapType = MinimapTypes::floor;
  engine::Ref<engine::Sprite> _minimapIcon;
  float rotateOffset = 0;

  void started() override;
  void UpdateIcon();
  void Replace(MinimapTypes newType);
  void CreateIcon();
  // Whoever paints all sprites of a creature leaves these alone.
  static bool isMarker(const engine::Sprite& sprite);
};

// On a marker that does not turn with whom it marks.
class UprightMarker : public engine::Component {
 public:
  void lateFrame() override;
};

// What has been seen of a floor. The masks are stamped by the processor, so that nothing is drawn
// while they rest, and a save does not wait for the graphics card.
class FogOfWarMode : public engine::Component {
 public:
  bool isDynamic = false;                   // it forgets: only what lies under the masks is clear
  engine::Ref<engine::CameraView> _camera;  // never draws: says what lies in the fog, and holds it
  float maskRadius = 7, softEdge = 2;       // cells, for a mask of scale 1

  void Cover(engine::Int2 floorSize);  // a floor of another size begins in full fog
  void ClearAround(const std::vector<engine::Ref<engine::SceneObject>>& masks);
  float ClearAt(engine::Vec2 place) const;  // 0: in the fog, to 1

  bool isCreated() const { return !clear_.empty(); }
  const std::vector<std::uint8_t>& clear() const { return clear_; }  // rows from the top
  void clear(std::vector<std::uint8_t> texels);

 private:
  void Stamp(const engine::SceneObject& mask);
  void Upload();

  engine::Int2 floorSize_;
  std::vector<std::uint8_t> clear_;
  std::vector<engine::Vec2> stampedAt_;
  bool changed_ = false;
};

// The fog that hides what no hero has seen.
class MinimapFowController : public engine::Component {
 public:
  static constexpr int createdOrder = 3;  // before the bar, which may hide it
  static engine::Ref<MinimapFowController> Instance;

  engine::Ref<engine::SceneObject> _fowMaskTemplate;
  engine::Ref<engine::SceneObject> _minimapFowLayer;
  engine::Ref<engine::SceneObject> _autoClear;             // carries the fog and its camera
  std::vector<engine::Ref<engine::SceneObject>> fowMasks;  // one for each hero

  void created() override;
  void started() override;
  void lateFrame() override;
  void UpdateTargets();
  void ShowFow(bool show);
  engine::Ref<FogOfWarMode> Fog();  // laid over the floor; none while there is no floor

  void SaveMinimap();
  void LoadMinimap();  // at most once
  static void ClearSavedMinimap();
  std::string SaveRenderTextureAsPng();  // empty: there is no fog
  bool LoadRenderTexture(std::string_view png);
};

// The colours that a place's map was drawn for.
class Minimap : public engine::Component {
 public:
  engine::Colour BG_color, Floor_color, Wall_color;  // not read
};
