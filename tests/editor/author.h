#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/game.h"
#include "tests/visitor.h"

class InEditor_Manager;
class InEditor_System;
class QuarrydeepMap;

// The map editor, open and worked by mouse and keyboard alone.
class Author : public testing::Test {
 protected:
  explicit Author(const std::string& dataFolder = {});  // empty: it lasts as long as the game
  ~Author() override;

  void makeMap();                         // by the window that asks for it
  void openMap(const std::string& name);  // one that comes with the game
  void tap(const std::string& key);       // pressed and let go, with time for both
  void drawAt(engine::Vec2 cell);
  engine::Vec2 onScreen(engine::Vec2 cell) const;

  static InEditor_System& system();
  static InEditor_Manager& manager();
  static QuarrydeepMap& map();
  static std::string saved();  // what a file would hold of it, without the time
  static std::string withoutTime(const std::string& file);

  struct Palette {
    const char* tab;
    engine::Ref<engine::Dropdown> kinds;
    engine::Ref<engine::SceneObject> entries;  // of the chosen kind
  };
  static std::vector<Palette> palettes();  // without that of tiles

  engine::Game game;
  Visitor hands{Visitor::With::Mouse};
};
