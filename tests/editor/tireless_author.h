#pragma once

#include <map>
#include <random>
#include <string>

#include "tests/editor/tile_author.h"

// Makes random changes that can be undone, by mouse and keyboard: to tiles, objects, their
// properties and the actions of an event.
class TirelessAuthor : public TileAuthor {
 protected:
  using TileAuthor::TileAuthor;

  // Makes this number of changes, some undone in between. Undoing all must restore the first map,
  // and redoing all the last one.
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

  std::map<int, std::string> states;  // the saved map after some steps, by step number
};
