#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// A picture that cameras draw into, to be shown elsewhere.
class RenderTexture : public Asset {
 public:
  int width = 256, height = 256;

  std::vector<std::uint8_t> pixels() const;  // RGBA, from the top left
  void pixels(const std::vector<std::uint8_t>& rgba);
  Ref<Picture> picture();
};

// Looks at the world from above.
class CameraView : public Component {
 public:
  float size = 4;             // half the height of what it sees, cells
  Rect viewport{0, 0, 1, 1};  // share of the screen; may reach past it
  LayerMask layers = LayerMask::all();
  NESTED_ENUM(Clear, Colour, Nothing)
  Clear clear = Clear::Colour;
  Colour background{0.02f, 0.02f, 0.04f, 1};
  int order = 0;              // lower ones draw first
  Ref<RenderTexture> target;  // none: the screen
  bool lighting = true;

  Vec2 toScreen(Vec2 world) const;  // pixels from the lower left
  Vec2 toWorld(Vec2 screen) const;
  Rect seen() const;  // in the world
  float aspect() const;

  Event<> beforeCull, afterRender;

  // The first active one that draws to the screen; a loading screen's never counts as it.
  static Ref<CameraView> main();
  bool neverMain = false;
};

// What lies over a camera's finished picture. Strength 0: nothing.
class CameraEffects : public Component {
 public:
  float vignette = 0.72f;
  Colour vignetteColour{0.024f, 0.02f, 0.063f, 1};
  float brightness = 1, contrast = 1, saturation = 1;
  float blur = 0;  // pixels at a height of 720
  Colour tint{1, 1, 1, 1};
};

}  // namespace engine
