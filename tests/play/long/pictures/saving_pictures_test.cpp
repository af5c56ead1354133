/*
 * Photographs a floor before it is saved and again after it is loaded, together with the warning
 * on leaving and the notice of a damaged save. The steps build on each other, since the resumed
 * floor needs the save made before it.
 */
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"

TEST_F(Pictures, ofSaving) {
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt("helloWorld", 1);
  engine::scenes::load("floor_catacombs");
  game.run(4);
  take("floor before the save");
  GameManager::Instance->ShowPauseMenu(true);
  GameManager::Instance->ButtonSaveAndExitWarning();
  game.run(1);
  take("save and leave");

  // Without a save the picture after the resume would mean nothing, so a failure ends the test
  // here.
  ASSERT_TRUE(GameManager::Instance->AutoSave(false));
  // Removes the heroes in the scene before the load, so that those in the next picture come from
  // the resumed floor.
  for (const auto& hero : engine::findByTag("Player")) engine::destroy(hero);
  engine::scenes::load("floor_catacombs");
  game.run(4);
  take("floor after the resume");

  // Noted before the camp is loaded, where the notice is photographed.
  DungeonSaving::noteFailedLoad();
  engine::scenes::load("_shop");
  game.run(2);
  take("damaged save");
}
