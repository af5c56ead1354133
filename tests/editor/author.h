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

// The open map editor, used only by mouse and keyboard.
class Author : public testing::Test {
 protected:
  explicit Author(const std::string& dataFolder = {});  // empty: deleted when the game ends
  ~Author() override;

  void makeMap();                         // in the window for new maps
  void openMap(const std::string& name);  // one of the game's maps
  void tap(const std::string& key);       // presses and releases it
  void drawAt(engine::Vec2 cell);
  engine::Vec2 onScreen(engine::Vec2 cell) const;

  static InEditor_System& system();
  static InEditor_Manager& manager();
  static QuarrydeepMap& map();
  static std::string saved();  // the map as it would be saved, without the time
  static std::string withoutTime(const std::string& file);

  struct Palette {
    const char* tab;
    engine::Ref<engine::Dropdown> kinds;
    engine::Ref<engine::SceneObject> entries;  // of the selected kind
  };
  static std::vector<Palette> palettes();  // without the tiles

  engine::Game game;
  Visitor hands{Visitor::With::Mouse};
};
