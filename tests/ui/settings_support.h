/*
 * Starts a headless game on a chosen device and loads a scene in which the settings can be tried.
 * The constructor fills the saved preferences before it loads, because a scene takes its state
 * from them. A test then calls open, changes controls by object name through set, and ends with
 * resume. Both managers are looked up anew at each call, so a later load leaves no stale reference
 * here.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

// The sandbox, for a new player with a landfill, or for the player who has saved in `data`.
struct SettingsScene {
  using With = Visitor::With;
  using Device = engine::platform::Device;

  engine::Game game;

  explicit SettingsScene(Device device = Device::PC, engine::Int2 size = {1920, 1080},
                         bool pictures = false, const std::string& data = {})
      : game({.content = "content",
              .baked = "baked",
              .data = data,
              .width = size.x,
              .height = size.y,
              .headless = true,
              .pictures = pictures,
              .seed = 3,
              .device = device}) {
    game.draws = false;
    // The key tells a new player from one whose data was loaded, and defaults are written just for
    // the former. The check must come before the next line, which creates the key.
    if (!FileBasedPrefs::HasKey("bld_landfill")) SettingsManager::StaticResetAllSettings();
    FileBasedPrefs::SetInt("bld_landfill", 1);
    FileBasedPrefs::SetInt("bld_veterans", 1);
    load();
  }
  ~SettingsScene() { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static SettingsManager& settings() { return *SettingsManager::Instance; }
  static GameManager& run() { return *GameManager::Instance; }

  static engine::Ref<engine::Control> control(const std::string& name) {
    // Controls on closed pages are inactive, and a search without them would miss these.
    constexpr auto hiddenToo = engine::SceneObject::Inactive::Include;
    for (const auto& c : settings().object().getAllInChildren<engine::Control>(hiddenToo))
      if (c->object().name == name) return c;
    return {};
  }
  // One float serves three kinds of control: 0 switches a toggle off, a slider takes the number as
  // it is, and a dropdown gets it cut to an index, 2.9 as 2. The name must belong to one of them.
  static void set(const std::string& name, float value) {
    const auto c = control(name);
    if (const auto toggle = engine::as<engine::Toggle>(c)) return toggle->value(value != 0);
    if (const auto slider = engine::as<engine::Slider>(c)) return slider->value(value);
    engine::as<engine::Dropdown>(c)->value(int(value));
  }

  // The next scene only gets what has been saved.
  void load(const char* scene = "sandbox") {
    engine::scenes::load(scene);
    game.run(0.1);
    for (const auto& monster : engine::findAll<Mob>()) monster->Immortal = true;
    if (GameManager::Instance) run().mobsAI.clear();
    game.run(0.5);
  }
  void open() {
    run().ChangeState(GameManager::ScreenStates::PAUSE);
    game.run(0.3);
    run().ShowSettings(true);
    game.run(0.3);
  }
  // Undoes open in reverse: the settings close before the pause ends.
  void resume() {
    run().ShowSettings(false);
    run().ChangeState(GameManager::ScreenStates::GAME);
    game.run(0.3);
  }
};
