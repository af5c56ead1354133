/*
 * Drives the run controller through party, monsters, menus, gold, rest, perks and floor names.
 * Tests on the Run fixture build heroes and monsters by hand, write input straight into fields of
 * the inherited `run`, advance it with frames() and read the fields back, which lets them follow a
 * sum frame by frame. RunPage spawns the real controller with its widgets and lets seconds pass
 * instead. Counters and saved preferences carry over between the steps of a test, so their order
 * matters.
 */
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/rest.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/combat/arena.h"

using engine::Ref;
using States = GameManager::ScreenStates;

class Run : public Arena {
 protected:
  // Only creates the hero; he joins run.playerList when a frame runs or when a test calls
  // Player_Add.
  Ref<Character> hero(int player) {
    const auto object = engine::createObject("hero");
    object->tag = "Player";
    object->add<engine::Body>();
    object->add<Character>();
    object->add<PlayerController>().SetPlayerID(player);
    return object->get<Character>();
  }
};

TEST_F(Run, knowsItsHeroesUntilTheyAreGone) {
  EXPECT_FALSE(run.Player_Mine());
  const auto first = hero(0), second = hero(1);
  frames(1);  // adds the heroes in the scene
  // The frame above has already listed both heroes, so adding the first again must not make a
  // third entry.
  run.Player_Add(first);
  ASSERT_EQ(run.playerList.size(), 2u);
  EXPECT_EQ(run.Player_Mine(1), second);
  EXPECT_FALSE(run.Player_Mine(2));

  second->object().position({5, 0});
  EXPECT_EQ(run.Player_Nearest({4, 0}), second);
  engine::destroy(Ref(&first->object()));
  EXPECT_EQ(run.Player_Mine(), second);
}

TEST_F(Run, aFallenCompanionLeavesEitherHero) {
  // The initializer list creates both heroes before the first pass, so each companion dies while
  // two heroes exist and must be struck from its own master's list.
  for (const auto& master : {hero(0), hero(1)}) {
    run.Player_Add(master);
    master->ctrl = master->get<PlayerController>();
    Mob& companion = monster({}, 100);
    companion.faction = c::Factions::Human;
    master->ctrl->SpawnedMobs = {&companion.object()};
    companion.Death();
    frames(10);
    EXPECT_TRUE(master->ctrl->SpawnedMobs.empty()) << master->playerID();
  }
}

TEST_F(Run, monstersAreCountedAndTickedOnEveryOtherStep) {
  Mob& counted = monster({}, 100);
  Mob& guest = monster({}, 100);
  // The guest is listed for its AI but not counted, hence 2 entries in mobsAI against 1 in mobsGo.
  // Adding each monster twice shows that duplicates change neither the lists nor the count.
  guest.uncheckInGM = true;
  for (Mob* mob : {&counted, &guest}) {
    mob->HP_cur(10);
    mob->hp_reg = 10;
    run.AddMob(mob->get<AIController>(), true);
    run.AddMob(mob->get<AIController>(), true);
  }
  EXPECT_EQ(run.mobsCount, 1);
  EXPECT_EQ(run.mobsGo.size(), 1u);
  EXPECT_EQ(run.mobsAI.size(), 2u);

  frames(1);
  const float after = counted.HP;
  EXPECT_GT(after, 10);
  frames(1);
  EXPECT_EQ(counted.HP, after);
  frames(1);
  EXPECT_GT(counted.HP, after);

  engine::destroy(Ref(&counted.object()));
  // The destroyed monster leaves mobsGo, yet mobsCount stays 1, so the count is not the number of
  // monsters still present.
  run.NormalizeMobsList();
  EXPECT_TRUE(run.mobsGo.empty());
  EXPECT_EQ(run.mobsCount, 1);
}

TEST_F(Run, standsStillInMenus) {
  frames(2);
  EXPECT_EQ(run.screenState, States::GAME);
  for (States menu : {States::PAUSE, States::INVENTORY, States::OTHER}) {
    run.ChangeState(menu);
    // Taken right after entering the menu. Neither five frames nor a second request for the same
    // state may move these values, so a repeated ChangeState must not restart the delay.
    const float delay = run.stateChangeDelay, timer = run.timer;
    frames(5);
    run.ChangeState(menu);
    EXPECT_EQ(run.stateChangeDelay, delay);
    EXPECT_EQ(run.timer, timer);
    run.ChangeState(States::GAME);
    EXPECT_EQ(engine::time::scale(), 1);
  }
}

// Returns the focus to the control that opened it, when it is closed.
class TestLayer : public TempUiLayer {
 public:
  Ref<engine::SceneObject> opener;
  void Btn_Close() override { engine::selection::set(opener); }
};

COMPONENT(TestLayer)

TEST_F(Run, closesItsDialogsAfterEverythingElse) {
  frames(2);
  auto& layer = engine::createObject("layer")->add<TestLayer>();
  layer.opener = engine::createObject("opener");
  layer.opener->add<engine::Button>();
  run.tempUiLayers = {&layer};
  run.ChangeState(States::OTHER);
  // Returning to GAME closes the layers, and TestLayer sets the focus as it closes. A step of the
  // state change that touched the selection afterwards would take the focus from the opener again.
  run.ChangeState(States::GAME);
  EXPECT_EQ(engine::selection::get(), layer.opener);
}

TEST_F(Run, givesMenuButtonsToTheInnermostWindowOfTheSettings) {
  services->add<KeyBinding>();
  const int pad = engine::input::fake::connectPad();
  const auto press = [&](const char* button) {
    for (bool down : {true, false}) {
      engine::input::fake::padButton(pad, button, down);
      frames(2);
    }
  };
  frames(2);
  run.ChangeState(States::PAUSE);
  run.SettingsGO = engine::createObject("settings");
  using Question = SettingsManager::warningType;
  const struct {
    // A reference, so the loop that creates the windows fills the fields of the settings and the
    // run directly. The rows go from the innermost window to the outermost, and hiding one makes
    // the next row the innermost.
    Ref<engine::SceneObject>& window;
    Question asked;
  } windows[] = {{settings.warningGo, Question::resolution},
                 {settings.inp_keyBindingScreen, Question::input_reset},
                 {settings.controlMapper, Question::resolution},
                 {run.SettingsGO, Question::main_reset}};
  for (const auto& [window, asked] : windows) window = engine::createObject("window");
  settings.controlMapperDefault = engine::createObject("first");
  settings.controlMapperDefault->add<engine::Button>();
  for (const auto& [window, asked] : windows) {
    // Starting from resolution, the rows that expect resolution prove that y did nothing there,
    // although a window further out would have asked for a reset.
    settings.curWarnType = Question::resolution;
    press("y");
    EXPECT_EQ(settings.curWarnType, asked);
    if (window == run.SettingsGO) break;
    settings.closed = true;
    press("b");
    EXPECT_EQ(engine::selection::get() == settings.controlMapperDefault,
              window == settings.controlMapper);
    window->setActive(false);
  }

  settings.WarningClose();
  settings.destr_scroll = &engine::createObject("bar")->add<engine::ScrollBar>();
  // The stick stays pushed from here on. The bar must rest at 1 until _tab is destroyFilters; then
  // ten frames take off 0.4, about 0.04 a frame.
  engine::input::fake::padAxis(pad, "righty", -1);
  frames(5);
  EXPECT_EQ(settings.destr_scroll->value(), 1);
  settings._tab = SettingsManager::tabs::destroyFilters;
  frames(10);
  EXPECT_NEAR(settings.destr_scroll->value(), 0.6f, 0.01f);
}

TEST_F(Run, calmsMonstersNearTheStart) {
  hero(0);
  frames(1);
  // From a sight of 6, a monster at 5 keeps a third, one at 6.5 keeps half and one at 7.5 keeps it
  // whole.
  const struct { float distance, sight; } cases[] = {{5, 2}, {6.5f, 3}, {7.5f, 6}};
  for (const auto& [distance, sight] : cases) {
    const auto ai = monster({distance, 0}).get<AIController>();
    ai->agrRange = 6;
    run.mobsAI = {ai};
    run.Recalculate_AI_Range();
    EXPECT_FLOAT_EQ(ai->agrRange, sight) << distance;
  }
}

TEST_F(Run, gearTowerAndPerkRaiseTheGoldThatIsFound) {
  const auto finder = hero(0);
  frames(2);
  finder->getGoldModEffect = 15;
  run._towerModifier = 1.5f;
  finder->PassiveSkills().AddParams(PerkEffectTypes::params_coinsModPercent, 10);
  // The bonuses multiply and the fraction is dropped: 100 * 1.15 for gear * 1.5 for the tower *
  // 1.1 for the perk = 189.75, so 189. Gold from a peer leaves out the perk: 100 * 1.15 * 1.5 =
  // 172.5, so 172. A loss is not raised.
  const struct {
    int coins;
    bool bonuses, fromPeer;
    int expected;
  } cases[] = {{100, true, false, 189},
               {100, true, true, 172},
               {100, false, true, 100},
               {-50, true, false, -50}};
  for (const auto& [coins, bonuses, fromPeer, expected] : cases) {
    run.moneyMod = 0;
    run.AddMoney(coins, bonuses, fromPeer, false);
    EXPECT_EQ(run.moneyMod, expected);
  }
  // These counters run across the four cases: the loss counts as 50 spent and is left out of the
  // coins earned.
  EXPECT_EQ(run.spend_gold_counter, 50);
  EXPECT_EQ(run.coinsCounter, 189 + 172 + 100);
  EXPECT_EQ(purse::earn(100), 189) << "what the statistics count";
}

TEST_F(Run, losesNoCoinOrGemThatComesWhileOthersAreCounted) {
  frames(2);
  for (int wait : {0, 3, 30, 0}) {
    run.AddMoney(20, false, false, false);
    run.AddCrystall(2, false, false);
    frames(wait);
  }
  frames(120);
  EXPECT_EQ(run.curMoney, 80);
  EXPECT_EQ(run.curGems, 8);
  EXPECT_EQ(FileBasedPrefs::GetInt("gems"), 8);
}

// Each hero's remaining rest must be saved, or the second player's tavern bonus would never end.
TEST_F(Run, keepsWhatIsLeftOfEachHerosRest) {
  FileBasedPrefs::SetInt("bld_tavern", 5);
  for (const int player : {0, 1}) {
    const auto resting = hero(player);
    resting->charClass = CharacterClasses(player);
    run.Player_Add(resting);
    const auto rest = engine::makeAsset<Buff>();
    rest->buffType = BuffTypes::XP_mod_rest;
    // The effect runs in seconds and the saved rest in minutes: 180 seconds must read back as 3
    // and 240 as 4. The 15 saved below is an old value that has to be replaced.
    rest->time(60.f * float(player + 3));
    resting->AddEffect(rest);
    TimePrefs::SaveRestBuffRemaining(player, 15);
  }
  run_end::saveRestBonus(run);
  EXPECT_NEAR(TimePrefs::LoadRestBuffRemaining(0), 3, 0.1);
  EXPECT_NEAR(TimePrefs::LoadRestBuffRemaining(1), 4, 0.1);

  // Without internet, there is no such bonus, and the saved rest stays.
  run.playerList[0]->RemoveEffect(BuffTypes::XP_mod_rest);
  TimePrefs::SaveRestBuffRemaining(0, 15);
  run_end::saveRestBonus(run);
  EXPECT_EQ(TimePrefs::LoadRestBuffRemaining(0), 15);
}

TEST_F(Run, countsLargeSumsFaster) {
  frames(2);
  run.moneyMod = 250;
  // A frame moves a tenth of what is waiting, rounded down: 25 of 250, then 22 of 225, then 20 of
  // 203. The last two steps show where this ends: 110 left still gives 11, but 99 left gives a
  // single coin.
  for (int expected : {25, 47, 67, 85, 101, 115, 128, 140, 151, 152}) {
    frames(1);
    EXPECT_EQ(run.curMoney, expected);
  }
}

TEST_F(Run, valorFillsOnlyUpToTheNextPerk) {
  // The widgets only have to exist.
  const auto widget = [](auto& field) {
    using Widget = std::remove_reference_t<decltype(*field)>;
    field = &engine::createObject("widget")->template add<Widget>();
  };
  widget(run.rich_clearProgress);
  widget(run.rich_clears_prev);
  widget(run.rich_clears_next);
  widget(run.clearProgress_bg);
  widget(run.clearProgress_fill);
  const auto player = hero(0);
  player->SetPerksCounter(19);
  using Kind = LocationTypes;
  // Compare the rows: building level 1 turns 3 points into 9, and depth 99 turns 9 into 15. In a
  // boss arena, a value of 4 gives 4 at level 2 but only 1 at level 1.
  const struct {
    Kind kind;
    int building, difficulty, depth, value, expected;
  } cases[] = {
      {Kind::generatedDungeon, 1, 2, 23, 1, 9},  {Kind::generatedDungeon, 0, 2, 23, 1, 3},
      {Kind::bossArena, 1, 0, 23, 4, 1},         {Kind::bossArena, 2, 0, 23, 4, 4},
      {Kind::bossArena, 2, 0, 23, 1, 2},         {Kind::generatedSublocation, 2, 0, 23, 4, 1},
      {Kind::generatedDungeon, 1, 2, 99, 1, 15}, {Kind::generatedDungeon, 1, 2, 99, 1, 20}};
  for (const auto& c : cases) {
    run.locationType = c.kind;
    run.ActualDifficulty(DifficultySettings::Levels(c.difficulty));
    run.curDungLvl = c.depth;
    FileBasedPrefs::SetInt("bld_perkPointsMod", c.building);
    // The last row starts at 18. Its 15 points would make 33, but the bar stops at 20.
    player->ClearCounterProgress(c.expected == 20 ? 18 : 0);
    run.ClearProgressFunction(player, c.value);
    EXPECT_EQ(player->ClearCounterProgress(), c.expected);
  }

  // The stairs stop game time and then wait for the bar.
  frames(1);
  engine::time::scale(0);
  // The bar has to advance while game time stands still; on scaled time it would never finish, and
  // the stairs would wait forever.
  EXPECT_TRUE(run.perkShowProcess());
  frames(100);
  EXPECT_FALSE(run.perkShowProcess());

  const auto second = hero(1);
  for (const auto& each : {player, second}) run.Player_Add(each);
  run.locationType = Kind::bossArena;
  FileBasedPrefs::SetInt("bld_perkPointsMod", 0);
  run.ActualDifficulty(DifficultySettings::Levels::Normal);
  run.ClearProgressIncrement(1);
  frames(2);
  EXPECT_EQ(second->ClearCounterProgress(), 1) << "he has it before his bar is shown";
}

TEST_F(Run, namesItsFloor) {
  run.curDungLvl = 3;
  EXPECT_EQ(display::floorTitle(run, false), "Catacombs Lv.3");
  run.ActualDifficulty(DifficultySettings::Levels::Inferno);
  run.customTitleID = "crypt";
  EXPECT_EQ(run.GetCurrentFloorName(), "Crypt Lv.3") << "its own title knows no difficulty";

  run.locationType = LocationTypes::staticLocation;
  run.customTitleID = "nameless";
  FileBasedPrefs::SetString("loc", "floor_crypt");
  EXPECT_EQ(run.GetCurrentFloorName(), "Crypt:\n");
  EXPECT_EQ(display::floorTitle(run, false), "") << "only the result borrows a name";
  FileBasedPrefs::SetString("loc", "floor_waterDungBoss");
  EXPECT_EQ(run.GetLocation(), Locations::waterDung);
}

// The game's own run controller, with its screen.
class RunPage : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // Must stay below game: members are initialised in the order of their declaration, and spawning
  // needs the game's resources.
  Ref<GameManager> run =
      engine::spawn(engine::resources::find<engine::SceneObject>("Run/Controller"))
          ->get<GameManager>();
};

TEST_F(RunPage, showsTitleAndGoldAndPauses) {
  game.run(2.5);
  EXPECT_EQ(FloorMessages::Instance->rich_messageText->text(), "Catacombs lv.1");
  EXPECT_GT(FloorMessages::Instance->rich_messageText->colour.a, 0.5f);
  run->AddMoney(1234, false, false, false);
  game.run(5);
  EXPECT_EQ(run->curMoneyText->text(), "1,234");
  EXPECT_LT(FloorMessages::Instance->rich_messageText->colour.a, 0.01f);

  engine::input::fake::key("Escape", true);
  game.run(0.1);
  EXPECT_TRUE(run->PauseGO->isActive());
  EXPECT_EQ(engine::time::scale(), 0);
  run->DefPause->get<engine::Button>()->click();
  game.run(0.3);  // until it has faded
  EXPECT_FALSE(run->PauseGO->isActive());
  EXPECT_EQ(engine::time::scale(), 1);
}
