#include "tests/play/runs/result.h"

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/dead_body.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/replace_text.h"
#include "game/heroes/statistics.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/unlocks.h"
#include "tests/play/runs/whole_run.h"
#include "tests/visitor.h"

using engine::Ref;
using enum DeathResultLine::ResultType;
using Statistics = CharacterStatisticDatabase;

namespace {

Ref<SO_Item> item(const char* name) {
  return Character::ItemCopy(engine::resources::find<SO_Item>(name));
}

}  // namespace

class Result : public RunEnd {
 protected:
  Result() { goDown(); }

  DeathScreenNew& screen() { return *DeathScreenNew::Instance; }
  Character& hero() { return *run().Player_Mine(); }
  PlayerController& player() { return *hero().get<PlayerController>(); }
  std::string header() { return screen().title_headerClass->text(); }
  std::string scoreTitle() { return screen().GetResult(Score)->text_title->text(); }

  void switchOn(std::initializer_list<int> percents) {  // modifiers of the tower
    auto& mods = run().get<TowerGame_ModsManager>()->modifiersList;
    for (const int percent : percents) {
      mods.push_back(engine::makeAsset<TowerMod>());
      mods.back()->modType = TowerMod::ModTypes::Darkness;
      mods.back()->modScoreValue = percent;
    }
  }
  void win(int coins, int gems, int kills) {
    Statistics::AddValue_All(Statistics::StatisticTypes::coins, coins, false);
    Statistics::AddValue_All(Statistics::StatisticTypes::gems, gems, false);
    hero().killedMobs_normal += kills;
  }
  // Returns the values that the line shows one after the other, if nothing is pressed.
  std::vector<std::string> watch(DeathResultLine::ResultType line) {
    std::vector<std::string> seen;
    for (int frame = 0; frame < 60 * 30 && !run().ButLeave->isUsable(); ++frame) {
      game.frame();
      const ResultLines lines = resultLines();
      if (lines.contains(line) && (seen.empty() || seen.back() != lines.at(line)))
        seen.push_back(lines.at(line));
    }
    EXPECT_TRUE(run().ButLeave->isUsable());
    return seen;
  }
  void reachCamp(int depth) {
    Prefs::SetInt("curDeep", depth);
    Prefs::SetInt("realDeep", depth - 1);
    Fading::LoadScene("_shop");
    ASSERT_TRUE(arrives("_shop"));
  }
  // Fills the inventory with items whose prices don't depend on the trader's level.
  void packBag(std::initializer_list<int> prices) {
    hero().inventory.clear();
    for (const int price : prices) {
      hero().inventory.push_back(item("mace"));
      SO_Item& thing = *hero().inventory.back();
      for (thing.PriceNormal = 0; thing.PriceSell() < price;) ++thing.PriceNormal;
    }
  }
  void wearMace() {
    const auto mace = engine::as<SO_ItemWeapon>(item("mace"));
    mace->ChangeQuality(Qualities::RARE3, true, true);
    hero().Weapon = mace;
  }
  void goDownAgain() {
    ASSERT_TRUE(goesHome());
    goDown();
  }
};

TEST_F(Result, ofADeathNamesTheKillerAndCountsUpByItself) {
  win(1234, 3, 10);
  hero().killedMobs_upper = 2;
  hero().killedMobs_bosses = 1;
  Statistics::AddValue_All(Statistics::StatisticTypes::skillPoints, 2, false);
  Prefs::SetInt("realDeep", 4);
  player().clearedFloors = 6;
  run().mobsCount = 1;
  const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"));
  rat->get<Mob>()->lvl = 7;
  const auto reader = NotesManager::Instance->notesUI;
  reader->ShowNote("A letter", Note::NoteTypes::Note);  // a shared run continues behind it
  for (int blow = 0; blow < 5 && hero().alive; ++blow)
    hero().SetDamage(9999, {.source = rat->get<Controller>(), .ignoreShield = true});

  EXPECT_EQ(watch(KilledMonsters), (std::vector<std::string>{"10", "12", "13"}));
  EXPECT_FALSE(reader->IsActive());
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::DEATHSCREEN);
  EXPECT_EQ(header(), "Warrior has fallen");
  EXPECT_EQ(screen().text_killerName->text(), "Killed by: Rat <size=28>(lv.\u00A07)</size>");
  ResultLines lines = resultLines();
  lines.erase(Score);
  EXPECT_EQ(lines, (ResultLines{{SkillPoints, "2"},
                                {KilledMonsters, "13"},
                                {CollectedCoins, "1,234"},
                                {CollectedGems, "3"},
                                {FloorsCleared, "4"}}));
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypesChilds::heroesDied_monster), 1);
  EXPECT_EQ(engine::time::scale(), 0);
  EXPECT_FALSE(run().ButRes->interactable());  // not during the first runs
}

TEST_F(Result, countsAllFiveFloorsOfAPlaceWithoutABoss) {
  Prefs::SetInt("Endless", 1);  // like the ruins from the sixth floor on
  Prefs::SetInt("realDeep", 4);
  player().clearedFloors = 5;
  run().location = Locations::ruins;
  run().curDungLvl = 6;
  run().mobsCount = 1;
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(FloorsCleared), "5");
}

TEST_F(Result, aPressSkipsAndEveryDeviceLeaves) {
  for (const Visitor::With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    Visitor visitor(device);
    win(5, 1, 10);
    hero().killedMobs_elite = 3;
    hero().AddUnlockProgress(UnlocksTypes::ItemRecipe, "mace");
    run().ShowPauseMenu(true);
    game.run(0.5);
    visitor.use("BtnLeave");
    for (int question = 0; question < 2; ++question)
      device == Visitor::With::Gamepad ? visitor.press("a") : visitor.use("btn_confirm");
    game.run(0.6);
    const double begun = engine::time::unscaledNow();
    for (int i = 0; i < 40 && !screen().IsFinished(); ++i)
      if (device == Visitor::With::Gamepad)
        visitor.press("a");
      else
        device == Visitor::With::Mouse ? click("page") : touch("page");
    EXPECT_LT(engine::time::unscaledNow() - begun, 7.5);
    EXPECT_EQ(header(), "Warrior has given up");
    EXPECT_EQ(resultLines().at(KilledMonsters), "13");
    EXPECT_EQ(resultLines().at(CollectedCoins), "5");  // without anything from the last run
    game.run(2);
    visitor.use("ButLeave");
    ASSERT_TRUE(arrives("Base"));
    goDown();
  }
}

TEST_F(Result, randomPressesEndTheRunOnce) {
  win(5, 1, 3);
  kill(0);
  Visitor(Visitor::With::Mouse).mash(40, 1);
  game.run(3);
  if (DeathScreenNew::isOpen()) ASSERT_TRUE(goesHome());
  EXPECT_EQ(Prefs::GetInt("maxRaids"), 1);
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypes::heroesDied, CharacterClasses(0)),
            1);
}

TEST_F(Result, towerModifiersRaiseTheScoreAndARecordIsToldOnce) {
  Prefs::SetInt("Endless", 1);
  Prefs::SetInt("ObsidianTowerMode", 1);
  Prefs::SetInt("towerScoreOnStart", 30);
  switchOn({10, 25});
  player().AddScore(2000);
  run().FinishGame();
  EXPECT_EQ(watch(Score), (std::vector<std::string>{"200", "220", "270", "300"}));
  EXPECT_EQ(scoreTitle(), "Score [<color=yellow>- New record! -</color>]:");
  EXPECT_EQ(Prefs::GetInt("tower_score"), 300);

  screen().ShowDeathScreen(run().playerList, DeathScreenNew::GameOverType::Finish);
  while (!screen().IsFinished()) {
    screen()._pressButton = true;
    game.frame();
  }
  EXPECT_EQ(resultLines().at(Score), "300");
  EXPECT_EQ(scoreTitle(), "Score:");
}

TEST_F(Result, aRunIsRecordedForItsPlaceOrForTheTower) {
  using Kind = Statistics::StatisticTypesChilds;
  switchOn({10, 25});
  player().AddScore(2000);
  Prefs::SetString("loc", "floor_crypt");
  const struct {
    int endless, tower;
    Locations place;
    int catacombs, crypt, inTower;  // the best scores after this run
  } cases[] = {{0, 0, Locations::catacombs, 0, 0, 0},
               {1, 1, Locations::catacombs, 0, 0, 300},
               {1, 0, Locations::catacombs, 230, 0, 300},
               {1, 0, Locations::_shop, 230, 230, 300}};  // the camp belongs to the place before it
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Prefs::SetInt("Endless", c.endless);
    Prefs::SetInt("ObsidianTowerMode", c.tower);
    Prefs::SetInt("towerScoreOnStart", 30);
    run().SaveScoreLocal(c.place, true);
    EXPECT_EQ(Statistics::GetValue_Main(Kind::maxScore_Catacombs), c.catacombs);
    EXPECT_EQ(Statistics::GetValue_Main(Kind::maxScore_Crypt), c.crypt);
    EXPECT_EQ(Statistics::GetValue_Main(Kind::maxScore_Tower), c.inTower);
    EXPECT_EQ(Prefs::GetInt("towerScoreOnStart"), 0);
  }
}

TEST_F(Result, unlocksComeOneByOneAndEachWaitsForAPress) {
  for (const char* key : {"ir^mace", "ir^Items/Weapons/mace", "ir^Mobs/Rat", "tm^2x", "tm^2^2",
                          "zz^1", "pet^", "tm^2", "ir^plainRing"})
    hero().AddUnlockProgress(key);
  run().FinishGame();
  const UnlockSkillScreen& panel = *screen().UnlockProgress;
  std::vector<std::string> headers;
  for (game.run(12); panel.object().isActive() && headers.size() < 9; game.run(3)) {
    headers.push_back(panel.txt_mainHeader->text());
    press("Return");
  }
  EXPECT_EQ(headers,
            (std::vector<std::string>{"NEW BLUEPRINT!", "MODIFIER FOUND", "NEW BLUEPRINT!"}));
  EXPECT_TRUE(run().ButLeave->isUsable());
}

TEST_F(Result, aBlueprintTellsTheValuesOfItsKind) {
  const auto axe = engine::as<SO_ItemWeapon>(item("mace"));
  axe->SpeedAttack(-0.2f);
  axe->CriticalChance = 3;
  const std::pair<Ref<SO_Item>, const char*> cases[] = {
      {axe, "Type: Weapon\nDamage: 4-6\nSpeed: -10%\nCritical: +3%\n"},
      {item("hood"), "Type: Helmet\nArmour: +21\nSight: 100%\n"},
      {item("roundShield"), "Type: Shield\nArmour: +21\nBlock: 40%"},
      {item("bundle"), "Type: Arrows\nDamage: +3\n"},
      {item("healthPotion"), "Type: Consumables\nRestores 30 health"},
      {item("plainRing"), ""},
  };
  UnlockSkillScreen& panel = *screen().UnlockProgress;
  for (const auto& [blueprint, values] : cases) {
    panel.ShowUnlock(blueprint);
    const std::string text = panel.txt_objDescription->text();
    const std::string stats = text.substr(text.find("\n\n") + 2);
    EXPECT_EQ(replaceAll(replaceAll(stats, "<color=yellow>", ""), "</color>", ""), values);
  }
}

TEST_F(Result, tellsWhyThereIsNoOtherTry) {
  kill(0);
  ASSERT_TRUE(skipsResult());
  game.run(1);
  EXPECT_FALSE(run().ButRes->interactable());
  EXPECT_NE(screen().aboutOtherTry->text(), "");
}

TEST_F(Result, aLifeCrossRevivesOnce) {
  hero().AddItem(item("lifeCross"), {}, false, false);
  kill(0);
  game.run(6);
  EXPECT_FALSE(DeathScreenNew::isOpen());
  EXPECT_EQ(hero().HP, hero().HP_max());
  EXPECT_FALSE(Prefs::HasKey("DeadCharacterData_0"));
  Prefs::SetInt("test_april", 1);
  kill(0);
  EXPECT_EQ(header(), "WELL, THAT WENT BADLY");
}

TEST_F(Result, aHeroWhoReturnsSellsHisBagAndGoesOnWithHisGear) {
  run().AddMoney(100, false, false, false);
  win(100, 2, 9);
  player().clearedFloors = 3;
  wearMace();
  reachCamp(5);
  packBag({40, 0, 990});
  const auto charm = engine::as<SO_ItemUsable>(item("healthPotion"));
  charm->passive = true;
  hero().inventory.push_back(charm);
  Prefs::SetInt("regenPotion", 2);  // the one in his inventory is also still on the shelf
  hero().inventory.push_back(item("regenPotion"));
  Prefs::SetInt("bread", 2);
  const auto loaves = engine::as<SO_ItemUsable>(item("bread"));
  loaves->PriceNormal = 40;
  loaves->count = 3;  // two of them were found
  hero().inventory.push_back(loaves);
  run().FinishGame();
  hero().Death();  // has no effect, because he is already home
  EXPECT_EQ(watch(ItemsSell), (std::vector<std::string>{"0", "+40", "1,030", "1,070"}));
  EXPECT_TRUE(screen().GetResult(ItemsSell)->text_popup->text().ends_with(
      " (x2): <color=yellow>+40</color>"));
  EXPECT_EQ(Prefs::GetInt("money"), 1170) << "even if the program dies now";
  EXPECT_EQ(header(), "Warrior has come home");
  EXPECT_EQ(resultLines().at(FloorsCleared), "3");
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypesChilds::itemsSell_rare0), 3);

  goDownAgain();
  EXPECT_EQ(run().curMoney, 1170);
  EXPECT_EQ(run().curDungLvl, 5);
  EXPECT_EQ(hero().Weapon->Name, "mace");
  EXPECT_EQ(hero().Weapon->Quality, Qualities::RARE3);
  EXPECT_EQ(
      std::ranges::count(hero().inventory, "mace", [](const auto& thing) { return thing->Name; }),
      0);
  EXPECT_EQ(player().clearedFloors, 3);
  EXPECT_FALSE(Prefs::HasKey("DeadCharacterData_0"));

  // The next result must only show its own run.
  win(7, 0, 4);
  RaidSessionTracker::AddSkillPointsGained(0, 2);
  RaidSessionTracker::AddSkillPointsSpent(0, 1);
  packBag({});
  run().ReturnToTheFortress();
  run().FinishGame();  // the question for leaving was still open
  EXPECT_NE(Prefs::GetString(keys::NeedLoading_ReturnToTheFortress_ + std::string("0"), ""), "");
  ASSERT_TRUE(skipsResult());
  ResultLines lines = resultLines();
  lines.erase(Score);
  EXPECT_EQ(lines,
            (ResultLines{{SkillPoints, "2 (-1)"}, {KilledMonsters, "4"}, {CollectedCoins, "7"}}));
}

TEST_F(Result, aHeroWhoFallsLosesHisGearAndFindsItWithHisBody) {
  for (const bool dies : {true, false}) {
    SCOPED_TRACE(dies ? "died" : "gave up");
    wearMace();
    const std::string title = hero().Weapon->InGameTitle();
    const std::string raid = keys::NeedLoading_ReturnToTheFortress_ + std::string("0");
    Prefs::SetString(raid, "he with his mace");  // his own run, kept during shared ones
    dies ? kill(0) : run().FinishGame();
    EXPECT_EQ(Prefs::GetString(raid, ""), "") << "even if he closes the program now";
    goDownAgain();
    EXPECT_EQ(run().curDungLvl, 1);
    EXPECT_NE(hero().Weapon->Name, "mace");
    const auto body = engine::findFirst<SavingObject_CharacterDeadBody>();
    ASSERT_TRUE(body);
    // The item is dropped nearby, so he may pick it up at once.
    const auto maces = [&] {
      auto things = hero().inventory;
      for (const auto& drop : engine::findAll<ItemDrop>()) things.push_back(drop->item);
      return std::ranges::count_if(
          things, [&](const auto& thing) { return thing && thing->InGameTitle() == title; });
    };
    EXPECT_EQ(maces(), 0);
    EXPECT_TRUE(Prefs::HasKey("DeadCharacterData_0"));
    const auto intoTheRoom = engine::Vec2::fromAngle(body->object().angle() - 90);
    hero().object().position(body->object().position() + engine::Vec3(intoTheRoom * 0.7f));
    game.run(0.3);
    press("E");
    game.run(1.5);
    EXPECT_EQ(maces(), 1);
    EXPECT_FALSE(Prefs::HasKey("DeadCharacterData_0"));
  }
}

TEST_F(Result, saysWhatAnotherBodyCostsAndWhenItCountsEarlierRaids) {
  for (const bool hasEarlier : {false, true}) {
    SCOPED_TRACE(hasEarlier);
    DeadCharacterData body{.location = c::MapTypes::PRISON, .floor = 2};
    body.equipment = {engine::json::save(DungItem{.wasCreatedInFortress = !hasEarlier})};
    Prefs::SetString("DeadCharacterData_0", engine::json::save(body));
    const std::string lost = DeadCharacterData::earlierGearWarning(1);
    const std::string place = DeadCharacterData::placeOf(0);
    EXPECT_EQ(place.empty(), !hasEarlier) << "the fortress keeps what it has lent";
    EXPECT_EQ(lost.empty(), !hasEarlier);
    EXPECT_NE(lost.find(place), std::string::npos);
    if (hasEarlier) hero().killedMobs_normal = 3;
    Prefs::SetInt(RaidSessionTracker::Key(0, "killed_normal"), hero().killedMobs_normal);

    run().ButtonLeaveWarning();
    game.run(0.7);
    click("btn_confirm");
    const auto question = run().WarningPopup->object().getInChildren<engine::Label>();
    EXPECT_EQ(question->text(), engine::texts::translate("UI/Pause/ExitFromDungeon_WarningText2") +
                                    run_end::formatNote(lost));
    game.run(0.7);
    click("btn_confirm");
    ASSERT_TRUE(skipsResult());
    const std::string notes = screen().notes->text();
    EXPECT_EQ(notes.empty(), !hasEarlier);
    EXPECT_NE(notes.find(lost), std::string::npos);
    EXPECT_EQ(notes.ends_with(engine::texts::translate("UI/ResultLines/WholeJourney")), hasEarlier);
    goDownAgain();
  }
}

TEST_F(Result, aBodyHoldsAllThatWasWornAndLiesNoDeeperThanTheStoryGoes) {
  hero().Head = engine::as<SO_ItemHead>(item("hood"));
  hero().Body = engine::as<SO_ItemBody>(item("robe"));
  hero().Ring1 = engine::as<SO_ItemRing>(item("plainRing"));
  hero().Ring2 = engine::as<SO_ItemRing>(item("fireRing"));
  run().curDungLvl = 9;
  for (const auto& [endless, floor] : {std::pair{0, 5}, {1, 9}}) {
    Prefs::SetInt("Endless", endless);
    run().SaveDeadCharacterItems(&hero());
    DeadCharacterData body;
    ASSERT_TRUE(engine::json::load(body, Prefs::GetString("DeadCharacterData_0", "")));
    EXPECT_EQ(body.floor, floor);
    std::string names;
    for (const auto& thing : DungeonSaving::GetDeadCharacterDropsList(body))
      names += thing->Name + " ";
    EXPECT_EQ(names, "hood robe roundShield rustySword plainRing fireRing ");
  }
}

TEST_F(Result, closingTheWindowBeforeTheSaleLosesNoGoldAndResumesNothing) {
  reachCamp(3);
  packBag({40, 25});
  Prefs::SetInt("NeedLoadingAutosave", 1);
  run().deleteKey = false;
  run().FinishGame();
  run().quitting();
  EXPECT_EQ(Prefs::GetInt("money"), 65);
  EXPECT_EQ(Prefs::GetInt("NeedLoadingAutosave"), 0);
  EXPECT_EQ(
      Prefs::GetInt("CurDeepChar_0_location_" + std::to_string(Prefs::GetInt("CurLocation_0"))), 3);
}

TEST_F(Result, aRunThatWasClosedOnItsResultCountsNothingInTheNextOne) {
  win(70, 3, 0);
  run().AddMoney(70, false, false, false);
  kill(0);
  EXPECT_EQ(Prefs::GetInt("money"), 70) << "even if the program dies now";
  run().quitting();
  engine::scenes::load("mainMenu");
  ASSERT_TRUE(arrives("Base"));
  goDown();
  win(5, 0, 0);
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(CollectedCoins), "5");
  EXPECT_FALSE(resultLines().contains(CollectedGems));
}

TEST_F(Result, tryingAgainLeadsStraightIntoANewRun) {
  Prefs::SetInt("maxRaids", 4);
  Prefs::SetInt("curDeep", 3);
  Prefs::SetInt("realDeep", 2);
  player().clearedFloors = 3;
  run().mobsCount = 5;
  run().floorWasCleared = true;
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(FloorsCleared), "3");  // includes the one on which he died
  const auto old = GameManager::Instance;
  click("ButRes");
  for (int i = 0; i < 40 && old; ++i) game.run(0.25);
  goDown();
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_TRUE(hero().alive && hero().Weapon);
  EXPECT_EQ(Prefs::GetInt("maxRaids"), 5);
}

TEST_F(Result, closingTheWindowAfterTryingAgainLeavesTheNextPlaceToChoose) {
  kill(0);
  ASSERT_TRUE(skipsResult());
  run().ButtonRestartDungeon();
  engine::scenes::load("mainMenu");
  ASSERT_TRUE(arrives("Base"));
  engine::scenes::load("world");
  game.run(3);
  EXPECT_EQ(engine::scenes::active()->name(), "world");
}

TEST_F(Result, aScrollIsReadAndClosedWithEveryDevice) {
  for (const Visitor::With device : Visitor::everyDevice) {
    Visitor visitor(device);
    for (const char* button : {"closeHelp", "closePicture"}) {
      if (button == std::string("closeHelp"))
        run().HelpShow("Mind the rats");
      else
        run().HelpShow(hero().Weapon->Icon);
      game.run(0.5);
      EXPECT_EQ(engine::time::scale(), 0);
      visitor.use(button);
      game.run(0.5);
      EXPECT_TRUE(GameManager::isInGame());
      EXPECT_FALSE(Visitor::find(button));
    }
  }
}
