// Runs that continue after the game was closed, and runs that are paused at home.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/npc.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/places/camp_place.h"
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
#include "game/flow/fading.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/result/death_screen.h"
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

void unpackStore(const char* file, const std::string& folder) {
  engine::store::open(folder);
  storeValuesOf(file);
  engine::store::close();
}

}  // namespace

TEST(ResumedRaid, followsSaveAndExitButNotDeath) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3);
  run().AddMoney(77, false, false, false);
  run().Player_Mine()->alive = false;  // a ghost whom his friend could have revived
  run().Player_Mine()->SetGhostState();
  saved.game->run(1);  // until the curtain is open
  run().ShowPauseMenu(true);
  run().ButtonSaveAndExit();
  int frames = 0;
  while (frames < 100 && saved.game->frame()) ++frames;
  ASSERT_LT(frames, 100) << "the program ends";
  saved.game.reset();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().curMoney, 77);
  EXPECT_EQ(run().curDungLvl, 3);
  EXPECT_EQ(run().Player_Mine()->Weapon->Name, "rustySword");
  EXPECT_TRUE(run().Player_Mine()->alive && run().Player_Mine()->HP > 1);

  saved.game->run(0.5);
  run().Player_Mine()->Death();
  saved.game->run(0.2);
  saved.game.reset();
  EXPECT_FALSE(saved.resume()) << "his gear lies with his body";
}

TEST(ResumedRaid, goesOnWithTheFriendOfAGhost) {
  SavedRun saved(4);
  saved.begin("floor_catacombs", 3, 2);
  run().Player_Mine(0)->alive = false;
  run().Player_Mine(0)->SetGhostState();
  run().Player_Mine(1)->AddXP(20, true, {}, true);  // still being added to his bar
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().curDungLvl, 3);
  ASSERT_EQ(run().Player_Local().size(), 2u);
  EXPECT_TRUE(run().Player_Mine(1)->alive);
  EXPECT_EQ(run().Player_Mine(1)->xp_cur, 20);

  const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"));
  run().Player_Mine(1)->DamageSource = rat->get<Controller>();
  run().Player_Mine(1)->OnDie();
  saved.game->run(0.1);
  EXPECT_TRUE(DeathScreenNew::Instance->text_killerName->text().starts_with("Killed by: Rat"));
}

TEST(ResumedRaid, revivesAHeroWhoCameHomeAsAGhost) {
  SavedRun saved(4);
  saved.prepare = [] {
    Dung ghost;
    ghost.hp_cur = -1;
    for (const char* hero : {"0", "1"})
      Prefs::SetString(keys::NeedLoading_ReturnToTheFortress_ + std::string(hero),
                       engine::json::save(ghost));
  };
  saved.begin("floor_catacombs", 1, 2);
  for (const int player : {0, 1}) EXPECT_TRUE(run().Player_Mine(player)->alive) << player;
}

TEST(ResumedRaid, sendsTheSecondHeroHomeWhileHisGamepadIsOff) {
  SavedRun saved(4);
  saved.begin("floor_catacombs", 3, 2);
  run().Player_Mine(0)->inventory = {make("silver")};
  equip(run().Player_Mine(1));
  run().Player_Mine(1)->inventory = {make("ruby"), make("ruby"), make("ruby"), make("mace")};
  saved.end();
  saved.isPadOff = true;
  ASSERT_TRUE(saved.resume());
  const auto carried = [](const char* thing) {
    EXPECT_EQ(run().Player_Local().size(), 1u);
    return std::ranges::count(run().Player_Mine()->inventory, thing,
                              [](const auto& one) { return one->Name; });
  };
  EXPECT_EQ(carried("silver"), 1);
  EXPECT_EQ(carried("ruby"), 0);
  saved.game->run(1);
  run().ReturnToTheFortress();
  run().ButtonLeave();
  saved.game->run(3);

  Prefs::SetInt(keys::curChar, 1);  // now plays alone, and first sells one of his items
  engine::scenes::load("characters");
  saved.game->run(1.5);
  const int money = Prefs::GetInt(keys::money);
  const auto shop = ItemsShopManager::Instance;
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop->SlotBut(0);
  shop->WarningComplete();
  EXPECT_GT(Prefs::GetInt(keys::money), money);
  Fading::LoadScene("floor_catacombs", false, true, false);
  ASSERT_TRUE(saved.arrive());
  EXPECT_EQ(carried("ruby"), 2);
  EXPECT_EQ(carried("mace"), 1);
  EXPECT_EQ(run().Player_Mine()->Head->Name, "barbute");
  EXPECT_EQ(run().Player_Mine()->PerksCounter(), 3);
}

TEST(ResumedRaid, bringsBackTheCardsOfTheSecondHeroToHim) {
  SavedRun saved(4);
  saved.begin("floor_catacombs", 3, 2);
  run().ShowGetSkillsScreen(run().Player_Mine(1));
  const auto cards = PassiveSkillsUI::Instance->GetShowedPerks();
  ASSERT_FALSE(cards.empty());
  saved.end();
  ASSERT_TRUE(saved.resume());
  saved.game->run(4);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(PassiveSkillsUI::Instance->GetShowedPerks(), cards);
  PassiveSkillsUI::Instance->DecideAtRandom();
  saved.game->run(4);
  EXPECT_EQ(run().Player_Mine(0)->PerksCounter(), 0);
  EXPECT_EQ(run().Player_Mine(1)->PerksCounter(), 1);
  for (const int player : {0, 1}) EXPECT_TRUE(KeyBinding::GetPlayer(player)->playing);
}

// This store was written in December 2026. The warrior has come home from the sixth floor, and the
// archer's player has saved the second floor and left.
TEST(ResumedRaid, goesOnWithAStoreOfAnEarlierVersion) {
  SavedRun saved(5);
  unpackStore("src/tests/play/runs/store_2026.json", saved.folder);
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().Player_Mine()->charClass, CharacterClasses::ARCHER);
  EXPECT_EQ(run().curDungLvl, 2);
  EXPECT_FALSE(run().mobsGo.empty());
  saved.game->run(1);
  run().ReturnToTheFortress();
  run().ButtonLeave();
  saved.game->run(3);

  Prefs::SetInt(keys::curChar, 0);
  engine::scenes::load("world");
  saved.game->run(0.5);
  WorldManager::Instance->ButContinue();
  ASSERT_TRUE(saved.arrive());
  const auto warrior = run().Player_Mine();
  EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
  EXPECT_EQ(run().curDungLvl, 6);
  EXPECT_EQ(warrior->get<PlayerController>()->clearedFloors, 5);
  EXPECT_EQ(Prefs::GetInt(keys::towerScoreOnStart), 123);
  EXPECT_EQ(warrior->Head->Name, "barbute");
  EXPECT_EQ(warrior->PerksCounter(), 3);
  EXPECT_EQ(errors(), 0);
}

// A boss's place is never saved, so the run that continued there is still paused at home.
TEST(ResumedRaid, keepsARaidAtHomeUntilItsRunIsSaved) {
  SavedRun saved(4);
  saved.prepare = [] {
    Prefs::SetString(keys::NeedLoading_ReturnToTheFortress_ + std::string("0"),
                     R"({"hp_cur":30,"killedMobs":77})");
    Prefs::SetInt(placeKey(keys::CurDeepChar_, 0, 2), 9);
    Prefs::SetInt(keys::CurLocation_ + std::string("0"), 2);
  };
  const auto waits = [] {
    const std::string raid = keys::NeedLoading_ReturnToTheFortress_ + std::string("0");
    return !Prefs::GetString(raid, "").empty() &&
           Prefs::GetInt(placeKey(keys::CurDeepChar_, 0, 2)) == 9;
  };
  saved.begin("floor_catacombsBoss");
  saved.game->run(1);
  EXPECT_EQ(run().Player_Mine()->killedMobs_normal, 77);
  EXPECT_TRUE(waits());

  ++run().Player_Mine()->killedMobs_normal;
  Fading::LoadScene("floor_prison", false, true, false);
  ASSERT_TRUE(saved.arrive());
  saved.game->run(1);
  EXPECT_EQ(run().Player_Mine()->killedMobs_normal, 78) << "he is not taken back twice";
  EXPECT_FALSE(waits());
  EXPECT_EQ(Prefs::GetInt(placeKey(keys::CurDeepChar_, 0, 2)), -1);
}

// Until the first floor is complete, there is nothing to resume, and nothing was taken from home.
TEST(ResumedRaid, offersTheNextRaidAfterALostOneOnceItsFloorIsThere) {
  SavedRun saved(3);
  const auto loseAndSetOutAgain = [&] {
    saved.game->run(0.5);
    run().Player_Mine()->Death();
    saved.game->run(0.2);
    run().ButtonLeave();
    saved.game->run(3);
    Prefs::SetInt("rustySword", 150);
    engine::scenes::load("world");
    saved.game->run(0.5);
    WorldManager::Instance->ButContinue();
  };
  saved.begin("floor_catacombs", 2);
  saved.end();
  ASSERT_TRUE(saved.resume());
  loseAndSetOutAgain();
  ASSERT_TRUE(saved.arrive());
  saved.game->run(0.1);
  saved.kill();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(Prefs::GetInt("rustySword"), 149);

  loseAndSetOutAgain();
  for (int frame = 0; frame < 600 && Prefs::GetInt("rustySword") == 150; ++frame)
    saved.game->frame();
  ASSERT_EQ(Prefs::GetInt("rustySword"), 149);
  saved.end();
  EXPECT_FALSE(saved.resume());
  EXPECT_EQ(Prefs::GetInt("rustySword"), 150);
}

TEST(ResumedRaid, tellsOfADamagedSaveAndGoesOnFromTheCamp) {
  for (const char* key : {keys::dungData_objData, keys::dungData_mobsData, keys::dungData_data}) {
    SCOPED_TRACE(key);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    equip(run().Player_Mine());
    run().AddMoney(77, false, false, false);
    ASSERT_TRUE(run().AutoSave(false));
    EXPECT_EQ(Prefs::GetInt(keys::money), 77) << "a kill would lose coins that have left the floor";
    run().autoSaveEnabled = false;
    const std::string damaged = Prefs::GetString(key, "").substr(0, 500);
    Prefs::SetString(key, damaged);
    saved.end();
    ASSERT_TRUE(saved.resume());
    saved.game->run(0.5);
    EXPECT_EQ(engine::scenes::active()->name(), "_shop");
    EXPECT_TRUE(PopupEventsManager::Instance()->IsActive());
    EXPECT_EQ(run().curMoney, 77);
    EXPECT_EQ(Prefs::GetString(key, ""), damaged);
    if (key == std::string(keys::dungData_data)) continue;  // this one contained the hero

    PopupEventsManager::Instance()->ClosePopup();
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(run().Player_Mine()->Head->Name, "barbute");
  }
}

TEST(ResumedRaid, takesBackAHeroWhoHadReturnedToTheFortress) {
  SavedRun saved(3);
  saved.begin("_shop", 4);
  equip(run().Player_Mine());
  run().Player_Mine()->HP_cur(5);
  const float health = run().Player_Mine()->HP_max();
  run().ReturnToTheFortress();
  saved.game.reset();
  saved.begin("floor_catacombs", 4);
  const auto hero = run().Player_Mine();
  EXPECT_EQ(hero->Head->Quality, Qualities::EPIC4);
  EXPECT_EQ(hero->PerksCounter(), 3);
  EXPECT_EQ(hero->HP_cur(), health);
  EXPECT_FALSE(hero->HasItem("mace")) << "the bag was sold";
  EXPECT_EQ(errors(), 0);
}
