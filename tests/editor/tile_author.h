#pragma once

#include <string>

#include "tests/editor/author.h"

// Draws tiles, by mouse and keys.
class TileAuthor : public Author {
 protected:
  using Author::Author;

  void makeMapWithoutWalls();
  void take(const std::string& tile);  // as the palette shows it: "cryptFloor"
  void drag(engine::Vec2 from, engine::Vec2 to);
  void clickRight(engine::Vec2 cell);
  void tapWithCtrl(const std::string& key);

  // Layer 0 has the walls; empty: no tile.
  static std::string tile(engine::Int2 cell, int layer);
  static int count(const std::string& name, int layer);
  static void expectShown();  // what is seen is what the map holds
};
