#include "game/dungeon/traps/zones.h"

#include <filesystem>

#include "engine/render/tilemap.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/dummy.h"
#include "game/dungeon/traps/surfaces.h"
#include "tests/dungeon/trap_yard.h"

using engine::Ref;
using engine::SortingLayer;

using Zones = TrapYard;

TEST_F(Zones, giveEachSideItsEffectsAndTakeThemBack) {
  auto& ground = zone<EffectZone>(2);
  ground.friendlyBuffs = {effect<Buff>("eff_b_AddDamage")};
  ground.debuffs = {effect("eff_d_onAttack_slowdown")};
  ground.removeOnExit = true;
  ground.Init(warrior->ctrl, c::Factions::Human, 1, 0);
  const auto leaves = goblin({9, 10}), stays = goblin({11, 10});
  move(warrior, middle);
  pass(3);
  EXPECT_TRUE(warrior->BuffsContainsType(BuffTypes::damageMod));
  EXPECT_FALSE(warrior->BuffsContainsType(DebuffTypes::Slowly));
  EXPECT_NE(leaves->BuffsGet(DebuffTypes::Slowly), stays->BuffsGet(DebuffTypes::Slowly));

  move(leaves, {5, 5});
  EXPECT_TRUE(leaves->buffsList.empty());
  EXPECT_EQ(stays->buffsList.size(), 1u);
  engine::destroy(Ref(&ground.object()));
  game.frame();
  EXPECT_TRUE(stays->buffsList.empty());
  EXPECT_FALSE(warrior->BuffsContainsType(BuffTypes::damageMod));
}

TEST_F(Zones, renewADebuffAsLongAsTheyLast) {
  auto& ground = zone<DeBuffZone>(3);
  ground.effect = effect("eff_d_onAttack_slowdown");
  ground.Init();
  const auto victim = goblin({12.8f, 10});
  pass(5);
  EXPECT_EQ(victim->buffsList.size(), 1u);
  ground.object().setActive(false);  // as when its monster dies
  EXPECT_TRUE(victim->buffsList.empty());
  ground.object().setActive(true);
  pass(1);
  EXPECT_EQ(victim->buffsList.size(), 1u);
  engine::destroy(Ref(&ground.object()));
  game.frame();
  EXPECT_TRUE(victim->buffsList.empty());
}

TEST_F(Zones, aMonstersAuraStopsAtWalls) {
  put<DeBuffZone>("auraOfStench", middle);
  wall({10.6f, 10}, {0.3f, 2});
  for (const auto& [at, smells] :
       {std::pair{engine::Vec2{11.2f, 10}, false}, {engine::Vec2{9, 10}, true}}) {
    move(warrior, at);
    pass(0.5);
    EXPECT_EQ(warrior->BuffsContainsType(DebuffTypes::ZombieStenchDebuff), smells) << at.x;
  }
}

// For all auras of the game's monsters: once a hero controls the monster, its aura no longer harms
// him or helps other monsters.
TEST_F(Zones, followTheirMonsterToAnotherSide) {
  int auras = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/Mobs")) {
    const std::string name = file.path().stem().string();
    const auto own = model(("Mobs/" + name).c_str());
    if (!own->get<AIController>() ||
        !(own->getInChildren<DeBuffZone>() || own->getInChildren<EffectZone>()))
      continue;
    SCOPED_TRACE(name);
    ++auras;
    const auto other = goblin({9.1f, 10});
    move(warrior, {10.9f, 10});
    const auto bearer = put<AIController>(name.c_str(), middle);
    bearer->_enableAI = false;
    pass(0.5);
    const auto harm = warrior->buffsList, help = other->buffsList;
    EXPECT_NE(harm.empty(), help.empty());

    const auto spared = [&] {
      return std::ranges::none_of(harm, [&](auto& one) { return warrior->BuffsContains(one); }) &&
             std::ranges::none_of(help, [&](auto& one) { return other->BuffsContains(one); });
    };
    bearer->Control({}, 1, &warrior->object());
    pass(0.1);
    EXPECT_TRUE(spared());
    EXPECT_EQ(other->buffsList.size(), harm.size());
    pass(0.7);
    EXPECT_TRUE(spared());
    pass(0.5);
    EXPECT_EQ(warrior->buffsList.size(), harm.size());
    EXPECT_EQ(other->buffsList.size(), help.size());
    engine::destroy(Ref(&bearer->object()));
    engine::destroy(Ref(&other->object()));
    pass(0.1);
    EXPECT_TRUE(warrior->buffsList.empty());
  }
  EXPECT_GE(auras, 8);
}

TEST_F(Zones, healOnlyWhileAHeroIsNear) {
  auto& fire = zone<HealthRegen>(5);
  fire.speed = 2;
  warrior->bonfireRegEffects = 50;
  warrior->hp_reg = 0;
  warrior->HP = 10;
  move(warrior, middle);
  pass(2);
  EXPECT_NEAR(warrior->HP, 16, 0.3);
  warrior->alive = false;
  pass(2);
  warrior->alive = true;
  EXPECT_NEAR(warrior->HP, 16, 0.3);
  move(warrior, {13.3f, 10});
  pass(2);
  EXPECT_NEAR(warrior->HP, 16, 0.3);
  const std::size_t listed = run.FixedUpdateList().size();
  engine::destroy(Ref(&fire.object()));
  game.frame();
  EXPECT_EQ(run.FixedUpdateList().size(), listed - 1);
}

TEST_F(Zones, aPuddleDoesOnlyWhatItsLatestKindDoes) {
  auto& blood = services->add<BloodManager>();
  blood.bloodTemplate = model("Puddle");
  blood.CreateBloodPool(1);
  move(warrior, middle);
  warrior->st_reg = 0;
  for (const BloodType type : {BloodType::poison, BloodType::plasma, BloodType::normal}) {
    warrior->ST = warrior->pois = 0;
    blood.SpawnBlood(type, middle, 0);
    pass(2);
    EXPECT_EQ(warrior->pois > 1, type == BloodType::poison);
    EXPECT_NEAR(warrior->ST, type == BloodType::plasma ? 4 : 0, 0.1);
  }
}

TEST_F(Zones, poisonedGroundSparesOtherClassesOfMonsters) {
  put<PoisonOnStay>("PoisonGround");
  const auto living = goblin({9.7f, 10}), other = goblin({10.3f, 10});
  engine::as<Mob>(other)->mobClass = MobClassess::demon;
  pass(1.5);
  EXPECT_TRUE(living->BuffsContainsType(DebuffTypes::Poison));
  EXPECT_EQ(other->pois, 0);
}

TEST_F(Zones, waterSlowsAndCoversAndGivesAllBack) {
  const auto water = put<engine::Tilemap>("Layers/water", {});
  water->set({10, 10}, engine::resources::find<engine::Tile>("catacombsWater"));
  pass(0.1);
  const auto wader = goblin({5, 5});
  for (const auto& [creature, body] :
       {std::pair{Ref<Creature>(warrior), warrior->BodySprite}, {wader, wader->heroSprite()}}) {
    move(creature, middle);
    EXPECT_EQ(creature->ctrl->speed_modFloor, 0.7f);
    EXPECT_EQ(creature->currentFloorType, FloorSurfaceTypes::Water);
    EXPECT_EQ(body->sortingLayer, SortingLayer::Environment);
    move(creature, {3, 3});
    EXPECT_EQ(creature->ctrl->speed_modFloor, 1);
    EXPECT_EQ(creature->currentFloorType, FloorSurfaceTypes::Ground);
    EXPECT_NE(body->sortingLayer, SortingLayer::Environment);
    EXPECT_EQ(creature->StepsParticles, std::vector{model("WetStep")});
    pass(3);
    EXPECT_TRUE(creature->StepsParticles.empty());
  }
}

// On players' maps, one layer may cover another.
TEST_F(Zones, plainGroundSlowsToo_ButNotInAPondOnIt) {
  const auto tile = engine::resources::find<engine::Tile>("catacombsWater");
  const auto mud = put<engine::Tilemap>("Layers/speedModifier", {});
  const auto speed = mud->object().get<TilemapTrigger_CustomMoveSpeed>();
  speed->surfaceType = FloorSurfaceTypes::Ground;
  speed->customSpeed = 0.4f;
  for (int x = 6; x <= 12; ++x) mud->set({x, 10}, tile);
  const auto pond = put<engine::Tilemap>("Layers/water", {});
  for (const int x : {10, 13}) pond->set({x, 10}, tile);  // also beside the mud
  pass(0.1);
  constexpr auto ground = FloorSurfaceTypes::Ground, water = FloorSurfaceTypes::Water;
  const struct {
    engine::Vec2 at;
    float speed;
    FloorSurfaceTypes surface;
  } walk[] = {{{7, 10}, 0.4f, ground}, {middle, 0.7f, water},   {{7, 10}, 0.4f, ground},
              {{3, 3}, 1, ground},     {{13, 10}, 0.7f, water}, {middle, 0.7f, water},
              {{13, 10}, 0.7f, water}, {{3, 3}, 1, ground}};
  for (const auto& creature : {Ref<Creature>(warrior), goblin({5, 5})})
    for (const auto& step : walk) {
      move(creature, step.at);
      EXPECT_EQ(creature->ctrl->speed_modFloor, step.speed) << step.at.x;
      EXPECT_EQ(creature->currentFloorType, step.surface) << step.at.x;
    }
}

// Leaving a surface must not end the effect of another one in which the creature still stands.
TEST_F(Zones, surfacesSideBySideEachCountUntilTheyAreLeft) {
  const auto pond = put<engine::Tilemap>("Layers/water", {});
  for (const int x : {10, 11, 12})
    pond->set({x, 10}, engine::resources::find<engine::Tile>("catacombsWater"));
  for (const float x : {9.f, 13.f, 13.9f})
    engine::spawn(model("SpiderWebObject"), {engine::Vec2{x, 10}});
  pass(0.1);
  constexpr auto ground = FloorSurfaceTypes::Ground, water = FloorSurfaceTypes::Water,
                 web = FloorSurfaceTypes::SpiderWeb;
  const struct {
    float x, speed;
    FloorSurfaceTypes surface;
  } walk[] = {{7, 1, ground},     {9, 0.5f, web},     {9.4f, 0.7f, water}, {9.8f, 0.7f, water},
              {11, 0.7f, water},  {12.4f, 0.5f, web}, {13, 0.5f, web},     {13.5f, 0.5f, web},
              {14.2f, 0.5f, web}, {16, 1, ground},    {13.5f, 0.5f, web},  {12.4f, 0.7f, water},
              {11, 0.7f, water},  {16, 1, ground}};
  for (const auto& creature : {Ref<Creature>(warrior), goblin({5, 5})})
    for (const auto& step : walk) {
      move(creature, {step.x, 10});
      EXPECT_EQ(creature->ctrl->speed_modFloor, step.speed) << step.x;
      EXPECT_EQ(creature->currentFloorType, step.surface) << step.x;
    }
}

TEST_F(Zones, aWebSparesSpidersAndLetsHeroesGoWhenItIsGone) {
  const auto web = engine::spawn(model("SpiderWebObject"), {middle});
  const auto spinner = goblin({10.4f, 10});
  spinner->ctrl->ignoreSurface = FloorSurfaceTypes::SpiderWeb;
  move(warrior, {9.6f, 10});
  EXPECT_EQ(spinner->ctrl->speed_modFloor, 1);
  EXPECT_EQ(warrior->ctrl->speed_modFloor, 0.5f);
  const auto pond = put<engine::Tilemap>("Layers/water", {});
  pond->set({11, 10}, engine::resources::find<engine::Tile>("catacombsWater"));
  for (const auto& [x, speed] : {std::pair{11.f, 0.7f}, {9.7f, 1.f}}) {  // then back into the web
    move(spinner, {x, 10});
    EXPECT_EQ(spinner->ctrl->speed_modFloor, speed);
  }
  engine::destroy(web);
  game.frame();
  EXPECT_EQ(warrior->ctrl->speed_modFloor, 1);
}

TEST_F(Zones, snaresHoldEveryoneWhoStepsIn) {
  for (const auto& [name, speed] : {std::pair{"TrapThorns", 0.6f}, {"BearTrap_BeastLair", 0.3f}}) {
    const auto snare = engine::spawn(model(name), {middle});
    move(warrior, {9.8f, 10});
    EXPECT_EQ(warrior->ctrl->speed_modFloor, speed) << name;
    move(warrior, {3, 3});
    EXPECT_EQ(warrior->ctrl->speed_modFloor, 1) << name;
    engine::destroy(snare);
  }
}

using Training = TrapYard;

TEST_F(Training, aDummySumsUpThreeSecondsAtATime) {
  const auto meter = put<DummyManager>("Objects/Dummy");
  pass(0.1);
  meter->dummyObject->hp_reg = 0;
  const float health = meter->dummyObject->HP;
  for (int i = 0; i < 2; ++i, pass(1)) meter->dummyObject->SetDamage(15, {.critical = 0});
  EXPECT_GE(float(meter->damageCounter), 30);
  EXPECT_NEAR(float(meter->damageCounter), health - meter->dummyObject->HP, 0.1);
  pass(1);
  EXPECT_EQ(float(meter->damageCounter), 0);
}

TEST_F(Training, killingThemAllSparesFriends) {
  const auto enemy = goblin(), turned = goblin({5, 5});
  for (const auto& one : {enemy, turned}) run.AddMob(one->get<AIController>(), false);
  turned->faction = c::Factions::Human;
  run.KillThemAll();
  pass(1.2);
  EXPECT_TRUE(!enemy || !enemy->alive);
  EXPECT_EQ(turned->HP, 100);
}
