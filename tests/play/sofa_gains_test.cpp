// Two players on one screen: each must get what is his, and both what is for both.
#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/storage/json.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/npc.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/notes.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/saves.h"
#include "game/heroes/perks/perk_set.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/result/unlocks.h"
#include "tests/play/runs/sofa.h"

using engine::Ref;
using engine::SceneObject;

TEST_F(Sofa, eachLeavesHisGearWithABodyOfHisOwn) {
  for (const bool givesUp : {false, true}) {
    SCOPED_TRACE(givesUp);
    goDownTogether();
    if (givesUp)
      run().FinishGame();
    else
      kill(0), kill(1);
    for (const char* key : {"DeadCharacterData_0", "DeadCharacterData_1"}) {
      DeadCharacterData body;
      ASSERT_TRUE(engine::json::load(body, Prefs::GetString(key, ""))) << key;
      EXPECT_FALSE(body.equipment.empty());
      Prefs::DeleteKey(key);
    }
    ASSERT_TRUE(goesHome());
  }
}

TEST_F(Sofa, theResultNamesAKillerWhomAFriendHasSlain) {
  goDownTogether();
  const auto rat = engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"));
  rat->get<Mob>()->lvl = 7;
  for (int blow = 0; blow < 5 && hero(0).alive; ++blow)
    hero(0).SetDamage(9999, {.source = rat->get<Controller>(), .ignoreShield = true});
  engine::destroy(rat);
  game.run(0.1);
  hero(0).Death();  // called again for ghosts when a shared run ends
  kill(1);
  game.run(0.1);
  EXPECT_EQ(DeathScreenNew::Instance->text_killerName->text(),
            "Killed by: Rat <size=28>(lv.\u00A07)</size>");
}

TEST_F(Sofa, companionsAndPotionsFromHomeAreTheFirstPlayers) {
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt("dog0", 1);
  goDownTogether();
  KeyBinding::Instance->ActivatePlayer(1, true);  // as if he had pressed the last button
  for (const int player : {0, 1}) {
    hero(player).get<PlayerController>()->LoadPets();
    EXPECT_EQ(companions(player), player == 0) << player;
  }
  EXPECT_TRUE(Prefs::HasKey("all_0_dog"));
  EXPECT_FALSE(Prefs::HasKey("all_1_dog")) << "what it has learnt went to the second one's class";

  const auto potion = engine::resources::find<SO_ItemUsable>("healthPotion");
  const int atHome = Prefs::GetInt("healthPotion");
  ASSERT_GT(atHome, 1);
  for (const int player : {1, 0}) {
    hero(player).usables.at(0) = SO_ItemUsable::Copy(potion);
    press(player, "1", "dpup");
    EXPECT_FALSE(hero(player).usables.at(0)) << player;
    EXPECT_EQ(Prefs::GetInt("healthPotion"), atHome - (player == 0)) << player;
  }
}

TEST_F(Sofa, slainMonstersRiseForTheirKillerOrTheNearestHero) {
  goDownTogether();
  hero(1).object().position(engine::findByTag("Stairs").at(0)->position());
  std::size_t risen = 0;
  for (const bool isSlain : {true, false}) {
    ++risen;
    for (const int player : {1, 0}) {
      const auto rat = engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"),
                                     {hero(player).object().position()});
      game.run(0.1);
      const auto monster = rat->get<Mob>();
      monster->necroRessurection = true;
      monster->hpDamagePerSecond_temp = 60;
      monster->SetDamage(9999, {.source = isSlain ? hero(player).ctrl : Ref<Controller>(),
                                .ignoreDefencePersent = 100});
      game.run(0.2);
      EXPECT_EQ(companions(player), risen) << player;
    }
  }
}

TEST_F(Sofa, eachPlayersDeedsAreCreditedToHim) {
  Prefs::SetInt("waterDung", 1);  // makes mercenaries appear
  goDownTogether();
  run().AddMoney(9000, false, true, false);
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    hero(player).PassiveSkills().AddParams(PerkEffectTypes::params_coinsInHP, 100);
    for (const int one : {0, 1}) hero(one).HP_cur(10);
    engine::spawn(engine::resources::find<SceneObject>("Drops/Drop_Coins"), {here});
    game.run(2);
    EXPECT_GE(hero(player).HP_cur(), 11);
    EXPECT_LT(hero(1 - player).HP_cur(), 11);
    run().PIM->CharacterStats_ShowHeal(true);
    run().HealIfCan();
    for (const int one : {0, 1}) EXPECT_EQ(hero(one).HP_cur(), hero(one).HP_max()) << one;
    run().PIM->CharacterStats_ShowHeal(false);
    hero(player).PassiveSkills().AddParams(PerkEffectTypes::params_coinsInHP, -100);

    hero(player).PassiveSkills().AddParams(PerkEffectTypes::params_coinsModPercent, 100);
    const int purse = run().curMoney + run().moneyMod;
    run().AddMoney(10, true, false, false);
    EXPECT_EQ(run().curMoney + run().moneyMod, purse + 20);
    hero(player).PassiveSkills().AddParams(PerkEffectTypes::params_coinsModPercent, -100);

    const auto sellsword =
        engine::spawn(engine::resources::find<SceneObject>("People/Hire_Warrior"), {here});
    sellsword->get<MercenaryController>()->chanceBeforeMinFloor = 1;
    game.run(0.5);
    press(player, "E", "a");
    ASSERT_EQ(run().screenState, GameManager::ScreenStates::OTHER);
    run().HiringBuy();
    EXPECT_EQ(companions(player), 1u);

    const auto smith =
        engine::spawn(engine::resources::find<SceneObject>("People/NPC_Blacksmith"), {farOff});
    const auto carried = [&] {
      return hero(player).inventory.size() + hero(player).equiped.size();
    };
    const auto before = carried();
    KeyBinding::Instance->lastActivePlayer(player);  // as his answer would do
    smith->get<NPC>()->Event_GiveItem();
    EXPECT_EQ(carried(), before + 1);
    game.run(0.5);
    PopupEventsManager::Instance()->ClosePopup();
    engine::destroy(smith);
    game.run(0.5);

    const auto sword = engine::resources::find<SO_Item>("winSword");
    const int price = sword->PriceSell();
    hero(player).PassiveSkills().AddParams(PerkEffectTypes::items_sellPricePercentMod, 100);
    for (const int trader : {0, 1}) {
      run().ShowInventory(trader);
      EXPECT_EQ(sword->PriceSell(), trader == player ? 2 * price : price) << trader;
      EXPECT_GE(sword->PriceTradeBuyback(), 2 * price) << "one sells, the other buys it back";
      run().ShowInventory(trader);
    }
    hero(player).PassiveSkills().AddParams(PerkEffectTypes::items_sellPricePercentMod, -100);

    const auto statue =
        engine::spawn(engine::resources::find<SceneObject>("Usables/SacrificeStatue"),
                      {here + engine::Vec3{0, 0.9f, 0}})
            ->get<UO_SacrificeCompanion>();
    game.run(0.3);
    const int points[] = {hero(0).lvl, hero(1).lvl};
    const auto victim = hero(player).ctrl->GetRealPets().at(0);
    statue->Activate(victim);
    victim->alive = false;
    game.run(2);
    EXPECT_GT(hero(player).lvl, points[player]);
    EXPECT_EQ(hero(1 - player).lvl, points[1 - player]);
    engine::destroy(Ref(&statue->object()));
  }
}

TEST_F(Sofa, messagesAboutOneHeroReachHimAndNotTheFirst) {
  goDownTogether();
  Prefs::SetInt("autoTarget", 1);
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    const auto spawnRat = [&](float away) {
      return engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"),
                           {here + engine::Vec3{away, 0, 0}})
          ->get<Mob>();
    };
    const auto first = spawnRat(1.2f), next = spawnRat(-0.7f);
    game.run(0.1);
    hero(player).ctrl->playerTarget = first;
    first->SetDamage(9999, {.source = hero(player).ctrl, .ignoreDefencePersent = 100});
    EXPECT_EQ(hero(player).ctrl->playerTarget, next) << "he aims at nobody";

    next->object().tag = "ItemsColllect";  // as companions with this skill do
    next->get<AIController>()->followTarget = &hero(player).object();
    hero(player).coinsPrice = 1000;
    const int purse = run().curMoney + run().moneyMod;
    const auto coins =
        engine::spawn(engine::resources::find<SceneObject>("Drops/Drop_Coins"), {here});
    coins->get<ItemDrop>()->OnPickupEnter(*next->get<engine::Collider>());
    EXPECT_GE(run().curMoney + run().moneyMod, purse + 1000);
    hero(player).coinsPrice = 0;
    engine::destroy(Ref(&next->object()));

    hero(player).get<PlayerController>()->clearedFloors = 40 + player;
    press(player, "Escape", "start");
    EXPECT_NE(run().locationCleared->text().find(std::to_string(40 + player)), std::string::npos);
    press(player, "Escape", "start");

    hero(player).lvl = 70 + player;
    run().SavePrefs();
    EXPECT_EQ(Prefs::GetInt(keys::curPoints + std::to_string(int(hero(player).charClass))),
              70 + player);
  }
}

TEST_F(Sofa, findsInSidePlacesAreKeptForBoth) {
  goDownTogether();
  auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
  gate.targetSceneID = "subLocMini_altarLair";
  gate.OnUse();
  ASSERT_TRUE(arrives("subLocMini_altarLair"));
  const auto kept = [] { return Prefs::GetString(keys::dungData_invData, ""); };
  game.run(3);
  for (const int player : {1, 0}) {
    const std::string before = kept();
    hero(player).AddItem(engine::resources::find<SO_Item>("winSword"), {}, false, false);
    game.run(3);
    EXPECT_GT(kept().size(), before.size()) << player;
  }
}

TEST_F(Sofa, theResultTellsWhatTheSecondHasFound) {
  goDownTogether();
  hero(1).AddUnlockProgress(UnlocksTypes::ItemRecipe, "Items/Weapons/mace");
  kill(1);
  kill(0);
  const auto shown = [] { return DeathScreenNew::Instance->UnlockProgress->object().isActive(); };
  for (int i = 0; i < 60 && !shown(); ++i) {
    fake::key("Space", i % 2 == 0);
    game.run(0.25);
  }
  EXPECT_TRUE(shown());
  game.run(1.5);
  padPress("a");
  game.run(1);
  EXPECT_FALSE(shown()) << "he has read it, too";
}

TEST_F(Sofa, aQuestOfTheDayAndABookTeachBoth) {
  Prefs::SetString("radiantToday", "1~animal");
  Prefs::SetInt("1~animal", 1);
  Prefs::SetInt("1~animal_reward", 10);
  goDownTogether();
  const auto book = engine::spawn(engine::resources::find<SceneObject>("Drops/_DropItemNote"),
                                  {hero(1).object().position()})
                        ->getInChildren<UO_Note>();
  book->note = engine::resources::find<Note>("Notes/MasonsDiary");
  book->target(&hero(1));
  for (const bool reads : {false, true}) {
    for (const int player : {0, 1}) hero(player).xp_cur = 0;
    reads ? book->OnUse()
          : QuestManager::Instance->SendCondition(QuestTypes::KILLING_MONSTERS_CLASS, "animal", 0);
    if (reads) NotesManager::Instance->notesUI->Hide();
    game.run(1);
    EXPECT_GT(hero(0).xp_cur, 0) << reads;
    EXPECT_FLOAT_EQ(hero(1).xp_cur, hero(0).xp_cur) << reads;
  }
}

TEST_F(Sofa, bothAreShownTheWayToTheStairs) {
  game.draws = true;  // each player has his own view
  goDownTogether();
  const engine::Vec3 here = hero(0).object().position(),
                     stairs = engine::findByTag("Stairs").at(0)->position();
  for (const bool bySlayingABoss : {false, true}) {
    SCOPED_TRACE(bySlayingABoss);
    const auto arrows = [] { return engine::findAll<UIArrowToTarget>(); };
    for (const auto& old : arrows()) engine::destroy(Ref(&old->object()));
    if (bySlayingABoss) {
      const auto boss = engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"), {here});
      game.run(0.1);
      boss->get<Mob>()->mobPriority = MobPriority::boss;
      for (const int one : {0, 1}) hero(one).ClearCounterProgress(-9);  // no perk pauses the game
      run().CheckFloorIsCleared(boss->get<Mob>());
      engine::destroy(boss);
    } else {
      run().CreateDirArrow();
    }
    for (const int player : {1, 0}) {
      hero(player).object().position(here);
      hero(1 - player).object().position(stairs);
      game.run(2);
      EXPECT_EQ(arrows().size(), 2u);
      for (const auto& arrow : arrows()) {
        EXPECT_EQ(arrow->object().position(), hero(arrow->player).object().position());
        EXPECT_EQ(arrow->image->isActive(), arrow->player == player) << "he sees them";
      }
    }
  }
}

TEST_F(Sofa, oneOldMapLiftsTheFogForBoth) {
  Prefs::SetInt("bld_map", 2);
  goDownTogether();
  const auto isFoggy = [] { return MinimapFowController::Instance->_minimapFowLayer->isActive(); };
  for (const int player : {1, 0}) {
    for (const int one : {0, 1}) {
      hero(one).Art1 = engine::clone(engine::resources::find<SO_ItemTrash>("oldMap"));
      hero(one).EquipArtifact(hero(one).Art1);
    }
    EXPECT_FALSE(isFoggy());
    hero(player).UnequipArtifact(hero(player).Art1);
    EXPECT_FALSE(isFoggy()) << player;
    hero(1 - player).UnequipArtifact(hero(1 - player).Art1);
    EXPECT_TRUE(isFoggy());
  }
}
