/*
 * Doors, levers, bells, torch stands and portals are placed in a yard and worked there, mostly by
 * a hero through the fixture's use(), sometimes by calling their handlers directly. Each test then
 * reads the outcome from the shared world: paths, the monsters of the run, dropped items, stored
 * prefs or the hero's position. Time moves on through pass(), so a check made before or after a
 * pause tells a resting object from one that is ready. The four suite names are aliases of one
 * fixture.
 */
#include "game/dungeon/usables/doors.h"

#include "engine/render/light.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/teleports.h"
#include "game/dungeon/usables/torch.h"
#include "game/foundation/prefs.h"
#include "tests/dungeon/use_yard.h"

using engine::Ref;
using engine::Vec2;
using Doors = UseYard;
using Levers = UseYard;
using Torches = UseYard;
using Teleports = UseYard;

TEST_F(Doors, keepPathsAndLightOutUntilTheySwingOpen) {
  // Taken as centre and size, the walls cover x from -0.5 to 9.5 and from 10.5 to 21.5, which
  // leaves a gap one unit wide at x = 10 for the door.
  wall({4.5f, 10}, {10, 1});
  wall({16, 10}, {11, 1});
  const auto door = put<UO_Door>("Door_Wood");
  const auto lastPlank = door->object().child("planks/6");
  // Every round checks the state first and uses the door last, so the use in one round prepares
  // the state expected in the next. The pause at the top lets the swing finish.
  for (bool isOpen : {false, true, false}) {
    pass(0.7);
    EXPECT_EQ(paths.connected({10, 5}, {10, 15}), isOpen);
    EXPECT_EQ(!door->object().getInChildren<engine::ShadowCaster>(), isOpen);
    // The plank swings from 0.42 right of x = 10 to 0.42 left of it.
    EXPECT_NEAR(lastPlank->position().x, isOpen ? 9.58f : 10.42f, 0.01f);
    EXPECT_TRUE(use(door, {0, -0.9f}));
  }
}

TEST_F(Doors, needTheirOwnKeyUnlessAScenarioOpensThem) {
  const auto door = put<UO_Door>("DoorIron_Locked");
  const auto padlock = door->UO->Icon;
  give("keyGold");
  // With the wrong key the use is still accepted, but all it does is tell him that the door is
  // locked.
  EXPECT_TRUE(use(door));
  EXPECT_FALSE(door->IsOpened());
  EXPECT_EQ(door->icon(warrior), padlock);
  give("keyIron");
  EXPECT_NE(door->icon(warrior), padlock);
  EXPECT_FALSE(use(door)) << "he still reads that it is locked";
  pass(2);
  use(door);
  EXPECT_TRUE(door->IsOpened());
  // Opening does not use up the key.
  EXPECT_TRUE(warrior->HasItem("keyIron"));
  EXPECT_NE(door->icon({}), padlock) << "it stands open";

  door->keyID = "";
  EXPECT_FALSE(use(door));
  // The rows run in order on the same door, which starts open, so each begins with the state the
  // row above left. Commands are case-sensitive: "Door.Open" is refused and the door stays closed,
  // which is why the toggle after it opens it. "door.open" on an open door is accepted and changes
  // nothing.
  const struct {
    const char* command;
    bool isKnown, isOpen;
  } cases[] = {{"door.close", true, false},
               {"Door.Open", false, false},
               {"door.toggle", true, true},
               {"door.open", true, true},
               {"door.toggle", true, false}};
  for (auto [command, isKnown, isOpen] : cases) {
    EXPECT_EQ(door->TryExecuteScenarioCommand(command, {}), isKnown) << command;
    EXPECT_EQ(door->Closed->isActive(), !isOpen) << command;
  }
  // The last toggle left the door closed, so the lock is judged on a closed door.
  door->ChangeNeedKeyState(false);
  pass(0.1);
  EXPECT_FALSE(door->Closed->child("lock")->isActive()) << "closed, but no longer locked";
}

TEST_F(Levers, switchTheirObjectsInTurnOrAllAtOnce) {
  // In turn, each use lights the next object and puts out the others, so with three the fourth use
  // is back at the first. A single object has no successor and goes on and off instead. With
  // useOnce the result of the first use stays, however often the lever is pulled.
  const struct {
    int objects;
    bool inTurn, once;
    const char* lit;  // after each of four uses; 1: lit
  } cases[] = {{1, true, false, "1 0 1 0 "},
               {3, true, false, "100 010 001 100 "},
               {2, false, false, "11 00 11 00 "},
               {2, true, true, "10 10 10 10 "}};
  for (auto [objects, inTurn, once, expected] : cases) {
    const auto lever = usable<UO_Switch>();
    const auto host = lever->get<UsableObject>();
    lever->objectsQueue = inTurn;
    lever->useOnce = once;
    for (int i = 0; i < objects; ++i) lever->objects.push_back(engine::createObject("lamp"));
    // The lamps are read from a copy of the list, so the digits keep the order in which they were
    // added.
    const auto lamps = lever->objects;
    pass(0.02);
    std::string lit;
    for (int pull = 0; pull < 4; ++pull) {
      // The handler is called directly, so no time passes between the four pulls.
      host->OnUse();
      for (const auto& lamp : lamps) lit += lamp->isActive() ? '1' : '0';
      lit += ' ';
    }
    EXPECT_EQ(lit, expected);
  }
}

TEST_F(Levers, areOfferedAgainOnceTheyHaveRestedLikeLockedDoors) {
  // A rest of 0 means that the thing is offered again by the first check, 0.1 seconds after its
  // use. The others must still be refused then and are checked again after their rest. VaultLever
  // stays refused even after 8 seconds.
  const struct {
    const char* name;
    double rest;
    bool isOffered;
  } cases[] = {{"Usable_Lever_EVENT", 0, true}, {"SwitchLever", 0, true},
               {"TimedLever", 8, true},         {"Gong", 3, true},
               {"VaultLever", 8, false},        {"DoorIron_Locked", 2, true},
               {"DoorIron", 0.5, true}};
  for (auto [name, rest, isOffered] : cases) {
    SCOPED_TRACE(name);
    const auto thing = put<UsableObject>(name);
    // He walks away and returns so that he comes into reach of the thing just placed; the
    // assertion below needs him as its target.
    goTo(farOff);
    goTo({10, 9.5f});
    ASSERT_EQ(thing->_IUO->target(), warrior);
    thing->OnUse();
    pass(0.1);
    EXPECT_EQ(thing->serves(warrior), isOffered && rest == 0);
    pass(rest);
    EXPECT_EQ(thing->serves(warrior), isOffered);
    // Every row uses the same default place, so the old thing must go before the next is put
    // there.
    engine::destroy(Ref<engine::SceneObject>(&thing->object()));
  }
}

TEST_F(Levers, andGongsStruckFromAfarAreOfferedToNobody) {
  const auto gong = put<UsableObject>("Gong");
  goTo(farOff);
  gong->object().getInChildren<ActivateOnAttack>()->SetDamage(warrior);
  // This outlasts the 3 seconds that a gong rests, so a missing target is not just the effect of
  // the rest.
  pass(4);
  EXPECT_FALSE(gong->_IUO->target());

  const auto friendHere = put<Character>("CharacterWarrior", {10, 9.5f});
  pass(0.1);
  EXPECT_EQ(gong->_IUO->target(), friendHere);
  friendHere->object().position(farOff);
  pass(0.1);
  EXPECT_FALSE(gong->_IUO->target());
}

TEST_F(Levers, thatMakeMonstersNeedARest) {
  const auto bell = usable<UO_SpawnObject>();
  // Without templates there is nothing to make, and the use is refused.
  EXPECT_FALSE(use(bell));
  bell->SpawnedTemplates = {model("Rat"), model("Slime")};
  bell->SpawnObjectPosition = engine::createObject("hole");
  bell->SpawnObjectPosition->position(Vec2{18, 18});
  bell->disableOnUse = engine::createObject("rope");
  // For this one second a further use is refused and the rope stays hidden; afterwards both come
  // back.
  bell->timeUseOffset = 1;
  EXPECT_TRUE(use(bell));
  EXPECT_FALSE(use(bell));
  EXPECT_FALSE(bell->disableOnUse->isActive());
  ASSERT_EQ(run.mobsGo.size(), 1u);
  EXPECT_EQ(run.mobsGo[0]->templateName(), "Slime");
  pass(1);
  EXPECT_TRUE(bell->disableOnUse->isActive());
  // The spot itself is now blocked, so the second monster has to appear elsewhere, within one unit
  // of {2, 18}.
  wall({18, 18}, {1, 1});
  EXPECT_TRUE(use(bell));
  ASSERT_EQ(run.mobsGo.size(), 2u);
  EXPECT_LT(distance(engine::Vec2(run.mobsGo[1]->position()), {2, 18}), 1) << "not in the wall";
}

TEST_F(Torches, areTakenAndPutBackOneForOne) {
  const auto stand = put<UO_Torch>("TorchStand");
  stand->manualLoaded = true;
  stand->Initialize(false);
  EXPECT_FALSE(use(stand));
  FileBasedPrefs::SetInt("torch", 3);  // as if both had been brought from home
  // Each round puts one torch in and takes it out again. The stored count drops by one per torch
  // put in, from 3 to 2 to 1, and taking it out does not raise it. The torch taken out lands on
  // the ground, so one lies there after the first round and two after the second.
  for (std::size_t taken = 1; taken <= 2; ++taken) {
    give("torch");
    EXPECT_TRUE(use(stand));
    EXPECT_EQ(FileBasedPrefs::GetInt("torch"), 3 - int(taken));
    EXPECT_TRUE(stand->activeTorch->isActive());
    EXPECT_FALSE(warrior->HasItem("torch"));
    EXPECT_TRUE(use(stand));
    EXPECT_FALSE(stand->activeTorch->isActive());
    EXPECT_EQ(lying().items, std::vector<std::string>(taken, "torch"));
  }
}

TEST_F(Teleports, leadToAllOthersOfTheirKindBeforeOneComesAgain) {
  const auto portal = [&](float x) {
    const auto one = put<UO_RandomTeleport>("RandomTeleport", {x, 10});
    // With useAlpha on, a portal must recharge after a use, which would get in the way of the
    // repeated uses here.
    one->useAlpha = false;
    return one;
  };
  const auto first = portal(3), stranger = portal(19);
  stranger->portalIndex = UO_RandomTeleport::portalIndexes::Tube;
  portal(7), portal(11), portal(15);
  pass(0.02);
  EXPECT_FALSE(stranger);  // removed, because it was the only one of its kind
  // Three uses can only fill a set of three if no portal repeats within a cycle. Five cycles make
  // a lucky random order unlikely to pass.
  for (int cycle = 0; cycle < 5; ++cycle) {
    std::set<int> visited;
    for (int i = 0; i < 3; ++i) {
      use(first, {0, -0.3f});
      visited.insert(engine::toIntNearest(warrior->object().position().x));
    }
    EXPECT_EQ(visited, (std::set{7, 11, 15}));
  }
}

TEST_F(Teleports, leadToTheStairsAndNotToThePortalOfAFriend) {
  const auto stairs = engine::createObject("stairs");
  stairs->tag = "Stairs";
  stairs->position({10, 3});
  std::vector<Ref<UO_RandomTeleport>> ends;
  for (const Vec2 place : {Vec2{3, 10}, {10, 4}, {17, 10}, {9, 3}}) {  // two for each direction
    ends.push_back(put<UO_RandomTeleport>("Portal_Blue", place));
    ends.back()->useAlpha = false;
  }
  pass(0.02);
  for (int i = 0; i < 40; ++i) {
    // Ends 0 and 2 lie at y = 10 and must lead down to the stairs; ends 1 and 3 lie beside the
    // stairs and must lead up. Each end is used ten times, so that an occasional wrong choice
    // shows.
    const bool goesDown = i % 4 % 2 == 0;
    EXPECT_TRUE(use(ends[std::size_t(i % 4)]));
    EXPECT_EQ(warrior->object().position().y < 6, goesDown) << i;
  }
}

TEST_F(Teleports, drawTheHeroInFrontOfThePortal) {
  const auto from = put<UO_RandomTeleport>("Portal_Blue", {3, 10});
  const auto to = put<UO_RandomTeleport>("Portal_Blue", {9, 10});
  pass(0.02);
  EXPECT_TRUE(use(from));
  // A lower y draws him in front, and he must be lower by more than this margin, not merely by a
  // rounding error.
  constexpr float sentStep = 0.05f;
  EXPECT_LT(warrior->object().position().y, to->object().position().y - sentStep);
}

TEST_F(Teleports, mustRechargeAtBothEnds) {
  assets.layer_creaturesAndCharacters = engine::LayerMask::all();
  const auto first = put<UO_RandomTeleport>("RandomTeleport", {3, 10});
  const auto second = put<UO_RandomTeleport>("RandomTeleport", {9, 10});
  second->get<engine::Sprite>()->colour = {0, 1, 0, 0.5f};  // as set by a map's author
  pass(0.02);
  first->SR->colour = {0, 0, 1, 1};  // as set by a scenario
  EXPECT_TRUE(use(first));
  // One journey drains both ends, the one he left and the one he reached.
  for (const auto& portal : {first, second}) {
    EXPECT_FALSE(use(portal));
    EXPECT_LT(portal->SR->colour.a, 0.3f);
  }
  pass(10);
  // Neither colour had any red, so a portal that recovered to plain white instead of its own
  // colour would show up here.
  EXPECT_EQ(first->SR->colour.r + second->SR->colour.r, 0);
  // Ten seconds alone are not enough: he must come to the portal anew and wait a little before it
  // serves him.
  EXPECT_FALSE(use(second));
  goTo({9, 10});
  pass(1.5);
  EXPECT_TRUE(use(second));
}

TEST_F(Teleports, passArrowsThatMeetTheirFaceAtHalfTheDamage) {
  const auto entrance = put<UO_RandomTeleport>("RandomTeleport", {10, 10}, 180);
  put("RandomTeleport", {5, 15}, 90);
  pass(0.02);
  // The entrance faces 180 degrees, so a heading of 0 would meet it squarely. An arrow 30 degrees
  // off passes to y = 15 with its damage cut from 8 to 4; one 50 degrees off stays as it was.
  for (float angle : {30, 50}) {
    const auto arrow = put<ArrowController>("Arrow", {9.8f, 10}, angle);
    arrow->get<engine::Body>()->velocity(Vec2::fromAngle(angle));
    arrow->damageStruct = 8;
    entrance->OnEnter(&arrow->object());
    const bool passes = angle == 30;
    EXPECT_EQ(arrow->object().position().y, passes ? 15 : 10);
    EXPECT_EQ(float(arrow->damageStruct), passes ? 4 : 8);
    pass(0.04);
    // An arrow that has passed belongs to no faction from the next step on.
    EXPECT_EQ(arrow->parent == c::Factions::_NoFaction, passes);
  }
}

TEST_F(Teleports, ofLaddersLandBeforeTheOtherEnd) {
  const auto ladder = put<UO_ManualTeleport>("Teleport_Ladder_Down");
  EXPECT_FALSE(use(ladder));
  ladder->targetTeleport = put<UO_ManualTeleport>("Teleport_Ladder_Down", {15, 4}, 90);
  use(ladder);
  pass(0.2);
  // The other end stands at {15, 4} and faces 90 degrees, so one unit ahead of it is {15, 5}.
  EXPECT_NEAR(distance(Vec2(warrior->object().position()), Vec2{15, 5}), 0, 0.01);
}
