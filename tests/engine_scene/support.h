/*
 * Gives the scene tests a diary, two components that report their callbacks and a fixture with a
 * headless game. `Witness` writes its callbacks into the diary, while `Actor` runs functions that
 * a test assigns to it. A test steps the game with `frames` and then compares `readDiary()` with
 * what it expects. The diary and `Actor::prepare` are global and would carry over into the next
 * test, so the fixture resets them.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

// The callbacks in order: "parent.created".
using Diary = std::vector<std::string>;
inline Diary diary;

// Hands over the notes and leaves the diary empty, so each call returns what was written since the
// last one.
inline Diary readDiary() { return std::exchange(diary, {}); }

// Records its callbacks.
class Witness : public engine::Component {
 public:
  void note(const char* what) { diary.push_back(object().name + "." + what); }

  void created() override { note("created"); }
  void enabled() override { note("enabled"); }
  void started() override { note("started"); }
  void disabled() override { note("disabled"); }
  void destroyed() override { note("destroyed"); }
};

// Runs a test's functions in its callbacks.
class Actor : public engine::Component {
 public:
  std::function<void()> onCreated, onEnabled, onStarted, onFrame, onLateFrame, onStep, onDisabled,
      onDestroyed, onQuitting;
  std::function<void(bool)> onFocus;

  // Static, because it has to be set before the actor exists, for instance for one that a scene
  // file creates.
  static inline std::function<void(Actor&)> prepare;  // called before `created`

  static void call(std::function<void()> f) {  // a copy, because the function may replace itself
    if (f) f();
  }
  void created() override {
    if (prepare) prepare(*this);
    call(onCreated);
  }
  void enabled() override { call(onEnabled); }
  void started() override { call(onStarted); }
  void frame() override { call(onFrame); }
  void lateFrame() override { call(onLateFrame); }
  void physicsStep() override { call(onStep); }
  void disabled() override { call(onDisabled); }
  void destroyed() override { call(onDestroyed); }
  void quitting() override { call(onQuitting); }
  void focusChanged(bool hasFocus) override {
    if (onFocus) onFocus(hasFocus);
  }
};

// A game without a window. Each frame is one physics step.
class SceneTest : public testing::Test {
 protected:
  std::optional<engine::Game> game{std::in_place,
                                   engine::GameOptions{.headless = true, .frameSeconds = 0.02}};

  // Members are built before this body runs, so notes written while the game was made are dropped
  // too.
  SceneTest() { diary.clear(); }
  ~SceneTest() override { Actor::prepare = nullptr; }

  void frames(int n) {
    for (int i = 0; i < n; ++i) game->frame();
  }
  static engine::Ref<Actor> makeActor(std::string name = "actor") {
    return engine::Ref<Actor>(&engine::createObject(std::move(name))->add<Actor>());
  }
};
