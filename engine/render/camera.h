#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

struct RenderCanvas;

// A picture that cameras draw into, to be shown elsewhere. It keeps what was drawn until a camera
// clears it.
class RenderTexture : public Asset {
 public:
  int width = 256, height = 256;

  bool resize(Int2 size);                    // true: it had another size, and is empty now
  std::vector<std::uint8_t> pixels() const;  // RGBA, from the top left; empty without a window
  void pixels(const std::vector<std::uint8_t>& rgba);
  std::string png() const;
  bool png(std::string_view file);  // false: broken, or of another size
  Ref<Picture> picture();           // shows it in sprites and the interface
  RenderCanvas& canvas() const;     // on the graphics card

 private:
  mutable std::shared_ptr<RenderCanvas> canvas_;
  Ref<Picture> picture_;
};

// Looks at the world from above.
class CameraView : public Component {
 public:
  float size = 4;             // half the height of what it sees, cells
  Rect viewport{0, 0, 1, 1};  // share of the screen; what lies past it is cut off
  LayerMask layers = LayerMask::all();
  NESTED_ENUM(Clear, Colour, Nothing)
  Clear clear = Clear::Colour;
  Colour background{0.02f, 0.02f, 0.04f, 1};
  int order = 0;              // lower ones draw first
  Ref<RenderTexture> target;  // none: the screen

  // Light
  bool lighting = true, shadows = true;
  Colour ambient{0, 0, 0, 0};  // alpha 0: that of the land
  float gain = 1.72f;          // how bright light shows on the ground; camp 1.62, editor 1.55
  float relief = 1.15f;        // how deep stones look; camp 1, weak phones 0

  Vec2 toScreen(Vec2 world) const;  // pixels from the lower left
  Vec2 toWorld(Vec2 screen) const;
  Rect seen() const;      // in the world
  Rect onScreen() const;  // in pixels
  float aspect() const;

  Event<> beforeCull, afterRender;

  // The first active one that draws to the screen; a loading screen's never counts as it.
  static Ref<CameraView> main();
  bool neverMain = false;

  void enabled() override;
  void disabled() override;
};

// What lies over a camera's finished picture; beside the camera, where several work together.
// Strength 0: nothing.
class CameraEffects : public Component {
 public:
  float vignette = 0.72f;  // camp 0.5, editor 0.25
  Colour vignetteColour{0.024f, 0.02f, 0.063f, 1};
  float brightness = 1, contrast = 1, saturation = 1;
  float blur = 0;  // pixels at a height of 720
  float veil = 0;  // the same, while windows lie over the picture: see Backdrop
  Colour tint{1, 1, 1, 1};
};

}  // namespace engine
