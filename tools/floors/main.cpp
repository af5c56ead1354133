/*
 * Generates one floor per seed and paints them as a grid of small maps into a single PNG, printing
 * a line of figures for each floor. The arguments become Wishes, from which run builds one
 * FloorVisit after another, while a single Sheet outlives them and collects their pixels. The
 * picture is encoded and written only after the last floor, so an exception on the way leaves no
 * new file.
 */
#include <fmt/format.h>

#include "engine/render/textures/png.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/layouts/lair.h"
#include "game/monsters/mob.h"
#include "tools/floors/visit.h"

// Draws the floors of many seeds side by side.
namespace {

constexpr const char* usage =
    "floors [--place NAME] [--size NAME] [--depth N] [--from SEED] [--count N] FILE.png\n"
    "Draws generated floors side by side: floor, walls, water, lights (yellow), heroes (green), "
    "stairs (blue) and monsters (red).\n";

using engine::Colour32;
using engine::Int2;

struct Wishes {
  FloorVisit::Wish first;
  int count = 24;
  std::string file;
};

Wishes read(std::span<char*> arguments) {
  Wishes wishes;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string flag = arguments[i];
    // The first argument without dashes is the file, wherever it stands between the flags. A
    // second one falls through to the throw below.
    if (!flag.starts_with("--") && wishes.file.empty()) {
      wishes.file = flag;
      continue;
    }
    // Takes the value along with its flag, so the loop does not see it again. A flag at the very
    // end gets an empty value, on which std::stoi throws.
    const std::string value = i + 1 < arguments.size() ? arguments[++i] : "";
    // Tried on every value but used only for --size. An unknown size name leaves it empty, so the
    // chain runs on to the throw.
    const auto size = engine::enumValue<c::MapSizes>(value);
    if (flag == "--size" && size)
      wishes.first.size = *size;
    else if (flag == "--place")
      wishes.first.location = value;
    else if (flag == "--depth")
      wishes.first.depth = std::stoi(value);
    else if (flag == "--from")
      wishes.first.seed = std::stoull(value);
    else if (flag == "--count")
      wishes.count = std::stoi(value);
    else
      throw std::invalid_argument(flag + " " + value);
  }
  if (wishes.file.empty()) throw std::invalid_argument("which file?");
  return wishes;
}

class Sheet {
 public:
  static constexpr int cell = 6, gap = 12;  // pixels

  // The members are set in the order of their declaration, and size_ needs side_ and columns_
  // before it. For 24 floors of 60 cells, side_ is 372 pixels, the root of 38.4 rounds up to 7
  // columns, 4 rows follow, and the image is 2616 by 1500.
  Sheet(int count, int cells)
      : side_(cells * cell + gap),
        columns_(int(std::ceil(std::sqrt(double(count) * 1.6)))),
        size_{columns_ * side_ + gap, (count + columns_ - 1) / columns_ * side_ + gap},
        pixels_(std::size_t(size_.x) * std::size_t(size_.y) * 4, 255) {
    fill({0, 0}, size_, {12, 10, 20});
  }

  void draw(int number, const FloorVisit& visit) {
    // With 7 columns and a side_ of 372, floor 9 goes to column 2, row 1, so its corner is at 756,
    // 384.
    corner_ = {gap + number % columns_ * side_, gap + number / columns_ * side_};
    height_ = side_ - gap;
    const Floor& floor = visit.floor();
    // All tiles come before the markers, because a marker with a negative inset reaches into
    // neighbouring cells, which later tiles would paint over.
    for (int x = 0; x < floor.GetWidth(); ++x)
      for (int y = 0; y < floor.GetHeight(); ++y)
        mark({x, y},
             visit.isBlocked({x, y}) ? Colour32{40, 100, 130} : colourOf(floor.GetTile(x, y)), 0);
    for (const FloorLight& light : lightsOf(floor)) mark(light.cell, {255, 180, 70}, 2);
    // Mobs, stairs and heroes are asked of the engine, not of visit, so its game must still be
    // alive here.
    for (const auto& monster : engine::findAll<Mob>())
      mark(cellOf(monster->object()), {240, 90, 70}, 1);
    for (const auto& stairs : engine::findByTag("Stairs"))
      mark(cellOf(*stairs), {70, 220, 240}, -2);
    for (const auto& hero : engine::findByTag("Player")) mark(cellOf(*hero), {110, 240, 90}, -2);
  }

  std::string png() const { return engine::png::write(size_, pixels_); }

 private:
  static Int2 cellOf(const engine::SceneObject& object) {
    return {engine::toIntNearest(object.position().x), engine::toIntNearest(object.position().y)};
  }
  static Colour32 colourOf(c::TileTypes type) {
    switch (type) {
      case c::TileTypes::floor:
        return {150, 142, 132};
      case c::TileTypes::wall:
        return {62, 58, 76};
      case c::TileTypes::destr:
        return {150, 90, 60};
      case c::TileTypes::hidden:
        return {90, 70, 130};
      default:
        return {24, 21, 34};
    }
  }
  // Flips y, since cells count upwards and image rows downwards: cell row 0 ends up at the bottom.
  // An inset of 2 leaves a square of 2 pixels, while -2 gives one of 10.
  void mark(Int2 at, Colour32 colour, int inset) {
    const Int2 from{corner_.x + at.x * cell + inset,
                    corner_.y + height_ - (at.y + 1) * cell + inset};
    fill(from, {cell - 2 * inset, cell - 2 * inset}, colour);
  }
  // Clips to the whole image, not to one floor's place. Alpha keeps the 255 from the constructor.
  void fill(Int2 from, Int2 size, Colour32 colour) {
    for (int y = std::max(from.y, 0); y < std::min(from.y + size.y, size_.y); ++y)
      for (int x = std::max(from.x, 0); x < std::min(from.x + size.x, size_.x); ++x) {
        auto* pixel = &pixels_[(std::size_t(y) * std::size_t(size_.x) + std::size_t(x)) * 4];
        pixel[0] = colour.r, pixel[1] = colour.g, pixel[2] = colour.b;
      }
  }

  int side_, columns_, height_ = 0;
  Int2 size_, corner_;
  std::vector<std::uint8_t> pixels_;
};

void run(const Wishes& wishes) {
  std::optional<Sheet> sheet;
  FloorVisit::Wish wish = wishes.first;
  for (int i = 0; i < wishes.count; ++i, ++wish.seed) {
    FloorVisit visit(wish);
    // A lair is dug step by step, frame by frame.
    if (const auto lair = visit.generator().get<GenerateLair>())
      while (!lair->isFinished) visit.game.frame();
    // Made only now because the cell count comes from the first floor. That width plus ten cells
    // then spaces all later floors too.
    if (!sheet) sheet.emplace(wishes.count, visit.floor().GetWidth() + 10);
    sheet->draw(i, visit);
    const auto monsters = engine::findAll<Mob>().size();
    std::printf("seed %llu: %zu rooms, %zu monsters, %d restarts, %.0f ms\n",
                (unsigned long long)wish.seed, visit.generator().rooms.size(), monsters,
                visit.restarts(), visit.buildSeconds * 1000);
  }
  std::ofstream(wishes.file, std::ios::binary) << sheet->png();
}

}  // namespace

int main(int count, char** arguments) {
  try {
    run(read(std::span(arguments, std::size_t(count)).subspan(1)));
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n%s", e.what(), usage);
    return 2;
  }
}
