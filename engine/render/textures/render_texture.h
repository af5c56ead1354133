#pragma once

#include "engine/render/textures/texture.h"

namespace engine {

// The OpenGL objects of a RenderTexture.
struct RenderCanvas {
  RenderCanvas(int width, int height);
  ~RenderCanvas();
  RenderCanvas(const RenderCanvas&) = delete;

  Texture texture;
  unsigned frame = 0;  // OpenGL's frame buffer
  int page = -1;
};

}  // namespace engine
