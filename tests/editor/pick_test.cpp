// Picking an event's objects and creatures on the map.
#include "game/editor/actions/pick.h"

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/model/creature_tags.h"
#include "tests/editor/author.h"

using Pick = InEditor_ScenarioObjectPickSession;

class Picks : public Author {
 protected:
  // Clicks the thing in the middle of the screen, where no window is in the way.
  void click(const engine::SceneObject& thing) {
    InEditor_CameraController::Instance->SetViewInstant(thing.position(), 5);
    game.frame();
    drawAt(thing.position());
  }
  static const engine::SceneObject& placed(const std::string& name) {
    for (const auto& identity : engine::findAll<UniqueObjOnScene>())
      if (identity->object().name == name) return identity->object();
    throw std::logic_error("no " + name);
  }
};

TEST_F(Picks, giveAnEventItsObject) {
  openMap("TollHouse");
  hands.use("scenario");
  system().Window_Scenario->SelectTriggerByIndex(1);  // whose event is the striking of a gong
  game.run(0.1);
  std::string& object = map().scenarioData.triggers[1]->eventData.stringParam;
  const std::string gong = object, before = saved();

  for (const char* way : {"Escape", "toolbar"}) {
    hands.use("scenarioWindow/pick");
    EXPECT_TRUE(Pick::IsActive());
    EXPECT_FALSE(Visitor::find("scenarioWindow"));
    way == std::string("Escape") ? tap("Escape") : hands.use("scenario");
    EXPECT_FALSE(Pick::IsActive()) << way;
    EXPECT_TRUE(Visitor::find("scenarioWindow")) << way;
  }
  EXPECT_EQ(saved(), before);

  hands.use("scenarioWindow/pick");
  click(placed("The toll scales"));
  EXPECT_FALSE(Pick::IsActive());
  EXPECT_NE(object, gong);
  EXPECT_EQ(object, placed("The toll scales").get<UniqueObjOnScene>()->persistedScenarioId);
  hands.use("scenarioWindow/ping");
  EXPECT_FALSE(Visitor::find("scenarioWindow"));
}

// The arrow keys normally move the selected object, but must only scroll the map here.
TEST_F(Picks, leaveTheMapAsItIs) {
  openMap("TollHouse");
  const engine::Ref thing = &engine::findFirst<UniqueObjOnScene>()->object();
  manager().SelectOnly({thing});
  tap("Up");
  const engine::Vec2 place = thing->position();
  Pick::BeginPickCreature({}, {});
  engine::input::fake::key("Right", true);
  game.run(0.5);
  engine::input::fake::key("Right", false);
  hands.use("tools/undo");
  EXPECT_EQ(engine::Vec2(thing->position()), place);
  EXPECT_FALSE(Visitor::find("tools/cut")->get<engine::Button>()->isUsable());
}

TEST_F(Picks, goOnUntilACreatureIsFound) {
  openMap("DrownedChapel");
  std::string id;
  int refreshed = 0;
  const auto begin = [&] {
    Pick::BeginPickCreature([&](const std::string& picked) { id = picked; }, [&] { ++refreshed; });
  };
  begin();
  click(engine::findFirst<UniqueObjOnScene>()->object());
  EXPECT_TRUE(Pick::IsActive());
  const auto& creature = engine::findFirst<Creature>()->object();
  click(creature);
  EXPECT_FALSE(id.empty());
  EXPECT_EQ(id, creature.get<QD_ScenarioMapCreatureIdentity>()->scenarioMapCreatureId);
  EXPECT_EQ(refreshed, 1);

  begin();  // ends when another map opens
  openMap("TollHouse");
  EXPECT_FALSE(Pick::IsActive());
  EXPECT_EQ(refreshed, 2);

  begin();  // ends when the editor closes, together with its windows
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
  EXPECT_FALSE(Pick::IsActive());
  EXPECT_EQ(refreshed, 2);
}
