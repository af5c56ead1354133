// Takes pictures of the camp's decorations, of tails, and of small notices.
#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/popups/get_currency_ui.h"
#include "game/ui/popups/help.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"

TEST_F(Pictures, ofTheScenery) {
  // Spawns by resource name at a place and returns the new object, so that a caller can go on with
  // its components.
  const auto make = [](const char* name, engine::Vec2 at) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(name), {at});
  };
  SettingsManager::StaticResetAllSettings();
  // Set before the camp is loaded, so the load finds these meetings already behind the player.
  for (const char* key : {"helloWorld", "metTrader", "metStrangeMerchant"})
    FileBasedPrefs::SetInt(key, 1);
  engine::scenes::load("_shop");
  game.run(3);
  take("camp with its awning");

  GameManager::localHero()->object().position({12.5f, -4.2f});
  game.run(1.5);
  take("camp under stalactites, and its raven");

  GameManager::localHero()->object().position({13.5f, -9.4f});
  // The portal gets 1.5 seconds to appear before the animals are spawned, as those are
  // photographed almost at once.
  make("Objects/Portal_Yellow", {16, -8.6f});
  game.run(1.5);
  // The place moves on before each spawn, so the row starts at 10.1 and goes on with 11.2, 12.3
  // and 13.4, all at the same height.
  engine::Vec2 at{9, -8.6f};
  for (const char* name : {"Mobs/Rat", "Mobs/Wolf", "Mobs/DemonDog", "Objects/Candles"})
    make(name, at += {1.1f, 0});
  // Long enough for the new objects to be set up, but too short for the monsters to leave the row.
  game.run(0.1);
  take("tails, and a hero under the awning");

  Help::Instance->HelpShow("Tips/LoadingScreen_1");
  game.run(0.4);
  take("help");
  // Closed before the next notice, so that the two don't share a picture.
  Help::Instance->HelpClose();
  make("GetCurrencyUI", {})->get<GetCurrencyUI>()->AddPlayerGems(1500);
  game.run(0.4);
  take("gems for the account");
}

TEST_F(Pictures, ofTheSeasons) {
  engine::scenes::load("sandbox_seasons");
  game.run(1.5);
  take("guests of late autumn and midwinter");
  for (const int month : {10, 12}) {
    // The pretended date must be in place before the floor is loaded, so that the floor is built
    // for that season. Day 31 exists in both months.
    engine::Date::pretend(engine::Date::of(2030, month, 31, 12));
    engine::scenes::load("floor_catacombs");
    game.run(5);
    take(month == 10 ? "a floor in late autumn" : "a floor in midwinter");
  }
  // Takes the pretended date back, so that tests that run later in the same process don't inherit
  // midwinter.
  engine::Date::pretend({});
}
