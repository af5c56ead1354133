#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

class Material;
class Picture;
class Texture;

// Collects what is to be drawn, the rearmost first, in as few draw calls as possible: pictures of
// all atlases share one. The interface measures in real pixels from the lower left of the screen, a
// camera's batch in cells of the world.
class Batch {
 public:
  // Pictures. Sizes of borders follow `scale`: units of the place for one unit of the picture.
  void picture(const Picture& picture, Rect place, Colour colour = {});
  void picture(const Picture& picture, Rect place, Colour upper, Colour lower);
  void sliced(const Picture& picture, Rect place, float scale, Colour upper, Colour lower);

  // A plain rectangle with round corners and a border inside its edge.
  void box(Rect place, Colour upper, Colour lower, float radius = 0, float border = 0,
           Colour borderColour = {});

  // Anything with four corners, in their order round it.
  struct Corner {
    Vec2 at;
    Vec2 uv;  // 0 to 1, y down
    Colour colour;
  };
  using Corners = std::array<Corner, 4>;
  static Rect around(const Corners& corners);  // of a rectangle, also one that is turned
  void quad(const Corners& corners);           // colour alone
  void quad(const Corners& corners, const Picture& picture);  // uv: within the picture's frame
  void quad(const Corners& corners, const Texture& texture);
  // Letters. A texture of coverage is all there is to them; one of distances (0.5: the edge) can
  // have an outline, which reaches `outline` further out, in the same measure.
  void letter(const Corners& corners, const Texture& coverage);
  void letter(const Corners& corners, const Texture& distances, float outline, Colour ink);

  // For all that follows, until it is changed
  void clip(std::optional<Rect> area);  // what lies outside is cut off; none: nothing is
  const std::optional<Rect>& clip() const { return clip_; }
  void alpha(float factor) { alpha_ = factor; }
  void overlay(Colour colour);                       // mixed over pictures by its alpha
  void additive(float share) { additive_ = share; }  // 1: light that is added to what lies below
  void material(const Material* material);           // none: the plain one

  // For the engine's own renderers: one corner as the shader reads it.
  enum class Paint : std::uint8_t {
    Plain,
    Picture,
    Texture,
    Coverage,
    Distance,
    Box,
    Blob,    // a soft round light; uv: -1 to 1
    Relief,  // a picture with relief, shaded as stone
    Floor    // the same with the dark foot of the walls
  };
  struct Vertex {
    Vec2 at, uv;
    Colour32 colour;
    Colour32 second;  // mixed over a picture by its alpha; a letter's outline; a box's border
    Vec2 anchor;      // the place whose light it takes; half the size of a box
    std::uint16_t radius = 0, border = 0;  // 1/16 units; a letter's outline
    Paint paint = Paint::Plain;
    std::uint8_t page = 0;
    std::uint8_t additive = 0;
    std::uint8_t darkest = 0;  // takes light, but no less than this share; 0: unlit
  };
  static_assert(sizeof(Vertex) == 40);
  // Room for quads of four vertices each, which the caller fills. They are not clipped.
  Vertex* add(int quads, const Texture* texture = nullptr);
  // For a picture: sets what the model says of its texture.
  Vertex* add(int quads, const Picture& picture, Vertex& model);
  // With relief from a page of its own; plain colour can be among them.
  Vertex* addRelief(int quads, int page);

  // What is drawn together.
  struct Call {
    const Material* material;
    const Texture* texture;  // beside the atlases; none: not needed
    int relief;              // page with relief; -1: none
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
