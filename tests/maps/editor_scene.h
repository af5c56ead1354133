#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/scene/game.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"

// The map editor's scene, without its windows.
class EditorScene : public testing::Test {
 protected:
  EditorScene();
  ~EditorScene() override;

  std::string saved();       // what a file would hold of the scene
  void load();               // the map into the scene
  std::string afterRound();  // loaded into an emptied scene, played a little and saved

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<InEditor_Manager> editor;
  std::shared_ptr<QuarrydeepMap> map = std::make_shared<QuarrydeepMap>();

 private:
  void clear();
};
