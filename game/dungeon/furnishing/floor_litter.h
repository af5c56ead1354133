#pragma once

#include <vector>

#include "engine/render/renderer.h"

class Floor;
struct FloorLight;

// A kind of small thing that lies around, with all its pictures.
struct LitterKind {
  NESTED_ENUM(Place, Anywhere,
              Open,  // with open floor on all sides: for things larger than a cell
              Edge,  // at the foot of a wall
              Face)  // on a wall that players see from the front
  Place place = Place::Anywhere;
  std::vector<engine::Ref<engine::Picture>> pictures;
  int weight = 10;      // in the random choice
  float apart = 0;      // least distance to the next one of its kind, in cells
  bool turned = false;  // by a random angle
  engine::Colour colour;
};

// Rubble, bones, cracks and stains all over a floor. They are pictures that block nobody, kept in
// one list and painted onto the ground.
class FloorLitter : public engine::Renderer {
 public:
  std::vector<LitterKind> kinds;
  float onFloor = 0.35f, onFaces = 0.3f;  // share of the cells that get something

  struct Piece {
    int kind = 0;
    engine::Ref<engine::Picture> picture;
    engine::Int2 cell;
    engine::Vec2 position;
    float angle = 0;
    bool mirrored = false;
  };
  // The same cells always get the same litter, so it is neither sent nor saved.
  void scatter(const Floor& floor, const std::vector<FloorLight>& lights);
  void clear(engine::Int2 cell);  // removes everything that covers the cell
  const std::vector<Piece>& pieces() const { return pieces_; }

  engine::Rect bounds() const override;
  void draw(engine::Batch& batch, const Look& look) override;
  std::uint64_t paintVersion() const override { return version_; }

 private:
  std::vector<Piece> pieces_;
  std::uint64_t version_ = 1;
  engine::Rect bounds_;
};
