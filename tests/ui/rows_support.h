/*
 * A test fixture and small helpers put rows of the interface on a canvas and work them without a
 * window. The fixture starts a headless game, spawns the key bindings and the run controller, and
 * spawns rows below its canvas. The free functions find a spot on the screen, send fake mouse or
 * gamepad input, and turn a row's labels into plain text.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/replace_text.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// A run without a floor, and a canvas for the rows.
class RowsTest : public testing::Test {
 protected:
  // Members are built in this order and destroyed in reverse, so the game exists before the first
  // spawn and outlives the objects.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 7}};
  engine::Ref<engine::SceneObject> keys = engine::spawn(find("Run/KeyBindings"));
  GameManager& run = *engine::spawn(find("Run/Controller"))->get<GameManager>();
  engine::Ref<engine::SceneObject> canvas = engine::createObject("canvas");

  RowsTest() {
    canvas->add<engine::RectTransform>();
    canvas->add<engine::Canvas>().order = 30;
  }

  template <class T = engine::SceneObject>
  static engine::Ref<T> find(const char* path) {
    return engine::resources::find<T>(path);
  }
  template <class T>
  T& make(const char* path) {
    return *engine::spawn(find(path), canvas)->get<T>();
  }
  template <class T = SO_Item>
  static engine::Ref<T> item(const char* name) {
    return engine::as<T>(ItemDrop::ItemCopy(find<SO_Item>(name)));
  }
};

inline engine::Vec2 middleOf(const engine::SceneObject& object) {
  return object.get<engine::RectTransform>()->onScreen().centre();
}

// Press and release each get a frame of their own, so the game sees two separate changes.
inline void clickAt(engine::Game& game, engine::Vec2 at, int button = 0) {
  engine::input::fake::mouseMove(at);
  for (const bool down : {true, false}) {
    engine::input::fake::mouseButton(button, down);
    game.frame();
  }
}

inline void pressPad(engine::Game& game, int pad, const char* button) {
  for (const bool down : {true, false}) {
    engine::input::fake::padButton(pad, button, down);
    game.frame();
    game.frame();
  }
}

// Returns a row's visible text, with ">" for an arrow to the right.
inline std::string read(const engine::SceneObject& row) {
  std::string seen;
  for (const auto& label : row.getAllInChildren<engine::Label>()) {
    // Arrows are replaced while they are still tags, before parseRichText: "3 <sprite
    // name="Arrows_Right"> 5" reads "3 > 5".
    const std::string text =
        replaceAll(replaceAll(label->text(), "<sprite name=\"Arrows_Right\">", ">"),
                   " <sprite name=\"Arrows_Up\">", "");
    seen += (seen.empty() ? "" : " ") + engine::parseRichText(text).text;
  }
  return seen;
}
