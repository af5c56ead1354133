// From the fortress to the editor and back.
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/editor/core/editor_system.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST(MapEditor, opensFromTheListOfMapsAndLeadsHome) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  skipLessons();
  engine::scenes::load("Base");
  game.run(1);
  Visitor author(Visitor::With::Mouse);
  author.use("openMaps");
  author.use("Btn_Editor");
  ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
  game.run(0.5);
  EXPECT_TRUE(InEditor_System::exists());
  author.use("newMapWindow/Btn_Create");
  author.use("exit");
  ASSERT_TRUE(arrivesAt("Base"));
  EXPECT_FALSE(InEditor_System::exists());
  EXPECT_EQ(InEditor_System::GetListOfMaps().size(), 1u);  // the backup

  // A gamepad can open the editor, so it must be able to close it.
  Visitor pad(Visitor::With::Gamepad);
  pad.use("openMaps");
  pad.press("y");
  ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
  game.run(0.5);
  pad.press("b");
  pad.press("b");
  EXPECT_TRUE(arrivesAt("Base"));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
