/*
 * Pictures the world map and the tower in different states of progress. Progress is not played but
 * written to the preferences, and a scene is loaded afterwards to show it. The first test goes
 * from a new player to one with many places, then through the tabs and the exchange, and ends in
 * another language. The second opens the windows of the tower and then enters floors in its mode.
 * Values stay set from one picture to the next unless they are overwritten or deleted.
 */
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/prefs.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheWorldMap) {
  // Loads the map again for each picture, so that it shows the preferences written since the last
  // one.
  const auto enter = [&](const std::string& name) {
    engine::scenes::load("world");
    game.run(2);
    take("world, " + name);
  };
  FileBasedPrefs::SetInt("catacombs", 1);
  enter("new player");
  for (const char* place :
       {"cryptEndless", "catacombsBoss", "prison", "prisonEndless", "prisonBoss", "tombEndless",
        "waterDung", "waterDungEndless", "waterDungBoss", "ruins", "ruinsEndless", "altarOfLight"})
    FileBasedPrefs::SetInt(place, 1);
  FileBasedPrefs::SetInt("catacombsEndless", 27);
  FileBasedPrefs::SetInt("catacombs_score", 48250);
  FileBasedPrefs::SetInt("SlimeBoss", 4);
  FileBasedPrefs::SetInt("CurLocation_0", 1);
  FileBasedPrefs::SetInt("money", 24910);
  FileBasedPrefs::SetInt("gems", 186);
  FileBasedPrefs::SetInt("bld_bestiary", 2);
  // Heroes 0, 2 and 4 get the same record of a death on floor 12 of location 0.
  for (const char* hero : {"0", "2", "4"})
    FileBasedPrefs::SetString(std::string("DeadCharacterData_") + hero,
                              R"({"location":0,"endlessDung":true,"floor":12,"equipment":["x"]})");
  enter("all places");
  // The depth is stored for hero 0 at location 1, the value that CurLocation_0 has here.
  const std::string depth = placeKey(keys::CurDeepChar_, 0, 1);
  FileBasedPrefs::SetInt(depth, 12);
  FileBasedPrefs::SetString("NeedLoading_ReturnToTheFortress_0", "{}");
  enter("a raid to go on with");
  // Without these keys, the later load no longer finds a raid to go on with.
  for (const std::string& key : {depth, std::string("NeedLoading_ReturnToTheFortress_0")})
    FileBasedPrefs::DeleteKey(key);
  Visitor mouse(Visitor::With::Mouse);
  mouse.use("tabDepths");
  game.run(0.3);
  take("world, depths");
  mouse.use("tabQuests");
  game.run(0.3);
  take("world, quests");
  mouse.reach("level");
  game.run(1);
  take("world, difficulty");
  mouse.use("gold/more");
  game.run(0.5);
  take("exchange");
  mouse.use("BuyGold1");
  game.run(0.5);
  take("exchange, question");
  // The first step back leaves the question and the second the exchange.
  mouse.back();
  mouse.back();
  FileBasedPrefs::SetInt("lang", 4);
  FileBasedPrefs::SetInt("CurLocation_0", 15);
  enter("German, the tower");
}

TEST_F(Pictures, ofTheTower) {
  for (const char* key : {"catacombs", "ruinsEndless", "altarOfLight"})
    FileBasedPrefs::SetInt(key, 1);
  FileBasedPrefs::SetInt("obsidianTowerEndless", 37);
  FileBasedPrefs::SetInt("CurLocation_0", 15);
  FileBasedPrefs::SetInt("CurDeepChar_0_location_15", 37);
  FileBasedPrefs::SetString("NeedLoading_ReturnToTheFortress_0",
                            R"({"locationName":"floor_prison","endlessDung":true})");
  FileBasedPrefs::SetInt("towerBossLvlCounter0", 7);
  FileBasedPrefs::SetInt("gems", 300);
  int state = 0;
  // The values go round through 1, 2 and 3: the fourth modifier gets 1 + 3 % 3 = 1 again. So every
  // state is in the list if there are three modifiers or more.
  for (const auto& mod : TowerModsDB::Instance()->GetAllMods())
    FileBasedPrefs::SetInt("towerMods_" + engine::enumName(mod->modType), 1 + state++ % 3);
  engine::scenes::load("world");
  game.run(2);
  Visitor mouse(Visitor::With::Mouse);
  const auto use = [&](const std::string& name) {
    mouse.use(name);
    game.run(0.6);
    // Only the part after the slash goes into the name: "modifiers/DisableInvPause" gives
    // "DisableInvPause". Without a slash, find returns npos, npos + 1 wraps to 0, and the whole
    // name is kept. A slash left in would be read as a folder in the path of the picture.
    take("tower, " + name.substr(name.find('/') + 1));
  };
  use("Btn_Start");
  use("dd_locationSize");
  mouse.back();
  use("but_locList");
  mouse.back();
  game.run(0.5);
  use("but_modsList");
  use("modifiers/DisableInvPause");
  // The mode is set before the floor is loaded, so that the run starts as one of the tower.
  FileBasedPrefs::SetInt("ObsidianTowerMode", 1);
  engine::scenes::load("floor_catacombs");
  game.run(3);
  GameManager::Instance->ShowPauseMenu(true);
  game.run(0.6);
  take("tower, pause");
  // This replaces the value that the loop above gave to this modifier.
  FileBasedPrefs::SetInt("towerMods_Darkness", 3);
  // The floor is loaded again for each setting of the lights, and the two names differ because
  // take skips a repeated one.
  for (const int lights : {1, 0}) {
    FileBasedPrefs::SetInt(keys::set_light, lights);
    engine::scenes::load("floor_catacombs");
    game.run(3);
    take(lights ? "tower, darkness" : "tower, darkness without lights");
  }
}
