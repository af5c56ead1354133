// Two players on one screen: everything on a floor must work for both, whoever comes to it.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/perks/perk_set.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/bosses/paladin_hammer.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/character_stats_ui.h"
#include "tests/play/runs/saved_run.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using Prefs = FileBasedPrefs;

class SofaFloors : public testing::Test {
 protected:
  SavedRun saved{4};

  ~SofaFloors() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static GameManager& run() { return *GameManager::Instance; }
  static Character& hero(int player) { return *run().Player_Mine(player); }
  static Vec2 placeOf(int player) { return hero(player).object().position(); }
  static Ref<SceneObject> put(const char* path, Vec3 at) {
    return engine::spawn(engine::resources::find<SceneObject>(path), {at});
  }
  static void removeMonsters() {
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) engine::destroy(Ref(&monster->object()));
  }
  void begin(const char* scene) {
    saved.begin(scene, 3, 2);
    ASSERT_EQ(run().playerList.size(), 2u);
    for (const int player : {0, 1}) hero(player).Immortal = true;
  }
  void kill(int player) {
    hero(player).Immortal = false;
    for (int blow = 0; blow < 5 && hero(player).alive; ++blow) {
      hero(player).SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
      saved.game->run(0.1);
    }
    ASSERT_FALSE(hero(player).alive);
  }
};

TEST_F(SofaFloors, theGiftsOfEitherPlayerCount) {
  begin("floor_catacombs");
  Prefs::SetInt("waterDung", 1);      // makes mercenaries appear
  Prefs::SetInt("prisonEndless", 1);  // and ambushes
  removeMonsters();
  using Perk = PerkEffectTypes;
  const Vec3 farOff = engine::findByTag("Stairs").at(0)->position();
  const auto perk = [](Perk kind, int value) {
    return [=](Character& hero, int sign) { hero.PassiveSkills().AddParams(kind, sign * value); };
  };
  const auto priceOfSellsword = [&] {
    const auto sellsword = put("People/Hire_Warrior", farOff);
    sellsword->get<MercenaryController>()->chanceBeforeMinFloor = 1;
    saved.game->run(0.5);
    const int price = sellsword->get<Mob>()->mobPrice;
    engine::destroy(sellsword);
    return float(price);
  };
  const auto coinsOfRats = [&] {
    int coins = 0;
    for (int i = 0; i < 20; ++i) {
      const auto rat = put("Mobs/Rat", farOff);
      rat->get<Mob>()->_coinsDrop = 0;
      rat->get<Mob>()->mobPrice = 200;
      rat->get<Mob>()->GenerateLoot();
      coins += rat->get<Mob>()->_coinsDrop;
      engine::destroy(rat);
    }
    return float(coins > 0);
  };
  const auto areBetterSwords = [] {
    int better = 0;
    for (int i = 0; i < 20; ++i) {
      const auto sword = SO_ItemEquip::Copy(engine::resources::find<SO_ItemEquip>("gladius"));
      sword->initialized = false;
      sword->RandomQuality();
      better += isBetterQuality(sword->Quality);
    }
    return float(better == 20);
  };
  const auto fetchedCoins = [&] {
    const int purse = run().curMoney + run().moneyMod;
    const auto coins = put("Drops/Drop_Coins", farOff);
    saved.game->run(2);
    if (coins) engine::destroy(coins);
    return float(run().curMoney + run().moneyMod > purse);
  };
  const struct {
    const char* name;
    std::function<void(Character&, int sign)> give;
    std::function<float()> outcome;
  } gifts[] = {
      {"treasuries", perk(Perk::special_location_treasureChance, 50), Fading::TreasuryChance},
      {"ambushes", perk(Perk::special_location_ambushChanceReduce, 50), Fading::AmbushChance},
      {"camps", perk(Perk::special_location_campChance, 50),
       [] { return Fading::TraderChance(0); }},
      {"mercenaries", perk(Perk::comp_mersenary_priceModReduce, 50), priceOfSellsword},
      {"coins", perk(Perk::params_coinsGetOnDrop, 100), fetchedCoins},
      {"clover, and the friend's light bag",
       [](Character& hero, int sign) {
         hero.art_itemDropChanceMod += float(sign) * 31.95f;  // not quite enough for one hero alone
         const auto thing = engine::resources::find<SO_ItemEquip>("gladius");
         hero.inventory.assign(sign > 0 ? 16 : 0, thing);
       },
       coinsOfRats},
      {"ring", [](Character& hero, int sign) { hero.ringEff_qualityChance += sign * 99999; },
       areBetterSwords}};
  for (const auto& gift : gifts) {
    SCOPED_TRACE(gift.name);
    const float without = gift.outcome();
    float with[2];
    for (const int player : {1, 0}) {
      gift.give(hero(player), 1);
      with[player] = gift.outcome();
      gift.give(hero(player), -1);
    }
    EXPECT_NE(with[0], without);
    EXPECT_EQ(with[1], with[0]);
  }

  for (const int player : {0, 1}) {  // the penalty must only count if both have it
    hero(player).PassiveSkills().AddParams(Perk::penalties_spheresToCoin, -100);
    const auto sphere = put("Drops/Drop_EatST", farOff)->get<ItemDrop>();
    sphere->Init(0);
    saved.game->run(0.1);
    EXPECT_EQ(sphere->effect == DropEffect::ADD_GOLD, player == 1);
    EXPECT_EQ(sphere->get<SavingObject>()->path,  // what it will be after a resume
              player == 1 ? "Drops/Drop_Coins" : "Drops/Drop_EatST");
  }
}

TEST_F(SofaFloors, nestsWakeForEitherHero) {
  begin("floor_catacombs");
  run().autoClearFloor = false;
  const Vec3 here = hero(0).object().position(),
             farOff = engine::findByTag("Stairs").at(0)->position();
  removeMonsters();  // with so many, no more would appear
  saved.game->run(0.1);
  run().NormalizeMobsList();
  put("Mobs/Rat", farOff);
  const auto hole = put("Objects/WallHoleSpawner", here)->get<Spawner>();
  const auto stairs = put("Objects/Stairs", here)->get<SpawnerByLocation>();
  saved.game->run(0.1);
  stairs->setEnabled(true);
  hole->maxCreatures_OneTime = stairs->maxCreatures_OneTime = 0;
  hole->maxCreatures_All = stairs->maxCreatures_All = 0;
  hole->spawnChance = hole->timer = 1;
  stairs->incrementNextTimer = stairs->chanceToGenerateFromOtherLocation = 0;
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    stairs->spawnChance = stairs->timer = 1;
    stairs->next = 0;
    const int before[] = {hole->spawnedCount, stairs->spawnedCount};
    saved.game->run(4);
    EXPECT_GT(hole->spawnedCount, before[0]);
    EXPECT_GT(stairs->spawnedCount, before[1]);
  }

  const auto heroes = std::exchange(run().playerList, {nullptr});  // a hero who has just left
  hole->physicsStep();
  run().playerList = heroes;
}

TEST_F(SofaFloors, bothAreHeldByABossWhoThenFightsTheSurvivor) {
  begin("floor_prisonBoss");
  const auto ghost = engine::findFirst<BossAI>();
  const auto isHeld = [](int player) { return hero(player).ctrl->staing == 0; };
  for (int i = 0; i < 60 && !isHeld(0); ++i) saved.game->run(0.1);
  for (const int player : {0, 1}) EXPECT_TRUE(isHeld(player)) << player;
  saved.game->run(5);
  for (const int player : {0, 1}) EXPECT_FALSE(isHeld(player)) << player;

  kill(0);
  hero(1).object().position({500, 0, 0});  // too far away for the boss to see him
  saved.game->frame();
  ghost->_target = nullptr;
  ghost->CheckOtherTargets();
  EXPECT_EQ(ghost->_target, &hero(1).object());
  run().HealAll();
  EXPECT_LE(hero(0).HP, 0) << "his friend has yet to raise him";
}

TEST_F(SofaFloors, bothFaceThePaladinWhoThrowsHisHammerAtHisTarget) {
  begin("floor_waterDungBoss");
  const auto paladin = engine::findFirst<BossAI_Paladin>();
  SceneObject& hammer = paladin->HummerGo->object();
  for (const int player : {1, 0}) {
    paladin->_target = &hero(player).object();
    hammer.setActive(true);
    EXPECT_EQ(paladin->HummerGo->targetTransform, &hero(player).object());
    hammer.setActive(false);
  }
  paladin->InitBoss();
  for (const int player : {0, 1}) EXPECT_EQ(hero(player).ctrl->playerTarget, paladin->mob);
}

TEST_F(SofaFloors, summonedMonstersLetGoOfAGhost) {
  begin("floor_catacombs");
  removeMonsters();
  const auto hunter = put("Mobs/HobGoblinHunter", placeOf(0) + Vec2{0, 1})->get<AIController>();
  hunter->_enableAI = false;
  hunter->Necr_SpawnPet();
  saved.game->run(2);
  ASSERT_FALSE(hunter->spawnList.empty());
  const auto called = hunter->spawnList[0]->get<AIController>();
  called->object().position(placeOf(0) + Vec2{7, 0});
  called->_target = &hero(0).object();
  EXPECT_TRUE(run().InBattle(&hero(0)));
  kill(0);
  EXPECT_NE(called->_target, &hero(0).object());
}

TEST_F(SofaFloors, theRobbedLairClosesBehindBoth) {
  begin("subLocMini_altarLair");
  saved.game->run(1);
  const Vec2 entrance = placeOf(0);
  const auto altar = engine::findFirst<UO_Altar>();
  const auto chest = engine::findByName("chest1");
  hero(1).object().position(chest->position() - Vec3{0, 0.8f, 0});
  altar->UO->OnUse();
  saved.game->run(0.1);
  kill(0);  // his friend must reach the ghost
  chest->get<Container>()->SetDamage(999, false, false, &hero(1).object());
  saved.game->run(0.2);
  EXPECT_FALSE(engine::findFirst<UO_Door>()->opened);
  for (const int player : {0, 1})
    EXPECT_LT(distance(placeOf(player), Vec2(altar->object().position())), 3) << player;
  EXPECT_GT(distance(entrance, placeOf(0)), 3);
  EXPECT_EQ(engine::findFirst<UO_Component_CursedAltar>()->tempPlayerCharacter, &hero(1));
}

TEST_F(SofaFloors, aCursedAltarRewardsBoth) {
  begin("floor_catacombs");
  removeMonsters();
  saved.game->run(0.5);
  const float before[] = {hero(0).xp_cur, hero(1).xp_cur};
  engine::createObject("curse")->add<UO_Component_CursedAltar>().OnUse(&hero(1));
  saved.game->run(3);
  for (const int player : {0, 1}) EXPECT_GT(hero(player).xp_cur, before[player]) << player;
}

// One player heals himself, then the run is saved and resumed.
TEST_F(SofaFloors, aClearedFloorCountsForBothAndHelpsEachOnce) {
  begin("floor_catacombs");
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    removeMonsters();
    saved.game->run(0.5);
    run().FloorCleared();
    const auto offers = [&](int one) -> Offers& { return run().PIM->offers.at(std::size_t(one)); };
    offers(player).heal();
    EXPECT_TRUE(offers(player).mayHeal) << "he is well";
    hero(player).HP_cur(10);
    offers(player).heal();
    offers(player).openPortal();
    saved.end();
    ASSERT_TRUE(saved.resume());
    saved.game->run(0.5);
    for (const int one : {0, 1}) {
      EXPECT_EQ(offers(one).mayHeal, one != player) << one;
      EXPECT_EQ(offers(one).mayOpenPortal, one != player) << one;
      EXPECT_EQ(hero(one).get<PlayerController>()->clearedFloors, player == 1 ? 1 : 2) << one;
    }
  }
}

TEST_F(SofaFloors, theStairsWaitForTheSecondOnesPerk) {
  begin("floor_catacombs");
  for (const bool bothChoose : {false, true}) {
    SCOPED_TRACE(bothChoose);
    removeMonsters();
    saved.game->run(0.5);
    const int before = hero(1).PerksCounter();
    hero(0).ClearCounterProgress(bothChoose ? hero(0).ClearCounterNextPerk() - 1 : 0);
    hero(1).ClearCounterProgress(hero(1).ClearCounterNextPerk() - 1);
    run().FloorCleared();
    saved.game->run(0.2);
    const Ref<GameManager> floor = &run();
    engine::findFirst<UO_Stairs>()->OnUse();
    for (const int player : {0, 1})  // their places may be inside a wall of the next floor
      EXPECT_EQ(hero(player).get<PlayerController>()->lastStablePosition, Vec2{}) << player;
    for (int frame = 0; frame < 1800 && floor; ++frame) {
      if (PassiveSkillsUI::isActive()) PassiveSkillsUI::Instance->DecideAtRandom();
      saved.game->frame();
    }
    EXPECT_FALSE(floor);
    saved.arrive();
    EXPECT_EQ(hero(1).PerksCounter(), before + 1);
  }
}

TEST_F(SofaFloors, theMysticHearsOfTheSecondHeroToo) {
  begin("floor_catacombs");
  for (int tries = 0; tries < 40 && hero(1).PassiveSkills().perkSlots() < 6; ++tries)
    hero(1).AddPassiveSkill(hero(1).GetRandomPerks(1).at(0));
  Fading::LoadScene("_shop", false, true, false);
  ASSERT_TRUE(saved.arrive());
  saved.game->run(0.5);
  EXPECT_TRUE(engine::findFirst<LocationManager_Camp>()->NPC_mystic->isActive());
}
