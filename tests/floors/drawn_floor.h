/*
 * Lets a test set up a floor as text and read it back as text. draw() replaces the generator's
 * floor, its occupied cells and the stairs, and drawing() turns the tiles into rows again. Both
 * put the highest y first, so the text looks like the floor.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/usables/stairs.h"

// A small floor drawn with letters, top row first. The lower left cell is (0, 0).
// '.' floor, '#' wall, 'D' breakable wall, 'h' hidden floor, ' ' nothing, 's' stairs in a wall. '@'
// (the heroes' start) and 'S' (stairs) are on floor.
class DrawnFloor : public testing::Test {
 protected:
  // Comes before the generator because members are built in this order and the generator's object
  // is created in a running game.
  engine::Game game{{.headless = true, .seed = 1}};
  Generation& generator = engine::createObject("generator")->add<Generation>();

  void draw(const std::vector<std::string>& rows) {
    // Stairs are objects and not tiles, so a new floor alone would leave those of the last drawing
    // standing.
    for (const auto& stairs : engine::findAll<UO_Stairs>())
      engine::destroy(engine::Ref(&stairs->object()));
    const int width = int(rows[0].size()), height = int(rows.size());
    generator.floor = std::make_shared<Floor>(width, height);
    generator.occupieds = {width, height};
    for (int x = 0; x < width; ++x)
      for (int y = 0; y < height; ++y) {
        // Turns the rows upside down: with three rows, y = 0 is read from rows[2]. No row may be
        // shorter than the first one, which sets the width.
        const char letter = rows[std::size_t(height - 1 - y)][std::size_t(x)];
        generator.floor->SetTile(x, y, kindOf(letter));
        if (letter == '@') generator.charPos = engine::Int2{x, y};
        if (letter != 'S' && letter != 's') continue;
        const auto stairs = engine::createObject("stairs");
        stairs->add<UO_Stairs>();
        stairs->position(engine::Vec2(engine::Int2{x, y}));
      }
  }

  std::vector<std::string> drawing() const {
    const Floor& floor = *generator.floor;
    std::vector<std::string> rows;
    for (int y = floor.GetHeight() - 1; y >= 0; --y) {
      rows.emplace_back();
      // The tile's number picks the letter, so this text must follow the order of TileTypes.
      // Stairs and the start come back as the wall or floor beneath them.
      for (int x = 0; x < floor.GetWidth(); ++x) rows.back() += " #.Dh"[int(floor.GetTile(x, y))];
    }
    return rows;
  }

 private:
  static c::TileTypes kindOf(char letter) {
    switch (letter) {
      case ' ':
        return c::TileTypes::empty;
      case '#':
      case 's':
        return c::TileTypes::wall;
      case 'D':
        return c::TileTypes::destr;
      case 'h':
        return c::TileTypes::hidden;
      // Also takes '@', 'S' and any letter that is not known.
      default:
        return c::TileTypes::floor;
    }
  }
};
