// The editor's toolbar, keys, view and console.
#include <cmath>

#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/recycling_list.h"
#include "game/editor/core/console.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/tile_author.h"

namespace fake = engine::input::fake;
using System = InEditor_System;
using Manager = InEditor_Manager;

class EditorView : public Author {
 protected:
  EditorView() { makeMap(); }

  static engine::Vec2 place() { return engine::CameraView::main()->object().position(); }
  static float size() { return engine::CameraView::main()->size; }
  static engine::Vec2 middleOf(const engine::Ref<engine::SceneObject>& part) {
    return part->get<engine::RectTransform>()->onScreen().centre();
  }
  // Everything that keys and the toolbar can switch.
  static std::string state() {
    const auto text = [](auto value) { return " " + std::to_string(int(value)); };
    return "grid" + text(system().gridDisplayMode()) + " light" + text(system().generateLight) +
           " collisions" + text(system().checkObjColls) + " size" + text(manager().GetBrushSize()) +
           " type" + text(system().BrushType()) + " tiles" + text(manager().GetTilesMod()) +
           " axis" + text(manager().selectionMod);
  }
};

TEST_F(EditorView, obeysItsKeysUnlessAWindowIsOpen) {
  const struct {
    const char *key, *change;
  } keys[] = {{"G", "grid 0"}, {"G", "grid 1"},  {"L", "light 0"}, {"T", "collisions 0"},
              {"2", "size 1"}, {"F", "type 2"},  {"3", "type 0"},  {"V", "type 1"},
              {"B", "type 0"}, {"C", "tiles 1"}, {"W", "axis 1"},  {"W", "axis 0"},
              {"E", "axis 2"}, {"R", "axis 3"},  {"Q", "axis 0"}};
  for (const auto& [key, change] : keys) {
    EXPECT_EQ(state().find(change), std::string::npos) << key;
    tap(key);
    EXPECT_NE(state().find(change), std::string::npos) << key << " gave " << state();
  }
  hands.use("openMap");
  const std::string before = state();
  const engine::Vec2 view = place();
  for (const char* key : {"G", "L", "T", "1", "F", "C", "W", "Up"}) tap(key);
  EXPECT_EQ(state(), before);
  EXPECT_EQ(place(), view);
}

TEST_F(EditorView, movesAndZoomsByMouseKeysAndFingers) {
  const engine::Vec2 middle{640, 400};
  fake::mouseMove(middle);
  game.frame();
  const float far = size();
  fake::wheel(3);
  game.run(0.5);
  EXPECT_LT(size(), far);

  // The point that was grabbed must stay under the mouse.
  const auto camera = engine::CameraView::main();
  const engine::Vec2 grabbed = camera->toWorld(middle);
  fake::mouseButton(2, true);
  game.frame();
  fake::mouseMove(middle + engine::Vec2{90, -40});
  game.run(0.1);
  EXPECT_LT((camera->toWorld(middle + engine::Vec2{90, -40}) - grabbed).length(), 0.05f);
  fake::mouseButton(2, false);
  game.frame();

  const engine::Vec2 before = place();
  fake::key("Right", true);
  fake::key("Up", true);
  game.run(0.25);
  fake::key("Right", false);
  fake::key("Up", false);
  game.frame();
  const engine::Vec2 way = place() - before;
  EXPECT_NEAR(way.x, way.y, 0.01f);
  EXPECT_NEAR(way.length(), 14 * 0.25f, 0.5f);

  // Moving two fingers apart zooms in and drags the map.
  const float near = size();
  const engine::Vec2 from = place();
  fake::touch(1, {560, 400}, true);
  fake::touch(2, {660, 400}, true);
  game.frame();
  for (int i = 1; i <= 20; ++i) {
    fake::touch(1, {560 - 3.f * float(i), 400 + 2.f * float(i)}, true);
    fake::touch(2, {660 + 3.f * float(i), 400 + 2.f * float(i)}, true);
    game.frame();
  }
  fake::touch(1, {500, 440}, false);
  fake::touch(2, {720, 440}, false);
  game.run(0.5);
  EXPECT_LT(size(), near);
  EXPECT_LT(place().y, from.y);

  // The map must stay in view.
  fake::key("Left", true);
  game.run(6);
  fake::key("Left", false);
  EXPECT_NEAR(place().x, size() * camera->aspect() - 12, 0.01f);  // palettes cover the map's edge
}

TEST_F(EditorView, showsTheLightOfPlay) {
  const auto camera = engine::CameraView::main();
  EXPECT_EQ(camera->ambient, system().customLightColor);
  EXPECT_GT(system().shadowsContainer->childCount(), 0);
  tap("L");
  EXPECT_EQ(camera->ambient, system().defaultLightColor);
  EXPECT_EQ(system().shadowsContainer->childCount(), 0);
  EXPECT_FALSE(map().scenarioData.MapSettings().environmentSettings.applyToEditorPreview);
}

TEST_F(TileAuthor, seesTheLightOfPlayWithoutWalls) {
  makeMapWithoutWalls();
  EXPECT_EQ(engine::CameraView::main()->ambient, system().customLightColor);
  hands.use("kindWalls");
  take("cryptWall");
  drawAt({20, 22});
  EXPECT_EQ(system().shadowsContainer->childCount(), 1) << "of the new wall";
}

TEST_F(EditorView, outlinesTheWalls) {
  const auto borders = [] { return system().bordersContainer->childCount(); };
  EXPECT_EQ(borders(), 0);
  hands.use("borders");
  EXPECT_EQ(borders(), 1);
  hands.point(middleOf(manager().TileButtonParent->child(1)));
  drawAt({20, 27});
  EXPECT_EQ(borders(), 2) << "a hole has its own";
  hands.use("borders");
  EXPECT_FALSE(system().bordersContainer->isActive());
}

TEST_F(EditorView, marksTheChosenEntryAfterEachStart) {
  hands.use("objectsTab");
  system().Autosaving();
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
  const auto entry = manager().ObjButtonParent->child(0);
  hands.point(middleOf(entry));
  ASSERT_TRUE(manager().DrawedObject);
  EXPECT_EQ(entry->get<engine::Image>()->picture, manager().btnImage_selected);
}

TEST_F(EditorView, showsTheNewestStepAtEveryHeight) {
  hands.use("showSteps");
  hands.point(middleOf(manager().TileButtonParent->child(1)));
  for (int i = 0; i < 26; ++i) drawAt({float(14 + i % 13), i < 13 ? 26.f : 27.f});
  const auto steps = InEditor_Console::Instance->historyList;
  const auto seen = steps->view()->viewport;
  for (const char* arrow : {"consoleUp", "consoleUp", "consoleDown", "consoleDown"}) {
    hands.use(arrow);
    game.run(0.5);
    const auto newest = steps->rowAt(26);
    ASSERT_TRUE(newest);
    EXPECT_TRUE(seen->contains(middleOf(newest)));
    EXPECT_GE(seen->onScreen().y, middleOf(Visitor::find("statusLine")).y);
  }
}

TEST_F(EditorView, listsStepsThatAClickGoesBackTo) {
  const auto console = InEditor_Console::Instance;
  hands.use("consoleUp");
  hands.use("showSteps");
  hands.point(middleOf(manager().TileButtonParent->child(1)));
  const std::string first = saved();
  for (float x : {20.f, 22.f, 24.f}) drawAt({x, 27});
  const std::string last = saved();
  ASSERT_EQ(console->historyList->count(), 4);
  hands.use("properties");  // hides the map, but not the left end of the list
  const auto row = console->historyList->rowAt(0)->get<engine::RectTransform>()->onScreen();
  hands.point(row.min() + engine::Vec2{5, 5});
  EXPECT_EQ(saved(), last);
  hands.use("mapProperties/Btn_Close");
  hands.point(middleOf(console->historyList->rowAt(0)));
  game.run(0.2);
  EXPECT_EQ(manager().HistoryIndex(), -1);
  EXPECT_EQ(saved(), first);
  hands.point(middleOf(console->historyList->rowAt(3)));
  game.run(0.2);
  EXPECT_EQ(saved(), last);
  EXPECT_NE(console->historyList->rowAt(3)->getInChildren<engine::Label>()->text().find(" >> "),
            std::string::npos);

  hands.use("showLog");
  for (int i = 0; i < 60; ++i) console->DebugLine(std::to_string(i), true);
  EXPECT_EQ(console->consoleContainer->childCount(), console->maxConsoleLines);
  EXPECT_EQ(console->consoleContainer->child(0)->getInChildren<engine::Label>()->text(), "59");
}
