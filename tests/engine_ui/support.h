#pragma once

#include <gtest/gtest.h>

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"

// A game without a window, with a canvas of 1280 x 720 whose units are pixels. Without fonts, each
// character is half as wide as its size.
class InterfaceTest : public testing::Test {
 protected:
  std::vector<std::string> diary;  // can be written to until the game has ended
  engine::Game game{{.width = 1280, .height = 720, .headless = true, .frameSeconds = 0.02}};
  engine::Ref<engine::SceneObject> canvas = engine::createObject("canvas");

  InterfaceTest() {
    canvas->add<engine::RectTransform>();
    canvas->add<engine::Canvas>();
  }

  // `place` is in the parent's coordinates, from its lower left corner.
  engine::Ref<engine::SceneObject> box(const std::string& name, engine::Rect place,
                                       engine::Ref<engine::SceneObject> parent = {}) {
    auto object = engine::createObject(name, parent ? parent : canvas);
    auto& rect = object->add<engine::RectTransform>();
    rect.anchorMin = rect.anchorMax = rect.pivot = {0, 0};
    rect.anchored = place.min();
    rect.size = place.size();
    object->add<engine::Image>();
    return object;
  }

  template <class T>
  T& control(const std::string& name, engine::Rect place,
             engine::Ref<engine::SceneObject> parent = {}) {
    return box(name, place, parent)->add<T>();
  }

  void note(std::string what) { diary.push_back(std::move(what)); }
  std::vector<std::string> read() { return std::exchange(diary, {}); }

  void frames(int n = 1) {
    while (n-- > 0) game.frame();
  }
  void press(engine::Vec2 at) {
    engine::input::fake::mouseMove(at);
    engine::input::fake::mouseButton(0, true);
    frames();
  }
  void release(engine::Vec2 at) {
    engine::input::fake::mouseMove(at);
    engine::input::fake::mouseButton(0, false);
    frames();
  }
  void click(engine::Vec2 at) {
    press(at);
    release(at);
  }
  void key(const char* name) {
    engine::input::fake::key(name, true);
    frames();
    engine::input::fake::key(name, false);
    frames();
  }
  void type(const char* text) {
    engine::input::fake::text(text);
    frames();
  }
};

using Diary = std::vector<std::string>;
