#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

class Material;
class Picture;
class Texture;

// Collects what is to be drawn, back to front, in as few draw calls as possible: pictures from all
// atlases can share one. The interface is measured in real pixels from the lower left corner of the
// screen, and a camera's batch in cells of the world.
class Batch {
 public:
  // Pictures. `scale` converts units of the picture to units of the place, for the borders.
  void picture(const Picture& picture, Rect place, Colour colour = {});
  void picture(const Picture& picture, Rect place, Colour upper, Colour lower);
  void sliced(const Picture& picture, Rect place, float scale, Colour upper, Colour lower);

  // A plain rectangle with rounded corners and a border inside its edge.
  void box(Rect place, Colour upper, Colour lower, float radius = 0, float border = 0,
           Colour borderColour = {});

  // Any shape with four corners, listed in order around it.
  struct Corner {
    Vec2 at;
    Vec2 uv;  // 0 to 1, y down
    Colour colour;
  };
  using Corners = std::array<Corner, 4>;
  static Rect around(const Corners& corners);                 // of rectangles, even if rotated
  void quad(const Corners& corners);                          // without a picture
  void quad(const Corners& corners, const Picture& picture);  // uv: within the picture's frame
  void quad(const Corners& corners, const Texture& texture);
  // Letters. A texture contains either coverage or distances from the edge (0.5). The latter can
  // have an outline, which ends `outline` further out, in the same unit.
  void letter(const Corners& corners, const Texture& coverage);
  void letter(const Corners& corners, const Texture& distances, float outline, Colour ink);

  // These apply to everything that follows, until they are changed.
  void clip(std::optional<Rect> area);  // cuts off what is outside; empty: nothing
  const std::optional<Rect>& clip() const { return clip_; }
  void alpha(float factor) { alpha_ = factor; }
  void overlay(Colour colour);                       // mixed over pictures, according to its alpha
  void additive(float share) { additive_ = share; }  // 1: light, added to what is below
  void material(const Material* material);           // null: the default

  // For the engine's renderers: a corner as the shader reads it.
  enum class Paint : std::uint8_t {
    Plain,
    Picture,
    Texture,
    Coverage,
    Distance,
    Box,
    Blob,    // soft round light; uv: -1 to 1
    Relief,  // picture with relief, lit like stone
    Floor    // the same, darkened at the foot of walls
  };
  struct Vertex {
    Vec2 at, uv;
    Colour32 colour;
    Colour32 second;  // mixed over a picture by its alpha; outline of a letter; border of a box
    Vec2 anchor;      // position whose light it gets; for a box, half its size
    std::uint16_t radius = 0, border = 0;  // 1/16 units; a letter's outline
    Paint paint = Paint::Plain;
    std::uint8_t page = 0;
    std::uint8_t additive = 0;
    std::uint8_t darkest = 0;  // is lit, with at least this share of light; 0: not lit
  };
  static_assert(sizeof(Vertex) == 40);
  // Returns space for quads of four vertices each, which the caller fills. They are not clipped.
  Vertex* add(int quads, const Texture* texture = nullptr);
  // For a picture. Fills in what depends on its texture in `model`.
  Vertex* add(int quads, const Picture& picture, Vertex& model);
  // For relief from the given page. Plain colours can be among the quads.
  Vertex* addRelief(int quads, int page);

  // A draw call.
  struct Call {
    const Material* material;
    const Texture* texture;  // in addition to the atlases, or null
    int relief;              // page of the relief; -1: none
    int first, count;        // vertices
  };
  const std::vector<Call>& calls() const { return calls_; }
  const std::vector<Vertex>& vertices() const { return vertices_; }
  bool isEmpty() const { return calls_.empty(); }
  void clear();

 private:
  Vertex* add(int quads, const Texture* texture, int relief);
  void put(std::array<Vertex, 4>& corners, const Texture* texture = nullptr, int relief = -1);

  std::vector<Vertex> vertices_;
  std::vector<Call> calls_;
  std::optional<Rect> clip_;
  float alpha_ = 1, additive_ = 0;
  Colour32 overlay_{0, 0, 0, 0};
  const Material* material_ = nullptr;
};

}  // namespace engine
