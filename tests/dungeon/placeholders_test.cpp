#include "game/dungeon/furnishing/placeholders.h"

#include "engine/core/date.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "game/dungeon/furnishing/dressing.h"
#include "game/dungeon/furnishing/seasons.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/places/location_script.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/ai/range_trigger.h"
#include "tests/dungeon/cellar.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Prefs = FileBasedPrefs;

class Placeholders : public Cellar {
 protected:
  // Only roots of the active scene are counted, by the name of their template; pieces nested under
  // other objects are not found.
  static int countOf(const std::string& name) {
    return int(std::ranges::count(engine::scenes::active()->roots(), name,
                                  [](const SceneObject* one) { return one->templateName(); }));
  }
};

TEST_F(Placeholders, becomeAChangedMonsterOfTheirLocation) {
  const auto spot = put<RandomMob>("RandomMob");
  spot->cryptMobs = {model("Skeleton")};
  // This location makes the spot draw from cryptMobs, whose only entry is the skeleton.
  spot->next = "floor_crypt";
  spot->disableWalking = spot->autoFindPlayer = true;
  // A factor of 2 doubles the walking speed but halves the pause between attacks, since a faster
  // attack means a shorter cooldown.
  spot->speedMovement_mod = spot->speedAttack_mod = spot->range_mod = 2;
  spot->lvl_mod = 100;
  spot->Init();
  EXPECT_FALSE(spot);
  ASSERT_EQ(run.mobsGo.size(), 1);
  const AIController &ai = *run.mobsAI[0], &usual = *model("Skeleton")->get<AIController>();
  EXPECT_GT(ai._creature->lvl, 100);
  EXPECT_FALSE(ai.b_walkable);
  EXPECT_EQ(ai.speed_move, 2 * usual.speed_move);
  EXPECT_EQ(ai._creature->attackCD, usual.get<Mob>()->attackCD / 2);
  EXPECT_EQ(ai.trigger->radius(), 10);
  EXPECT_EQ(ai._target, &warrior->object());

  const auto empty = put<RandomMob>("RandomMob");
  // With no monster to choose from, the placeholder still removes itself and adds nothing to the
  // run.
  empty->catacombsMobs.clear();
  empty->Init();
  EXPECT_FALSE(empty);
  EXPECT_EQ(run.mobsGo.size(), 1);
}

TEST_F(Placeholders, takeTheLookOfTheLandThatTheHeroesComeFrom) {
  // A dungeon floor decides by itself: the prison wins over the crypt before it. The shop has no
  // look of its own and takes that of the previous location.
  const struct {
    const char *loc, *before, *picture, *piece;
  } cases[] = {{"floor_prisonBoss", "floor_crypt", "decor_fetters", "Fetters"},
               {"_shop", "floor_waterDungBoss", "decor_shards", "Shards"},
               {"_shop", "_ambush", "decor_jaw", "Jaw"}};
  for (const auto& c : cases) {
    Prefs::SetString(keys::loc, c.loc);
    Prefs::SetString(keys::prevLocation, c.before);
    const auto relic = put<engine::Sprite>("Relic");
    put<RandomTile>("AnySlab")->Init();
    pass(0.02);
    EXPECT_EQ(relic->picture, picture(c.picture));
    // Pieces of earlier rows stay in the scene, but each row expects a different one, so the count
    // is still 1.
    EXPECT_EQ(countOf(c.piece), 1);
  }
}

TEST_F(Placeholders, chooseAmongWhatTheDepthAllows) {
  const auto chestsAt = [&](int depth) {
    Prefs::SetInt(keys::curDeep, depth);
    std::map<std::string, int> chests;
    for (int i = 0; i < 100; ++i) {
      const auto group = put<ObjectFloorRequired>("AnyChest");
      group->started();
      EXPECT_EQ(group->object().childCount(), 1);
      ++chests[group->object().getInChildren<Container>()->object().name];
      engine::destroy(Ref(&group->object()));
    }
    return chests;
  };
  // The choice is random, so counts out of 100 get wide margins: brass may be 6 to 26 at depth 1
  // and 19 to 43 at depth 8. Iron must never appear at depth 1.
  auto first = chestsAt(1), deep = chestsAt(8);
  EXPECT_EQ(first["iron"], 0);
  EXPECT_NEAR(first["brass"], 16, 10);
  EXPECT_NEAR(deep["iron"], 13, 10);
  EXPECT_NEAR(deep["brass"], 31, 12);

  // Entries belong to the child objects of the same index. In inactive rooms, copies stay inactive.
  const auto room = engine::createObject("room");
  room->setActive(false);
  RandomChest& group = engine::createObject("group", room)->add<RandomChest>();
  group.objectInChilds = true;
  group.defValue = -20;
  // Only the entry at index 1, with a minDeep of 0, is chosen, so the child at index 1, "b", is
  // the one that remains.
  group.objects = {{.minDeep = 1}, {.minDeep = 0}, {.minDeep = 1}};
  for (const char* name : {"a", "b", "c"}) engine::createObject(name, &group.object());
  group.Initialize();
  ASSERT_EQ(group.object().childCount(), 1);
  EXPECT_EQ(group.object().child(0)->name, "b");
  engine::spawn(model("AnyNest"), room)->get<RandomChest>()->Initialize();
  EXPECT_TRUE(room->child(1)->get<SavingObject>());
}

TEST_F(Placeholders, findTheirWallsWhenTurned) {
  RequiredWalls& walls = engine::createObject("shelf")->add<RequiredWalls>();
  walls.gridSize = {2, 2};
  // The cell lies one to the left of {5, 5}. A quarter turn carries the offset (-1, 0) to (0, -1),
  // which gives {5, 4}.
  EXPECT_EQ(walls.GetRotatedPosition({5, 5}, 0, 1), (engine::Int2{4, 5}));
  walls.object().angle(90);
  EXPECT_EQ(walls.GetRotatedPosition({5, 5}, 0, 1), (engine::Int2{5, 4}));
}

TEST_F(Placeholders, layCarpetsWithEdgesAndChainsOfWholeLinks) {
  services->add<SpriteOverrideManager>();
  std::vector<Ref<engine::Sprite>> pieces;
  // Nine pieces form a 3 by 3 square, row by row from the top left, in the order of the looks
  // below. The tenth lies apart and has no neighbours.
  for (int i = 0; i < 9; ++i)
    pieces.push_back(put<engine::Sprite>("Carpet", {5.5f + float(i % 3), 9 - float(i / 3)}));
  pieces.push_back(put<engine::Sprite>("Carpet", {15, 15}));
  // An inactive carpet right above the top middle must not count as a neighbour, or that piece
  // would lose its upper edge.
  put<engine::Sprite>("Carpet", {6.5f, 10})->object().setActive(false);
  const auto chain = put<SpriteLine>("Chain");
  chain->ConnectTo->position({11.1f, 10});
  pass(1.1);
  const char* looks[] = {"top_left", "top",       "top_right", "left",       "middle",
                         "right",    "down_left", "down",      "down_right", "single"};
  for (std::size_t i = 0; i < pieces.size(); ++i)
    EXPECT_EQ(pieces[i]->picture, picture((std::string("carpet_") + looks[i]).c_str())) << i;
  // A distance of 1.1 is cut to the one whole link that fits. At 0.2 not even one fits, and the
  // line is switched off.
  EXPECT_EQ(chain->get<engine::Line>()->points.at(1), (Vec2{11, 10}));
  chain->ConnectTo->position({10.2f, 10});
  pass(0.02);
  EXPECT_FALSE(chain->get<engine::Line>()->isEnabled());
}

TEST_F(Placeholders, dressATilemap) {
  const auto layer = engine::spawn(model("placeWalls"));
  engine::Tilemap& map = *layer->get<engine::Tilemap>();
  for (int i = 0; i < 9; ++i)
    map.set({10 + i % 3, 10 + i / 3}, engine::resources::find<engine::Tile>("catacombsFloor"));
  layer->get<GenerateShadowsUnderTilemap>()->shadowTemplate = model("Jaw");
  Prefs::SetString(keys::loc, "floor_catacombsBoss");
  // Tiles, shadow template and location are set before this, because the layer does its dressing
  // once it is active.
  layer->setActive(true);
  pass(0.02);
  EXPECT_EQ(map.get({11, 11}), engine::resources::find<engine::Tile>("catacombsWall"));
  EXPECT_EQ(layer->getAllInChildren<engine::Sprite>().size(), 8);
  EXPECT_EQ(layer->getAllInChildren<engine::ShadowCaster>().size(), 1);
  layer->get<TilemapBorderGenerator>()->GenerateBorders();
  EXPECT_EQ(countOf("darkBorder"), 4);
}

TEST_F(Placeholders, keepToTheirSeason) {
  const auto winter = engine::createTemplate("winter");
  SeasonsObject& season = winter->add<SeasonsObject>();
  // The season runs over the turn of the year, and both end days belong to it.
  season.startMonth = 12, season.startDay = 20, season.endMonth = 1, season.endDay = 10;
  const auto staysOn = [&](int month, int day) {
    engine::Date::pretend(engine::Date::of(2030, month, day, 12));
    const bool stays = bool(engine::spawn(winter));
    // The pretended date is cleared at once, so that it does not reach other tests.
    engine::Date::pretend({});
    return stays;
  };
  EXPECT_TRUE(staysOn(12, 20) && staysOn(1, 10));
  EXPECT_FALSE(staysOn(12, 19) || staysOn(1, 11) || staysOn(6, 1));
  season.startMonth = 1, season.startDay = 5;
  EXPECT_TRUE(staysOn(1, 5));
  // February 7 has a day between 5 and 10 but the wrong month, so day and month must be compared
  // together.
  EXPECT_FALSE(staysOn(1, 4) || staysOn(2, 7));
  // January 7 is within the season, so only the chance of 0 can keep the object away.
  season.chance = 0;
  EXPECT_FALSE(staysOn(1, 7));
}

TEST_F(Placeholders, callTheirOperationForAHeroOnce) {
  const auto gate = put<engine::Animator>("Portcullis", {18, 18});
  const auto area = engine::createObject("area");
  area->position({5, 5});
  area->add<engine::CircleCollider>().isTrigger(true);
  const auto thing = engine::createObject("thing");
  thing->setActive(false);
  AnimatorEvent_EnableObject& script =
      engine::createObject("script")->add<AnimatorEvent_EnableObject>();
  script.targetObject = thing;
  TriggerEvent& trigger = area->add<TriggerEvent>();
  trigger.ScriptObj = &script;
  trigger.Event = "ActivateEvent";
  // The rat stands in the area with its AI off and must not set the trigger off; only a hero does.
  put<Mob>("Rat", {5, 5})->get<AIController>()->_enableAI = false;
  pass(0.1);
  EXPECT_FALSE(thing->isActive());
  warrior->object().position({5, 5});
  pass(0.1);
  EXPECT_TRUE(thing->isActive());
  // The area switches itself off after the first call, so the operation cannot run twice.
  EXPECT_FALSE(area->isActive());
  warrior->object().position({18, 17});
  pass(0.1);
  EXPECT_EQ(gate->state(), "Up");
}
