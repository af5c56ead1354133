#pragma once

#include <string>
#include <vector>

#include "engine/core/maths.h"

namespace engine {
class Picture;
class Texture;
}  // namespace engine

// Manages baked pictures on the graphics card. When a picture is first drawn, it is copied from its
// atlas to a page of a shared texture. So only pictures that a scene has shown use memory, and all
// of them can be drawn in a single call. Larger ones, such as tile sheets, have their own textures.
namespace engine::pages {

// Reads the list of pictures, and registers them as resources.
void open(const std::string& bakedFolder);
void close();
// To be called before drawing. Unloads the last scene's pictures, and the oldest ones when space
// runs out. A Place stays valid until the next call.
void beginFrame();

struct Place {
  Rect area{0, 0, 1, 1};         // the area to which Picture::uv refers
  int layer = 0;                 // in the shared texture
  int relief = -1;               // see Batch::Call
  int normalsOffset = 0;         // distance to its normals in texels, in the shared texture
  const Texture* own = nullptr;  // instead of the shared one

  Rect placed(const Rect& uv) const {
    return {area.x + uv.x * area.width, area.y + uv.y * area.height, uv.width * area.width,
            uv.height * area.height};
  }
};
constexpr int sharedRelief = -3;  // Place::relief of pictures in the shared texture

// Returns the place of a Picture::page, and loads it if necessary.
const Place& use(int page);
// Returns one mipmap level of a page with tile sheets as a texture. All tiles are equally far away,
// so loading the other levels would waste time and memory.
enum class Sheet { Colour, Normal };
unsigned sheet(int page, Sheet kind, int level);
int add(const Texture& made);  // creates a page for a picture that was not baked
void remove(int page);
unsigned shared();          // the shared texture; 0 without a window
constexpr int side = 1024;  // size of a layer in pixels

// Returns the opacity at a position, given like Picture::uv.
float alphaAt(int page, Vec2 uv);

// Reads the drawn part of a baked picture from its file: RGBA, premultiplied, top row first.
std::vector<std::uint8_t> pixels(const Picture& picture, Int2& size);

}  // namespace engine::pages
