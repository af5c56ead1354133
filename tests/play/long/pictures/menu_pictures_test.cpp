/*
 * Photographs the start menu in four states, then the fortress with a save file. Each state is
 * prepared through the environment, a file or stored values before the scene is loaded.
 */
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheMenu) {
  const auto enter = [&](const std::string& name) {
    engine::scenes::load("launch");
    game.run(2);
    take("menu, " + name);
  };
  for (const char* name : {"LANGUAGE", "LC_ALL"}) setenv(name, "fr", 1);
  // The file stays in place for the rest of the test, so the fortress at the end finds it too.
  engine::files::write(SavingData::path, R"({"buildingsLvls": [53], "date_year": 2031,
      "date_month": 3, "date_day": 4, "date_hour": 18, "date_minute": 5})");
  enter("languages");
  setenv("LC_ALL", "C", 1);
  Visitor(Visitor::With::Gamepad).use("lang_de");
  game.run(0.5);
  take("menu, found save");
  FileBasedPrefs::SetInt("bld_base", 1);
  FileBasedPrefs::SetInt("lang", 1);
  enter("tutorial");
  FileBasedPrefs::SetInt("NeedLoading", 1);
  FileBasedPrefs::SetInt("lang", 0);
  enter("saved floor");
  skipLessons();
  engine::scenes::load("Base");
  game.run(1);
  take("fortress with a save file");
  Visitor(Visitor::With::Gamepad).use("loadSave");
  game.run(0.5);
  take("loading the save file");
}
