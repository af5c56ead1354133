#pragma once

#include <string>

#include "tests/editor/author.h"

// An author who draws tiles by mouse and keyboard.
class TileAuthor : public Author {
 protected:
  using Author::Author;

  void makeMapWithoutWalls();
  void take(const std::string& tile);  // by its name in the palette: "cryptFloor"
  void drag(engine::Vec2 from, engine::Vec2 to);
  void clickRight(engine::Vec2 cell);
  void tapWithCtrl(const std::string& key);

  // Layer 0 has the walls. Returns an empty text if there is no tile.
  static std::string tile(engine::Int2 cell, int layer);
  static int count(const std::string& name, int layer);
  static void expectShown();  // the screen must show what the map contains
};
