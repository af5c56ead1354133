/*
 * Plays the start of the game from the launch scene to the tutorial, the base or a saved floor,
 * and checks what is then in the preferences, the save file and the copy held by the platform
 * service. A test builds a Start with stored values, writes files if it needs them, launches,
 * answers the questions as a Visitor with a certain device, and waits for a scene. Files, date and
 * sign-in have to be prepared before launch(), because the menu decides by them what to ask. The
 * later tests of saving return to the base at pretended hours to see when a file may be
 * overwritten.
 */
#include "game/flow/main_menu.h"

#include <gtest/gtest.h>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/platform/game_services.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/persistence/grants.h"
#include "game/persistence/snapshot.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::platform::Device;
using Prefs = FileBasedPrefs;
using With = Visitor::With;
namespace fake = engine::input::fake;

namespace {

using Values = std::vector<std::pair<std::string, int>>;
// With these two values a start leads to the base and not to the tutorial.
const Values fortress{{"bld_base", 1}, {"tutorialCheck", 1}};

// A single start of the game.
struct Start {
  engine::Game game;

  // The sets are stored in the order given, so a later one overrides an earlier one with the same
  // key. Language and preferences are set once the game exists, but before launch() loads the
  // first scene that could read them.
  explicit Start(std::initializer_list<Values> stored = {}, const char* language = "en",
                 Device device = Device::PC)
      : game({.content = "content",
              .baked = "baked",
              .headless = true,
              .seed = 1,
              .device = device}) {
    for (const char* name : {"LANGUAGE", "LC_ALL"}) setenv(name, language, 1);
    for (const Values& values : stored) store(values);
  }
  // Each test that uses a Start thereby also checks that no error was logged. The date and the
  // language belong to the whole process, so they are put back here, or the next test would
  // inherit them.
  ~Start() {
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    engine::Date::pretend({});
    setenv("LC_ALL", "C", 1);
    unsetenv("LANGUAGE");
  }

  static void store(const Values& values) {
    for (const auto& [key, value] : values) Prefs::SetInt(key, value);
  }
  // Runs until the menu has asked its question or is closing.
  void launch() {
    engine::scenes::load("launch");
    game.run(1.6);
  }
};

// The fallback of -77 makes a key that was never stored fail, even where 0 is expected.
void expect(const Values& values) {
  for (const auto& [key, value] : values) EXPECT_EQ(Prefs::GetInt(key, -77), value) << key;
}

// An empty text means that the panel is not there, which the tests use to see that no question is
// open.
std::string question() {
  const auto message = Visitor::find("panel/message");
  return message ? message->get<engine::Label>()->text() : "";
}

// The level goes into the last entry of the list, less one: level 5 gives [0,1,0,0,4] and level 1
// gives [0,1,0,0,0]. The date in it is 4 March 2031, 5:05, which other tests rely on.
std::string saveOfLevel(int level) {
  return R"({"date_year":2031,"date_month":3,"date_day":4,"date_hour":5,"date_minute":5,)"
         R"("gold":900,"chekcTutorial":1,"buildingsLvls":[0,1,0,0,)" +
         std::to_string(level - 1) + "]}";
}

// With a gamepad, each answer has its own button.
void answer(Visitor& visitor, With device, bool yes, const char* button = nullptr) {
  // The name of the button is ignored here, so the same call also works for panels whose buttons
  // have other names.
  if (device == With::Gamepad) return visitor.press(yes ? "a" : "b");
  visitor.use(button ? button : yes ? "yes" : "no");
}

}  // namespace

TEST(MainMenu, showsTheTitleToANewPlayer) {
  for (const bool isSignedIn : {false, true}) {
    Start start;
    if (isSignedIn) engine::services::provider(engine::services::Provider::Local);
    start.launch();
    // The title has to be still there after these three seconds. The tutorial is awaited only
    // afterwards.
    start.game.run(3);
    EXPECT_EQ(engine::scenes::active()->name(), "mainMenu") << "signed in: " << isSignedIn;
    EXPECT_TRUE(arrivesAt("_tutorial_light"));
  }
}

TEST(MainMenu, beginsANewGameInTheLanguageOfTheDevice) {
  Start start({}, "uk");
  engine::Date::pretend(engine::Date::of(2031, 3, 4, 5));
  start.launch();
  ASSERT_TRUE(arrivesAt("_tutorial_light"));
  EXPECT_EQ(engine::texts::language(), "uk");
  // Month, day and hour are stored as pretended, but the year is one less: 2030 for 2031.
  expect({{"lang", 2},
          {"bld_war", 1},
          {"bld_base", 1},
          {"catacombs", 1},
          {"gems", 50},
          {"Autosave", 1},
          {"year", 2030},
          {"month", 3},
          {"day", 4},
          {"hour", 5}});
  EXPECT_EQ(engine::log::count(engine::log::Level::Warning), 0);

  // At the next start, progress is kept, and only the last run is reset.
  start.store({{"tutorialCheck", 1},
               {"gems", 7},
               {"lang", 4},
               {"set_light", 0},
               {"curDeep", 9},
               {"realDeep", 9}});
  // The stored language 4, German, now wins over the device's Ukrainian. Of the run, curDeep goes
  // from 9 back to 1 and realDeep to 0, while gems and settings stay.
  start.launch();
  ASSERT_TRUE(arrivesAt("Base"));
  EXPECT_EQ(engine::texts::language(), "de");
  expect({{"gems", 7}, {"set_light", 0}, {"curDeep", 1}, {"realDeep", 0}});
}

TEST(MainMenu, offersFiveLanguagesIfTheDeviceUsesAnother) {
  for (const With device : Visitor::everyDevice) {
    Start start({}, "fr");
    start.launch();
    start.game.run(3);
    // As long as the language is not chosen, no new game has been stored.
    ASSERT_FALSE(Prefs::HasKey("bld_base"));
    Visitor(device).use("lang_pt");
    ASSERT_TRUE(arrivesAt("_tutorial_light"));
    EXPECT_EQ(engine::texts::language(), "pt-BR");
  }
}

TEST(MainMenu, offersAnEarlierSaveThatIsWorthIt) {
  // A file is offered from level 5 on and not at level 4, whereas a cloud copy of level 2 is
  // enough. The last row has a good file beside a broken cloud copy and expects no offer: for a
  // player who is signed in, the file does not stand in for the cloud.
  const struct {
    std::string file, cloud;  // cloud: empty if not signed in
    With device;
    bool offered, taken;
  } cases[] = {{saveOfLevel(4), "", With::Mouse, false, false},
               {"{broken", "", With::Mouse, false, false},
               {saveOfLevel(5), "", With::Gamepad, true, true},
               {saveOfLevel(5), "", With::Gamepad, true, false},
               {saveOfLevel(5), "", With::Touch, true, false},
               {"", saveOfLevel(2), With::Mouse, true, true},
               {saveOfLevel(5), "{broken", With::Mouse, false, false}};
  for (const auto& [file, cloud, device, offered, taken] : cases) {
    SCOPED_TRACE(file + " | " + cloud);
    Start start;
    engine::files::write(SavingData::path, file);
    if (!cloud.empty()) {
      engine::services::provider(engine::services::Provider::Local);
      engine::files::write("services/backupSaveData.save", cloud);
    }
    start.launch();
    // The question shows the date of the save as day/month/year, so the text sought is that of
    // saveOfLevel().
    ASSERT_EQ(question().find("4/3/2031 5:05") != std::string::npos, offered) << question();
    Visitor visitor(device);
    if (offered) answer(visitor, device, taken);
    ASSERT_TRUE(arrivesAt(taken ? "Base" : "_tutorial_light"));
    // The 50 gems are the gift of a new game. The save contains none, so taking it leaves 0.
    expect({{"bld_war", 1}, {"gems", taken ? 0 : 50}});
    EXPECT_EQ(Prefs::GetInt("money"), taken ? 900 : 0);
    EXPECT_EQ(engine::files::read(SavingData::path) == file, !taken);  // the game now saves here
  }
}

TEST(MainMenu, doesNotLoadASaveThatTheGameIsTooOldFor) {
  for (const With device : Visitor::everyDevice) {
    Start start;
    // Dropping the first character removes the opening brace, so the version becomes the first
    // field of the same object.
    const std::string file = R"({"gameVersion":"99.0",)" + saveOfLevel(5).substr(1);
    engine::files::write(SavingData::path, file);
    start.launch();
    EXPECT_NE(question().find("99.0"), std::string::npos) << question();
    Visitor visitor(device);
    // A gamepad can press its yes button even though the panel has none. That press must do
    // nothing, and the refusal after it must still work.
    if (device == With::Gamepad) answer(visitor, device, true);
    EXPECT_FALSE(Visitor::find("panel/yes"));
    answer(visitor, device, false);
    ASSERT_TRUE(arrivesAt("_tutorial_light"));
    EXPECT_EQ(Prefs::GetInt("money"), 0);
  }
}

TEST(SaveFile, isWrittenAtHomeOnceAnHourButNotOverAGreaterGuild) {
  // The gold in the file tells which visit wrote it last. The second visit falls in the same hour
  // and writes nothing, and the third is a day later and writes 3. The fourth has a new hour, but
  // its mine of level 2 is below the 3 in the file, so 3 stays. With the mine at 3 again, the
  // fifth writes 5, and the sixth has saving switched off.
  const struct {
    int day, hour;
    Values stored;
    int goldInFile;
  } visits[] = {{4, 5, {{"money", 1}, {"bld_mine", 3}}, 1},
                {4, 5, {{"money", 2}}, 1},
                {5, 5, {{"money", 3}}, 3},
                {5, 6, {{"money", 4}, {"bld_mine", 2}}, 3},
                {5, 7, {{"money", 5}, {"bld_mine", 3}}, 5},
                {5, 8, {{"money", 6}, {"set_autosaveLocal", 0}}, 5}};
  Start start({fortress});
  for (const auto& [day, hour, stored, goldInFile] : visits) {
    engine::Date::pretend(engine::Date::of(2031, 3, day, hour));
    start.store(stored);
    skipLessons();
    engine::scenes::load("Base");
    start.game.run(0.1);
    EXPECT_EQ(SavingData::GetDATA().value().gold, goldInFile) << day << ", " << hour;
  }
}

TEST(SaveFile, givesWayToAnotherGameOnlyAfterAQuestion) {
  // Only an empty file is replaced without a question. One that cannot be read, or has hardly any
  // content, might still be someone's progress and is asked about.
  const struct {
    std::string file;
    bool isAsked;
  } cases[] = {{"", false},
               {saveOfLevel(1), true},
               {saveOfLevel(5), true},
               {R"({"maxRaids":3})", true},
               {"{broken", true}};
  Start start({fortress});
  skipLessons();
  engine::scenes::load("Base");
  start.game.run(4);
  Visitor visitor(With::Mouse);
  for (const auto& [file, isAsked] : cases) {
    SCOPED_TRACE(file);
    engine::files::write(SavingData::path, file);
    visitor.use("saveByHand");
    // Read before the answer: where a question is open, the file must still be untouched.
    EXPECT_EQ(engine::files::read(SavingData::path) == file, isAsked);
    if (isAsked) visitor.use("replaceProgress");
    start.game.run(0.5);
    EXPECT_NE(engine::files::read(SavingData::path), file);
    visitor.use("understood");
  }
}

TEST(SaveFile, isReplacedByItselfOnlyWithWhatContinuesIt) {
  const std::string file = saveOfLevel(1);
  // The stored day 63 is the day of the year of 4 March (31 + 28 + 4), and the hour is 5, just as
  // in the file. That match lets the game know the file as its own. Without it, the same file
  // counts as another game's.
  const struct {
    Values stored;
    bool isOwn;
  } cases[] = {{{{"lastAutoSaveDay", 63}, {"lastAutoSaveHour", 5}}, true},  // from an older version
               {{}, false}};
  for (const auto& [stored, isOwn] : cases) {
    SCOPED_TRACE(isOwn);
    Start start({fortress, stored});
    engine::files::write(SavingData::path, file);
    skipLessons();
    int hour = 5;
    // Each homecoming is a full start one hour later than the last, from 6 o'clock on, so the
    // hourly saving is due every time. The result is the file as it is afterwards.
    const auto comeHome = [&] {
      engine::Date::pretend(engine::Date::of(2031, 3, 4, ++hour));
      start.launch();
      EXPECT_TRUE(arrivesAt("Base"));
      start.game.run(1);
      return engine::files::read(SavingData::path).value();
    };
    const auto isAsked = [] { return SettingsManager::Instance->loadingWindowIsActive; };
    EXPECT_EQ(comeHome() != file, isOwn);
    EXPECT_EQ(isAsked(), !isOwn);
    // A file of its own is overwritten without a window, so there is nothing to answer.
    if (isOwn) continue;
    Visitor visitor(With::Mouse);
    visitor.use("keepProgress");
    // The refusal has to last beyond a restart: an hour later the file is still the same and no
    // window opens.
    EXPECT_EQ(comeHome(), file);
    EXPECT_FALSE(isAsked()) << "once is enough";
    visitor.use("saveByHand");
    visitor.use("replaceProgress");
    start.game.run(0.5);
    const auto saved = engine::files::read(SavingData::path);
    EXPECT_NE(saved, file);
    // Once the player has agreed to the replacement, the file belongs to this game, and the next
    // homecoming writes over it unasked.
    EXPECT_NE(comeHome(), saved);
  }
}

TEST(PlatformSave, isReplacedOnlyWithWhatContinuesItOrAfterAQuestion) {
  constexpr const char* place = "services/backupSaveData.save";
  for (const std::string& save : {std::string(), saveOfLevel(1), std::string("{broken")}) {
    SCOPED_TRACE(save);
    // Saving to the local file is off, so what is tested is the copy at the service alone.
    Start start({fortress, {{"set_autosaveLocal", 0}}});
    engine::services::provider(engine::services::Provider::Local);
    engine::files::write(place, save);
    skipLessons();
    int hour = 5;
    const auto comeHome = [&] {
      engine::Date::pretend(engine::Date::of(2031, 3, 4, ++hour));
      start.launch();
      EXPECT_TRUE(arrivesAt("Base"));
      start.game.run(1);
      return engine::files::read(place).value();
    };
    const auto isAsked = [] { return SettingsManager::Instance->loadingWindowIsActive; };
    // A broken copy counts as foreign too. Only an empty one is filled without asking.
    const bool isForeign = !save.empty();
    EXPECT_EQ(comeHome() == save, isForeign);
    EXPECT_EQ(isAsked(), isForeign);
    if (isForeign) {
      Visitor visitor(With::Mouse);
      visitor.use("keepProgress");
      EXPECT_EQ(comeHome(), save);
      EXPECT_FALSE(isAsked()) << "once is enough";
      // After a refusal the game no longer asks by itself. Switching the saving off and on again
      // brings the question back, and this time it is answered with yes.
      for (const bool isOn : {false, true})
        SettingsManager::Instance->login_autosaveGameServices->value(isOn);
      start.game.run(0.5);
      visitor.use("replaceProgress");
      start.game.run(0.5);
    }
    const auto saved = engine::files::read(place);
    EXPECT_NE(saved, save);
    // From here on the copy is the game's own in all three cases, so an hour later it is renewed
    // without a window.
    EXPECT_NE(comeHome(), saved);
    EXPECT_FALSE(isAsked());
  }
}

TEST(SaveFile, isLoadedAtHomeAfterAQuestion) {
  for (const With device : Visitor::everyDevice) {
    Start start({fortress, {{"money", 3}}});
    engine::files::write(SavingData::path, saveOfLevel(5));
    skipLessons();
    start.launch();
    ASSERT_TRUE(arrivesAt("Base"));
    start.game.run(0.5);
    Visitor visitor(device);
    // Refusing comes first, in the same visit, so it is also shown that the question can be opened
    // again. The money stays 3 and then becomes the 900 of the file.
    for (const bool isTaken : {false, true}) {
      visitor.use("loadSave");
      start.game.run(0.3);
      visitor.use(isTaken ? "replaceProgress" : "keepProgress");
      start.game.run(0.3);
      EXPECT_EQ(Prefs::GetInt("money"), isTaken ? 900 : 3);
    }
    EXPECT_TRUE(arrivesAt("Base"));
  }
}

TEST(MainMenu, asksTwiceBeforeASavedFloorIsGivenUp) {
  for (const With device : Visitor::everyDevice) {
    Start start({fortress, {{"NeedLoadingAutosave", 1}, {"curDeep", 4}}});
    start.launch();
    Visitor visitor(device);
    const std::string asked = engine::texts::translate("UI/MainMenu/LoadDungWarning");
    ASSERT_EQ(question(), asked);
    // The first no only leads to a second question, which has its own panel and buttons, so
    // question() finds nothing. Cancelling there returns to the first one with the floor still
    // stored. Only the confirmation clears the flag and sets curDeep from 4 to 1.
    answer(visitor, device, false);
    ASSERT_EQ(question(), "");
    answer(visitor, device, false, "btn_cancel");
    ASSERT_EQ(question(), asked);
    expect({{"NeedLoadingAutosave", 1}, {"curDeep", 4}});
    answer(visitor, device, false);
    answer(visitor, device, true, "btn_confirm");
    ASSERT_TRUE(arrivesAt("Base"));
    expect({{"NeedLoadingAutosave", 0}, {"curDeep", 1}});
  }
}

TEST(MainMenu, takesTheDeviceInThePlayersHand) {
  constexpr int gamepad = 2, keyboard = 3;
  Start start({fortress, {{"NeedLoadingAutosave", 1}, {"curDeep", 4}, {"input", gamepad}}});
  start.launch();
  expect({{"input", keyboard}});  // last time's gamepad is not connected
  const int pad = fake::connectPad();
  for (const bool down : {true, false}) {
    fake::padButton(pad, "b", down);
    start.game.run(0.1);
  }
  expect({{"input", gamepad}});
}

TEST(MainMenu, resumesWhereAFloorWasSaved) {
  // The first row resumes in the stored place itself. The second was saved in an ambush, so the
  // floor before it is played again, and its 50 gold are expected as gathered. The third takes
  // place, depth and gold from the reserve keys: floor_tomb, 3 and 0.
  const struct {
    const char *flag, *place, *before, *resumed, *term;
    int depth, gathered;  // gathered: gold collected from a floor that is now played again
  } cases[] = {
      {"NeedLoading", "_shop", "floor_crypt", "_shop", "LoadDungWarning", 2, 50},
      {"NeedLoadingAutosave", "_ambush", "floor_crypt", "floor_crypt", "LoadDungWarning", 2, 50},
      {"NeedLoadingAutosaveReserve", "_shop", "", "floor_tomb", "LoadDungReserveWarning", 3, 0}};
  for (const auto& [flag, place, before, resumed, term, depth, gathered] : cases) {
    SCOPED_TRACE(flag);
    Start start({fortress,
                 {{flag, 1},
                  {"curDeep", 2},
                  {"curDeepReserve", 3},
                  {"autoLootCoins", 50},
                  {"autoLootCoinsReserve", 0}}});
    Prefs::SetString("loc", place);
    Prefs::SetString("prevLocation", before);
    Prefs::SetString("prevLoc_temp", "floor_crypt");
    Prefs::SetString("locReserve", "floor_tomb");
    for (const char* part : {"data", "objData", "mobsData", "invData"})
      Prefs::SetString(std::string("reserve_dungData_") + part, "{}");
    start.launch();
    EXPECT_EQ(question(), engine::texts::translate(std::string("UI/MainMenu/") + term));
    Visitor(With::Mouse).use("yes");
    // Stops at the first frame in which the scene to resume is stored. The limit of 200 frames
    // lets a resume that never comes fail instead of hanging.
    for (int i = 0; i < 200 && !Prefs::HasKey("sceneName"); ++i) start.game.frame();
    EXPECT_EQ(Prefs::GetString("sceneName", ""), resumed);
    // In the third case prevLocation was empty, and the name can only come from prevLoc_temp.
    EXPECT_EQ(Prefs::GetString("prevLocation", ""), "floor_crypt");
    expect({{"ForcedFullLoading", 1}, {"curDeep", depth}, {"autoLootCoins", gathered}});
  }
}

TEST(MainMenu, offersTheTutorialUntilItIsPassedOrSkipped) {
  Start start({{{"bld_base", 1}}});
  start.launch();
  ASSERT_TRUE(Visitor::find("LoadTutorialWarn"));
  // On a gamepad this is the no, and skipping is then stored as if the tutorial had been passed.
  Visitor(With::Gamepad).press("b");
  ASSERT_TRUE(arrivesAt("Base"));
  expect({{"tutorialCheck", 1}});
}

TEST(MainMenu, remembersThatTheTutorialWasPassed) {
  const Values progress{{"tutorialCheck", 1}, {"gems", 7000}, {"bld_war", 25}};
  // This fortress is the value of bld_base and hides the constant of the same name. Even with 0 or
  // -1 there, tutorialCheck alone leads to the base.
  for (const int fortress : {0, -1}) {
    Start start(
        {{{"bld_base", fortress}, {"money", -2'000'000'000}, {"antidote", 7000}}, progress});
    start.launch();
    ASSERT_TRUE(arrivesAt("Base"));
    expect(progress);
    // Values out of range are pulled back: the debt becomes 0 and 7000 antidotes become 1000. The
    // 7000 gems, however, are left as they are.
    expect({{"money", 0}, {"antidote", 1000}});
  }
}

TEST(MainMenu, bringsAnOldStoreUpToDateOnce) {
  const Values old{{"lang", 1},
                   {"towerBossLvlCounter", 7},
                   {"obsidianTowerEndless", 3},
                   {"bld_attributes", 2},
                   {"bld_arch", 1},
                   {"bld_campLevel", 0},
                   {"bld_trader", 4},
                   {"bld_campChance", 1},
                   {"set_logToGpgs", 0},
                   {"set_destrFilters", 1},
                   {"bld_landfill", 0},
                   {"autoTarget", 0},
                   {"inp_gamepadManualSprint", 0},
                   {"campaingComplete", 0}};
  Start start({{{"bld_base", 1}}, old}, "de");
  for (int i = 0; i < 4; ++i)
    engine::files::write("data/_data" + std::to_string(i) + ".json", "{\"old\":1}");
  Prefs::SetString("PendingItemsGrant_Json", R"({"revision": 5, "items": [{}], "account": "7f"})");
  start.launch();
  // The stored language 1 gives way to that of the device, 4. The one tower counter of 7 is moved
  // to numbered ones, and the old key is left at 0.
  expect({{"lang", 4},
          {"towerBossLvlCounter", 0},
          {"towerBossLvlCounter0", 7},
          {"towerBossLvlCounter5", 7},
          {"campaingComplete", 1},
          {"bld_attributes", 3},
          {"bld_campLevel", 2},
          {"bld_campChance", 4},
          {"set_logToGpgs", 1},
          {"bld_landfill", 1},
          {"autoTarget", 1},
          {"inp_gamepadManualSprint", 1}});
  EXPECT_EQ(Prefs::GetString("dungData_data", ""), "{\"old\":1}");
  EXPECT_TRUE(ItemsGrantStorage::Load("7f")) << "the gift waits for that account alone";
  EXPECT_FALSE(ItemsGrantStorage::HasPending());
  // The same old values are stored again and must now survive a start, since a store that has been
  // converted once is not converted again.
  start.store(old);
  start.launch();
  expect(old);
}

TEST(MainMenu, aTelevisionWaitsForAPressAndIsPlayedWithItsGamepad) {
  Start start({}, "ru", Device::TV);
  const int pad = fake::connectPad();
  start.launch();
  // Without a press the game stays in the launch scene, however long after the usual start this
  // is.
  start.game.run(2);
  EXPECT_EQ(engine::scenes::active()->name(), "launch");
  EXPECT_EQ(Visitor::find("tmp_tvWarning")->get<engine::Label>()->text(),
            engine::texts::translate("UI/MainMenu/TVWarning"));
  for (const bool down : {true, false}) {
    fake::padButton(pad, "x", down);
    start.game.run(0.1);
  }
  ASSERT_TRUE(arrivesAt("_tutorial_light"));
  expect({{"lang", 1}, {"input", 2}});
  EXPECT_TRUE(KeyBinding::menusUseGamepad());
}

TEST(MainMenu, takesRandomPresses) {
  // Each step has its own seed, 1000 to 1299 in the first run and 2000 to 2299 in the second, so
  // no two runs share their presses. The French device and the save of level 5 put both the choice
  // of language and the offer in their way.
  for (const std::uint64_t seed : {1, 2, 3}) {
    Start start({}, "fr");
    engine::files::write(SavingData::path, saveOfLevel(5));
    start.launch();
    Visitor visitor(With::Mouse);
    for (int i = 0; i < 300 && engine::scenes::active()->name() == "mainMenu"; ++i)
      visitor.mash(1, seed * 1000 + std::uint64_t(i));
    // A new game and the loaded save both have 1 here, so whichever way the presses led, a game
    // has properly begun.
    EXPECT_EQ(Prefs::GetInt("bld_war"), 1);
  }
}
