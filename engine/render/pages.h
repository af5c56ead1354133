#pragma once

#include <string>
#include <vector>

#include "engine/core/maths.h"

namespace engine {
class Picture;
class Texture;
}  // namespace engine

// The pages of the baked atlases. Those without relief share one texture of several layers, so that
// all their pictures can be drawn in one call.
namespace engine::pages {

// Reads which pictures there are, and offers them as resources. Textures are loaded when one of
// their pictures is first drawn.
void open(const std::string& bakedFolder);
void close();

// Loads the page if that is still to be done.
struct Place {
  bool relief = false;              // it has textures of its own
  int layer = 0;                    // of the shared texture
  unsigned colour = 0, normal = 0;  // of OpenGL, with relief
  const Texture* drawn = nullptr;   // made while playing
};
const Place& use(int page);
int add(const Texture& made);  // a page for what was not baked
void remove(int page);
unsigned shared();  // the texture of several layers; 0: nothing in it yet

// Opacity of a place on the page, 0 to 1 from the upper left of its texture.
float alphaAt(int page, Vec2 uv);

// What is drawn of a baked picture: RGBA, premultiplied, upper row first. Read from its file.
std::vector<std::uint8_t> pixels(const Picture& picture, Int2& size);

}  // namespace engine::pages
