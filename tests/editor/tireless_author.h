#pragma once

#include <map>
#include <random>
#include <string>

#include "tests/editor/tile_author.h"

// Does at random whatever can be undone, by mouse and keys: tiles, things and their properties, and
// what an event does.
class TirelessAuthor : public TileAuthor {
 protected:
  using TileAuthor::TileAuthor;

  // So many steps, some of them undone in between. Undoing them all gives the first map, doing them
  // again the last.
  void tryHistory(int steps, unsigned seed);
  void doSomething();

  int roll(int sides) { return int(dice() % unsigned(sides)); }
  std::mt19937 dice;

 private:
  engine::Vec2 anywhere();
  void undoSome();

  void workOnTiles();
  void place();
  void workOnThings();
  void selectSome();
  void changeProperties();
  void openScenario();
  void addAction(const char* button);
  void workOnActions();

  void pressSomething(const engine::Ref<engine::SceneObject>& window);
  void closeWindows();

  std::map<int, std::string> states;  // the saved map after some steps, by their number
};
