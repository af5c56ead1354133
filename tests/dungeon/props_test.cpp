/*
 * Walls, beams, altars, bridges, sphere rings and puzzle doors are set up in a cellar, driven by
 * blows, deaths, time or direct calls, and judged by what they leave behind. Results are read from
 * the objects themselves and from the shared world, such as loot on the ground and monsters added
 * to the run. Many cases sit just inside and just outside a limit of distance, time or count, so a
 * small change to such a limit makes them fail.
 */
#include "game/dungeon/objects/props.h"

#include "game/dungeon/objects/blood_altar.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/circle_of_spheres.h"
#include "game/dungeon/objects/door.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/items/item_effect.h"
#include "game/persistence/object_states.h"
#include "game/persistence/records.h"
#include "tests/dungeon/cellar.h"

using engine::Int2;
using engine::Ref;

using Props = Cellar;

TEST_F(Props, aLooseWallTakesNearBlowsOnlyAndSharesOneBudgetOfLoot) {
  const auto wall = put<DestroyableWall>("DestrWall_Catacombs");
  wall->spawnChance_loot = wall->spawnChance_mob = 1;
  wall->spawnOnDestroy_loot = {model("Drop_Coins8")};
  wall->spawnOnDestroy_lootItems = {item("bread")};
  wall->spawnOnDestroy_mobs = {model("Rat")};
  wall->maxMobs = 2;
  // A blow from 1.6 units away is ignored, while one from 1.5 counts. The health then goes from 4
  // to 2, 1 and 0, with a new crack at each step before the wall falls.
  wall->SetDamage(1, {11.6f, 10, 0}, false);
  EXPECT_EQ(wall->HP, 4);
  wall->SetDamage(2, {11.5f, 10, 0}, false);
  EXPECT_EQ(wall->SR->picture, picture("wall_loose_cracked_1"));
  wall->SetDamage(1, {11, 10, 0}, false);
  EXPECT_EQ(wall->SR->picture, picture("wall_loose_cracked_2"));
  wall->SetDamage(1, {11, 10, 0}, false);
  EXPECT_FALSE(wall);
  // Both chances are 1, yet exactly two piles of 8 coins drop and no bread, because coins and
  // items draw on the same budget.
  EXPECT_EQ(lying(), (Loot{.gold = 16, .piles = 2}));
  ASSERT_EQ(run.mobsGo.size(), 2u);
  EXPECT_EQ(run.mobsGo[0]->get<Mob>()->faction, c::Factions::Demons);
}

TEST_F(Props, aDrainPullsCoinsOnly) {
  engine::spawn(model("CoinDrain"), {{10, 10}});
  const auto coins = put<ItemDrop>("Drop_Coins3", {11, 10});
  const auto bread = item("bread")->CreateDrop({10, 11}, false);
  // Both drops start one unit from the drain, so only their kind can explain why the coins move
  // and the bread stays.
  pass(2);
  EXPECT_NEAR(coins->object().position().x, 10, 0.05);
  EXPECT_NEAR(bread->position().y, 11, 0.05);
}

TEST_F(Props, aBrokenBeamHurtsAllAroundIt) {
  const auto beam = put<DestroyWall_Beam>("OnWall_BeamDD");
  const auto jug = put("Jug", {10, 11}), far = put("Jug", {10, 13});
  Creature& bystander = hero({11, 10});
  bystander.object().angle(180);
  pass(0.1);
  beam->object().getInChildren<Container>()->SetDamage(2, false, false, {});
  EXPECT_TRUE(!beam && !jug && far);
  // The bystander loses health in two portions, 30 and 100, and is left with about 870.
  EXPECT_NEAR(bystander.HP, 1000 - 30 - 100, 1);
}

TEST_F(Props, aBloodAltarPaysOnceForEnoughDeathsNearIt) {
  const auto altar = put<BloodAltar>("BloodAltarSmall");
  altar->spawnOnSactificeDone_Items.clear();
  altar->activationRadius = 3;
  pass(0.1);
  const auto dies = [&](float x, Mob::MobClassess kind) {
    const auto mob = monster("Rat", {x, 10})->get<Mob>();
    mob->mobClass = kind;
    run.OnMobDiesAction(mob);
  };
  // This death is 3.1 units away, outside the radius of 3. The next one is near enough, but a
  // mechanism is no sacrifice.
  dies(13.1f, Mob::MobClassess::animal);
  dies(11, Mob::MobClassess::mechanism);
  EXPECT_EQ(altar->GetSacrificeCounter(), 0);
  // Four deaths at 2.9 units count only up to 3, the number the altar needs.
  for (int i = 0; i < 4; ++i) dies(12.9f, Mob::MobClassess::animal);
  EXPECT_EQ(altar->GetSacrificeCounter(), 3);
  const auto resumed = put<BloodAltar>("BloodAltarSmall", {20, 20});
  resumed->spawnOnSactificeDone_Items.clear();
  const auto resume = [&] {
    DungObject record;
    object_states::save(altar->object(), record);
    object_states::restore(resumed->object(), record);
  };
  // The record holds three deaths but no reward, so the altar and its restored copy each pay once,
  // which makes two containers. The second record is taken after the payment and must not bring a
  // third.
  resume();  // saved before the reward
  pass(1);
  EXPECT_EQ(engine::findAll<Container>().size(), 2u);
  resume();
  pass(1);
  EXPECT_EQ(engine::findAll<Container>().size(), 2u);

  altar->spawnOnSacrificeDone.clear();
  altar->spawnOnSactificeDone_Items = {item("robe")};
  // Qualities belong to the items of the same index, so the robe drops as EPIC4.
  altar->spawnOnSactificeDone_ItemsQualities = {Qualities::EPIC4};
  altar->SpawnLootManually();
  ASSERT_EQ(lying().items, std::vector<std::string>{"robe"});
  EXPECT_EQ(qualityOf(engine::findFirst<ItemDrop>()->item), Qualities::EPIC4);
}

TEST_F(Props, aTurnedBridgeSwapsItsCorners) {
  const std::vector<Int2> across{{9, 10}, {10, 10}}, along{{10, 9}, {10, 10}};
  // Angles go to the nearest quarter turn: 30 counts as 0 and 100 as 90. The corner {-1, 0} adds
  // the cell on the left; turned, it becomes {0, -1} and adds the one below. Half a turn covers
  // the same cells as none.
  for (const auto& [angle, cells] :
       {std::pair{30.f, across}, {100, along}, {180, across}, {-90, along}}) {
    const auto bridge = put<ObjectBridge>("BridgeTile1x1", {10.7f, 10}, angle);
    bridge->leftBottom = {-1, 0};
    bool turned = false;
    EXPECT_EQ(bridge->GetBridgeTiles(turned), cells) << angle;
  }
}

TEST_F(Props, spheresAppearOneAfterAnother) {
  const auto ring = engine::createObject("ring");
  auto& circle = ring->add<CircleOfSpheresController>();
  circle.parentCharacter = warrior;
  circle.sphereDamagePercent = 50;
  for (int i = 0; i < 2; ++i)
    circle.spheresList.push_back(&engine::createObject("sphere", ring)->add<ArrowForTrap>());
  circle.enabled();
  // The pauses add up to 1.9, 2.1, 7.9 and 8.1 seconds, so the first sphere appears at about 2
  // seconds and the second about 6 later.
  for (const auto& [seconds, lit] : {std::pair{1.9, 0}, {0.2, 1}, {5.8, 1}, {0.2, 2}}) {
    pass(seconds);
    EXPECT_EQ(ring->getAllInChildren<ArrowForTrap>().size(), std::size_t(lit));
  }
  // At 50 percent, twice the damage of a sphere equals the full damage of its bearer.
  EXPECT_FLOAT_EQ(circle.spheresList[1]->damage * 2, float(warrior->DamageFull()));
}

TEST_F(Props, aRingOfSmokeStrikesFoesWhereverItsBearerGoes) {
  const auto ring = engine::makeAsset<SO_ItemTrash>();
  ring->Artifact = true;
  ring->ArtEffects = {engine::resources::find<ItemEffectArtifact>("Ring Effect - Smoke")};
  warrior->Art1 = ring;
  warrior->EquipArtifact(ring);
  pass(12);
  // He moves only after the smoke has had time to form, and the troll is put beside his new place,
  // so a wound proves that the smoke came along.
  warrior->object().position({12, 12});
  const auto troll = put<Mob>("Troll", {12.95f, 12});
  // Without its AI the troll stays where it was put.
  troll->get<AIController>()->setEnabled(false);
  troll->HP_reg(0);  // its wounds must not heal
  pass(0.04);
  const float unhurt = troll->HP;
  pass(4);
  EXPECT_LT(troll->HP, unhurt);
  EXPECT_TRUE(warrior->ringEff_smokeSpheres1);
  warrior->UnequipArtifact(ring);
  pass(0.1);
  EXPECT_FALSE(warrior->ringEff_smokeSpheres1);
}

TEST_F(Props, aPuzzleDoorOpensOrLocksForGood) {
  // Four successes and two failures decide nothing. Five successes open the door, and a third
  // failure after that no longer locks it. Three failures that come first lock it, and the four
  // successes after them change nothing.
  const struct {
    std::string steps;
    bool isOpen, isLocked;
  } cases[] = {{"++-+-+", false, false}, {"+-+++-+-", true, false}, {"-+--++++", false, true}};
  for (const auto& [steps, isOpen, isLocked] : cases) {
    const auto object = engine::createObject("door");
    // The object stays inactive until its bar and all seven indicators are in place.
    object->setActive(false);
    auto& door = object->add<DoorPuzzle>();
    door.go_closedCollider = engine::createObject("bar", object);
    door.color_success = {0, 1, 0, 1};
    for (int i = 0; i < 7; ++i)
      (i < 4 ? door.sr_successIndicators : door.sr_failIndicators)
          .push_back(&object->add<engine::Sprite>());
    object->setActive(true);
    for (const char step : steps) door.AddIndicator(step == '+');
    pass(0.6);
    EXPECT_EQ(door.go_closedCollider->isActive(), !isOpen) << steps;
    EXPECT_EQ(door.IsLockedForever(), isLocked) << steps;
    // The indicators go out once the door is decided either way; until then the first success
    // stays lit.
    EXPECT_EQ(door.sr_successIndicators[0]->colour.a, isOpen || isLocked ? 0 : 1) << steps;
  }
}
