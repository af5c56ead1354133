/*
 * Drives the game through faked input devices and waits for what follows. Each key, button, click
 * or touch first calls Visitor::readQuestion, then sends the press, runs the game for 0.1 seconds,
 * sends the release and runs on for 0.4, so that the game sees both edges and has time to react.
 * The constructor prepares a new game, goDown enters the catacombs, and goesHome leaves through
 * the result screen.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace fake = engine::input::fake;
using Prefs = FileBasedPrefs;

// Whole runs by keyboard, mouse, touch and gamepad, from the fortress to the fortress.
class RunEnd : public testing::Test {
 protected:
  // The fixed seed makes the random choices of a run repeat.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  // Is -1 while no gamepad is connected. goDownTogether connects one just in that case, so a
  // second descent keeps the same pad.
  int pad = -1;

  RunEnd() {
    Prefs::SetInt("helloWorld", 1);  // the greeting was shown
    startNewGame();
    storeProgress();
  }
  // An error logged during the test fails it, even if its own checks pass.
  ~RunEnd() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  GameManager& run() { return *GameManager::Instance; }
  void press(const char* key) {
    Visitor::readQuestion();
    fake::key(key, true);
    game.run(0.1);
    fake::key(key, false);
    game.run(0.4);
  }
  void padPress(const char* button) {
    Visitor::readQuestion();
    fake::padButton(pad, button, true);
    game.run(0.1);
    fake::padButton(pad, button, false);
    game.run(0.4);
  }
  engine::Vec2 placeOf(const engine::SceneObject& control) {
    return control.get<engine::RectTransform>()->onScreen().centre();
  }
  engine::Vec2 placeOf(const char* name) { return placeOf(*engine::findByName(name)); }
  void click(const char* name) { click(*engine::findByName(name)); }
  void click(const engine::SceneObject& control) {
    Visitor::readQuestion();
    fake::mouseMove(placeOf(control));
    fake::mouseButton(0, true);
    game.run(0.1);
    fake::mouseButton(0, false);
    game.run(0.4);
  }
  void touch(const char* name) {
    Visitor::readQuestion();
    fake::touch(1, placeOf(name), true);
    game.run(0.1);
    fake::touch(1, placeOf(name), false);
    game.run(0.4);
  }
  static bool arrives(const std::string& scene) { return arrivesAt(scene); }
  // Removes the monsters, which would only be in the way.
  void goDown(const Raid& raid = {}) {
    // Outside the fortress the raid is not used, and the floor is just awaited.
    if (engine::scenes::active()->name() == "Base") beginRaid(raid);
    ASSERT_TRUE(arrives("floor_catacombs"));
    for (const engine::Ref<Mob>& monster : engine::findAll<Mob>())
      engine::destroy(engine::Ref(&monster->object()));
    game.run(0.3);
  }
  void goDownTogether() {
    if (pad < 0) pad = fake::connectPad();
    game.run(0.1);
    goDown({.second = CharacterClasses::ARCHER});
    ASSERT_EQ(run().playerList.size(), 2u);
    EXPECT_NE(run().Player_Mine(0)->charClass, run().Player_Mine(1)->charClass);
  }
  void kill(int player) {
    const auto hero = run().Player_Mine(player);
    for (int blow = 0; blow < 5 && hero->alive; ++blow) {  // the first may leave him a last chance
      hero->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
      game.run(0.1);
    }
    EXPECT_FALSE(hero->alive);
  }
  // Skips the result until its buttons appear.
  bool skipsResult() {
    // Presses Space on even rounds and releases it on odd ones, for at most 40 rounds of 0.25
    // seconds, which makes 10 seconds.
    for (int i = 0; i < 40 && !run().ButLeave->isUsable(); ++i) {
      fake::key("Space", i % 2 == 0);
      game.run(0.25);
    }
    // The loop may end just after a press, which would leave the key held for the steps that
    // follow.
    fake::key("Space", false);
    return run().ButLeave->isUsable();
  }
  bool goesHome() {
    if (!skipsResult()) return false;
    click("ButLeave");
    return arrives("Base");
  }
  int heroes() { return int(engine::findAll<PlayerController>().size()); }
};
