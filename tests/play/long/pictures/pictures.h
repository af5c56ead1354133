/*
 * Gives picture tests a game that runs without drawing and draws only for the frames that are
 * saved. PictureScreen turns the environment into engine options and a prefix for file names, and
 * the Pictures fixture starts the game with them and then applies the language. A test brings the
 * game into the state it wants with game.run and calls take, which remembers the names it has
 * used.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <string>

#include "engine/scene/game.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

// For pictures with another screen or language: SCREEN=1024x768 TONGUE=4 ./test --long Pictures
struct PictureScreen {
  std::string name, device;
  engine::GameOptions options{
      .content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 2};

  PictureScreen() {
    const char* size = std::getenv("SCREEN");
    // Both numbers must be read before the size joins the file name. SCREEN=1024x768 with
    // DEVICE=touch makes the prefix "1024x768 touch ", so the map is saved as "pictures/1024x768
    // touch minimap.png".
    if (size && std::sscanf(size, "%dx%d", &options.width, &options.height) == 2)
      name = std::string(size) + " ";
    if (const char* hands = std::getenv("DEVICE")) name += (device = hands) + " ";
    if (device == "touch") options.device = engine::platform::Device::Phone;
  }
};

inline void speakTongue() {
  const char* tongue = std::getenv("TONGUE");
  if (!tongue) return;
  FileBasedPrefs::SetInt(keys::lang, std::atoi(tongue));  // stored like this by the settings
  SettingsManager::UpdateCurrentLocalization();
}

class Pictures : public testing::Test {
 protected:
  // Must be declared before game: members are initialised in this order, and game is built from
  // screen.options.
  PictureScreen screen;
  engine::Game game{screen.options};
  std::set<std::string> taken;

  Pictures() {
    game.draws = false;
    speakTongue();
  }

  void take(const std::string& name) {
    // A name that was used before is skipped, so a test may call take on every frame of a
    // condition and keeps the first picture. Two pictures in one test need two names.
    if (!taken.insert(name).second) return;
    std::filesystem::create_directory("pictures");
    game.draws = true;
    game.frame();
    game.frame();  // lights need a second one
    game.draws = false;
    game.screenshot("pictures/" + screen.name + name + ".png");
  }
};
