#pragma once

#include "engine/render/textures/texture.h"

namespace engine {

// What a RenderTexture holds on the graphics card.
struct RenderCanvas {
  RenderCanvas(int width, int height);
  ~RenderCanvas();
  RenderCanvas(const RenderCanvas&) = delete;

  Texture texture;
  unsigned frame = 0;  // of OpenGL
  int page = -1;
};

}  // namespace engine
