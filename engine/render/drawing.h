#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/render/batch.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

// Shared by the files of this folder. Only their .cpp files use OpenGL.
namespace engine {

class KeptGround;

// A linear transformation from the world to another area.
struct Placing {
  Vec2 scale{1, 1}, shift;
  Vec2 operator()(Vec2 p) const { return {p.x * scale.x + shift.x, p.y * scale.y + shift.y}; }
  static Placing between(Rect from, Rect to) {
    Vec2 s{to.width / from.width, to.height / from.height};
    return {s, {to.x - from.x * s.x, to.y - from.y * s.y}};
  }
};

// The light on what a camera sees.
struct LightMap {
  unsigned light = 0, slope = 0;  // textures
  Placing place;                  // from world to texture coordinates
  float gain = 1, relief = 1;
  float ambient = 1;  // brightness of the ambient light
  bool on = false;    // false: the ground is evenly lit, and figures keep their colours
};
// How much walls darken the floor in front of them.
struct FootMap {
  unsigned texture = 0;
  Placing place;  // from the world
};
// `prepareLight` does the work of the processor, `drawLight` that of the graphics card.
void prepareLight(const CameraView& camera, const Rect& seen);
LightMap drawLight(const CameraView& camera, const Rect& seen);
// Adds a soft round light, as used for halos, flames, dust and sparks.
void drawBlob(Batch& batch, Vec2 at, float radius, Colour colour);
// Draws the glow around lights that have a halo.
void drawHalos(Batch& batch, const CameraView& camera, const Rect& seen);

// How a batch is drawn to its target.
struct View {
  Placing place;  // from the world to -1 to 1
  Vec2 pixels;    // size of the target
  const LightMap* light = nullptr;
  Colour vignette{0, 0, 0, 0};    // alpha: strength
  const FootMap* foot = nullptr;  // if set, the ground is painted without light; see KeptGround
};

// Additional data for the ground's shaders.
struct GroundLook {
  enum class Shader { Sheet, Rock, Water, Decal, Snow, Kept } shader = Shader::Decal;
  unsigned waves = 0;  // texture
  const KeptGround* kept = nullptr;
  float time = 0;
};
// Replace the page of relief for water and for the kept ground
constexpr int waterPage = -2, keptPage = -4;

// The ground of all tilemaps, divided like light into `prepareGround` and `drawGround`.
void prepareGround(const CameraView& camera, const Rect& seen);
bool isGroundSeen();
bool groundFills(const Rect& seen);  // completely covers this area
// Returns the stone of a floor or wall on this cell, or an empty reference for water.
Ref<Picture> groundPicture(const Tile& tile, Int2 cell);
// Whether a wall, basin or higher floor covers a tilemap of this order there. Snow also covers flat
// things.
bool groundHides(Int2 cell, int order, bool isFlat = false);
void drawGround(const View& view, const CameraView& camera, const Rect& seen);
void forgetGround();

struct Drawing {
  // Everything that is enabled, in any order. Each object knows its index.
  static std::vector<Renderer*> renderers;
  static std::vector<CameraView*> cameras;
  static std::vector<Light*> lights;
  static std::vector<ShadowCaster*> casters;
  static std::vector<Particles*> particles;  // also in renderers
  static std::vector<Trail*> trails;
  static std::vector<Tilemap*> tilemaps;

  // The figure to which an object belongs, and its position among the figure's parts.
  struct Belongs {
    Figure* figure = nullptr;  // null: drawn on its own
    int depth = 0;
  };
  static Belongs belonging(const SceneObject& object);
  // Poses the parts of all figures that cameras can see.
  static void pose(float delta);

  // What a camera sees, sorted and split into what is below and above the vignette.
  struct Picture {
    Batch below, above;
  };
  static void collect(const CameraView& camera, const Rect& seen, float pixel, Picture& picture);

  // Draws a batch to the bound target.
  static void submit(const Batch& batch, const View& view, const GroundLook* ground = nullptr);

  static void draw(CameraView& camera);
  static void drawAll();
  static void advance(float delta, float unscaledDelta);
};

// The cost of the last frame.
struct DrawingCost {
  int calls = 0, quads = 0, fullScreen = 0;  // fullScreen: passes over the whole screen
  double seconds = 0;                        // on the processor, without OpenGL calls
};
extern DrawingCost drawingCost;

}  // namespace engine
