// The minimap with its fog, and what may cover a player's view, on real floors.
#include "game/ui/hud/minimap.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/base64.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/hud/target_frame.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/runs/saved_run.h"
#include "tests/visitor.h"

using engine::Colour;
using engine::Ref;
using engine::Vec2;
using Prefs = FileBasedPrefs;
using Tab = UI_RightTopBar::States;
namespace fake = engine::input::fake;

// Plays on saved runs whose building level and open tab are stored before the floor starts. The
// helpers fetch the current instances on each call, so they still fit after a test has loaded
// another scene or resumed the run.
class Map : public testing::Test {
 protected:
  SavedRun saved{3};
  int depth = 1;

  void begin(int level, int heroes = 1) {
    // The values are captured by copy because the function stays in saved.prepare after begin()
    // has returned.
    saved.prepare = [=] {
      Prefs::SetInt("bld_map", level);
      Prefs::SetInt("RTB_state", int(Tab::minimap));
      if (heroes > 1) fake::connectPad();
    };
    saved.begin("floor_catacombs", depth, heroes);
    // The monsters are only switched off, so the hero can be placed anywhere without a fight.
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) monster->object().setActive(false);
    wait(1.5);
  }
  void wait(double seconds) { saved.game->run(seconds); }

  static UI_RightTopBar& bar() { return *GameManager::Instance->rightBar; }
  static MinimapController& map() { return *MinimapController::Instance; }
  static FogOfWarMode& fog() { return *MinimapFowController::Instance->Fog(); }
  static engine::SceneObject& hero(int player = 0) {
    return GameManager::localHero(player)->object();
  }
  // Goes over all cells and keeps the floor cell farthest from the hero. Of several at the same
  // distance the first found wins, and without any floor elsewhere the result is his own position.
  static Vec2 farthestFloor() {
    Vec2 best = hero().position();
    const Vec2 from = best;
    const auto size = MinimapController::FloorSize();
    for (int x = 0; x < size.x; ++x)
      for (int y = 0; y < size.y; ++y)
        if (const Vec2 cell{float(x), float(y)};
            Generation::Instance->floor->TileEquals(x, y, c::TileTypes::floor) &&
            distance(cell, from) > distance(best, from))
          best = cell;
    return best;
  }
  // The finger is down for three frames, at the start, halfway and at the end, and is then lifted.
  // From {640, 360} by {300, 300} it passes {790, 510} and ends at {940, 660}.
  void drag(Vec2 from, Vec2 by) {
    for (const float share : {0.f, 0.5f, 1.f}) {
      fake::touch(0, from + by * share, true);
      saved.game->frame();
    }
    fake::touch(0, from + by, false);
    saved.game->frame();
  }
};

TEST_F(Map, opensOnceWhenItHasJustBeenBought) {
  // begin() would store the minimap as the open tab. Here it must be another one, so that the map
  // has to open by itself.
  saved.prepare = [] {
    Prefs::SetInt("bld_map", 1);
    Prefs::SetInt("RTB_state", int(Tab::quests));
  };
  saved.begin("floor_catacombs", depth, 1);
  EXPECT_EQ(bar().cur_state, Tab::minimap);
  // Choosing the open tab closes it. The next floor has to respect that and not open the map a
  // second time.
  bar().ChangeTab(int(Tab::minimap));
  engine::scenes::load("floor_catacombs");
  wait(2);
  EXPECT_EQ(bar().cur_state, Tab::disabled);
}

TEST_F(Map, thePauseNamesTheFirstThatItsKeyLeadsTo) {
  begin(1);
  const auto show = [](Tab tab, bool on) {
    bar().buttons[std::size_t(tab)]->object().setActive(on);
  };
  const auto pause = [&] {
    fake::key("Escape", true);
    wait(0.1);
    fake::key("Escape", false);
    wait(0.4);  // until it has faded
  };
  const std::pair<const char*, Tab> rows[] = {
      {"map", Tab::minimap}, {"companions", Tab::pets}, {"quests", Tab::quests}};
  for (const auto& [name, tab] : rows) show(tab, true);
  // With all three buttons shown, the pause names the map. Each round then hides the first one
  // left, so the companions come next and the quests last. The first pause() of a round opens the
  // menu and the second closes it.
  for (const auto& [first, firstTab] : rows) {
    pause();
    for (const auto& [name, tab] : rows)
      EXPECT_EQ(bool(Visitor::find(std::string("moves/") + name)), tab == firstTab) << name;
    pause();
    show(firstTab, false);
  }
}

TEST_F(Map, markersShowWhatTheBuildingAllows) {
  begin(1);
  // Returns the colour of the marker, or nothing if the thing has none. The experience and the
  // price are fixed, because at higher levels the colour depends on them. UpdateIcon() is called
  // directly, as no frame runs before the check.
  const auto shown = [&](const char* path) -> std::optional<Colour> {
    const auto thing = engine::spawn(engine::resources::find<engine::SceneObject>(path));
    if (const auto mob = thing->get<Mob>()) mob->XP_price = 30;
    if (const auto chest = thing->get<Container>()) chest->price = 500;
    const auto target = thing->get<MinimapTarget>();
    target->UpdateIcon();
    return target->_minimapIcon ? std::optional(target->_minimapIcon->colour) : std::nullopt;
  };
  const Colour red{1, 0, 0, 1}, weak{0.55f + 0.225f, 0, 0, 1};
  const Colour gold = engine::resources::find<engine::SceneObject>("Minimap/markerChest")
                          ->get<engine::Sprite>()
                          ->colour;
  // Each level adds something: monsters at 2, chests at 3, shades for monsters at 4 and for chests
  // at 5. The weak red is 0.55 + 0.225 = 0.775, and the blue of the chest 0.4 + 0.3 = 0.7.
  const struct {
    int level;
    std::optional<Colour> monster, chest;
  } cases[] = {{1, {}, {}},
               {2, red, {}},
               {3, red, gold},
               {4, weak, gold},
               {5, weak, Colour{0, 0.1f, 0.4f + 0.3f, 1}}};
  for (const auto& [level, monster, chest] : cases) {
    SCOPED_TRACE(level);
    Prefs::SetInt("bld_map", level);
    EXPECT_EQ(shown("Mobs/Rat"), monster);
    EXPECT_EQ(shown("Objects/Chest1"), chest);
    // Stairs and traders have a marker from the first level on.
    EXPECT_TRUE(shown("Objects/Stairs") && shown("People/_Trader"));
  }
  for (const auto& target : engine::findAll<MinimapTarget>())
    EXPECT_TRUE(target->MinimapIcon) << target->object().name;
}

TEST_F(Map, withoutTheBuildingThereIsNone) {
  begin(0);
  Visitor(Visitor::With::Mouse).press("M");
  EXPECT_EQ(bar().cur_state, Tab::disabled);
  EXPECT_FALSE(Visitor::find("mapTab") || Visitor::find("minimapBar"));
  EXPECT_FALSE(MinimapFowController::Instance->_minimapFowLayer->isActive());
}

TEST_F(Map, aHardRunClearsLessFogAndAnArenaHasNoMap) {
  begin(3);
  MinimapFowController& veil = *MinimapFowController::Instance;
  // Masks made before the difficulty changed are dropped, so that none of them stays in use for
  // the hard run.
  veil.fowMasks.clear();
  GameManager::Instance->ActualDifficulty(DifficultySettings::Levels::Nightmare);
  // The farthest floor lies at the rim, so the samples are taken back towards the start. The fog
  // must be gone at 3 units and still be there at 6.2, which puts the edge between the two.
  const Vec2 far = farthestFloor(), inwards = (Vec2(hero().position()) - far).unit();
  hero().position(far);
  wait(0.2);
  EXPECT_EQ(fog().ClearAt(far + inwards * 3), 1);
  EXPECT_EQ(fog().ClearAt(far + inwards * 6.2f), 0);

  engine::scenes::load("floor_catacombsBoss");
  wait(0.5);
  EXPECT_FALSE(Visitor::find("mapTab") || Visitor::find("minimapBar"));
  // An arena hides the map but must not overwrite the stored tab, or the map would stay closed on
  // the next floor.
  EXPECT_EQ(Tab(Prefs::GetInt("RTB_state")), Tab::minimap);
}

TEST_F(Map, showsTheLairsBehindGatesToo) {
  begin(1);
  for (const char* lair : {"subLocMini_altarLair", "subLocMini_goblinKitchen", "subLocMini_ratLair",
                           "subloc_beastLair", "subloc_undeadTomb"}) {
    engine::scenes::load(lair);
    wait(0.5);
    const Vec2 at = hero().position();
    // The camera of the map has to follow the hero into the lair, where other rooms than those of
    // the floor are drawn.
    EXPECT_LT(distance(Vec2(map().object().position()), at), 1) << lair;
    const auto drawn = engine::findByName("minimap");
    ASSERT_TRUE(drawn) << lair;
    EXPECT_TRUE(
        drawn->get<engine::Tilemap>()->has({int(std::lround(at.x)), int(std::lround(at.y))}))
        << lair;
    // The large view must stay with the hero as well.
    bar().ShowMapScreen(true);
    wait(0.1);
    EXPECT_LT(distance(Vec2(map().object().position()), at), 1) << lair << ", over the screen";
    bar().ShowMapScreen(false);
  }
}

TEST_F(Map, theOldMapLendsItOrLiftsItsFogOnEveryFloor) {
  // Without the building the old map lends a minimap that keeps its fog. At level 2 there is a
  // minimap already, and the old map lifts the fog instead.
  for (const int level : {0, 2}) {
    SCOPED_TRACE(level);
    begin(level);
    const auto expectShown = [&](const char* when, bool map, bool fog) {
      wait(0.3);
      EXPECT_EQ(bool(Visitor::find("minimapBar")), map) << when;
      EXPECT_EQ(MinimapFowController::Instance->_minimapFowLayer->isActive(), fog) << when;
    };
    Character& finder = *GameManager::localHero();
    // A copy is equipped, so the shared resource stays as it is.
    finder.Art1 = engine::clone(engine::resources::find<SO_ItemTrash>("oldMap"));
    finder.EquipArtifact(finder.Art1);
    expectShown("found", true, level == 0);
    do {  // there may be a camp or a treasury on the way
      engine::findFirst<UO_Stairs>()->OnUse();
      ASSERT_TRUE(saved.arrive());
    } while (GameManager::Instance->location != Locations::catacombs);
    expectShown("a floor deeper", true, level == 0);
    saved.end();
    ASSERT_TRUE(saved.resume());
    expectShown("resumed", true, level == 0);
    GameManager::Instance->ShowGoldAndGems(true);
    // The hero is looked up again, because the earlier reference belongs to the run before the
    // resume.
    GameManager::localHero()->UnequipArtifact(GameManager::localHero()->Art1);
    GameManager::Instance->ShowGoldAndGems(false);
    expectShown("sold", level > 0, true);
    saved.end();
  }
}

TEST_F(Map, theFogRemembersAlsoAfterAResume) {
  begin(3);
  const Vec2 start = hero().position(), far = farthestFloor(), between = (start + far) / 2;
  // The middle is then more than nine units from both ends, too far to be cleared from either of
  // them.
  ASSERT_GT(distance(start, far), 18);
  EXPECT_EQ(fog().ClearAt(far), 0);
  hero().position(far);
  wait(0.2);
  EXPECT_EQ(fog().ClearAt(start), 1);
  EXPECT_EQ(fog().ClearAt(far), 1);
  EXPECT_EQ(fog().ClearAt(between), 0);
  // This is a copy, kept to compare the next floor with it.
  const auto before = fog().clear();

  saved.end();
  ASSERT_TRUE(saved.resume());
  wait(0.2);
  EXPECT_EQ(fog().ClearAt(start), 1);
  EXPECT_EQ(fog().ClearAt(between), 0);

  // Neither a damaged fog nor that of the floor above may uncover anything.
  MinimapFowController::Instance->SaveMinimap();
  const std::string stored = Prefs::GetString("savedMinimap", "");
  EXPECT_TRUE(engine::base64::decode(stored).value().starts_with("\x89PNG"));
  // The first text is no base64 at all, the second is the beginning of a valid picture. Both must
  // leave the present fog alone and be removed from the store.
  for (const std::string& broken : {std::string("no map!"), stored.substr(0, 120)}) {
    Prefs::SetString("savedMinimap", broken);
    MinimapFowController::Instance->LoadMinimap();
    EXPECT_EQ(fog().ClearAt(start), 1);
    EXPECT_FALSE(Prefs::HasKey("savedMinimap"));
  }
  // This picture is sound but shows the floor above, so loading the next floor must not take it
  // over.
  Prefs::SetString("savedMinimap", stored);
  engine::scenes::load("floor_catacombs");
  wait(1);
  const auto known = [](const std::vector<std::uint8_t>& all) {
    return std::ranges::count(all, 255);
  };
  // Counts the fully cleared cells. If 900 were known before, fewer than 600 may be known on the
  // new floor.
  EXPECT_LT(known(fog().clear()), known(before) * 2 / 3);
  const auto table = engine::spawn(engine::resources::find<engine::SceneObject>("Usables/MapTable"),
                                   {hero().position()});
  wait(0.2);
  table->get<UO_TableMap>()->OnUse();
  EXPECT_EQ(fog().ClearAt(farthestFloor()), 1);  // what it shows is saved, too
}

TEST_F(Map, aSecretRoomShowsOnlyOnceItIsBrokenInto) {
  // begin() passes the depth on, so it has to be set first.
  depth = 4;
  begin(5);
  // Not each floor has a secret room. Up to twelve are generated, each one deeper, until one has.
  for (int tries = 0; tries < 12 && !Generation::Instance->HasSecretRoom(); ++tries) {
    Prefs::Increment("curDeep");
    engine::scenes::load("floor_catacombs");
    wait(0.2);
  }
  Generation& floor = *Generation::Instance;
  ASSERT_TRUE(floor.HasSecretRoom());
  const auto& secret = *floor.secretRoomsArray[0];
  // One tile of the room becomes water with a minimap tile of its own. Once the room is open, the
  // map must show this tile and not plain floor.
  const engine::Int2 pool = secret.secretTiles[secret.secretTiles.size() / 2];
  const auto water = engine::resources::find<QD_Tile_Asset>("Tiles/catacombsPool");
  floor.DrawTile(pool.x, pool.y,
                 {.tile = water->tile, .type = water->type, .minimapTile = water->minimapTile},
                 false, false);
  // A cell may hold a tile without an icon, which shows nothing, so having a tile isn't enough.
  // Both the map and its overlay are asked.
  const auto isDrawn = [&](engine::Int2 cell) {
    const auto shows = [&](const Ref<engine::Tilemap>& layer) {
      return layer->has(cell) && layer->get(cell)->icon();
    };
    return shows(floor.tilemap_Minimap) || shows(floor.gridController->tilemap_minimapOverlay());
  };
  EXPECT_EQ(std::ranges::count_if(secret.secretTiles, isDrawn), 0);
  // Markers would betray the room as well, so none may stand on its cells.
  for (const auto& target : engine::findAll<MinimapTarget>()) {
    const Vec2 at = target->object().position();
    const engine::Int2 cell{engine::toIntNearest(at.x), engine::toIntNearest(at.y)};
    EXPECT_EQ(std::ranges::count(secret.secretTiles, cell), 0) << target->object().name;
  }
  // Breaking the first tile of the corridor has to reveal the whole room at once, not just the
  // cell that was hit.
  floor.DestroyTile(secret.secretTilesCorridor[0].x, secret.secretTilesCorridor[0].y);
  EXPECT_TRUE(std::ranges::all_of(secret.secretTiles, isDrawn));
  EXPECT_EQ(floor.tilemap_Minimap->get(pool), water->minimapTile);
}

TEST_F(Map, everyDeviceZoomsItAndFillsTheScreen) {
  begin(3);
  for (const auto device : {Visitor::With::Mouse, Visitor::With::Touch}) {
    Visitor visitor(device);
    // The view can't become smaller than 8, so 3 is raised to it.
    map().SetFov(3);
    EXPECT_EQ(map().GetFOV(), 8);
    visitor.use("openMap");
    wait(0.4);
    EXPECT_EQ(engine::time::scale(), 0);
    visitor.use("zoomIn");
    // The whole map opens with a view of 12. Zooming in makes it 11, and zooming out brings back
    // 12, which is also stored.
    EXPECT_EQ(map().cam->size, 11);
    visitor.use("zoomOut");
    EXPECT_EQ(Prefs::GetFloat("currentFov", 0), 12);
    // Four long drags go farther than the floor reaches. The camera has to stop at {10, 10} and
    // not leave it.
    for (int i = 0; i < 4; ++i) drag({640, 360}, {300, 300});  // across the largest possible floor
    EXPECT_EQ(Vec2(map().object().position()), (Vec2{10, 10}));
    visitor.use("closeMap");
    wait(0.4);
    EXPECT_TRUE(GameManager::isInGame() && !map()._ffc->stop);
    visitor.use("mapTab");
    EXPECT_FALSE(Visitor::find("minimapBar"));
    visitor.press("M");
    EXPECT_TRUE(Visitor::find("minimapBar"));
    visitor.use("openMap");
    wait(0.4);
    // The same key that shows and hides the small map closes the large one, and the small one must
    // still be there afterwards.
    visitor.press("M");
    wait(0.4);
    EXPECT_TRUE(GameManager::isInGame() && Visitor::find("minimapBar"));
    wait(0.1);
  }
  drag(Visitor::find("mapGrip")->get<engine::RectTransform>()->onScreen().centre(), {-600, -400});
  EXPECT_EQ(Prefs::GetFloat("uiMiniMapScaleMod", 0), 2);
  const auto gold = Visitor::find("gold")->get<engine::RectTransform>()->onScreen();
  // The map now has its largest scale, and the frames of the enemies still have to end to the left
  // of the gold.
  for (const auto& enemy : PlayerInputManager::Instance->targetStatsUI)
    EXPECT_LT(enemy->Rect().onScreen().max().x, gold.x) << "however large the map is";

  Visitor pad(Visitor::With::Gamepad);
  const int gamepad = engine::input::gamepads()[0].id;
  // While the trigger is held, the cross zooms the small map, from 12 to 13.
  fake::padAxis(gamepad, "righttrigger", 1);
  wait(0.1);
  pad.press("dpdown");
  EXPECT_EQ(map().GetFOV(), 13);
  pad.press("x");
  fake::padAxis(gamepad, "righttrigger", 0);
  wait(0.4);
  ASSERT_TRUE(Visitor::find("wholeMap"));
  pad.press("dpup");
  EXPECT_EQ(map().GetFOV(), 12);
  fake::padAxis(gamepad, "leftx", 1);
  wait(3);
  // The stick is held for three seconds, long enough to reach the rim. On a floor 60 wide the
  // camera stops at 48.
  EXPECT_EQ(map().object().position().x, MinimapController::FloorSize().x - 12);
  pad.back();
  wait(0.4);
  EXPECT_TRUE(GameManager::isInGame() && !Visitor::find("wholeMap"));
  map().SetFov(10);
  engine::SceneObject& stairs = *Generation::Instance->stairsOnThisFloor;
  const auto size = MinimapController::FloorSize();
  // The hero and the stairs go to opposite corners, so the full map has to zoom out far enough to
  // show both.
  hero().position({6, 6, 0});
  stairs.position({float(size.x) - 6, float(size.y) - 6, 0});
  bar().ShowFullMap();  // as a table with a map does
  wait(0.4);
  for (const Vec2 place : {Vec2(hero().position()), Vec2(stairs.position())}) {
    const Vec2 aside = place - Vec2(map().object().position());
    // The view is the half height, and the width is taken as 4:3. A place 16 units to the side
    // counts as 16 * 3 / 4 = 12 and needs a view above 12.
    EXPECT_LT(std::max(std::abs(aside.x) * 3 / 4, std::abs(aside.y)), map().GetFOV());
  }
  pad.back();
  wait(0.8);
  // The wide view was for the table only; closing it brings back the zoom that the player had
  // chosen.
  EXPECT_EQ(map().GetFOV(), 10);
  bar().ShowFullMap();
  pad.mash(150, 5);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST_F(Map, tabsSkipWhatIsHiddenAndComeBackAfterAWindow) {
  begin(3);
  // Moves by one tab and returns where the bar has ended up, which is farther on if the next tab
  // is hidden.
  const auto step = [](int by) {
    bar().ChangeTab(int(bar().cur_state) + by);
    return bar().cur_state;
  };
  // The button that hides and shows the map must stay under the finger.
  const auto button = Visitor::find("mapTab")->get<engine::RectTransform>();
  const float height = button->onScreen().y;
  EXPECT_EQ(step(1), Tab::disabled);
  wait(0.1);
  EXPECT_EQ(button->onScreen().y, height);
  EXPECT_EQ(step(-1), Tab::minimap);
  bar().HasPets(true);
  EXPECT_EQ(step(1), Tab::pets);
  // When the open tab disappears, the bar closes but remembers it, and opens it again once it is
  // back.
  bar().HasPets(false);
  EXPECT_EQ(bar().cur_state, Tab::disabled);
  bar().HasPets(true);
  EXPECT_EQ(bar().cur_state, Tab::pets);

  GameManager& run = *GameManager::Instance;
  run.ChangeState(GameManager::ScreenStates::OTHER);
  // The second call finds the bar already closed. It must not remember that as the tab to return
  // to.
  for (int twice = 0; twice < 2; ++twice) run.ShowGoldAndGems(true);
  EXPECT_EQ(bar().cur_state, Tab::disabled);
  run.ChangeState(GameManager::ScreenStates::GAME);
  EXPECT_EQ(bar().cur_state, Tab::pets);
}

TEST_F(Map, companionsOfEitherPlayerHaveATab) {
  begin(3, 2);
  SettingsManager::Instance->_main_showMapAndPets->value(0);
  // The player is the one who has a companion, and -1 means that neither has. The tab has to show
  // for one of either player.
  for (const int player : {0, 1, -1}) {
    for (const int one : {0, 1})
      hero(one).get<PlayerController>()->SpawnedMobs.resize(one == player ? 1 : 0);
    GameManager::Instance->CheckPetsUiRightButton();
    EXPECT_EQ(bar().buttons[std::size_t(Tab::pets)]->object().isActive(), player >= 0) << player;
  }
}

TEST_F(Map, companionsShareItsTabWhenTheOptionSaysSo) {
  begin(3);
  // A part that isn't shown gives an empty rectangle, so the comparisons below fail instead of
  // crashing.
  const auto shownAt = [](const char* name) {
    const auto part = Visitor::find(name);
    return part ? part->get<engine::RectTransform>()->onScreen() : engine::Rect{};
  };
  const auto choose = [&](int option) {
    SettingsManager::Instance->_main_showMapAndPets->value(option);
    bar().HasPets(true);
    wait(0.1);
  };
  // The companions are placed relative to the map, so the distances have to hold for a map of
  // another size too.
  for (const float grownBy : {0.f, 60.f}) {
    bar().resizeMinimapComponent->Resize(-grownBy);
    choose(1);
    const engine::Rect map = shownAt("minimapBar"), left = shownAt("petsBar");
    // Option 1 puts them to the left with a gap of 45 and equal upper edges. Option 2 puts them
    // directly below with equal right edges, and option 0 gives them a tab of their own.
    EXPECT_EQ(left.x + left.width, map.x - 45);
    EXPECT_EQ(left.y + left.height, map.y + map.height);
    choose(2);
    const engine::Rect below = shownAt("petsBar");
    EXPECT_EQ(below.x + below.width, map.x + map.width);
    EXPECT_EQ(below.y + below.height, map.y);
    const engine::Rect row = shownAt("petsBar/container");  // directly below the menus
    EXPECT_NEAR(row.y + row.height, shownAt("menus").y - 12, 8);
    EXPECT_FALSE(Visitor::find("petsTab"));
    choose(0);
    EXPECT_TRUE(Visitor::find("petsTab") && !Visitor::find("petsBar"));
  }
}

TEST_F(Map, theArrowLeadsToStairsThatOnlyTheMapShows) {
  begin(3);
  const auto stairs = Generation::Instance->stairsOnThisFloor;
  const auto arrow = engine::spawn(GameManager::Instance->StairsArrow)->get<UIArrowToTarget>();
  arrow->ChangeTarget(stairs, true, 1.5f);
  // The view is wide enough for the map to show the stairs at both distances, so the arrow depends
  // on the distance alone.
  map().SetFov(17);
  for (const float away : {12.f, 2.f}) {
    hero().position(stairs->position() + engine::Vec3{0, away, 0});
    // The two seconds run without drawing. It is switched on again for the last moment, so the
    // check follows frames that were drawn.
    saved.game->draws = false;
    wait(2);
    saved.game->draws = true;
    wait(0.1);
    EXPECT_EQ(arrow->image->isActive(), away > 2);
  }
}

TEST_F(Map, followersKeepToTheirTargets) {
  begin(3);
  const auto target = engine::createObject("target"), cloud = engine::createObject("cloud");
  target->position(Vec2{3, 4});
  target->angle(90);
  auto& follower = engine::createObject("puff", cloud)->add<FollowForObject>();
  follower.target = target;
  // The offset turns with the target. At 90 degrees {1, 0} becomes {0, 1}, so the follower of a
  // target at {3, 4} belongs at {3, 5}.
  follower.offset = {1, 0, 0};
  follower.localSpaceOffset = true;
  auto& fogged = target->add<FogOfWarPlayer>();
  fogged.number = 2;
  fogged.FogOfWarRenderer = &target->add<engine::Sprite>();
  const engine::Material& material = fogged.FogOfWarRenderer->ownMaterial();
  const auto coinAt = [&](float away) {
    const auto coin = engine::createObject("coin");
    coin->position(hero().position() + engine::Vec3{away, 0, 0});
    // The component sits on a child, yet it has to move the coin itself.
    engine::createObject("pull", coin)->add<MoveToPlayer>();
    return coin;
  };
  const auto near = coinAt(1.9f), far = coinAt(2.1f);
  wait(1);
  EXPECT_LT(distance(Vec2(follower.object().position()), Vec2{3, 5}), 0.001f);
  // The shader gets x in the first component and y in the third, under the name with the player's
  // number.
  EXPECT_EQ(material.colour("_Player2_Pos"), (Colour{3, 0, 4, 0}));
  // The distance shrinks exponentially: after one second 1.9 has become 1.9 / e, about 0.7. The
  // coin at 2.1 is out of reach and stays.
  EXPECT_NEAR(near->position().x - hero().position().x, 1.9f * std::exp(-1.f), 0.05f);
  EXPECT_NEAR(far->position().x - hero().position().x, 2.1f, 0.001f);
  engine::destroy(target);
  wait(0.05);
  // The follower is on a child of the cloud. When its target is gone, the whole cloud has to go
  // with it.
  EXPECT_FALSE(cloud);
}

TEST_F(Map, twoPlayersClearTheFogAndKeepTheirScreenEffectsApart) {
  begin(3, 2);
  const auto arrow = [](int player) { return hero(player).get<MinimapTarget>()->_minimapIcon; };
  EXPECT_NE(arrow(0)->colour, arrow(1)->colour);
  const Vec2 far = farthestFloor();
  // The second hero is sent far away, which clears the fog there and splits the screen.
  hero(1).position(far);
  wait(3);
  EXPECT_EQ(MinimapFowController::Instance->fowMasks.size(), 2u);
  EXPECT_EQ(fog().ClearAt(far), 1);
  EXPECT_EQ(bar().get<engine::RectTransform>()->onScreen().y, 0);
  const auto line = PlayerInputManager::Instance->hudSplit->child("splitLine");
  EXPECT_TRUE(line->isActiveInHierarchy());

  constexpr auto fury = CameraScreenFxId::BerserkerAdrenaline;
  CameraScreenFxService& service = *CameraScreenFxService::Instance;
  service.SetActive(1, fury, true);
  const Ref<engine::SceneObject> effect = service._instances[{1, fury}];
  const auto presenter = effect->get<CameraScreenFxPresenter>();
  bool drawnBy[2] = {};
  // Just before each camera draws, this notes whether the effect is visible to it. Only the camera
  // of the second player may see it. The index is copied, since it changes with the loop.
  for (int i = 0; i < 2; ++i)
    CameraController::Instance->cameraFollows[std::size_t(i)].camera->beforeCull.add(
        presenter.get(), [&, i] { drawnBy[i] |= !effect->isIsolated(); });
  saved.game->draws = true;
  wait(0.3);
  // The effect fades in over 0.45 seconds, so after 0.3 it should be at about two thirds.
  EXPECT_NEAR(presenter->Alpha(), 0.3f / 0.45f, 0.05f);
  EXPECT_TRUE(!drawnBy[0] && drawnBy[1]);
  wait(0.3);
  Prefs::SetFloat("sound", 0.5f);
  wait(0.05);
  EXPECT_FLOAT_EQ(presenter->loopSource->volume, 0.5f);
  Prefs::SetInt("set_enblSound", 0);
  // When the heroes meet, the screen is joined again, and the effect has to move to the camera
  // they share.
  hero(1).position(hero(0).position());
  wait(4);
  EXPECT_FALSE(line->isActive());
  EXPECT_EQ(presenter->loopSource->volume, 0);
  EXPECT_EQ(effect->get<CameraScreenFxCameraBinder>()->_boundCamera,
            CameraController::Instance->cam());

  // The game stands still here, so the effect has to fade out in real time.
  engine::time::scale(0);
  service.SetActive(1, fury, false);
  wait(0.7);
  // Switching the effect off only deactivates its object. ClearPlayer() is what destroys it.
  EXPECT_FALSE(effect->isActive());
  service.ClearPlayer(1);
  EXPECT_FALSE(effect);
}
