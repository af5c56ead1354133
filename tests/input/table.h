#pragma once

#include <gtest/gtest.h>

#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/settings/settings_manager.h"

namespace fake = engine::input::fake;

// Where two players sit down to play. A frame lasts one physics step, unless a test says otherwise.
class Table : public testing::Test {
 protected:
  using Device = engine::platform::Device;

  engine::Game game;
  engine::Ref<engine::SceneObject> services = engine::createObject("services");
  GameManager& run = services->add<GameManager>();
  SettingsManager& settings = services->add<SettingsManager>();
  PlayerInputManager& dispatcher = services->add<PlayerInputManager>();
  KeyBinding& keys = engine::createObject("keys")->add<KeyBinding>();

  explicit Table(Device device = Device::PC, double frameSeconds = 0.02)
      : game({.content = "content",
              .baked = "baked",
              .headless = true,
              .frameSeconds = frameSeconds,
              .device = device}) {
    FileBasedPrefs::SetInt("inp_autoSwitch", 1);
    run.screenState = GameManager::ScreenStates::GAME;
    engine::Image& curtain = engine::createObject("curtain")->add<engine::Image>();
    curtain.colour.a = 0;  // open, and it stays so: the game has started
    Fading& fading = services->add<Fading>();
    fading.fadeImage = &curtain;
    fading.setEnabled(false);
  }

  void frames(int n = 1) {
    for (int i = 0; i < n; ++i) game.frame();
  }
};
