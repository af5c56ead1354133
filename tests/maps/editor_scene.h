#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/scene/game.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"

// The scene of the map editor, without its windows.
class EditorScene : public testing::Test {
 protected:
  EditorScene();
  ~EditorScene() override;

  std::string saved();       // the scene as a file would contain it
  void load();               // loads `map` into the scene
  std::string afterRound();  // loads the map again, runs some frames and returns saved()

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<InEditor_Manager> editor;
  std::shared_ptr<QuarrydeepMap> map = std::make_shared<QuarrydeepMap>();

 private:
  void clear();
};
