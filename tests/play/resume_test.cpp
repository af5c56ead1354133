#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/time.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "game/camp/people/npc.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/places/veiled_chest.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/services.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/torch.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/champions/boss_skeleton_giant.h"
#include "game/monsters/mob.h"
#include "game/net/static_objects.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/play/player/hands.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/start.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using resumed::run, resumed::generator, resumed::errors, resumed::make, resumed::equip,
    resumed::play, resumed::sights, resumed::differences, resumed::expectSameAfterResume,
    resumed::Lines;

namespace {

// Objects in a row beside the stairs, which can be found again by their positions.
class Things {
 public:
  Ref<engine::SceneObject> put(const char* name) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(name), {place(count_++)});
  }
  template <class Part>
  Ref<Part> at(int number) const {
    for (const auto& part : engine::findAll<Part>())
      if (distance(engine::Vec2(part->object().position()), place(number)) < 0.01f) return part;
    return {};
  }

 private:
  engine::Vec2 place(int number) const { return first_ + engine::Vec2{0.05f * float(number), 0}; }

  engine::Vec2 first_ = generator().stairsOnThisFloor->position();
  int count_ = 0;
};

}  // namespace

TEST(Resume, bringsBackAPlayedFloor) { resumed::expectSameAtMoments(6, 2, 1, 200); }

// The compared records include everything that random results, rooms and pools did to the ground.
TEST(Resume, changesNoGroundWhereSecretsWereFoundAndWallsDug) {
  using c::TileTypes;
  for (const char* land : {"floor_catacombs", "floor_prison", "floor_crypt", "floor_tomb",
                           "floor_dirtDung", "floor_waterDung", "floor_ruins"}) {
    SCOPED_TRACE(land);
    std::optional<SavedRun> saved;
    for (std::uint64_t seed = 1; seed == 1 || generator().secretRoomsArray.empty(); ++seed) {
      saved.reset();
      saved.emplace(seed).begin(land, 4);
    }
    Generation& made = generator();
    const auto isFacing = [&](engine::Int2 wall) {
      return !made.floor->TileEquals(wall.x, wall.y, TileTypes::floor) &&
             made.floor->HasLineNeighbour(wall.x, wall.y, TileTypes::floor);
    };
    const auto secret = made.secretRoomsArray[0];
    while (secret->isSecret) {
      const auto way = std::ranges::find_if(secret->secretTilesCorridor, isFacing);
      ASSERT_NE(way, secret->secretTilesCorridor.end());
      made.DestroyTile(way->x, way->y);
    }
    for (int x = 8; x < made.sizeX - 8; x += 3)
      for (int y = 8; y < made.sizeY - 8; y += 7)
        if (isFacing({x, y})) made.DestroyTile(x, y);
    for (const engine::Int2 cell : cellsOf(*made.gridController->tilemap_wallsOverlay()))
      EXPECT_FALSE(made.floor->TileEquals(cell.x, cell.y, TileTypes::floor)) << "moss hangs there";
    for (const auto& light : engine::findAll<CornerLight>())
      for (const auto& container : engine::findAll<Container>())  // a light may have replaced it
        if (distance(light->corner, engine::Vec2(container->object().position())) < 0.5f)
          engine::destroy(&container->object());
    saved->game->run(0.3);
    expectSameAfterResume(*saved);
  }
}

TEST(Resume, leavesOutCellsThatCannotBe) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  saved.end();
  engine::store::open(saved.folder);
  Dung record;
  ASSERT_TRUE(engine::json::load(record, Prefs::GetString(keys::dungData_data, "")));
  const std::vector<int> absurd{-1, 9, 99, 9, 0, -9, 1, 2'000'000'000, 2};
  record.cells = record.builtCells = absurd;
  record.ground.resize(20);
  for (DungLayer& layer : record.ground) layer = {{"", "no such tile"}, absurd};
  engine::store::set(keys::dungData_data, engine::json::save(record));
  engine::store::close();
  ASSERT_TRUE(saved.resume());
  const engine::Vec2 hero = run().Player_Mine()->object().position();
  EXPECT_EQ(generator().floor->GetTile(hero), c::TileTypes::floor);
  EXPECT_TRUE(
      generator().tilemap_Floor->has({engine::toIntNearest(hero.x), engine::toIntNearest(hero.y)}));
  EXPECT_EQ(errors(), 0);
}

TEST(Resume, letsSnowFallAndMelt) {
  using engine::Date;
  const Date winter = Date::of(2030, 12, 31, 12), summer = Date::of(2030, 6, 30, 12);
  const engine::OnExit today([] { Date::pretend({}); });
  for (const bool endsInWinter : {false, true}) {
    SCOPED_TRACE(endsInWinter);
    Date::pretend(endsInWinter ? summer : winter);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 4);
    saved.end();
    Date::pretend(endsInWinter ? winter : summer);
    ASSERT_TRUE(saved.resume());
    const auto layer = generator().gridController->tilemap_speedModifier();
    const auto isSnow = [&](engine::Int2 cell) { return layer->get(cell)->name == "snow"; };
    EXPECT_EQ(std::ranges::any_of(cellsOf(*layer), isSnow), endsInWinter);
  }
}

TEST(Resume, keepsTheStateOfAltarsDoorsTorchesNestsAndLevers) {
  using Curse = UO_Component_CursedAltar;
  using Spikes = StaticObjectCustomController;
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  Things things;
  for (const int chance : {0, 0, 1})
    things.put("Altar_Rage")->get<Curse>()->SetEnableChance(float(chance));
  for (const char* name : {"DoorGold_Locked", "DoorIron_Locked", "TorchStand", "TorchStand"})
    things.put(name);
  for (const int chance : {0, 1})
    things.put("Altar_CatacombsDeadPit")->get<Curse>()->SetEnableChance(float(chance));
  for (int cage = 0; cage < 2; ++cage) things.put("BeastCage");
  things.put("SpawnerCoffin")->get<Spawner>()->spawnedCount = 3;
  things.put("Usables/Well");
  for (int lever = 0; lever < 2; ++lever) things.put("SpikesWithLever");
  LostKey::hideIn(*things.put("Box2"), "keyGold");
  run().Player_Mine()->AddItem(make("keyGold"), {}, false, false);
  saved.game->run(0.1);
  things.at<UO_Altar>(0)->DisableIUO();
  things.at<UO_Door>(3)->ScenarioSetOpened(true);
  for (const int i : {5, 6}) things.at<UO_Torch>(i)->Initialize(i == 5);
  things.at<UO_SpawnObject>(9)->OnUse();
  things.at<UO_HealMe>(12)->DisableIUO();
  things.at<Spikes>(13)->object().getInChildren<UO_Switch>()->OnUse();
  generator().stairsOnThisFloor->get<SpawnerByLocation>()->spawnedCount = 10;
  expectSameAfterResume(saved);

  saved.game->run(0.1);
  for (const int i : {0, 1, 2}) {
    EXPECT_EQ(things.at<UO_Altar>(i)->used, i == 0) << i;
    EXPECT_EQ(bool(things.at<UO_Altar>(i)->get<Curse>()), i == 2) << i;
    EXPECT_FALSE(things.at<UO_Altar>(i)->object().child("spent")->isActive())
        << "stars burst again";
  }
  for (const int i : {7, 8}) EXPECT_EQ(bool(things.at<Curse>(i)), i == 8) << i;
  for (const int i : {3, 4}) {
    const auto door = things.at<UO_Door>(i);
    EXPECT_EQ(door->Closed->isActive(), i == 4) << i;
    EXPECT_TRUE(door->needKey);
    EXPECT_EQ(door->PlayerHasItem(run().Player_Mine()), i == 3) << i;
  }
  for (const int i : {5, 6})
    EXPECT_EQ(things.at<UO_Torch>(i)->activeTorch->isActive(), i == 5) << i;
  for (const int i : {9, 10}) {
    EXPECT_EQ(things.at<UO_SpawnObject>(i)->Condition({}), i == 10) << i;
    EXPECT_EQ(things.at<Container>(i)->DestroyedParticles2->name == "Blood", i == 10) << i;
  }
  EXPECT_TRUE(things.at<Spawner>(11)->activateOnFinish->isActive()) << "the nest is spent";
  EXPECT_TRUE(things.at<UO_HealMe>(12)->used) << "the well is drained";
  EXPECT_EQ(generator().stairsOnThisFloor->get<SpawnerByLocation>()->spawnedCount, 10);
  for (const int i : {13, 14}) {
    const auto lever = things.at<Spikes>(i)->object().getInChildren<UO_Switch>();
    EXPECT_EQ(lever->objects[0]->isActive(), i == 14);
    EXPECT_EQ(lever->LeverDeact->isActive(), i == 14) << "its handle";
  }
  EXPECT_TRUE(std::ranges::any_of(things.at<Container>(15)->droped, [](const auto& thing) {
    const auto item = thing->template get<ItemDrop>()->item;
    return item && item->Name == "keyGold";
  }));
}

// Saves don't include inactive objects.
TEST(Resume, keepsTheChestOfANicheUntilAllIsQuiet) {
  const auto veil = [] { return engine::findFirst<VeiledChest>(); };
  std::optional<SavedRun> saved;
  for (std::uint64_t seed = 1; seed == 1 || (seed < 20 && !veil()); ++seed) {
    saved.reset();
    saved.emplace(seed).begin("floor_crypt", 2);
  }
  ASSERT_TRUE(veil()) << "no floor has a dead end";
  const engine::Vec2 niche = veil()->object().position();
  const auto chests = [&] {
    return std::ranges::count_if(engine::findAll<Container>(), [&](const auto& chest) {
      return distance(engine::Vec2(chest->object().position()), niche) < 0.1f;
    });
  };
  expectSameAfterResume(*saved);
  EXPECT_TRUE(veil());
  EXPECT_EQ(chests(), 0);

  // Otherwise, the chest could block his way out.
  const engine::Vec2 sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  const engine::Vec2 out = *std::ranges::find_if(sides, [&](engine::Vec2 side) {
    const engine::Vec2 cell = niche + side;
    return generator().floor->TileEquals(int(cell.x), int(cell.y), c::TileTypes::floor);
  });
  const auto hero = run().Player_Mine();
  hero->object().position(niche + out);
  Hands hands;
  hands.walk(out * -1);
  saved->game->run(1);
  hands.letGo();
  EXPECT_GT(distance(engine::Vec2(hero->object().position()), niche), 0.5f) << "he stands in it";

  run().MarkFloorCleared(true);
  run().OnFloorCleared();  // a boss may die later
  saved->game->run(0.2);   // while the veil disappears
  saved->end();
  ASSERT_TRUE(saved->resume());
  saved->game->run(0.1);
  run().OnFloorCleared();
  EXPECT_FALSE(veil());
  EXPECT_EQ(chests(), 1);
}

// Objects must be tied to their walls again, or they would float where a wall is dug away.
TEST(Resume, fixesThingsToTheirWallsAgain) {
  const auto mounted = [] {
    Lines lines;
    for (int x = 0; x < generator().sizeX; ++x)
      for (int y = 0; y < generator().sizeY; ++y)
        if (const auto* things = generator().GetObjectsOnWallCache({x, y}))
          for (const auto& thing : *things)
            if (thing)
              lines.push_back(std::to_string(x) + ", " + std::to_string(y) + " " + thing->name);
    std::ranges::sort(lines);
    return lines;
  };
  SavedRun saved(3);
  saved.begin("floor_dirtDung", 4);
  const Lines before = mounted();
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(differences(before, mounted()), "");
}

// Such captains are hostile heroes. Here, a slime is one, and is checked before its first frame.
TEST(Resume, bringsBackAWoundedCaptainAsTheGuardOfTheStairs) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  const auto captain = Things().put("Boss_Slime")->get<Mob>();
  captain->SetHeroCaptain();
  captain->get<BossAI>()->EnsureInitialized();
  captain->HP = 37;
  const auto saving = engine::findFirst<DungeonSaving>();
  saving->SaveFloor(true, -1, "test_");
  const auto guard = saving->LoadMob(saving->DO_mob.back())->get<Mob>();
  guard->get<BossAI>()->EnsureInitialized();
  const auto values = [](Mob& mob) {
    return std::tuple(mob.lvl, mob.HP, mob.HP_max(), mob.attackDamage, mob.Armor, mob.upper,
                      mob.object().localScale().x);
  };
  EXPECT_EQ(values(*guard), values(*captain));
  EXPECT_EQ(engine::findFirst<UO_Stairs>()->mustBeKilled, guard);
}

// Some monsters are worth less than usual, such as parts of others. Saves must keep that, or
// killing them again and again would pay.
TEST(Resume, bringsBackNoMonsterThatIsWorthMoreThanBefore) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  const auto part = Things().put("Mobs/Skeleton")->get<Mob>();
  saved.game->run(0.1);
  EXPECT_GT(part->XP_price, 1);
  part->XP_price = 1;
  part->mobPrice = 0;
  const auto saving = engine::findFirst<DungeonSaving>();
  saving->SaveFloor(true, -1, "test_");
  const auto back = saving->LoadMob(saving->DO_mob.back())->get<Mob>();
  EXPECT_EQ(back->XP_price, 1);
  EXPECT_EQ(back->mobPrice, 0);
  EXPECT_TRUE(back->dropedGo.empty());
}

TEST(Resume, doesNotRequireTheDeathOfARatFromABox) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  const auto rat = Things().put("Mobs/Rat")->get<AIController>();
  run().RemoveMob(rat);
  rat->get<Mob>()->uncheckInGM = true;
  run().AddMob(rat, true);
  const std::size_t needed = run().mobsGo.size();
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().mobsGo.size(), needed);
}

TEST(Resume, mendsNoPlatesAndLightsNoBladesAgain) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 4);
  Things things;
  const auto plates = things.put("Mobs/SkeletonKnight")->get<AI_DestroyableArmor>();
  const auto giant = things.put("Bosses/H_SkeletonGiant")->get<BossAI_H_SkeletonGiant>();
  saved.game->run(0.1);
  while (plates->IsActive()) plates->Invoke();
  for (int i = 0; i < 2; ++i) giant->FireSwords();
  const auto saving = engine::findFirst<DungeonSaving>();
  saving->SaveFloor(true, -1, "test_");
  const auto giantBack = saving->LoadMob(saving->DO_mob.back());
  const auto knightBack = saving->LoadMob(saving->DO_mob[saving->DO_mob.size() - 2]);
  saved.game->run(0.1);
  EXPECT_TRUE(giantBack->get<BossAI_H_SkeletonGiant>()->firePhaseTriggered);
  EXPECT_FALSE(knightBack->get<AI_DestroyableArmor>()->_reactionPart->isActive());
  EXPECT_FALSE(knightBack->get<Mob>()->BuffsContainsType(DebuffTypes::Slowly));
}

TEST(Resume, bringsBackTheCampAndTheWayOn) {
  SavedRun saved(3);
  saved.begin("_shop", 4, 2);
  Prefs::SetString(keys::prevLocation, "floor_catacombs");
  equip(run().playerList[1]);
  const auto porter = run().playerList[0];
  porter->AddEffect(engine::resources::find<Buff>("Effects/Usables/Backpack"));
  while (porter->IsInventoryHasPlace()) porter->inventory.push_back(make("mace"));
  run().HealAll();  // as in places without monsters
  const auto stack = engine::as<SO_ItemUsable>(make("healthPotion"));
  stack->count = 3;
  stack->CreateDrop({12, -5}, false);
  make("mace")->CreateDrop({14, -8}, false)->get<ItemDrop>()->SetAsRecipe();
  saved.game->run(0.1);
  porter->AddUnlockProgress("ir^mace");
  expectSameAfterResume(saved);
  EXPECT_EQ(run().Player_Mine()->GetUnlocksProgress().size(), 1u) << "the result screen lists it";
  EXPECT_EQ(run().Player_Mine()->inv_mod, 5);
  const auto& traders = engine::findFirst<DungeonSaving>()->DO_traders;
  ASSERT_EQ(traders.size(), 2u);
  EXPECT_FALSE(traders[0].inventory.empty());
  for (const auto& npc : engine::findAll<NPC>())
    EXPECT_EQ(std::ranges::count(ScriptManager::Instance->allNPCs, npc), 1)
        << "they stand up for each other";
  EXPECT_TRUE(engine::findFirst<TraderChest>()->get<Container>()->Master);
  engine::findFirst<UO_Stairs>()->OnUse();
  ASSERT_TRUE(saved.arrive());
  EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
  EXPECT_EQ(run().curDungLvl, 4);
  EXPECT_EQ(run().Player_Mine(1)->Head->Name, "barbute");
}

// A resume must not offer a mercenary, or players could quit and resume until one comes.
TEST(Resume, offersNobodyForHire) {
  SavedRun saved(3);
  saved.begin("_shop", 4);
  Prefs::SetInt(keys::waterDung, 1);
  const std::string missed[] = {"mercenary_mercenaryArcher", "mercenary_mercenaryBerserk",
                                "mercenary_mercenaryWarrior", "mercenary_mercenaryWizard"};
  for (const std::string& times : missed) Prefs::SetInt(times, 4);  // so a mercenary is certain
  saved.end();
  ASSERT_TRUE(saved.resume());
  saved.game->run(0.5);
  EXPECT_TRUE(engine::findAll<MercenaryController>().empty());
  for (const std::string& times : missed) EXPECT_EQ(Prefs::GetInt(times), 4);
}

// Deeper down, he may have left something at his place. It appears after the camp's first save.
TEST(Resume, findsWhatLiesInThePlaceOfASellsword) {
  SavedRun saved(3);
  saved.begin("_shop", 20);
  Prefs::SetInt(keys::waterDung, 1);
  const auto man =
      engine::spawn(engine::resources::find<engine::SceneObject>("People/Hire_Warrior"),
                    {run().Player_Mine()->object().position()});
  const auto stand = man->get<MercenaryController>();
  stand->chanceAfterMinFloor = stand->replaceChance = 1;
  const auto bags = [] {
    return std::ranges::count_if(engine::findAll<Container>(), [](const auto& thing) {
      return thing->object().templateName() == "GroundBag";
    });
  };
  const auto before = bags();
  saved.game->run(0.5);
  ASSERT_EQ(bags(), before + 1);
  saved.kill();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(bags(), before + 1);
}

TEST(Resume, countsARaidThatEndsInTheCampForThePlaceBefore) {
  using Kind = CharacterStatisticDatabase::StatisticTypesChilds;
  SavedRun saved(3);
  saved.begin("_shop", 4);
  Prefs::SetString(keys::prevLocation, "floor_crypt");
  saved.end();
  ASSERT_TRUE(saved.resume());
  run().Player_Mine()->get<PlayerController>()->AddScore(120);
  run().ReturnToTheFortress();
  run().ButtonLeave();
  EXPECT_EQ(CharacterStatisticDatabase::GetValue_Main(Kind::maxFloor_Crypt), 4);
  EXPECT_EQ(CharacterStatisticDatabase::GetValue_Main(Kind::maxScore_Crypt), 12);
}

// Heroes keep their progress from the camp, unless the game ended there.
TEST(Resume, findsTheFloorAgainAfterASideTrip) {
  for (const bool isKilledInCamp : {false, true}) {
    SCOPED_TRACE(isKilledInCamp);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    equip(run().Player_Mine());
    run().Inventory->EquipItem(engine::as<SO_ItemEquip>(make("longBow")));
    const auto control = run().Player_Mine()->get<PlayerController>();
    const auto ownSkill = control->GetSkillDefault(SkillType::SpeedAttack);
    ASSERT_NE(control->characterSkillHolder_Spd.skill, ownSkill) << "the bow brings its own";
    const std::string ownName = engine::resources::pathOf(*ownSkill);
    control->ChooseSkill(SkillType::SpeedAttack, ownSkill);
    const Lines seen = sights();
    const std::size_t monsters = run().mobsGo.size(),
                      carried = run().Player_Mine()->inventory.size();
    auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
    gate.targetSceneID = "_shop";
    gate.OnUse();
    ASSERT_TRUE(saved.arrive());
    run().Player_Mine()->AddItem(make("gladius"), {}, false, false);
    if (isKilledInCamp) {
      run().autoSaveEnabled = run().deleteKey = false;
      saved.end();
      ASSERT_TRUE(saved.resume());
      EXPECT_EQ(engine::scenes::active()->name(), "_shop");
    }
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    EXPECT_EQ(differences(seen, sights()), "");
    EXPECT_EQ(run().mobsGo.size(), monsters);
    EXPECT_EQ(run().Player_Mine()->inventory.size(), carried + (isKilledInCamp ? 0 : 1));
    EXPECT_EQ(run().Player_Mine()->PerksCounter(), 3);
    const auto& attack = run().Player_Mine()->get<PlayerController>()->characterSkillHolder_Spd;
    EXPECT_EQ(engine::resources::pathOf(*attack.skill), ownName);
    EXPECT_EQ(errors(), 0);
  }
}

TEST(Resume, stillOffersThePerksThatWereNotShownYet) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 1, 2);
  saved.game->run(1);
  run().KillThemAll();
  const auto isFull = [](const auto& hero) {
    return hero->ClearCounterProgress() >= hero->ClearCounterNextPerk();
  };
  for (int frame = 0; frame < 900 && !isFull(run().Player_Mine()); ++frame) saved.game->frame();
  ASSERT_FALSE(PassiveSkillsUI::isActive());
  for (const auto& hero : run().Player_Local()) bankExperience(*hero);  // may bring a level
  expectSameAfterResume(saved);
  for (const auto& hero : run().Player_Local()) {
    saved.game->run(2);
    ASSERT_TRUE(PassiveSkillsUI::isActive());
    EXPECT_EQ(PassiveSkillsUI::Instance->_character, hero);
    PassiveSkillsUI::Instance->DecideAtRandom();
    saved.game->run(2);
    EXPECT_EQ(hero->PerksCounter(), 1);
  }
  EXPECT_FALSE(PassiveSkillsUI::isActive());
}

// A mini-boss can also fill the bar on the way.
TEST(Resume, offersMissedPerksOnAFloorThatIsNotCleared) {
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->ClearCounterProgress(hero->ClearCounterNextPerk());
  saved.game->run(0.3);
  ASSERT_FALSE(PassiveSkillsUI::isActive());
  saved.end();
  ASSERT_TRUE(saved.resume());
  saved.game->run(2);
  EXPECT_TRUE(PassiveSkillsUI::isActive());
}

TEST(Resume, letsMonstersInTheTowerSeeAsFarAsBefore) {
  SavedRun saved(3);
  saved.prepare = [] {
    Prefs::SetInt(keys::ObsidianTowerMode, 1);
    Prefs::SetInt(keys::towerMods_ + std::string("Rush"), int(TowerMod::ModState::Active));
  };
  saved.begin("floor_catacombs", 5);
  const auto sight = [] {
    std::multiset<std::pair<float, float>> all;
    for (const auto& ai : run().mobsAI) all.emplace(ai->agrRange, ai->pursuitDistance);
    return all;
  };
  const auto before = sight();
  ASSERT_GT(before.size(), 5u);
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(sight(), before);
}

// Random things that don't belong to the floor itself must be the same after a resume.
TEST(Resume, keepsTowerSkillsAffixesAndWhatCanBeSeen) {
  SavedRun saved(3);
  saved.prepare = [] {
    Prefs::SetInt(keys::ObsidianTowerMode, 1);
    Prefs::SetInt(keys::towerMods_ + std::string("RandomSkillsEachFloor"),
                  int(TowerMod::ModState::Active));
  };
  saved.begin("floor_catacombs", 12);
  Things things;
  for (const MobUppers affix : {MobUppers::undead, MobUppers::explosion, MobUppers::big}) {
    const auto mob = things.put("Mobs/BugFire")->get<Mob>();
    mob->upper = affix;
  }
  int shelf = 2;
  const auto goods = [&] {
    Lines names;
    for (const auto& thing : things.at<Container>(shelf)->droped)
      if (const auto drop = thing->get<ItemDrop>())
        names.push_back(drop->item ? drop->item->Name : std::to_string(drop->Value));
    std::ranges::sort(names);
    return names;
  };
  do {  // some have no coins, or nothing else
    things.put("Objects/DisplayShelf");
    saved.game->run(0.1);
    ++shelf;
  } while ((goods().size() < 2 || goods()[0] != "1") && shelf < 40);
  const Lines shown = goods();
  ASSERT_LT(shelf, 40);
  const auto ogre = things.put("Mobs/OgrWarrior");
  saved.game->run(0.1);
  ogre->get<AI_DropItemFriend>()->hold(make("bread"), true);
  for (int times = 0; times < 3; ++times) {
    expectSameAfterResume(saved);
    saved.game->run(0.1);
    EXPECT_EQ(goods(), shown);
  }
}

TEST(Resume, reopensThePerkChoiceOfAClearedFloor) {
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  saved.game->run(1);
  run().KillThemAll();
  for (int frame = 0; frame < 900 && !PassiveSkillsUI::isActive(); ++frame) saved.game->frame();
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  const auto cards = PassiveSkillsUI::Instance->GetShowedPerks();
  expectSameAfterResume(saved);
  saved.game->run(2);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(PassiveSkillsUI::Instance->GetShowedPerks(), cards);
  EXPECT_EQ(engine::time::scale(), 0);
  play(saved, 300);
  EXPECT_FALSE(PassiveSkillsUI::isActive());
  EXPECT_EQ(run().Player_Mine()->PerksCounter(), 1);
  EXPECT_EQ(engine::time::scale(), 1);
}

// The gems are spent at once, so the cards must survive a crash right after it.
TEST(Resume, keepsTheCardsThatWerePaidFor) {
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  saved.game->run(1);
  run().AddCrystall(150, true, true);
  run().KillThemAll();
  for (int frame = 0; frame < 900 && !PassiveSkillsUI::isActive(); ++frame) saved.game->frame();
  saved.game->run(4);
  const int gems = Prefs::GetInt(keys::gems);
  PassiveSkillsUI::Instance->Button_RefreshSkillsList();
  saved.game->run(1);
  PassiveSkillsUI::Instance->_warningPopup->Btn_Confirm();
  saved.game->run(4);
  ASSERT_EQ(Prefs::GetInt(keys::gems), gems - 100);
  const auto cards = PassiveSkillsUI::Instance->GetShowedPerks();
  saved.kill();
  ASSERT_TRUE(saved.resume());
  saved.game->run(2);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(PassiveSkillsUI::Instance->GetShowedPerks(), cards);
}

TEST(Resume, countsTheTimeOnAFloorThatIsLeft) {
  using Statistics = CharacterStatisticDatabase;
  SavedRun saved(3);
  saved.begin("floor_catacombs");
  saved.game->run(1);
  run().timer += 25 * 60;
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypes::timeInGame), 25);
}
