#pragma once

#include <vector>

#include "engine/render/renderer.h"

class Floor;
struct FloorLight;

// A small thing that lies about, in some variants.
struct LitterKind {
  NESTED_ENUM(Place, Anywhere,
              Open,  // where the floor goes on to all sides: for what is larger than a cell
              Edge,  // at the foot of a wall
              Face)  // on a wall that players see from the front
  Place place = Place::Anywhere;
  std::vector<engine::Ref<engine::Picture>> pictures;
  int weight = 10;      // among all that fit the place
  float apart = 0;      // cells to the next one of its kind
  bool turned = false;  // by any angle
  engine::Colour colour;
};

// Rubble, bones, cracks and stains all over a floor: pictures without bodies that nobody has to
// walk around. They lie in one list, and are painted onto the ground.
class FloorLitter : public engine::Renderer {
 public:
  std::vector<LitterKind> kinds;
  float onFloor = 0.35f, onFaces = 0.3f;  // share of the cells that have something

  struct Piece {
    int kind = 0;
    engine::Ref<engine::Picture> picture;
    engine::Int2 cell;
    engine::Vec2 position;
    float angle = 0;
    bool mirrored = false;
  };
  // The same cells always have the same litter, so peers and restored floors need not be told.
  void scatter(const Floor& floor, const std::vector<FloorLight>& lights);
  void clear(engine::Int2 cell);  // of what lies there or reaches in
  const std::vector<Piece>& pieces() const { return pieces_; }

  engine::Rect bounds() const override;
  void draw(engine::Batch& batch, const Look& look) override;
  std::uint64_t paintVersion() const override { return version_; }

 private:
  std::vector<Piece> pieces_;
  std::uint64_t version_ = 1;
  engine::Rect bounds_;
};
