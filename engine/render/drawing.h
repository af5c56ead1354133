#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/render/batch.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

// What the files of this folder know of each other. OpenGL stays in their .cpp files.
namespace engine {

class KeptGround;

// A linear way from places in the world to somewhere else.
struct Placing {
  Vec2 scale{1, 1}, shift;
  Vec2 operator()(Vec2 p) const { return {p.x * scale.x + shift.x, p.y * scale.y + shift.y}; }
  static Placing between(Rect from, Rect to) {
    Vec2 s{to.width / from.width, to.height / from.height};
    return {s, {to.x - from.x * s.x, to.y - from.y * s.y}};
  }
};

// The light over what a camera sees.
struct LightMap {
  unsigned light = 0, slope = 0;  // textures
  Placing place;                  // from the world, 0 to 1
  float gain = 1, relief = 1;
  float ambient = 1;  // its brightness
  bool on = false;    // off: the ground is evenly bright and figures keep their colours
};
// How much the walls darken the floor at their foot.
struct FootMap {
  unsigned texture = 0;
  Placing place;  // from the world
};
// First what the processor has to work out, then what the graphics card does.
void prepareLight(const CameraView& camera, const Rect& seen);
LightMap drawLight(const CameraView& camera, const Rect& seen);
// A soft round light: what halos, flames, dust and sparks are made of. Added to what lies below.
void drawBlob(Batch& batch, Vec2 at, float radius, Colour colour);
// The shine round lights that have one.
void drawHalos(Batch& batch, const CameraView& camera, const Rect& seen);

// How a batch gets onto its target.
struct View {
  Placing place;  // to -1 to 1
  Vec2 pixels;    // of the target
  const LightMap* light = nullptr;
  Colour vignette{0, 0, 0, 0};    // alpha: its strength
  const FootMap* foot = nullptr;  // paints the ground without light, see KeptGround
};

// What the shaders of the ground need besides.
struct GroundLook {
  enum class Shader { Sheet, Rock, Water, Decal, Snow, Kept } shader = Shader::Decal;
  unsigned waves = 0;  // texture
  const KeptGround* kept = nullptr;
  float time = 0;
};
// Quads in a batch that name no page with relief
constexpr int waterPage = -2, keptPage = -4;

// The ground of all tilemaps, in the same two steps.
void prepareGround(const CameraView& camera, const Rect& seen);
bool groundIsSeen();
bool groundFills(const Rect& seen);  // nothing behind it can be seen there
// The stone of a floor or wall on a cell; none for water.
Ref<Picture> groundPicture(const Tile& tile, Int2 cell);
// Whether a wall, a basin or a higher floor lies over what a tilemap of this order has there; over
// what is flat, snow does too.
bool groundHides(Int2 cell, int order, bool isFlat = false);
void drawGround(const View& view, const CameraView& camera, const Rect& seen);
void forgetGround();

struct Drawing {
  // All that is switched on, in no order. Each knows its place in the list.
  static std::vector<Renderer*> renderers;
  static std::vector<CameraView*> cameras;
  static std::vector<Light*> lights;
  static std::vector<ShadowCaster*> casters;
  static std::vector<Particles*> particles;  // renderers too
  static std::vector<Trail*> trails;
  static std::vector<Tilemap*> tilemaps;

  // Which figure an object belongs to, and where it lies among the figure's parts.
  struct Belongs {
    Figure* figure = nullptr;  // none: it stands for itself
    int depth = 0;
  };
  static Belongs belonging(const SceneObject& object);
  // Places the parts of all figures that cameras can see.
  static void pose(float delta);

  // What a camera sees, sorted, in two parts: below and above its dark corners.
  struct Picture {
    Batch below, above;
  };
  static void collect(const CameraView& camera, const Rect& seen, float pixel, Picture& picture);

  // Sends a batch to the target that is bound.
  static void send(const Batch& batch, const View& view, const GroundLook* ground = nullptr);

  static void draw(CameraView& camera);
  static void drawAll();
  static void advance(float delta, float unscaledDelta);
};

// What the last frame cost.
struct DrawingCost {
  int calls = 0, quads = 0, fullScreen = 0;  // passes over the whole screen
  double seconds = 0;                        // on the processor, calls of OpenGL left out
};
extern DrawingCost drawingCost;

}  // namespace engine
