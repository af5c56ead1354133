#pragma once

#include <string>
#include <vector>

#include "engine/core/maths.h"

namespace engine {
class Picture;
class Texture;
}  // namespace engine

// Where baked pictures lie on the graphics card. A picture is copied from its atlas onto a page of
// one shared texture when it is first drawn, so a scene holds only what it has shown, and all of it
// can be drawn in one call. What is too large for that, as tile sheets are, has its own textures.
namespace engine::pages {

// Reads which pictures there are, and offers them as resources.
void open(const std::string& bakedFolder);
void close();
// Before anything is drawn: lets go of the last scene's pictures, and of the oldest when the pages
// run short. Places hold until the next call.
void beginFrame();

struct Place {
  Rect area{0, 0, 1, 1};         // what Picture::uv counts in
  int layer = 0;                 // of the shared texture
  int relief = -1;               // as in Batch::Call
  int toNormals = 0;             // texels to the right, in the shared texture
  const Texture* own = nullptr;  // instead of the shared one

  Rect placed(const Rect& uv) const {
    return {area.x + uv.x * area.width, area.y + uv.y * area.height, uv.width * area.width,
            uv.height * area.height};
  }
};
constexpr int sharedRelief = -3;  // Place::relief of what lies in the shared texture

// Takes Picture::page. Loads it if that is still to be done.
const Place& use(int page);
// A level of a page with tile sheets, as a texture of its own: they are all equally far away, so
// the others would only take time and memory.
enum class Sheet { Colour, Normal };
unsigned sheet(int page, Sheet kind, int level);
int add(const Texture& made);  // a page for what was not baked
void remove(int page);
unsigned shared();          // the texture of several layers; 0: no window
constexpr int side = 1024;  // of a layer

// Opacity of a place, measured as Picture::uv.
float alphaAt(int page, Vec2 uv);

// What is drawn of a baked picture: RGBA, premultiplied, upper row first. Read from its file.
std::vector<std::uint8_t> pixels(const Picture& picture, Int2& size);

}  // namespace engine::pages
