// Placing, selecting, moving, copying and deleting objects by mouse and keyboard.
#include <cmath>
#include <set>

#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/actions/pick.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/drag_axis.h"
#include "game/editor/drawing/markers.h"
#include "game/editor/view/editor_camera.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/kit/tooltip.h"
#include "tests/editor/tile_author.h"

namespace fake = engine::input::fake;
using engine::Vec2;

namespace {

class EditorThings : public TileAuthor {
 protected:
  EditorThings() { makeMapWithoutWalls(); }

  // Opens one category of a palette.
  void open(const std::string& tab, const std::string& heading) {
    hands.use(tab + "Tab");
    hands.use(tab + "Kind");
    hands.use("Item " + heading);
  }
  void choose(const std::string& thing) {  // scrolls to it if necessary
    const auto entry = Visitor::find(thing);
    entry->getInParents<engine::ScrollView>()->show(*entry->get<engine::RectTransform>());
    game.frame();
    hands.use(thing);
  }
  void stopPlacing() { tap("Q"); }
  static std::vector<Vec2> places() {  // of all objects
    std::vector<Vec2> found;
    for (const auto* thing : manager().ObjectsParent->children())
      if (thing->isActive()) found.push_back(thing->position());
    return found;
  }
  void clickWith(const std::string& key, Vec2 cell) {
    fake::key(key, true);
    drawAt(cell);
    fake::key(key, false);
    game.frame();
  }
};

using Places = std::vector<Vec2>;

}  // namespace

TEST_F(EditorThings, arePlacedSelectedMovedAndDeleted) {
  const std::string empty = saved();
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  tap("G");
  for (const Vec2 cell : {Vec2{20, 22}, {23, 22}, {23, 22}, {2, 22}}) {
    fake::key("Left Ctrl", true);
    drawAt(cell);
    fake::key("Left Ctrl", false);
  }
  EXPECT_EQ(places(), (Places{{20, 22}, {23, 22}}))
      << "nothing stands in another thing, or in the border";
  const std::string placed = saved();

  stopPlacing();
  tap("W");
  drawAt({20, 22});
  ASSERT_EQ(manager().SelectedObjects.size(), 1u);
  drag({20, 22}, {20, 25});
  EXPECT_EQ(places(), (Places{{20, 25}, {23, 22}}));
  const std::string moved = saved();

  drag({18, 20}, {25, 27});
  EXPECT_EQ(manager().SelectedObjects.size(), 2u);
  tap("Delete");
  EXPECT_EQ(saved(), empty);
  for (const std::string& earlier : {moved, placed}) {
    tapWithCtrl("Z");
    EXPECT_EQ(saved(), earlier);
  }
  tapWithCtrl("Z");
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), empty);
  for (int i = 0; i < 3; ++i) tapWithCtrl("Y");
  EXPECT_EQ(saved(), moved);
}

// The next object is clicked while the key is still held.
TEST_F(EditorThings, pushedByOneKeyComeBackOneByOne) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({20, 22});
  drawAt({23, 22});
  stopPlacing();
  const std::string placed = saved();
  drawAt({20, 22});
  fake::key("Up", true);
  game.run(0.2);
  drawAt({23, 22});
  game.run(0.2);
  fake::key("Up", false);
  game.run(0.05);
  EXPECT_GT(places()[1].y, 23);
  for (int i = 0; i < 2; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);
}

TEST_F(EditorThings, areRefusedWithAReason) {
  open("objects", "0: SYSTEM");
  hands.use("ScenarioZone");
  drawAt({20, 22});
  EXPECT_FALSE(Visitor::find("tip"));
  drawAt({20, 22});  // it would hide the first one
  EXPECT_NE(TipsManager::Instance->tip->text().find("No room"), std::string::npos);
  EXPECT_TRUE(Visitor::find("tip"));
  drawAt({2, 22});
  EXPECT_NE(TipsManager::Instance->tip->text().find("edge"), std::string::npos);
  game.run(3);
  EXPECT_FALSE(Visitor::find("tip"));
  EXPECT_EQ(places(), (Places{{20, 22}}));

  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({24, 22});
  open("objects", "0: SYSTEM");
  hands.use("ScenarioZone");
  drawAt({24.5f, 22});
  EXPECT_EQ(places().size(), 3u) << "zones lie over things";
}

TEST_F(EditorThings, standUprightHoweverTheyAreTurned) {
  open("objects", "4: INTERACTIVEOBJECTS");
  hands.use("DoorIron_Locked");
  tap("R");
  drawAt({20, 22});
  game.run(0.1);
  const auto expectUpright = [&](float turned) {
    const auto door = manager().ObjectsParent->child(0);
    EXPECT_EQ(std::round(door->angle()), turned);
    int parts = 0;
    for (const auto& sprite : door->getAllInChildren<engine::Sprite>())
      if (sprite->object().name == "body" && ++parts)
        EXPECT_EQ(std::round(sprite->object().angle()), 0) << parts;
    EXPECT_GT(parts, 6) << "the bars and the lock";
  };
  expectUpright(90);
  stopPlacing();
  drawAt({20, 22});
  fake::key("Left Ctrl", true);
  fake::wheel(1);
  game.run(0.1);
  fake::key("Left Ctrl", false);
  expectUpright(135);
}

TEST_F(EditorThings, openByADoubleTap) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({24, 22});
  stopPlacing();
  game.run(0.5);
  Visitor finger(Visitor::With::Touch);
  for (int i = 0; i < 2; ++i) finger.point(onScreen({24, 22}));
  game.run(0.3);
  EXPECT_TRUE(Visitor::find("objectProperties"));
}

TEST_F(EditorThings, openByADoubleClickThoughAHandleLiesOverThem) {
  hands.use("creaturesTab");
  hands.use("Rat");
  drawAt({24, 22});
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({20, 22});
  drawAt({22, 25});
  stopPlacing();
  tapWithCtrl("Z");
  const auto steps = manager().HistoryCommands().size();
  const auto expectToOpen = [&](const char* how) {
    for (const auto& [cell, window] :
         {std::pair{Vec2{20, 22}, "objectProperties"}, {Vec2{24, 22.2f}, "creatureProperties"}})
      for (const bool isSelected : {false, true}) {
        game.run(0.5);
        for (int i = 0; i < 2; ++i) hands.point(onScreen(cell));
        game.run(0.3);
        ASSERT_TRUE(Visitor::find(window)) << how << isSelected;
        hands.use(std::string(window) + "/Btn_Close");
      }
  };
  for (const char* handle : {"W", "E", "R"}) {
    tap(handle);
    expectToOpen(handle);
  }
  hands.use("tilesTab");
  stopPlacing();
  expectToOpen("tiles");
  EXPECT_EQ(manager().HistoryCommands().size(), steps) << "what was undone can be done again";

  take("cryptFloor");
  for (int i = 0; i < 2; ++i) hands.point(onScreen({20, 22}));
  game.run(0.3);
  EXPECT_FALSE(Visitor::find("objectProperties")) << "its author draws";
}

TEST_F(EditorThings, areUndoneThoughTheFrameIsSlow) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({24, 22});
  fake::key("Left Ctrl", true);
  game.frame();
  for (const bool down : {true, false}) fake::key("Z", down);
  fake::key("Left Ctrl", false);
  game.run(0.1);
  EXPECT_TRUE(places().empty());
}

TEST_F(TileAuthor, hangsADoorIntoANarrowPassage) {
  makeMap();
  take("catacombsFloor");
  drag({20, 18}, {20, 26});
  hands.use("objectsTab");
  hands.use("objectsKind");
  hands.use("Item 4: INTERACTIVEOBJECTS");
  hands.use("Door_Wood");
  drawAt({22, 22});
  EXPECT_EQ(manager().ObjectsParent->childCount(), 0);
  drawAt({20, 22});
  EXPECT_EQ(manager().ObjectsParent->childCount(), 1);
}

TEST_F(EditorThings, creaturesAreFoundByTheirBodies) {
  hands.use("creaturesTab");
  hands.use("SkeletonAxeman");
  drawAt({20, 22});
  tap("R");  // turns it, but its figure stays upright
  drawAt({23, 22});
  stopPlacing();
  game.run(0.3);
  for (const Vec2 head : {Vec2{20, 22.9f}, {23, 22.9f}}) {
    drawAt(head);
    ASSERT_EQ(manager().SelectedObjects.size(), 1u);
    EXPECT_EQ(manager().SelectedObjects[0].first->position().x, head.x);
    drawAt({18, 26});
    EXPECT_TRUE(manager().SelectedObjects.empty());
    drag(head - Vec2{0.6f, 0.1f}, head + Vec2{0.6f, 0.6f});
    EXPECT_EQ(manager().SelectedObjects.size(), 1u);
  }
  game.run(0.5);
  hands.point(onScreen({20, 22.9f}));
  hands.point(onScreen({20, 22.9f}));
  game.run(0.3);
  EXPECT_TRUE(Visitor::find("creatureProperties"));
}

TEST_F(EditorThings, trapsStandStill) {
  openMap("CuratorsHall");
  open("objects", "3: TRAPS");
  choose("TrapFireVent");
  const int things = manager().ObjectsParent->childCount();
  drawAt({14, 7});
  choose("TrapArrowGo");
  drawAt({14, 9});
  ASSERT_EQ(manager().ObjectsParent->childCount(), things + 2);
  stopPlacing();
  const auto shown = [] {  // in a running trap, flames, blades and warnings come and go
    std::vector<std::string> parts;
    for (const auto& part : manager().ObjectsParent->getAllInChildren<engine::Sprite>())
      parts.push_back(part->object().name + std::to_string(part->colour.a));
    return parts;
  };
  game.run(0.5);
  const auto before = shown();
  for (int i = 0; i < 12; ++i) {
    game.run(0.4);
    EXPECT_EQ(shown(), before);
  }
}

TEST_F(EditorThings, runesStayThoughMonstersAreMovedOverThem) {
  open("objects", "3: TRAPS");
  hands.use("Rune_Fire");
  drawAt({20, 22});
  hands.use("creaturesTab");
  hands.use("Rat");
  tap("T");  // allows objects to overlap
  drawAt({20, 22});
  stopPlacing();
  const std::string placed = saved();
  game.run(3);
  EXPECT_EQ(saved(), placed);
}

TEST_F(EditorThings, aHandleIsNotTakenAwayWhileItIsHeld) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({20, 22});
  stopPlacing();
  drawAt({20, 22});
  tap("W");
  fake::mouseMove(onScreen({20, 22}));
  fake::mouseButton(0, true);
  game.run(0.05);
  tap("E");
  fake::mouseMove(onScreen({20, 24}));
  game.run(0.05);
  fake::mouseButton(0, false);
  game.run(0.05);
  EXPECT_FALSE(manager().AnyAxis());
  EXPECT_EQ(places(), Places({{20, 24}}));
}

TEST_F(EditorThings, haveHandlesThatLookAlikeFromEverywhere) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({20, 22});
  stopPlacing();
  drawAt({20, 22});
  for (const char* key : {"W", "E", "R"}) {
    tap(key);
    for (const float size : {1.f, 8.f, 25.f}) {
      InEditor_CameraController::Instance->SetViewInstant({20, 22}, size);
      game.run(1);
      const auto parts = manager().axisRoot->getAllInChildren<InEditor_HandlePart>();
      ASSERT_FALSE(parts.empty());
      EXPECT_NEAR(parts[0]->get<engine::Sprite>()->bounds().width / size, 0.2f, 0.11f)
          << key << size;
    }
  }
}

TEST_F(EditorThings, areTurnedAndScaled) {
  open("objects", "1: CONTAINERS");
  hands.use("Chest1");
  tap("R");
  tap("R");
  drawAt({20, 22});
  ASSERT_EQ(manager().ObjectsParent->childCount(), 1);
  const auto chest = manager().ObjectsParent->child(0);
  EXPECT_NEAR(chest->angle(), 180, 0.1f);
  const std::string placed = saved();

  stopPlacing();
  drawAt({20, 22});
  tap("E");
  drag({21.1f, 22}, {20, 24});
  EXPECT_NEAR(chest->angle(), 90, 1);
  tap("R");
  drag({21.4f, 22}, {22, 22});
  EXPECT_GT(chest->localScale().x, 1.05f);
  EXPECT_EQ(chest->localScale().y, 1);
  tapWithCtrl("Z");
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);
}

TEST_F(EditorThings, areCopiedCutPastedAndDoubled) {
  EXPECT_TRUE(Visitor::find("eraser"));
  hands.use("creaturesTab");
  EXPECT_FALSE(Visitor::find("eraser")) << "it is for tiles";
  hands.use("Rat");
  drawAt({20, 22});
  drawAt({22, 22});
  stopPlacing();
  const std::string placed = saved();
  const auto count = [] {
    int alive = 0;
    for (const auto* one : manager().CreaturesParent->children()) alive += one->isActive();
    return alive;
  };
  drawAt({20, 22});
  clickWith("Left Shift", {22, 22});
  EXPECT_EQ(manager().SelectedObjects.size(), 2u);
  hands.use("copy");
  fake::mouseMove(onScreen({3, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(count(), 2) << "the border of a map stays free";
  fake::mouseMove(onScreen({24, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(count(), 4);
  tapWithCtrl("D");
  EXPECT_EQ(count(), 6);
  const Vec2 last = manager().CreaturesParent->child(5)->position();
  EXPECT_LT((last - Vec2{26, 26}).length(), 0.3f);
  tapWithCtrl("X");
  EXPECT_EQ(count(), 4);
  tapWithCtrl("V");
  EXPECT_EQ(count(), 6);
  const std::string all = saved();
  for (int i = 0; i < 4; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);
  for (int i = 0; i < 4; ++i) tapWithCtrl("Y");
  EXPECT_EQ(saved(), all);
  drawAt({20, 22});
  ASSERT_EQ(manager().SelectedObjects.size(), 1u);
  manager().SelectedObjects.begin()->first->position({float(map().SizeX() - 2), 22, 0});
  tapWithCtrl("D");
  EXPECT_EQ(count(), 6) << "its border stays free for copies, too";
}

// Ids must stay the same, because events and links refer to them.
TEST_F(EditorThings, areTheSameOnceTheyWereCutAndPasted) {
  open("objects", "4: INTERACTIVEOBJECTS");
  choose("Teleport_Ladder_Down");
  drawAt({18, 22});
  drawAt({22, 22});
  hands.use("creaturesTab");
  hands.use("Rat");
  drawAt({18, 24});
  stopPlacing();
  const auto cut = manager().ObjectsParent->child(0)->get<UO_ManualTeleport>();
  const auto other = manager().ObjectsParent->child(1)->get<UO_ManualTeleport>();
  cut->targetTeleport = other;
  other->targetTeleport = cut;
  const std::string placed = saved();
  const auto ids = [] {  // of everything on the map
    std::multiset<std::string> found;
    for (const auto& id : engine::findAll<UniqueObjOnScene>()) found.insert(id->uniqueID());
    for (const auto& id : engine::findAll<QD_ScenarioMapCreatureIdentity>())
      found.insert(id->scenarioMapCreatureId);
    return found;
  };
  const auto before = ids();
  drag({17, 21}, {19, 25});
  ASSERT_EQ(manager().SelectedObjects.size(), 2u);
  tapWithCtrl("X");
  fake::mouseMove(onScreen({20, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(ids(), before);
  EXPECT_TRUE(other->targetTeleport->object().isActive());
  EXPECT_EQ(Vec2(other->targetTeleport->object().position()), Vec2(20, 24));
  fake::mouseMove(onScreen({24, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(ids().size(), before.size() + 2);
  const auto all = ids();
  EXPECT_EQ(std::set(all.begin(), all.end()).size(), all.size()) << "copies have their own";
  for (int i = 0; i < 3; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), placed);

  tapWithCtrl("Y");  // redoes only the cut, because pasting after an undo ends redoing
  fake::mouseMove(onScreen({20, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(ids(), before);

  tap("Delete");
  fake::mouseMove(onScreen({24, 25}));
  tapWithCtrl("V");
  EXPECT_EQ(Vec2(other->targetTeleport->object().position()), Vec2(24, 24)) << "below the pointer";
}

TEST_F(EditorThings, areReachedThroughTheZonesRoundThem) {
  open("objects", "0: SYSTEM");
  hands.use("ScenarioZone");
  drawAt({20, 22});
  hands.use("creaturesTab");
  hands.use("Rat");
  drawAt({20, 22});
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({24, 22});
  open("objects", "0: SYSTEM");
  hands.use("ScenarioZone");
  drawAt({24, 22});
  stopPlacing();
  for (const auto& [cell, window] :
       {std::pair{Vec2{20, 22}, "creatureProperties"}, {Vec2{24, 22}, "objectProperties"}}) {
    game.run(0.5);
    drawAt(cell);
    ASSERT_EQ(manager().SelectedObjects.size(), 1u);
    EXPECT_FALSE(manager().SelectedObjects[0].first->get<QD_ScenarioZone>()) << window;
    game.run(0.5);
    for (int i = 0; i < 2; ++i) hands.point(onScreen(cell));
    game.run(0.3);
    ASSERT_TRUE(Visitor::find(window));
    hands.use(std::string(window) + "/Btn_Close");
  }
  drag({23.5f, 21.5f}, {24.5f, 22.5f});
  EXPECT_EQ(manager().SelectedObjects.size(), 1u) << "the barrel alone";

  game.run(0.5);
  drawAt({24, 22});
  ASSERT_TRUE(manager().SelectedObjects.at(0).first->get<QD_ScenarioZone>()) << "the next below";
  tap("W");
  game.run(0.5);
  for (int i = 0; i < 2; ++i) hands.point(onScreen({24, 22}));
  game.run(0.3);
  EXPECT_FALSE(manager().SelectedObjects.at(0).first->get<QD_ScenarioZone>()) << "by its handle";
  hands.use("objectProperties/Btn_Close");

  std::string picked;
  InEditor_ScenarioObjectPickSession::BeginPick(
      QD_MapObjectDropdownMode::AllUniqueOnScene, [&](const std::string& id) { picked = id; },
      [] {});
  drawAt({24, 22});
  EXPECT_EQ(picked, "") << "a barrel without an id";
  tap("Escape");
  InEditor_ScenarioObjectPickSession::BeginPickCreature([&](const std::string& id) { picked = id; },
                                                        [] {});
  drawAt({20, 22});
  EXPECT_FALSE(picked.empty());
}

TEST_F(EditorThings, areSelectedThoughAHandleLiesOverThem) {
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  drawAt({20, 22});
  drawAt({21, 22});
  stopPlacing();
  for (const char* handle : {"W", "R"}) {
    tap(handle);
    for (const float x : {20.f, 21.f}) {
      game.run(0.5);
      drawAt({x, 22});
      ASSERT_EQ(manager().SelectedObjects.size(), 1u);
      EXPECT_EQ(manager().SelectedObjects[0].first->position().x, x) << handle;
    }
    drawAt({18, 26});
  }
  hands.use("tilesTab");
  stopPlacing();
  drawAt({20, 24});
  for (const Vec2 cell : {Vec2{21, 24}, {22, 24}, {20, 25}}) clickWith("Left Shift", cell);
  EXPECT_EQ(manager().selectedTiles.size(), 4u);
}

TEST_F(EditorThings, canBePastedIntoAnotherMap) {
  open("items", "5: CONSUMABLES");
  hands.use("healthPotion");
  drawAt({20, 22});
  stopPlacing();
  drawAt({20, 22});
  const auto stack = [](int place) {
    const auto drop = manager().ItemsParent->child(place);
    return engine::as<SO_ItemUsable>(drop->get<ItemDrop>()->item);
  };
  stack(1)->count = 7;
  tapWithCtrl("C");
  stack(1)->count = 3;
  tapWithCtrl("V");
  EXPECT_EQ(stack(2)->count, 7);
  stack(2)->count = 5;

  engine::scenes::load("EDITOR_Scene_New");  // as after test play
  game.run(0.5);
  openMap("CuratorsHall");
  const int items = manager().ItemsParent->childCount();
  hands.use("paste");
  ASSERT_EQ(manager().ItemsParent->childCount(), items + 1);
  EXPECT_EQ(stack(items)->count, 7);
  const Vec2 view = engine::CameraView::main()->object().position();
  EXPECT_LT((Vec2(manager().ItemsParent->child(items)->position()) - view).length(), 1)
      << "not below the button";
}

// Equipment has effects of its own, which must not be lost.
TEST_F(EditorThings, areTheSameWhenTheirMapOpensAgain) {
  const char* const items[][2] = {{"0: HELMETS", "warlockHood"},
                                  {"1: ARMORS", "shadowCloak"},
                                  {"2: WEAPONS", "bloodDagger"},
                                  {"3: SECONDHAND", "dragonShield"}};
  float x = 20;
  for (const auto& [heading, item] : items) {
    open("items", heading);
    hands.use(item);
    drawAt({x++, 22});
  }
  const std::string placed = saved();
  EXPECT_TRUE(system().Autosaving());
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
  EXPECT_EQ(saved(), placed);
}

TEST_F(EditorThings, aMapHasOneFixedStartOrSeveralRandomOnes) {
  const auto starts = [] { return int(InEditor_SpawnPosition::InstanceS.size()); };
  open("objects", "0: SYSTEM");
  hands.use("_SYSTEM__RANDOM_SPAWN_POSITION");
  EXPECT_EQ(starts(), 0) << "that on the brush is none";
  drawAt({20, 22});
  drawAt({22, 22});
  EXPECT_EQ(starts(), 2);
  const std::string two = saved();
  stopPlacing();
  drawAt({20, 22});
  tap("Delete");
  EXPECT_EQ(starts(), 1);
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), two);
  hands.use("_SYSTEM__PLAYER_SPAWN_POSITION");
  drawAt({24, 22});
  EXPECT_EQ(starts(), 1);
  const std::string one = saved();
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), two);
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), one);
}
