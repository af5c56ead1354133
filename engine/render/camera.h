#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

struct RenderCanvas;

// A picture that cameras draw into, to be shown elsewhere. It keeps its content until it is
// cleared.
class RenderTexture : public Asset {
 public:
  int width = 256, height = 256;

  bool resize(Int2 size);                    // true: the size changed, and it is empty now
  std::vector<std::uint8_t> pixels() const;  // RGBA, top row first; empty without a window
  void pixels(const std::vector<std::uint8_t>& rgba);
  std::string png() const;
  bool png(std::string_view file);  // false: invalid, or of another size
  Ref<Picture> picture();           // for sprites and the interface
  RenderCanvas& canvas() const;     // internal: its OpenGL objects

 private:
  mutable std::shared_ptr<RenderCanvas> canvas_;
  Ref<Picture> picture_;
};

// Looks at the world from above.
class CameraView : public Component {
 public:
  float size = 4;             // half the visible height, in cells
  Rect viewport{0, 0, 1, 1};  // share of the screen; nothing is drawn outside
  LayerMask layers = LayerMask::all();
  NESTED_ENUM(Clear, Colour, Nothing)
  Clear clear = Clear::Colour;
  Colour background{0.02f, 0.02f, 0.04f, 1};
  int order = 0;              // lower ones draw first
  Ref<RenderTexture> target;  // empty: the screen

  // Light
  bool lighting = true, shadows = true;
  Colour ambient{0, 0, 0, 0};  // alpha 0: the land's ambient light
  float gain = 1.72f;          // brightness of light on the ground; camp 1.62, editor 1.55
  float relief = 1.15f;        // depth of stone surfaces; camp 1, weak phones 0

  Vec2 toScreen(Vec2 world) const;  // pixels from the lower left
  Vec2 toWorld(Vec2 screen) const;
  Rect seen() const;      // visible part of the world
  Rect onScreen() const;  // in pixels
  float aspect() const;

  Event<> beforeCull, afterRender;

  // The oldest active camera that draws to the screen. Loading screens set `neverMain`.
  static Ref<CameraView> main();
  bool neverMain = false;

  void enabled() override;
  void disabled() override;
};

// Effects on a camera's finished picture. They are on the camera's object; if there are several,
// they are combined. A vignette, blur or veil of 0 is off.
class CameraEffects : public Component {
 public:
  float vignette = 0.72f;  // camp 0.5, editor 0.25
  Colour vignetteColour{0.024f, 0.02f, 0.063f, 1};
  float brightness = 1, contrast = 1, saturation = 1;
  float blur = 0;  // pixels, at a screen height of 720
  float veil = 0;  // the same, while windows cover the picture; see Backdrop
  Colour tint{1, 1, 1, 1};
};

}  // namespace engine
