#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

// The sandbox of a new player who has a landfill.
struct SettingsScene {
  using With = Visitor::With;
  using Device = engine::platform::Device;

  engine::Game game;

  explicit SettingsScene(Device device = Device::PC, engine::Int2 size = {1920, 1080},
                         bool pictures = false)
      : game({.content = "content",
              .baked = "baked",
              .width = size.x,
              .height = size.y,
              .headless = true,
              .pictures = pictures,
              .seed = 3,
              .device = device}) {
    game.draws = false;
    SettingsManager::StaticResetAllSettings();
    FileBasedPrefs::SetInt("bld_landfill", 1);
    FileBasedPrefs::SetInt("bld_veterans", 1);
    load();
  }
  ~SettingsScene() { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static SettingsManager& settings() { return *SettingsManager::Instance; }
  static GameManager& run() { return *GameManager::Instance; }

  // The next scene knows only what the store holds.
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
  void resume() {
    run().ShowSettings(false);
    run().ChangeState(GameManager::ScreenStates::GAME);
    game.run(0.3);
  }
};
