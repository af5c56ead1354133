/*
 * Blocks the preferences file with a folder and checks that a notice stands in both scenes until a
 * flush succeeds.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "tests/scratch.h"

TEST(SaveNotice, standsInEverySceneUntilSavingWorksAgain) {
  namespace fs = std::filesystem;
  const std::string data = newScratchFolder();
  fs::create_directory(data + "/preferences.db");  // a folder of this name makes saving fail
  {
    engine::Game game{{.content = "content", .baked = "baked", .data = data, .headless = true}};
    for (const char* scene : {"Base", "_loadingScreen"}) {
      engine::scenes::load(scene);
      game.run(0.1);
      EXPECT_TRUE(engine::findByName("notice")) << scene;
    }
    // This flush still fails; the next one succeeds because the folder is gone.
    engine::store::flushNow();
    fs::remove(data + "/preferences.db");
    engine::store::flushNow();
    game.frame();
    EXPECT_FALSE(engine::findByName("notice"));
  }
  // The inner block has already ended the game, which used this folder.
  fs::remove_all(data);
}
