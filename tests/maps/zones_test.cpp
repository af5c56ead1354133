/*
 * Checks what is placed on a map beside its tiles: scenario zones, obstacles, object ids and free
 * templates. Zones are built by the fixture's `zone` and then questioned directly, or watched
 * through the static event that reports creatures entering. The last test sends placed objects
 * through loading and saving many times. State shared by the whole program, the event's listeners
 * and the database in use, is reset at the end of the test that set it.
 */
#include "engine/core/log.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/monsters/saveable.h"
#include "game/scenario/runtime/zone.h"
#include "tests/fight.h"

using engine::createObject;
using engine::Ref;
using engine::SceneObject;
using Zone = QD_ScenarioZone;

namespace {

class MapZones : public Fight {
 protected:
  // An empty `id` does not overwrite the generated one, so `zone()` gives a zone as it is when
  // newly placed.
  Zone& zone(const std::string& id = "", engine::Vec2 at = {}) {
    const auto object = createObject("Gate");
    object->position(at);
    object->layer = 17;
    Zone& made = object->add<Zone>();
    made.SetZoneId(id);
    return made;
  }
};

}  // namespace

TEST_F(MapZones, aZoneAndItsObjectStartWithOneId) {
  Zone& fresh = zone();
  EXPECT_EQ(fresh.GetZoneId().size(), 36u);
  EXPECT_EQ(fresh.GetZoneId(), fresh.get<UniqueObjOnScene>()->GetID());
  EXPECT_EQ(fresh.GetZoneDisplayLabel(), "Gate [" + fresh.GetZoneId() + "]");
  std::string chosen;
  // The generated id is not one the user chose, so there is none to display yet.
  EXPECT_FALSE(fresh.TryGetUserConfiguredDisplayId(chosen));
  // Spaces around an id are cut off, and an id of spaces alone is ignored, which leaves the
  // earlier one in force.
  fresh.SetZoneId("  north gate ");
  fresh.SetZoneId("  ");
  EXPECT_TRUE(fresh.TryGetUserConfiguredDisplayId(chosen));
  EXPECT_EQ(chosen, "north gate");

  // With `x` and `x_1` taken, the first free name for the third zone is `x_2`.
  Zone &second = zone("x"), &third = zone("x_1"), &last = zone("x");
  last.EnsureZoneIdIsUniqueInScene();
  EXPECT_EQ(last.GetZoneId(), "x_2");
  // Written to the field directly, since a duplicate is wanted here. Of two active zones with one
  // id the earlier is found, and the later only when the earlier is inactive.
  last._zoneId = "x";
  EXPECT_EQ(Zone::FindStableInstanceForZoneId("x"), Ref(&second));
  second.object().setActive(false);
  EXPECT_EQ(Zone::FindStableInstanceForZoneId("x"), Ref(&last));
  EXPECT_EQ(Zone::FindStableInstanceForZoneId("x_1"), Ref(&third));
}

TEST_F(MapZones, onlyAnEnabledZoneReportsCreaturesThatEnter) {
  std::vector<std::string> entered;
  const auto listener = createObject("listener");
  struct Listener : engine::Component {
    std::vector<std::string>* heard = nullptr;
    void hear(Ref<Zone> zone, Ref<Creature>) { heard->push_back(zone->GetZoneId()); }
  } ear;
  ear.heard = &entered;
  // The event is static and keeps a listener that lives on this test's stack, so it must be
  // removed before the test ends. The checks use `EXPECT`, which does not leave the test, so the
  // removal is reached even if one fails.
  Zone::OnAnyCreatureEnteredZone.add(&ear, &Listener::hear);
  // Both zones cover the same place, and only the second has its trigger switched on. The setting
  // is made before it is applied.
  zone("quiet", {3, 0}).ApplyRuntimeTriggerColliderState();
  Zone& loud = zone("loud", {3, 0});
  loud.SetTriggerColliderEnabled(true);
  loud.ApplyRuntimeTriggerColliderState();
  const auto walker = enter({.at = {0, 0}});
  steps(2);
  EXPECT_TRUE(entered.empty());
  walker->object().position({3, 0});
  steps(3);
  // One entry is expected although the creature stays inside for several steps: entering is
  // reported once.
  EXPECT_EQ(entered, std::vector<std::string>{"loud"});
  Zone::OnAnyCreatureEnteredZone.remove(&ear, &Listener::hear);
}

TEST_F(MapZones, pointsLieInTheArea) {
  Zone& bare = zone("bare", {10, 10});
  bare._preferColliderBounds = false;
  bare.object().localScale({3, 0.2f});
  Zone& solid = zone("solid", {20, 20});
  solid.object().localScale({4, 2});
  const struct {
    const Zone& zone;
    engine::Vec2 reach;
  } cases[] = {{bare, {1.5f, 0.25f}}, {solid, {2, 1}}};
  // The reach is half the scale, but at least 0.25: 3 gives 1.5, while 0.2 would give 0.1 and is
  // raised to 0.25.
  for (const auto& [area, reach] : cases) {
    engine::Vec2 farthest;
    for (int i = 0; i < 500; ++i) {
      engine::Vec2 point;
      ASSERT_TRUE(area.TryGetRandomPoint(point));
      const engine::Vec2 away = point - engine::Vec2(area.object().position());
      farthest = {std::max(farthest.x, std::abs(away.x)), std::max(farthest.y, std::abs(away.y))};
    }
    // With evenly spread points, 5 in 100 fall into the outer twentieth. That all 500 miss it has
    // a chance of 0.95 to the power of 500, about 7 in a trillion.
    EXPECT_NEAR(farthest.x, reach.x, reach.x * 0.05f);
    EXPECT_NEAR(farthest.y, reach.y, reach.y * 0.05f);
    EXPECT_LE(farthest.x, reach.x);
  }
}

TEST_F(MapZones, anObstacleStandsOnTheLayerOfItsMode) {
  const auto model = engine::createTemplate("obstacle");
  model->add<QD_NotMovementZone>()._obstacleMode = QD_NotMovementObstacleMode(7);
  const auto object = engine::spawn(model);
  // The mode set on the template takes effect in the spawned copy, without a call to
  // `SetObstacleMode`.
  EXPECT_EQ(object->layer, 8);
  object->get<QD_NotMovementZone>()->SetObstacleMode(QD_NotMovementObstacleMode::MovementObstacle);
  EXPECT_EQ(object->layer, 21);
  object->get<QD_NotMovementZone>()->SetZoneOverlayVisible(false);  // has no overlay, so no effect
}

TEST_F(MapZones, idsAreFoundFromAnyPartOfAnObject) {
  const auto root = createObject("Chest"), lid = createObject("lid", root);
  // An empty id adds no component, so objects saved without one stay as they are.
  UniqueObjOnScene::EnsureOnRootWithPersistedId(root, "");
  EXPECT_FALSE(root->get<UniqueObjOnScene>());
  UniqueObjOnScene::EnsureOnRootWithPersistedId(root, "chest-1");
  EXPECT_EQ(UniqueObjOnScene::ResolveForUsableHost(lid)->GetID(), "chest-1");
  Ref<SceneObject> found;
  // An id on the root is not enough here: the root must also have a `SavingObject`. The search
  // starts at the lid and climbs to it.
  EXPECT_FALSE(UniqueObjOnScene::TryGetEditorPlacedSavingRoot(lid, found));
  root->add<SavingObject>();
  EXPECT_TRUE(UniqueObjOnScene::TryGetEditorPlacedSavingRoot(lid, found));
  EXPECT_EQ(found, root);
}

// Renamed copies must still belong to their template, and positions must stay exact in each save.
TEST_F(MapZones, freeTemplatesKeepTheirPlaceAndKind) {
  const auto database = engine::makeAsset<PrefabsDatabase>();
  database->_objectsArray = {engine::createTemplate("Statue"), {}, engine::createTemplate("Well")};
  const auto container = createObject("templates");
  auto& manager = container->add<EditorPrefabsLoadManager>();
  PrefabsDatabase::Use(database);
  PrefabsData data;
  // The fields are x, y, rotation and ID, the index in the database. ID 1 is the empty slot, and
  // -1 and 3 are out of range, so only the first two objects are made.
  data.objects = {{123, -50, 359, 2}, {29, 57, 0, 0}, {0, 0, 0, 1}, {0, 0, 0, -1}, {0, 0, 0, 3}};
  // Each round loads what the last one saved, so even a small rounding error would add up over 20
  // rounds.
  for (int round = 0; round < 20; ++round) {
    for (const auto& made : data.LoadObjects(database, container)) made->name = "renamed";
    data = manager.GetPrefabsData();
    ASSERT_EQ(data.objects.size(), 2u);
    // Goes through a copy, because destroying children changes the list. The frame afterwards lets
    // them vanish, or the next save would count them again.
    for (SceneObject* child :
         std::vector(container->children().begin(), container->children().end()))
      engine::destroy(Ref(child));
    game.frame();
  }
  EXPECT_EQ(data.objects[0].x, 123);
  EXPECT_EQ(data.objects[0].y, -50);
  EXPECT_EQ(data.objects[0].rot, 359);
  EXPECT_EQ(data.objects[0].ID, 2);
  EXPECT_EQ(data.objects[1].x, 29);
  EXPECT_EQ(data.objects[1].y, 57);
  PrefabsDatabase::Use({});
}
