// Takes pictures of the map.
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"

namespace {

// Uncovers the map as if the hero had been to half of the monsters.
void explore(engine::Game& game) {
  SettingsManager::StaticResetAllSettings();
  // The prefs are written before the floor is loaded, so the load already finds them in place.
  for (const char* key : {"helloWorld", "Endless", "RTB_state"}) FileBasedPrefs::SetInt(key, 1);
  for (const char* key : {"bld_map", "curDeep"}) FileBasedPrefs::SetInt(key, 3);
  engine::scenes::load("floor_catacombs");
  game.run(5);
  const auto monsters = engine::findAll<Mob>();
  // The division rounds down: of seven monsters the hero visits three, i = 0 to 2. With one
  // monster or none the hero stays where the floor put him.
  for (std::size_t i = 0; i < monsters.size() / 2; ++i) {
    // The hero jumps straight onto the monster instead of walking. The short run after each jump
    // gives the game time with him there, as without it only the last place would count.
    GameManager::localHero()->object().position(monsters[i]->object().position());
    game.run(0.04);
  }
  game.run(0.7);
}

}  // namespace

TEST_F(Pictures, ofTheMap) {
  explore(game);
  take("minimap");
  GameManager::Instance->rightBar->ShowFullMap();
  game.run(0.5);
  take("map over the whole screen");
}

TEST_F(Pictures, ofTheMapOfTwoPlayers) {
  // This load serves the joining of the second player. explore loads the floor again, by then with
  // both players active, and moves only the hero that localHero() returns without an index.
  engine::scenes::load("floor_catacombs");
  game.frame();
  engine::input::fake::connectPad();
  game.frame();
  KeyBinding::Instance->AutoAddSecondPlayer();
  KeyBinding::Instance->ActivatePlayer(1, true);
  explore(game);
  // Set after explore, because the floor loaded there would otherwise come between the effect and
  // its picture. Index 1 is the second player, the same index as in ActivatePlayer.
  CameraScreenFxService::Instance->SetActive(1, CameraScreenFxId::BerserkerAdrenaline, true);
  game.run(1.5);
  take("minimap of two players, the second in a fury");
}
