#pragma once

#include <gtest/gtest.h>

#include <optional>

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
#include "tests/party.h"

namespace fake = engine::input::fake;

// A game with two players. Each frame is one physics step, unless a test says otherwise.
class Table : public testing::Test {
 protected:
  using Device = engine::platform::Device;

  // In a process that belongs to a party, the party's game is used.
  const bool isAmongFriends = Partner::present != nullptr;
  std::optional<engine::Game> ownGame;
  engine::Game& game;
  engine::Ref<engine::SceneObject> services = engine::createObject("services");
  GameManager& run = service<GameManager>();
  SettingsManager& settings = service<SettingsManager>();
  PlayerInputManager& dispatcher = service<PlayerInputManager>();
  KeyBinding& keys = service<KeyBinding>(engine::createObject("keys"));

  explicit Table(Device device = Device::PC, double frameSeconds = 0.02)
      : game(isAmongFriends ? *engine::Game::current()
                            : ownGame.emplace(engine::GameOptions{.content = "content",
                                                                  .baked = "baked",
                                                                  .headless = true,
                                                                  .frameSeconds = frameSeconds,
                                                                  .device = device})) {
    if (isAmongFriends) return;
    FileBasedPrefs::SetInt("inp_autoSwitch", 1);
    run.screenState = GameManager::ScreenStates::GAME;
    engine::Image& curtain = engine::createObject("curtain")->add<engine::Image>();
    curtain.colour.a = 0;  // open, as if the game had started
    Fading& fading = services->add<Fading>();
    fading.fadeImage = &curtain;
    fading.setEnabled(false);
  }

  void frames(int n = 1) {
    for (int i = 0; i < n; ++i) isAmongFriends ? Partner::present->frame() : void(game.frame());
  }

  template <class Service>
  Service& service(const engine::Ref<engine::SceneObject>& carrier) {
    using enum engine::SceneObject::Inactive;
    const auto known =
        isAmongFriends ? engine::findAll<Service>(Include) : std::vector<engine::Ref<Service>>();
    return known.empty() ? carrier->add<Service>() : *known.front();
  }
  template <class Service>
  Service& service() {
    return service<Service>(services);
  }
};
