/*
 * Plays whole maps without a window and checks the world that results. A test starts a game, loads
 * either sandbox_map or CUSTOM_MAP, lets frames pass so that the map is built and the hero enters,
 * and then examines what the global managers hold. CUSTOM_MAP takes its text from the preferences,
 * so that text has to be stored before the scene is loaded. Preferences, log and managers are
 * shared, which is why some tests clear the log first or destroy the hero before they load again.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/ui/hud/character_stats_ui.h"
#include "tests/maps/damaged.h"
#include "tests/maps/fixtures.h"

TEST(OwnMap, isBuiltAndEnteredFromItsText) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // Errors logged by earlier tests would otherwise be counted at the end.
  engine::log::forget();
  engine::scenes::load("sandbox_map");
  for (int i = 0; i < 30; ++i) game.frame();
  const auto manager = CustomMapManager::Current();
  ASSERT_TRUE(manager);
  ASSERT_EQ(manager->tilemap_Floor.size(), 4u);
  EXPECT_TRUE(manager->tilemap_Walls->has({5, 2}));
  EXPECT_TRUE(manager->tilemap_Floor[2]->has({14, 15}));  // the edge of the water
  EXPECT_EQ(manager->tilemap_Floor[3]->object().layer, 21);
  EXPECT_GT(manager->shadowsColliders->childCount(), 0);
  // A wall cell blocks the way and is left blank on the minimap, while the ground at (11, 16) is
  // walkable and drawn.
  EXPECT_FALSE(engine::PathGrid::Instance->isWalkable({5, 2}));
  EXPECT_TRUE(engine::PathGrid::Instance->isWalkable({11, 16}));
  const auto minimap = engine::findByName("minimap")->get<engine::Tilemap>();
  EXPECT_TRUE(minimap->get({11, 16}) && minimap->get({14, 15}) != minimap->get({11, 16}));
  EXPECT_FALSE(minimap->has({5, 2}));
  const auto hero = GameManager::Instance->Player_Mine();
  ASSERT_TRUE(hero);
  EXPECT_EQ(engine::Vec2(hero->object().position()), engine::Vec2(11, 16));
  hero->object().position({14, 16});
  // The rune brings the hero back to the start within the call: no frame runs between the effect
  // and the check.
  hero->AddEffect(engine::resources::find<Buff>("Effects/Usables/RuneReturn"));
  EXPECT_EQ(engine::Vec2(hero->object().position()), engine::Vec2(11, 16));

  // The objects on the map.
  const auto guard = engine::findByName("Skeleton_Swordsman")->get<Mob>();
  EXPECT_EQ(guard->upper, MobUppers::big);
  EXPECT_TRUE(guard->useGuaranteedDeathLootOverride);
  EXPECT_EQ(engine::Colour(guard->_defColor).g, 1);
  EXPECT_LT(engine::Colour(guard->_defColor).r, 0.6f);
  EXPECT_EQ(GameManager::Instance->mobsCount, 5);
  const auto door = engine::findByName("Vault door")->get<UO_Door>();
  EXPECT_EQ(std::pair(door->needKey, door->keyID), std::pair(true, std::string("keyGold")));
  const auto& loot = engine::findByName("Barrel with a key")->get<Container>()->droped;
  ASSERT_EQ(loot.size(), 1u);
  EXPECT_EQ(loot[0]->get<ItemDrop>()->item->Name, "keyGold");
  const auto ladders = engine::findAll<UO_ManualTeleport>();
  ASSERT_EQ(ladders.size(), 2u);
  EXPECT_EQ(ladders[0]->targetTeleport, ladders[1]);
  EXPECT_EQ(ladders[1]->targetTeleport, ladders[0]);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);

  // A map's text could name any of the game's files, but only objects for maps may appear.
  EXPECT_TRUE(SavingObject::LoadPrefabFromStoredPath("Objects/Barrel"));
  EXPECT_FALSE(SavingObject::LoadPrefabFromStoredPath("Run/Controller"));
}

TEST(OwnMap, aBrokenBeamBringsDownItsWall) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::log::forget();
  engine::scenes::load("sandbox_map");
  for (int i = 0; i < 30; ++i) game.frame();
  const auto& walls = CustomMapManager::Current()->tilemap_Walls;
  const auto& paths = engine::PathGrid::Instance;
  // Goes right along row 16 to the first walkable cell without a wall, then one step back, which
  // gives the last blocked cell before open ground. The assertion below catches a cell that is
  // blocked by something other than a wall.
  engine::Int2 cell{2, 16};
  while (walls->has(cell) || !paths->isWalkable(cell)) ++cell.x;
  --cell.x;
  ASSERT_TRUE(walls->has(cell));
  // The beam stands on the open cell, but breaking it must remove the wall to its left.
  const auto beam =
      engine::spawn(engine::resources::find<engine::SceneObject>("Objects/OnWall_BeamDD"),
                    {engine::Vec2(cell + engine::Int2{1, 0})});
  game.run(0.1);
  beam->getInChildren<Container>()->SetDamage(2, false, false, {});
  game.run(0.5);
  EXPECT_FALSE(beam);
  EXPECT_FALSE(walls->has(cell));
  EXPECT_TRUE(paths->isWalkable(cell));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST(OwnMap, aClosetIsDarkUntilItsDoorOpens) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::scenes::load("sandbox_map");
  game.run(0.5);
  const auto put = [](const char* path) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(path),
                         {engine::Vec2(11, 16)});
  };
  // Zone, lantern and door are all put on the same spot, so the zone covers the lantern.
  const auto dark = put("Objects/HiddenZone_1x1"), lamp = put("Objects/Lantern");
  const auto door = put("Usables/Door_Closet");
  game.run(0.5);
  EXPECT_TRUE(dark->isActive());
  EXPECT_FALSE(lamp->getInChildren<engine::Light>()) << "it would be seen through the dark";
  door->get<UsableObject>()->OnUse();
  game.run(0.5);
  // The zone may be destroyed or just switched off. The reference is tested first, because a
  // destroyed object can no longer be asked whether it is active.
  EXPECT_FALSE(dark && dark->isActive());
  EXPECT_TRUE(lamp->getInChildren<engine::Light>());
}

// Drops in deep water must move to the hero, or they could not be picked up.
TEST(OwnMap, itemsThatFallIntoDeepWaterComeToTheHero) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::scenes::load("sandbox_map");
  game.run(0.5);
  const auto& water = CustomMapManager::Current()->tilemap_Floor[3];
  // The lower corner of the used area may itself be empty, so the search moves right until it
  // meets water.
  engine::Int2 cell = water->usedCells().min;
  while (!water->has(cell)) ++cell.x;
  DungObject record;
  record.path = "Items/Keys/keyGold";
  record.drop = true;
  // Records count in hundredths of a cell, so cell (14, 15) would become (1400, 1500).
  record.posInt = cell * 100;
  const auto key = QuarrydeepMap::InstantiateObject(record);
  // The item is moved inside Stop(), which ends its fall: no frame runs before the check.
  key->get<ItemDrop>()->Stop();
  EXPECT_EQ(engine::Vec2(key->position()),
            engine::Vec2(GameManager::localHero()->object().position()));
}

// The scenario may react to the use at once by removing the ladder and stopping time.
TEST(OwnMap, aLadderLeadsOnWhenItIsTakenAwayAndTimeStops) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::scenes::load("sandbox_map");
  // Counts frames instead of seconds, since the game's time will stand still.
  const auto frames = [&](int n) {
    while (n-- > 0) game.frame();
  };
  frames(120);
  const auto hero = GameManager::localHero();
  const auto ladders = engine::findAll<UO_ManualTeleport>();
  hero->object().position(ladders[0]->object().position());
  frames(5);
  Offers& offers = PlayerInputManager::Instance->offers[0];
  // The offer has to vanish with the ladder and return with it. The last turn leaves the ladder
  // there, so that it can be used next.
  for (const bool isThere : {true, false, true}) {
    ladders[0]->object().setActive(isThere);
    frames(5);
    EXPECT_EQ(offers.thing() == ladders[0]->UO, isThere);
  }
  ladders[0]->UO->OnUse();
  // Ladder and time are gone before the next frame, so the journey can rely neither on the
  // ladder's own updates nor on scaled time.
  ladders[0]->object().setActive(false);
  engine::time::scale(0);
  frames(240);
  EXPECT_TRUE(Fading::GameStarted());
  EXPECT_LT(distance(engine::Vec2(hero->object().position()),
                     engine::Vec2(ladders[1]->object().position())),
            2);
}

TEST(OwnMap, survivesDamagedTexts) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  playDamagedMaps(game, 1, 8);
}

// The file has nothing optional: no floors, walls or start.
TEST(OwnMap, theSmallestFilePlays) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::log::forget();
  // One number plus eleven more makes a row of 12, and twelve such rows make the 12 by 12 grid
  // that the text declares.
  std::string row = "-1", rows;
  for (int x = 1; x < 12; ++x) row += ",-1";
  for (int y = 0; y < 12; ++y) rows += (y ? ",[" : "[") + row + "]";
  // The single layer is empty, and the records give no more than a place and a path, so everything
  // else has to come from defaults.
  FileBasedPrefs::SetString(keys::customMapDATA,
                            R"({"manifest": {"width": 12, "height": 12}, "payload": {
    "grid": {"width": 12, "height": 12, "layers": [[)" +
                                rows + R"(]]},
    "objects": [{"x": 300, "y": 300, "path": "Objects/Barrel"},
                {"x": 300, "y": 600, "path": "Objects/OnWall_BeamDD"}],
    "creatures": [{"x": 900, "y": 900, "path": "Mobs/Rat"}]}})");
  engine::scenes::load("CUSTOM_MAP");
  for (int i = 0; i < 30; ++i) game.frame();
  ASSERT_TRUE(CustomMapManager::Current());
  ASSERT_TRUE(GameManager::Instance->Player_Mine());
  // Without a start in the text, the hero begins in the middle: half of 12 is 6.
  EXPECT_EQ(engine::Vec2(GameManager::Instance->Player_Mine()->object().position()),
            engine::Vec2(6, 6));
  EXPECT_TRUE(engine::PathGrid::Instance->connected({6, 6}, {9, 9}));  // creatures can find paths

  for (const auto& box : engine::findAll<Container>()) box->SetDamage(100, false, false, {});
  game.run(0.5);  // a wall beam breaks, although there is no wall

  // Without a scenario, the map is won with the death of the last monster.
  const auto rat = engine::findFirst<Mob>();
  const auto hero = GameManager::Instance->Player_Mine();
  rat->SetDamage(1000, {.ignoreDefencePersent = 100});
  game.frame();
  EXPECT_TRUE(GameManager::Instance->floorWasCleared);
  EXPECT_EQ(hero->ClearCounterProgress(), 1);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST(OwnMap, chanceChoosesAmongItsStartsUnlessOneIsFixed) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // The third start lies at x = 50, far beyond the other two, and is not among the expected
  // places.
  const std::string chance =
      R"({"x": 900, "y": 300, "random": true}, {"x": 300, "y": 800, "random": true},
                                {"x": 5000, "y": 300, "random": true})";
  using Places = std::set<std::pair<float, float>>;
  // In the second case a start without the random flag is added, and it alone is used.
  const std::pair<std::string, Places> cases[] = {{chance, {{9, 3}, {3, 8}}},
                                                  {chance + R"(, {"x": 200, "y": 200})", {{2, 2}}}};
  for (const auto& [starts, expected] : cases) {
    std::string map = roomMap("");
    // The 20 is the length of the start that is replaced. Another length would cut into the JSON
    // around it, and if the start were not found, replace would throw.
    map.replace(map.find(R"({"x": 300, "y": 800})"), 20, starts);
    FileBasedPrefs::SetString(keys::customMapDATA, map);
    engine::scenes::load("CUSTOM_MAP");
    for (int i = 0; i < 5; ++i) game.frame();
    const engine::Vec2 hero = GameManager::localHero()->object().position();
    Places places{{hero.x, hero.y}};
    // Both random starts must turn up among the hero's own place and 30 more draws. At even odds,
    // one of them would be missed about once in a billion runs.
    for (int i = 0; i < 30; ++i) {
      float angle;
      const engine::Vec2 at = CustomMapManager::Current()->GetSafeSpawnPosition(angle);
      places.emplace(at.x, at.y);
    }
    EXPECT_EQ(places, expected);
    engine::destroy(&GameManager::localHero()->object());  // he would be taken along
  }
}

TEST(OwnMap, beginsBesideAWallThatWasDrawnOverItsStart) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::scenes::load("sandbox_map");
  for (int i = 0; i < 30; ++i) game.frame();
  const auto play = CustomMapManager::Current();
  engine::Int2 cell{2, 16};
  while (play->tilemap_Walls->has(cell)) ++cell.x;
  const engine::Vec2 ground = cell;
  // The start is moved left into the wall by 0, 0.6 and 1 cells. With the ground at x = 4, say,
  // starts at 4, 3.4 and 3 must all lead to 4.
  for (const float depth : {0.f, 0.6f, 1.f}) {
    play->CurrentMap->SpawnPosition = {ground - engine::Vec2{depth, 0}};
    float angle;
    EXPECT_EQ(play->GetSafeSpawnPosition(angle), ground) << depth;
  }
}

TEST(OwnMap, isCalledAsItsAuthorWants) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // Tags are removed from the title, a lone < is escaped so that the label does not read it as a
  // tag, and a blank title gets a default.
  for (const auto& [title, shown] :
       {std::pair{"<color=#FF8040>Ember</color> <3", "Ember &lt;3"}, {"  ", "Player Map"}}) {
    std::string map = roomMap("");
    map.replace(map.find("Room"), 4, title);
    FileBasedPrefs::SetString(keys::customMapDATA, map);
    engine::scenes::load("CUSTOM_MAP");
    for (int i = 0; i < 30; ++i) game.frame();
    EXPECT_EQ(PlayerInputManager::Instance->floorTitle->text(), shown);
    engine::destroy(&GameManager::localHero()->object());
  }
}

// A file of 20 KB could place so many rats in one spot that the game would freeze for long.
TEST(OwnMap, aPileOfThingsIsThinnedOut) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  const auto many = [](const std::string& record) {
    std::string all = record;
    for (int i = 1; i < 1000; ++i) all += "," + record;
    return "[" + all + "]";
  };
  std::string map = roomMap("");
  // Inserted in front of the key spawnPoints; the closing comma keeps the JSON valid.
  map.insert(map.find("\"spawnPoints\""), R"("creatures": )" + many(R"({"path": "Mobs/Rat"})") +
                                              R"(, "prefabs": )" + many("{}") + ", ");
  FileBasedPrefs::SetString(keys::customMapDATA, map);
  engine::scenes::load("CUSTOM_MAP");
  for (int i = 0; i < 5; ++i) game.frame();
  EXPECT_TRUE(GameManager::localHero());
  EXPECT_EQ(engine::findAll<Mob>().size(), 20u);
  // Creatures and prefabs are limited separately, 20 of 1000 each, so one kind does not use up the
  // places of the other. Even empty records count as prefabs.
  EXPECT_EQ(engine::findAll<PlacedPrefab>().size(), 20u);
}

// Neither the monster's usual level nor the run's depth may change it.
TEST(OwnMap, creaturesHaveTheLevelAndSideThatTheirAuthorChose) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  engine::scenes::load("sandbox_map");
  for (int i = 0; i < 30; ++i) game.frame();
  FileBasedPrefs::SetInt(keys::realDeep, 10);
  FileBasedPrefs::SetInt(keys::curDeep, 40);  // would matter for monsters with automatic levels
  DungMob guard;
  guard.path = "Mobs/GoblinAxeman";
  guard.posInt = {1100, 1600};
  guard.levelingType = 2;
  guard.leveling_var_1 = 1;
  guard.faction = std::uint8_t(c::Factions::Demons);
  // The order of the copies matters: these three start with the guard's fixed level 1, while ally
  // and lurker are copied after the commoner was set back to type 0.
  DungMob recruit = guard, king = guard, commoner = guard;
  recruit.levelingType = 3;
  recruit.leveling_var_2 = 2;
  king.path = "Bosses/Boss_Slime";
  king.leveling_var_1 = 33;
  commoner.levelingType = commoner.leveling_var_1 = 0;
  DungMob ally = commoner;
  ally.faction = std::uint8_t(c::Factions::Human);
  DungMob lurker = commoner;
  lurker.path = "Mobs/Skeleton_Lurking";
  const int usual = engine::resources::find<Mob>(guard.path)->normalLvl;
  const struct {
    DungMob record;
    const char* name;
    int least, most;
  } cases[] = {{guard, "guard", 1, 1},       {recruit, "recruit", 1, 2},
               {king, "king", 33, 33},       {commoner, "commoner", usual, usual},
               {ally, "ally", usual, usual}, {lurker, "lurker", 4, 500}};
  const int enemies = GameManager::Instance->mobsCount;
  QuarrydeepMap map;
  // The label becomes the object's name, by which the creatures are found again below. Six kinds
  // with six creatures each give 36.
  for (const auto& one : cases)
    for (int i = 0; i < 6; ++i)
      map.savingMobs.emplace_back(one.record).scenarioDisplayLabel = one.name;
  map.LoadCreatures(false);
  game.frame();
  game.frame();
  int met = 0;
  for (const auto& mob : engine::findAll<Mob>())
    for (const auto& one : cases)
      if (mob->object().name == one.name) {
        ++met;
        EXPECT_TRUE(mob->initialed) << one.name;
        EXPECT_GE(mob->lvl, one.least) << one.name;
        EXPECT_LE(mob->lvl, one.most) << one.name;
        EXPECT_EQ(std::uint8_t(mob->faction), one.record.faction) << one.name;
      }
  // Without this count, the loops above would pass even if no creature had appeared.
  EXPECT_EQ(met, 36);
  // The six allies on the human side do not count as enemies, which leaves 36 - 6 = 30.
  EXPECT_EQ(GameManager::Instance->mobsCount, enemies + 30) << "allies need not be defeated";
}
