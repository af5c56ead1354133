// Two players on one screen: both keep what is theirs, also when the second one's gamepad goes off.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/npc.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/kept_raid.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/saves.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/perks/perk_set.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/monsters/mob.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/result/unlocks.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/runs/whole_run.h"

using engine::Ref;
using engine::SceneObject;

class Sofa : public RunEnd {
 protected:
  Character& hero(int player) { return *run().Player_Mine(player); }
  std::size_t companions(int player) { return hero(player).ctrl->Pets.size(); }
  void switchOff() { fake::disconnectPad(std::exchange(pad, -1)); }
  // The second player steers there and presses A.
  void padUse(const Ref<SceneObject>& goal) {
    ASSERT_TRUE(goal);
    for (std::string button; button != "a"; padPress(button.c_str())) {
      const char* way = Visitor::wayTo(goal);
      ASSERT_TRUE(way) << "none leads to " << goal->name << " from " << Visitor::selected();
      button = way;
    }
  }
};

TEST_F(Sofa, noScreenWaitsForAPlayerWhoseGamepadIsGone) {
  goDownTogether();
  run().ReturnToTheFortress();
  ASSERT_TRUE(goesHome());
  beginRaid({.second = CharacterClasses::ARCHER});
  switchOff();  // while the curtain falls
  goDown();
  EXPECT_EQ(heroes(), 1);
  EXPECT_FALSE(KeyBinding::isSplitScreen());
  EXPECT_TRUE(hero(0).Weapon);
  kill(0);
  ASSERT_TRUE(goesHome());
  EXPECT_FALSE(KeptRaid::of(0).isWaiting());
  EXPECT_TRUE(KeptRaid::of(1).isWaiting()) << "his raid is not lost with the other's";

  goDownTogether();
  run().ShowInventory(1);
  switchOff();
  game.run(0.5);
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::PAUSE) << "says that he is missing";
  EXPECT_FALSE(run().InventoryGO->isActive()) << "the other one can use up what is in it";
  press("Escape");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  run().ShowGetSkillsScreen(&hero(1));
  game.run(4);
  press("Return");
  EXPECT_EQ(hero(1).PerksCounter(), 1);
  game.run(4);
  kill(1);
  kill(0);
  ASSERT_TRUE(goesHome());
  goDown();
  EXPECT_EQ(heroes(), 1);
}

TEST_F(Sofa, aGamepadThatSleepsForAWhileCostsNobodyTheRaid) {
  pad = fake::connectPad();
  game.run(0.1);
  KeyBinding::Instance->TrySetGamepadAsSecondPlayer();
  KeyBinding::Instance->AddPlayer();
  engine::scenes::load("world");
  ASSERT_TRUE(arrives("world"));
  switchOff();
  game.run(0.2);
  EXPECT_FALSE(KeyBinding::isSplitScreen());
  pad = fake::connectPad();
  game.run(0.2);
  click("Btn_Start");
  goDown();
  ASSERT_EQ(heroes(), 2);

  ASSERT_TRUE(run().AutoSave(false));
  switchOff();
  engine::scenes::load("mainMenu");
  game.run(4);
  const auto question = engine::findFirst<MainMenuManager>()->LoadDungWarn;
  const auto names = [&] {
    return question->getInChildren<engine::Label>()->text().find("P2 – Gamepad") !=
           std::string::npos;
  };
  ASSERT_TRUE(question->isActive());
  EXPECT_TRUE(names()) << "he goes home if they go on without him";
  pad = fake::connectPad();
  game.run(0.2);
  EXPECT_FALSE(names());
}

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

TEST_F(Sofa, companionsAndPotionsFromHomeAreTheFirstPlayers) {
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt("dog0", 1);
  goDownTogether();
  KeyBinding::Instance->ActivatePlayer(1, true);  // he has pressed something last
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
    player == 1 ? padPress("dpup") : press("1");
    EXPECT_FALSE(hero(player).usables.at(0)) << player;
    EXPECT_EQ(Prefs::GetInt("healthPotion"), atHome - (player == 0)) << player;
  }
}

TEST_F(Sofa, theSlainRiseForWhoeverSlewThemOrStandsNearest) {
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

TEST_F(Sofa, whatEachPlayerDoesIsCreditedToHim) {
  Prefs::SetInt("waterDung", 1);  // from then on there are mercenaries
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
    player == 1 ? padPress("a") : press("E");
    ASSERT_EQ(run().screenState, GameManager::ScreenStates::OTHER);
    run().HiringBuy();
    EXPECT_EQ(companions(player), 1u);

    const auto smith =
        engine::spawn(engine::resources::find<SceneObject>("People/NPC_Blacksmith"), {farOff});
    const auto carried = [&] {
      return hero(player).inventory.size() + hero(player).equiped.size();
    };
    const auto before = carried();
    KeyBinding::Instance->lastActivePlayer(player);  // as his answer does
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

TEST_F(Sofa, whatIsAboutOneHeroFindsHimAndNotTheFirst) {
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

    next->object().tag = "ItemsColllect";  // as companions who have learnt it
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
    player == 1 ? padPress("start") : press("Escape");
    EXPECT_NE(run().locationCleared->text().find(std::to_string(40 + player)), std::string::npos);
    player == 1 ? padPress("start") : press("Escape");

    hero(player).lvl = 70 + player;
    run().SavePrefs();
    EXPECT_EQ(Prefs::GetInt(keys::curPoints + std::to_string(int(hero(player).charClass))),
              70 + player);
  }
}

TEST_F(Sofa, whatEitherFindsBesideTheWayIsKept) {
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

TEST_F(Sofa, aWindowIsItsOpenersAgainOnceHisGamepadIsBack) {
  goDownTogether();
  const engine::Vec3 here = hero(1).object().position() + engine::Vec3{0, 0.6f, 0};
  const auto use = [&](const char* thing) {
    engine::spawn(engine::resources::find<SceneObject>(thing), {here});
    game.run(0.5);
    padPress("a");
  };
  const std::pair<const char*, std::function<void()>> windows[] = {
      {"chest", [&] { use("Objects/CharacterChest"); }},
      {"forge", [&] { use("Objects/Forge_table"); }}};
  for (const auto& [name, open] : windows) {
    SCOPED_TRACE(name);
    open();
    const auto state = run().screenState;
    EXPECT_NE(state, GameManager::ScreenStates::GAME);
    switchOff();
    game.run(0.3);
    pad = fake::connectPad();
    game.run(0.3);
    press("Escape");
    EXPECT_EQ(run().screenState, state) << "the other one has closed it";
    padPress("b");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
    game.run(0.5);
  }
}

TEST_F(Sofa, whatBothStandAtServesWhoeverPresses) {
  goDownTogether();
  const engine::Vec3 farOff = engine::findByTag("Stairs").at(0)->position(),
                     here = hero(0).object().position();
  const auto pot = engine::spawn(engine::resources::find<SceneObject>("Usables/CampPot"), {here});
  const auto use = [&](int player) {
    player == 0 ? press("E") : padPress("a");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::INVENTORY);
    EXPECT_EQ(run().Inventory->playerID(), player);
    player == 0 ? press("Escape") : padPress("b");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  };
  for (const int first : {0, 1}) {
    SCOPED_TRACE(first);
    for (const int player : {0, 1}) hero(player).object().position(farOff);
    game.run(0.3);
    for (const int player : {first, 1 - first}) {
      hero(player).object().position(here + engine::Vec3{0, -0.5f, 0});
      game.run(0.3);
      use(player);
    }
    hero(1 - first).object().position(farOff);
    game.run(0.3);
    use(first);
  }

  engine::destroy(pot);
  engine::spawn(engine::resources::find<SceneObject>("Usables/UsableEnvr_SleepingBag"), {here});
  for (const int player : {0, 1}) {
    SCOPED_TRACE(player);
    for (const auto& place : {farOff, here}) {
      hero(player).object().position(place);
      game.run(0.3);
    }
    player == 0 ? press("E") : padPress("a");
    for (const int one : {0, 1}) hero(one).HP_cur(10);
    game.run(1);
    EXPECT_GT(hero(player).HP_cur(), hero(1 - player).HP_cur() + 3) << "the other one sleeps";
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
}

TEST_F(Sofa, bothAreShownTheWayToTheStairs) {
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
      for (const int one : {0, 1}) hero(one).ClearCounterProgress(-9);  // no perk stops the time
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

TEST_F(Sofa, whatOneLetsGoWhileTheOtherPausesStaysSo) {
  goDownTogether();
  const auto& inverted = PlayerInputManager::Instance->tempInverseLockOn;
  const InputData& first = KeyBinding::Instance->InputData(0);
  const auto hold = [&](bool down) {
    for (const char* key : {"Left Shift", "E"}) fake::key(key, down);
    game.run(0.1);
  };
  const auto isRaised = [&] {
    return hero(1).object().getInChildren<UO_RessurectCreature>()->_pressed;
  };
  hold(true);
  EXPECT_TRUE(first.runButtonPressed && first.interactPressed);
  padPress("start");
  hold(false);
  padPress("start");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  EXPECT_FALSE(first.runButtonPressed || first.interactPressed);

  fake::padButton(pad, "leftshoulder", true);
  game.run(0.1);
  EXPECT_TRUE(inverted[1]);
  press("Escape");
  fake::padButton(pad, "leftshoulder", false);
  press("Escape");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  EXPECT_FALSE(inverted[1]);

  kill(1);
  hero(1).object().position(hero(0).object().position());
  game.run(0.5);
  hold(true);
  EXPECT_TRUE(isRaised());
  padPress("start");
  hold(false);
  padPress("start");
  EXPECT_FALSE(isRaised());
}

TEST_F(Sofa, whoHoldsTheTriggerHasMapAndCompanions) {
  Prefs::SetInt("bld_map", 3);
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt("dog0", 1);
  goDownTogether();
  const int pads[] = {fake::connectPad("his own"), pad};
  hero(0).get<PlayerController>()->LoadPets();
  SettingsManager::Instance->_main_showMapAndPets->value(2);
  run().rightBar->HasPets(true);
  PlayerInputManager::Instance->CharacterStats_ShowHeal(true);
  const engine::Vec3 here = hero(0).object().position();
  engine::spawn(engine::resources::find<SceneObject>("Usables/CampPot"), {here});
  const Ref<SceneObject>& shown = CameraController::Instance->customTarget;
  const PetUI_container& bar = *run().PetUI;
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    hero(player).object().position(here + engine::Vec3{0, -0.5f, 0});
    hero(1 - player).object().position(here + engine::Vec3{3, 0, 0});
    game.run(0.5);
    const auto holdA = [&](bool down, double seconds) {
      fake::padButton(pads[player], "a", down);
      game.run(seconds);
    };
    fake::padAxis(pads[player], "righttrigger", 1);
    game.run(0.1);
    EXPECT_EQ(MinimapController::Instance->_ffc->GetTarget(), &hero(player).object());
    holdA(true, 0.8);
    EXPECT_TRUE(shown && shown->get<MobPet>());
    EXPECT_TRUE(PlayerInputManager::Instance->characterStatsUI[player]->IsHealActive());
    holdA(false, 0.1);
    EXPECT_FALSE(shown);
    holdA(true, 0.1);
    holdA(false, 0.1);
    EXPECT_TRUE(bar.tempSettingsCreature);
    EXPECT_TRUE(bar.gamepadPreviewContainer->isBelow(*bar.petBehSettingsGo)) << "on his orders";
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME) << "the pot is not meant";
    fake::padAxis(pads[player], "righttrigger", 0);
    game.run(0.1);
    EXPECT_EQ(MinimapController::Instance->_ffc->GetTarget(), &hero(0).object());
  }
}

TEST_F(Sofa, eachFeelsInHisOwnHandsWhatBefallsHim) {
  goDownTogether();
  const int pads[] = {fake::connectPad("his own"), pad};
  const auto strongest = [&] {
    std::array<float, 2> felt{};
    for (int frame = 0; frame < 10; ++frame) {
      game.frame();
      for (const int one : {0, 1}) felt[one] = std::max(felt[one], fake::rumbling(pads[one]).x);
    }
    game.run(1);
    for (const int one : {0, 1}) EXPECT_EQ(fake::rumbling(pads[one]).x, 0);
    return felt;
  };
  for (const int player : {1, 0}) {
    hero(player).SetDamage(5, {.ignoreShield = true, .ignoreDefencePersent = 100});
    const auto felt = strongest();
    EXPECT_GT(felt[player], 0.2f) << player;
    EXPECT_EQ(felt[1 - player], 0) << player;
  }
  for (const bool isAlone : {false, true}) {
    if (isAlone) KeyBinding::Instance->RemovePlayer();  // his gamepad lies there
    KeyBinding::Vibrate(0.5f, 0.2f, false, KeyBinding::everybody);
    const auto felt = strongest();
    EXPECT_GT(felt[0], 0.2f);
    EXPECT_EQ(felt[1] > 0.2f, !isAlone);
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

TEST_F(Sofa, onTheWayDownEachChoosesInHisTurn) {
  Prefs::SetInt("bld_hunt", 0);
  pad = fake::connectPad();
  engine::scenes::load("characters");
  ASSERT_TRUE(arrives("characters"));
  const auto screen = engine::findFirst<ChoseCharsManager>();
  const auto lead = [&](std::initializer_list<std::pair<const char*, const char*>> steps) {
    for (const auto& [button, hero] : steps) {
      padPress(button);
      EXPECT_EQ(Visitor::selected(), hero) << button;
    }
  };
  padPress("back");
  ASSERT_TRUE(KeyBinding::isSplitScreen());
  lead({{"dpright", "WarriorButton"}, {"start", "WarriorButton"}});
  press("Right");
  press("Right");
  padPress("a");
  EXPECT_EQ(screen->classIndex, 0) << "the second has chosen for the first";
  press("Return");
  EXPECT_EQ(screen->classIndex, 2);
  click("NextButton");
  // One is taken, and the building of the next one does not stand.
  lead({{"dpright", "ArcherButton"},
        {"dpright", "BerserkerButton"},
        {"dpright", "NecromButton"},
        {"dpleft", "BerserkerButton"},
        {"dpleft", "ArcherButton"}});
  padPress("a");
  padPress("start");
  for (const char* late : {"a", "back"}) padPress(late);
  ASSERT_TRUE(arrives("world"));
  EXPECT_TRUE(KeyBinding::isSplitScreen()) << "he has left while it got dark";
  EXPECT_EQ(Prefs::GetInt("curChar"), 2);
  press("Right");
  const std::string place = Visitor::selected();
  for (const char* arrow : {"dpright", "dpleft", "dpup", "dpdown"}) lead({{arrow, place.c_str()}});
}

TEST_F(Sofa, atTheTrapperBothServeTheFirstPlayersCompanion) {
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_animals", 4},
                                                             {"metTrapper", 1},
                                                             {"dog0", -1},
                                                             {"dog1", -1}})
    Prefs::SetInt(key, value);
  goDownTogether();
  for (const int player : {0, 1})
    Prefs::SetInt("curPoints" + std::to_string(player), hero(player).lvl = 40);
  engine::spawn(engine::resources::find<SceneObject>("People/NPC_Trapper"),
                {hero(1).object().position() + engine::Vec3{0, 0.6f, 0}});
  game.run(0.5);
  padPress("a");
  padUse(Visitor::find("btn_showPetsList"));
  padUse(engine::findFirst<SelectCompanionUI>()->root_petsList->child(0));
  EXPECT_EQ(companions(0), 1u);
  EXPECT_EQ(companions(1), 0u);
  padUse(Visitor::find("raiseDamage/raise"));
  EXPECT_EQ(hero(0).lvl, 39);
  EXPECT_EQ(Prefs::GetInt("curPoints1"), 40);
  EXPECT_FALSE(Prefs::HasKey("all_1_dog")) << "what it has learnt went to the second one's class";
}

TEST_F(Sofa, theRestlessBagRestsWhileTheOtherOneHasNothingToPress) {
  goDownTogether();
  Prefs::SetInt("ObsidianTowerMode", 1);
  Prefs::SetInt("towerMods_DisableInvPause", 3);
  for (const int player : {1, 0}) {
    player == 1 ? padPress("back") : press("Tab");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::INVENTORY);
    EXPECT_EQ(engine::time::scale(), 0) << player;
    player == 1 ? padPress("b") : press("Escape");
    EXPECT_EQ(engine::time::scale(), 1) << player;
  }
}

TEST_F(Sofa, messagesAndQuestionsSayWhomTheyConcern) {
  goDownTogether();
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  engine::spawn(engine::resources::find<SceneObject>("Usables/SacrificeStatue"),
                {here + engine::Vec3{0, 0.9f, 0}});
  for (const int player : {1, 0}) {
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    game.run(0.5);
    player == 1 ? padPress("a") : press("E");
    const auto messages = NotificationsManager::Instance->contentRoot->children();
    ASSERT_FALSE(messages.empty());
    const std::string text = messages.back()->getInChildren<engine::Label>()->text();
    EXPECT_TRUE(text.starts_with(player == 1 ? "P2 – " : "P1 – ")) << text;
  }

  padPress("start");
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  padUse(Visitor::find("BtnLeave"));
  EXPECT_NE(run().WarningPopup->_txt_message->text().find(
                engine::texts::translate("UI/Pause/BothGoHomeWithout")),
            std::string::npos);
  padPress("b");
  switchOff();
  game.run(0.3);
  pad = fake::connectPad();
  game.run(0.3);
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  EXPECT_EQ(run().PauseGO->getInChildren<ActionKey>()->player, 1)
      << "it lists the other one's keys";
}
