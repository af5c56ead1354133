/*
 * Photographs the fortress from its first visit to its full size. One visit with little gold goes
 * through the mine, settings and saves, and a second buys whatever can be bought before the scene
 * is loaded again for the last picture.
 */
#include "engine/scene/scene.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/prefs.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheFortress) {
  // Gold is stored before the scene loads, so that it is there on arrival.
  const auto enter = [&](int gold) {
    FileBasedPrefs::SetInt("money", gold);
    skipLessons();
    engine::scenes::load("Base");
    arrivesAt("Base");
    game.run(2);
  };
  for (const char* key : {"bld_base", "bld_war"}) FileBasedPrefs::SetInt(key, 1);
  enter(120);
  take("fortress, new");
  Visitor visitor(Visitor::With::Gamepad);
  visitor.use("pockets");
  visitor.press("x");
  game.run(2);
  take("fortress, unlocked");
  visitor.back();
  game.run(1);
  visitor.use("btnGold");
  game.run(0.25);
  take("fortress, coins");
  game.run(2);
  visitor.use("btnGold");
  game.run(0.5);
  take("fortress, empty mine");
  visitor.use("openSettings");
  game.run(0.5);
  take("fortress, settings");
  visitor.use("SaveLoad");
  game.run(1);
  take("fortress, delete progress");
  visitor.back();
  game.run(1);
  visitor.back();
  game.run(0.5);

  enter(50'000'000);
  // One purchase may make another possible, so the passes repeat until a whole pass leaves the
  // money unchanged.
  while (true) {  // buys everything possible
    bool bought = false;
    for (int i = 0; i < int(BaseManager::Instance->buildingsDB.size()); ++i) {
      const int before = FileBasedPrefs::GetInt("money");
      BaseManager::Instance->ButtBuilding(i);
      BaseManager::Instance->ButBuy();
      bought |= FileBasedPrefs::GetInt("money") < before;
    }
    if (!bought) break;
  }
  FileBasedPrefs::SetInt("lang", 4);  // German has the longest words
  FileBasedPrefs::SetInt("showBuildForced", 40);
  enter(50'000'000);
  take("fortress, complete");
}
