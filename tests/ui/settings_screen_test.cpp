/*
 * Plays through the settings page and what hangs on it: the options, their storage, the language,
 * the window size, the account name, the comparison of saves and the mouse pointer. A
 * SettingsScene starts the game with a chosen device and display, and most tests then either set a
 * control directly or let a Visitor work it like a player. The results are read from the parts of
 * the game that an option steers, not just from the control. Preferences link these steps, since
 * they carry a choice over a closed page, a loaded scene or a restart.
 */
#include <filesystem>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/input/devices.h"
#include "engine/input/touch_stick.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/frame_rate.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/music.h"
#include "game/foundation/sfx.h"
#include "game/input/key_binding.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/snapshot.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/kit/cursor.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/ui/settings_support.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using S = SettingsManager;
using With = Visitor::With;
using Inactive = SceneObject::Inactive;
namespace fake = engine::input::fake;

namespace {

constexpr auto control = SettingsScene::control;
constexpr auto set = SettingsScene::set;

// Brings the three kinds of control to one number: a toggle gives 0 or 1, a slider its value and a
// dropdown the index of its choice. What is neither toggle nor slider is taken for a dropdown.
float shown(const std::string& name) {
  const auto c = control(name);
  if (const auto toggle = engine::as<engine::Toggle>(c)) return toggle->value();
  if (const auto slider = engine::as<engine::Slider>(c)) return slider->value();
  return float(engine::as<engine::Dropdown>(c)->value());
}

CameraController& rig() { return *CameraController::Instance; }
// Hidden objects are searched too, because the options for the stick are also tested on a PC.
engine::TouchStick& stick() { return *engine::findFirst<engine::TouchStick>(Inactive::Include); }
// The default of -1 keeps a missing key apart from a stored 0.
float stored(const char* key) { return float(FileBasedPrefs::GetInt(key, -1)); }

// The value of a control, and its visible effect. If an option is only read when needed,
// options_in_play_test.cpp or other tests check the effect.
const struct {
  // Null ends a group. The test then restarts and checks the group, before the next one overrides
  // some of its effects.
  const char* control;
  float value;
  // Read anew at each call, so one row can be checked before the change, after it and after a
  // restart.
  float (*seen)();
  // What seen gives once the value is set. The two can differ in kind: choice 3 of vid_fps means a
  // cap of 120 frames.
  float expected;
} options[] = {
#define SEEN(what) [] { return float(what); }
    {"main_language", 4, SEEN(engine::texts::language() == "de"), 1},
    {"main_autoTarget", 0, SEEN(S::AutoLockOn()), 0},
    {"main_targetSelection", 1, SEEN(S::main_targetSelection()), 1},
    {"main_autoGetDrop", 0, SEEN(S::main_autoGetDrop()), 0},
    {"main_autoEquip", 1, SEEN(S::main_autoEquip()), 1},
    {"main_destrWithoutWarn", 1, SEEN(S::main_destrWithoutWarn()), 1},
    {"main_showMapAndPets", 2, SEEN(S::main_showMapAndPets()), 2},
    {"main_halfInventory", 1, SEEN(KeyBinding::_splitScreenHalfInventory), 1},
    {"main_hidePassEffs", 1, SEEN(S::main_hidePassEffs()), 1},
    {"main_blood", 0, SEEN(S::main_blood()), 0},
    {"main_countFPS", 1, SEEN(engine::findFirst<FrameRate>()->showFPS), 1},
    {"inp_stickFloat", 0, SEEN(stick().followsThumb), 0},
    {"inp_stickRun", 1, SEEN(stick().runsByTilt), 1},
    {"inp_stickSens", 6, SEEN(stick().radiusFactor), 6},
    {"inp_arrowsSize", 1.25f, SEEN(TouchLayout::Instance->inputGO[1]->localScale().x), 1.25f},
    {"inp_gamepadIconsType", 2, SEEN(KeyBinding::Instance->activeGamepadType), 2},
    {"inp_forcedLockOn", 0, SEEN(S::inp_forcedLockOn()), 0},
    {"inp_viewWithStick", 0, SEEN(S::inp_viewWithStick()), 0},
    {"inp_gamepadManualSprint", 0, SEEN(S::inp_gamepadManualSprint()), 0},
    {"inp_gamepadVibrIntens", 0.5f, SEEN(S::VibrationIntensity()), 0.5f},
    {"main_vibration", 0, SEEN(S::NeedVibration(false)), 0},
    {"main_vibration_UI", 0, SEEN(S::NeedVibration(true)), 0},
    {"inp_autoSwitchGamepad", 1, SEEN(S::inp_autoSwitchGamepad()), 1},
    {"minUIPC", 0, SEEN(bool(Visitor::find("skillKeys"))), 0},
    {"tipsPC", 0, SEEN(bool(Visitor::find("tipKeys"))), 0},
    {"inp_cursorSystem", 0, SEEN(CustomCursorManager::Instance->systemCursor), 0},
    {"inp_cursorMod", 2, SEEN(bool(Visitor::find("pointer/sight"))), 1},
    {"inp_cursorSize", 20, SEEN(Visitor::find("pointer")->localScale().x), 2},
    {"vid_fullscreen", 0, SEEN(engine::window::mode().fullScreen), 0},
    {"vid_fps", 3, SEEN(engine::Game::current()->frameCap), 120},
    {"vid_brightness", 20, SEEN(rig().GetBrigtness(0)->brightness), 1.25f},
    {"vid_hdr", 0, SEEN(rig().cam()->gain), 1.45f},
    {"vid_blur", 0, SEEN(engine::findFirst<engine::Backdrop>(Inactive::Include)->isEnabled()), 0},
    {"vid_otherLight", 1, SEEN(S::vid_otherLight()), 1},
    {"vid_shadows", 0, SEEN(engine::findFirst<Mob>()->object().child("_shadow")->isActive()), 0},
    {"vid_efPoisn", 0, SEEN(S::vid_efPoisn()), 0},
    {"vid_efDmg", 0, SEEN(S::vid_efDmg()), 0},
    {"vid_popups", 0, SEEN(PopupTextManager::Instance->showPopup), 0},
    {"vid_otherEffects", 0, SEEN(S::vid_otherEffects()), 0},
    {"vid_destrContainer", 0, SEEN(S::vid_destrContainer()), 0},
    {"vid_deadBodies", 0, SEEN(S::vid_deadBodies()), 0},
    {"cam_speed", 0.7f, SEEN(rig().smooth), 0.7f},
    {"cam_offset", 0, SEEN(rig().smartCamera), 0},
    {"cam_offset_sprint", 0, SEEN(S::cam_offset_sprint()), 0},
    {"cam_shake", 0, SEEN(rig().shake), 0},
    {"sound_volSound", 0.3f, SEEN(SFXController::Instance->eventSource->volume), 0.3f},
    {"sound_volMusic", 0.2f, SEEN(MusicController::Instance->musicVolume), 0.2f},
    {"destr_enableFilters", 1, SEEN(control("destr_filtEquip")->interactable()), 1},
    {"destr_filtEquip", 1, SEEN(control("destr_equipRings")->interactable()), 1},
    {"destr_filtUnused", 1, SEEN(control("destr_unusedGems")->interactable()), 1},
    {"destr_equipQuality", 2, SEEN(S::destr_equipQuality()), 2},
    {"destr_equipPrice", 300, SEEN(S::destr_equipPrice()), 300},
    {"destr_filtEquipIfBad", 0, SEEN(S::destr_filtEquipIfBad()), 0},
    {"destr_filtEquipIfNotDuplicate", 1, SEEN(S::destr_filtEquipIfNotDuplicate()), 1},
    {"destr_equipRings", 1, SEEN(S::destr_equipRings()), 1},
    {"destr_unusedArts", 1, SEEN(S::destr_unusedArts()), 1},
    {"destr_unusedGems", 1, SEEN(S::destr_unusedGems()), 1},
    {"destr_unusedIngots", 1, SEEN(S::destr_unusedIngots()), 1},
    {"login_gpgs", 0, SEEN(stored("set_logToGpgs")), 0},
    {"login_CloudSync", 1, SEEN(stored("set_CloudSync")), 1},
    {"login_autosaveCloud", 1, SEEN(BackendLogin::IsCloudAutosaveEnabled()), 1},
    {"login_autosaveLocal", 0, SEEN(stored("set_autosaveLocal")), 0},
    {"login_autosaveGameServices", 0, SEEN(stored("set_CloudGameServices")), 0},
    // These have priority over some of the options above.
    {nullptr},
    {"vid_light", 0, SEEN(rig().cam()->shadows || shown("vid_otherLight")), 0},
    {"vid_vsync", 1, SEEN(engine::Game::current()->frameCap > 120), 1},
    {"sound_toggleSound", 0, SEEN(SFXController::Instance->eventSource->volume), 0},
    {"sound_toggleMusic", 0, SEEN(MusicController::Instance->musicVolume), 0},
    {nullptr},
#undef SEEN
};

std::string question() { return Visitor::find("asked")->get<engine::Label>()->text(); }

}  // namespace

// Walks through the table once. Each option is set and checked at once, and at the end of its
// group checked again in a new game, which knows the choices from the stored data alone.
TEST(SettingsScreen, everyControlActsAtOnceAndAfterARestart) {
  const std::string data = newScratchFolder();
  std::optional<SettingsScene> scene;
  const auto restart = [&] {
    // The old scene is destroyed before the new one is built, and both use the same folder, so the
    // new one reads what the old one saved.
    scene.emplace(SettingsScene::Device::PC, Int2{1920, 1080}, false, data);
  };
  restart();
  scene->open();
  // Points to the first option that has not been checked after a restart.
  const auto* first = options;
  for (const auto& option : options) {
    if (option.control) {
      SCOPED_TRACE(option.control);
      // The effect must not be there beforehand, or the check after the change would prove
      // nothing.
      EXPECT_NE(option.seen(), option.expected);
      set(option.control, option.value);
      EXPECT_FLOAT_EQ(option.seen(), option.expected);
      continue;
    }
    restart();
    // Goes over the group that has just ended. The earlier group is left out, since for example
    // switched off music would hide the effect of its volume.
    for (; first != &option; ++first) {
      EXPECT_FLOAT_EQ(shown(first->control), first->value) << first->control;
      EXPECT_FLOAT_EQ(first->seen(), first->expected) << first->control;
    }
    // Steps over the null row, so that the next check begins with a real option.
    ++first;
  }
  set("vid_light", 1);
  // The first group switched this on, then vid_light at 0 suppressed it. It has to come back by
  // itself with the lighting.
  EXPECT_TRUE(S::vid_otherLight()) << "the choice waited for the lighting";
  set("sound_toggleMusic", 1);
  scene->game.run(1);
  // The last restart happened with the music switched off, so switching it on has to start the
  // playing and not just raise a volume.
  EXPECT_TRUE(MusicController::Instance->AS->isPlaying()) << "the game began in silence";
  set("main_halfInventory", 0);
  // The scene goes before its folder does. The option for half an inventory was set back first,
  // because it lives in a static member that outlasts the scene and would reach later tests.
  scene.reset();
  std::filesystem::remove_all(data);
}

// The same visit is made with each device, once from the pause menu of a run and once from the
// fortress. It covers the tabs, a list, the question before a reset, and the way back.
TEST(SettingsScreen, isWorkedWithEachDeviceFromPauseAndFortress) {
  for (const With device : Visitor::everyDevice)
    for (const bool inRun : {true, false}) {
      // The last digit tells whether it was in a run, the digits before it give the device.
      SCOPED_TRACE(int(device) * 10 + inRun);
      SettingsScene scene(device == With::Touch ? SettingsScene::Device::Phone
                                                : SettingsScene::Device::PC);
      FileBasedPrefs::SetInt("curChar", 0);
      skipLessons();
      if (!inRun) scene.load("Base");
      scene.game.run(0.5);
      Visitor player(device);
      if (inRun) scene.run().ChangeState(GameManager::ScreenStates::PAUSE);
      scene.game.run(0.3);
      const char* opener = inRun ? "BtnSettings" : "openSettings";
      player.use(opener);
      // The main tab comes last because the language list, used right after the loop, is on that
      // page. The loop also leaves main_blood switched off, on which the checks of the reset rely.
      const char* ways[][2] = {{"tab_input", "inp_autoSwitchGamepad"},
                               {"tab_video", "vid_deadBodies"},
                               {"tab_camera", "cam_shake"},
                               {"tab_sound", "sound_toggleMusic"},
                               {"tab_account", "login_autosaveLocal"},
                               {"tab_destroyFilters", "destr_enableFilters"},
                               {"tab_main", "main_blood"}};
      for (const auto& [tab, toggle] : ways) {
        const float before = shown(toggle);
        player.use(tab);
        player.use(toggle);
        // The toggle must have turned over, from 0 to 1 or from 1 to 0, whatever it was at first.
        EXPECT_EQ(shown(toggle), !before) << toggle;
        EXPECT_FALSE(Visitor::find("login_gpgs")) << "no platform is there";
      }
      player.use("main_language");
      player.use("Item 4: Deutsch");
      // The entries of this list were filled in before the language changed, so they have to be
      // translated again.
      EXPECT_EQ(S::Instance->_inp_cursorMod->options[1],
                engine::texts::translate("Settings/Input/CursorMods/MainArrow"));

      player.use("resetSettings");
      // The question is turned down twice, first by going back and then by its button. On a touch
      // screen the button serves both times.
      device == With::Touch ? player.use("refuse") : player.back();
      player.use("resetSettings");
      player.use("refuse");
      // Still off from the loop above, so neither refusal has reset anything.
      EXPECT_FALSE(S::main_blood());
      // The gamepad has a button of its own for the reset, which must ask the same question.
      device == With::Gamepad ? player.press("y") : player.use("resetSettings");
      player.use("agree");
      EXPECT_TRUE(S::main_blood() && shown("main_blood"));
      // A reset leaves the chosen language alone, or the player could end up with a page he cannot
      // read.
      EXPECT_EQ(S::main_language(), 4);

      device == With::Touch ? player.use("closeSettings") : player.back();
      EXPECT_FALSE(Visitor::find("SettingsGO"));
      EXPECT_EQ(bool(Visitor::find("PauseMenuContainer")), inRun);
      // The selection returns to the button that opened the page, so a player without a pointer
      // can go on from there.
      EXPECT_EQ(Visitor::selected(), opener);
    }
}

// This includes texts that were put together before. Opening the page again must not change any.
TEST(SettingsScreen, changesTheLanguageOfAllThatLiesBehindIt) {
  for (const bool inRun : {true, false}) {
    SCOPED_TRACE(inRun);
    SettingsScene scene;
    skipLessons();
    const auto open = [&] {
      if (inRun) {
        scene.run().ChangeState(GameManager::ScreenStates::PAUSE);
      } else {
        FileBasedPrefs::SetInt("money", 12345);
        scene.load("Base");
        // Opens the nine buildings in turn, so that their texts exist before the language changes.
        for (int i = 0; i < 9; ++i) BaseManager::Instance->ButtBuilding(i);
        BaseManager::Instance->OpenSettings();
        scene.settings().SelectTab(S::tabs::account);
      }
      scene.game.run(0.5);
    };
    // Collects the texts as a multiset: their order does not matter, but a text that occurs twice
    // has to occur twice again. In a run it takes the labels below the pause menu alone, because
    // the others may change as the game goes on.
    const auto texts = [&] {
      std::multiset<std::string> all;
      const engine::Ref<engine::SceneObject> pause = inRun ? scene.run().PauseGO : nullptr;
      for (const auto& label : engine::findAll<engine::Label>())
        if (!pause || label->object().isBelow(*pause)) all.insert(label->text());
      return all;
    };
    open();
    set("main_language", 4);
    scene.game.run(0.1);
    // Taken right after the change. Opening the page again builds the texts in the new language,
    // so a label that missed the change would make the two collections differ.
    const auto changed = texts();
    if (inRun) scene.resume();
    open();
    EXPECT_EQ(changed, texts());
  }
}

TEST(SettingsScreen, survivesRandomInput) {
  SettingsScene scene;
  Visitor player(With::Mouse);
  // Random input may leave the run, and without a GameManager there is no page to open, so the
  // loop ends early then. With seven tabs, round 7 begins again at the first.
  for (int round = 0; round < 8 && GameManager::Instance; ++round) {
    scene.open();
    scene.settings().SelectTab(S::tabs(round % 7));
    player.mash(25, round);
  }
}

// A new size counts down from ten seconds and is taken back unless it is confirmed. The first
// change here is confirmed, the second is not.
TEST(SettingsScreen, takesBackASizeThatNobodyConfirms) {
  SettingsScene scene;
  scene.open();
  Visitor player(With::Mouse);
  player.use("tab_video");
  player.use("vid_fullscreen");
  const auto size = [] { return engine::window::mode().size; };
  EXPECT_EQ(size(), Int2(1920, 1080));
  set("vid_resolutions", 2);
  EXPECT_EQ(size(), Int2(1600, 900));
  scene.game.run(0.5);
  // After half a second 9.5 s are left, and the text shows the whole seconds.
  EXPECT_EQ(question(), "Keep this size?\n(9...)");
  player.use("agree");

  set("vid_screenRatios", 0);
  // At 9.7 s the countdown already reads 0, but the new size must still hold. The next 0.6 s pass
  // the limit at 10 s.
  scene.game.run(9.7);
  EXPECT_EQ(size(), Int2(1280, 960));
  EXPECT_EQ(question(), "Keep this size?\n(0...)");
  scene.game.run(0.6);
  EXPECT_FALSE(Visitor::find("warningGo"));
  // Back to the size confirmed last, not to the 1920 by 1080 of the beginning.
  EXPECT_EQ(size(), Int2(1600, 900));
  scene.resume();
  scene.load();
  // Loading the scene applies the stored options again, which must not bring the refused size
  // back, although the ratio is still stored as 0.
  EXPECT_EQ(size(), Int2(1600, 900)) << "though the new ratio stays";
  EXPECT_EQ(shown("vid_screenRatios"), 0);
}

TEST(SettingsScreen, showsTheSizeToWhichTheWindowWasPulled) {
  SettingsScene scene(SettingsScene::Device::PC, {1111, 640});
  scene.open();
  set("vid_fullscreen", 0);
  // The list is checked after the page has been closed and opened in windowed mode, where it needs
  // an entry for a size that is none of the usual ones.
  scene.resume();
  scene.open();
  const auto list = engine::as<engine::Dropdown>(control("vid_resolutions"));
  EXPECT_EQ(list->options.at(std::size_t(list->value())), "1111x640");
  set("vid_fullscreen", 1);
  set("vid_fullscreen", 0);
  // Coming back from full screen uses the stored choice and no longer the size of the pulled
  // window.
  EXPECT_EQ(engine::window::mode().size, Int2(1280, 720)) << "as it was chosen last";
}

// 5000 is cut to 1000 and 20 is raised to 50, while 320 is taken as it is. A text without a number
// keeps the price before it, so the last case needs the 320 of the third.
TEST(SettingsScreen, keepsATypedPriceWithinItsBounds) {
  SettingsScene scene;
  scene.open();
  Visitor player(With::Mouse);
  for (const char* name : {"tab_destroyFilters", "destr_enableFilters", "destr_filtEquip"})
    player.use(name);
  for (const auto& [typed, price] :
       {std::pair{"5000", 1000}, {"20", 50}, {"320", 320}, {"-", 320}}) {
    player.use("destr_equipPriceValue");
    scene.settings().destr_equipPriceValue->setSilent(typed);
    // Return makes the page take over the text. Afterwards the setting, the slider and the field
    // itself must agree on the corrected price.
    player.press("Return");
    EXPECT_EQ(S::destr_equipPrice(), price);
    EXPECT_EQ(shown("destr_equipPrice"), price);
    EXPECT_EQ(scene.settings().destr_equipPriceValue->text(), std::to_string(price));
  }
}

TEST(SettingsScreen, acceptsOnlyAFitName) {
  SettingsScene scene;
  engine::spawn(engine::resources::find<engine::SceneObject>("ui/account/login"));
  BackendLogin& account = *BackendLogin::Instance;
  // Frames have to go on while the connection is made; yielding leaves time for other threads.
  while (!account.connected) {
    scene.game.frame();
    std::this_thread::yield();
  }
  // The login is set by hand, and Initialize runs again below so that the page takes notice of the
  // account.
  account.login_success = true;
  account.PlayerName = "Miner";
  S& settings = scene.settings();
  settings.Initialize();
  scene.open();
  Visitor player(With::Mouse);
  player.use("tab_account");
  player.use("login_buttonChangeName");
  // Two letters are too few and three are enough; 20 fit and 21 do not. The last three have a
  // fitting length and are refused for their capitals or their wording, in Latin or Cyrillic
  // letters.
  const std::pair<std::string, bool> names[] = {{"Al", false},
                                                {"Åsa", true},
                                                {std::string(20, 'a'), true},
                                                {std::string(21, 'a'), false},
                                                {"LOUD MINER", false},
                                                {"Shit digger", false},
                                                {"Старая сука", false}};
  for (const auto& [name, fits] : names) {
    settings.login_fieldNewNickname->text(name);
    EXPECT_EQ(settings.login_buttonChangeNameFinish->interactable(), fits) << name;
    // The warning is empty exactly when the name can be confirmed, so the player is told why the
    // button is locked.
    EXPECT_EQ(settings.login_onChangeNicknameWarning->text().empty(), fits) << name;
  }
  // Leaving the tab drops the unconfirmed name: the field shows the account's name again and is
  // closed.
  player.use("tab_main");
  EXPECT_EQ(settings.login_fieldNewNickname->text(), "Miner");
  EXPECT_FALSE(settings.login_fieldNewNickname->object().isActive());

  Visitor withGamepad(With::Gamepad);
  withGamepad.use("tab_account");
  withGamepad.use("login_buttonChangeName");
  // Going back closes just the field for the name, and the selection falls on the button that
  // opened it.
  withGamepad.back();
  EXPECT_FALSE(Visitor::find("login_fieldNewNickname"));
  EXPECT_EQ(Visitor::selected(), "login_buttonChangeName");
}

TEST(SettingsScreen, comparesTwoProgressesBeforeOneReplacesTheOther) {
  SettingsScene scene;
  S& settings = scene.settings();
  // The running game has level 10 and the save below has 12, so the weaker side must be red and
  // the stronger one green.
  FileBasedPrefs::SetInt("guildLvl", 10);
  const auto save = SavingData::fresh();
  // There is no month 99; the window has to open in spite of such a date.
  save->SetData(SavingDataClass{.date_year = 2024, .date_month = 99, .buildingsLvls = {12}});
  Visitor player(With::Gamepad);
  scene.open();
  int confirmed = 0;
  for (const bool loading : {true, false}) {
    settings.ShowLoadingScreen(save, loading, true, [&] { ++confirmed; });
    scene.game.run(0.3);
    // Just the end of the text is compared, so the date before it does not matter. The running
    // game stays on the left and the save on the right, whether it is loaded or overwritten.
    EXPECT_TRUE(settings.txt_panelText_Left->text().ends_with("<color=red>10</color>\nRaids: 0"));
    EXPECT_TRUE(
        settings.txt_panelText_Right->text().ends_with("<color=green>12</color>\nRaids: 0"));
    // Confirmed in the first round and cancelled in the second, so the count stays at 1 after
    // both.
    loading ? player.press("a") : player.back();
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(Visitor::find("loadingWindow"));
  }
  EXPECT_TRUE(Visitor::find("SettingsGO"));

  // This save comes from a later version than the game. Pressing the button must do nothing when
  // loading, so the count stays at 1, but overwriting is allowed and raises it to 2.
  save->SetData(SavingDataClass{.gameVersion = "99.0"});
  for (const bool loading : {true, false}) {
    settings.ShowLoadingScreen(save, loading, false, [&] { ++confirmed; });
    scene.game.run(0.3);
    player.press("a");
    scene.game.run(0.3);
    EXPECT_EQ(confirmed, loading ? 1 : 2) << "a newer save can only be overwritten";
  }
}

// Missing parts count as 0, and blanks, leading zeros and letters after a number are ignored.
// Reading stops at a part without a number, so "1.x.7" equals "1". A text with no number at all
// ranks below "0", and a part too large for a number ranks below 1.
TEST(Versions, areComparedNumberByNumber) {
  const std::tuple<const char*, const char*, int> cases[] = {
      {"1.2", "1.2.0", 0}, {"1.02", " 1 . 2b", 0},       {"1.x.7", "1", 0}, {"1.9", "1.10", -1},
      {"beta", "0", -1},   {"1.99999999999", "1.1", -1}, {"", "v2", 0}};
  for (const auto& [a, b, order] : cases) {
    EXPECT_EQ(BaseChangelog::CompareVersions(a, b), order) << a;
    // Swapping the two must turn the sign, which catches a rule applied to one side alone.
    EXPECT_EQ(BaseChangelog::CompareVersions(b, a), -order) << a;
  }
}

// A stored size of 1560 by 1094 has to be replaced by one that suits the display. 2400 by 1080 has
// the ratio 20:9, and so has the expected 1600 by 720.
TEST(Resolution, isChosenAndRepairedForTheDisplay) {
  const struct {
    Int2 display, size;
    int ratio;
  } cases[] = {{{2400, 1080}, {1600, 720}, 7},
               {{3840, 2160}, {1920, 1080}, 4},
               {{2360, 1640}, {1920, 1200}, 5},  // the screen has an unusual aspect ratio
               {{1024, 768}, {1280, 960}, 0}};   // nothing fits
  for (const auto& [display, size, ratio] : cases) {
    engine::Game game({.width = display.x, .height = display.y, .headless = true});
    FileBasedPrefs::SetInt("set_screenRatio", 4);
    FileBasedPrefs::SetInt("set_resX", 1560);
    FileBasedPrefs::SetInt("set_resY", 1094);
    EXPECT_TRUE(S::ValidateAndFixAspectRatioSettings());
    EXPECT_EQ(engine::window::mode().size, size);
    EXPECT_EQ(stored("set_screenRatio"), ratio);
    // A second call finds nothing left to repair, except with ratio 5: 1920 by 1200 is 1.6, the
    // display about 1.44, so the mismatch is reported again.
    EXPECT_EQ(S::ValidateAndFixAspectRatioSettings(), ratio == 5)
        << "again, while it is not the display's";
  }
}

// Follows the pointer through three stages: that of the system, that drawn by the game, and both
// again while a gamepad is in use.
TEST(Cursor, followsScreenAndDevice) {
  SettingsScene scene;
  EXPECT_TRUE(engine::input::cursorVisible()) << "a PC begins with that of the system";
  EXPECT_FALSE(Visitor::find("pointer"));
  set("inp_cursorSystem", 0);
  set("inp_cursorMod", 0);
  scene.open();
  fake::mouseMove({300, 500});
  scene.game.frame();
  EXPECT_FALSE(engine::input::cursorVisible() || engine::input::cursorLocked());
  ASSERT_TRUE(Visitor::find("pointer/arrow"));
  EXPECT_NEAR(distance(Visitor::find("pointer")->get<engine::RectTransform>()->onScreen().centre(),
                       {300, 500}),
              0, 0.1);
  scene.resume();
  // The arrow belongs to the menus; back in play the sight must replace it and not stand beside
  // it.
  EXPECT_TRUE(Visitor::find("pointer/sight") && !Visitor::find("pointer/arrow"));

  Visitor withGamepad(With::Gamepad);
  // One pixel is too little to count as using the mouse, so a slight knock does not bring the
  // pointer back. The nine pixels below are enough.
  fake::mouseMove({301, 500});
  scene.game.frame();
  EXPECT_FALSE(Visitor::find("pointer"));
  fake::mouseMove({310, 500});
  // The pointer stays for two seconds after the last movement: still there at 1.9 s, gone at 2.1
  // s.
  scene.game.run(1.9);
  EXPECT_TRUE(Visitor::find("pointer"));
  scene.game.run(0.2);
  EXPECT_FALSE(Visitor::find("pointer"));

  set("inp_cursorSystem", 1);
  CustomCursorManager::Instance->followOptions();
  scene.game.frame();
  // The system's pointer follows the same rule, so it stays hidden until the mouse moves and goes
  // again after two seconds.
  EXPECT_FALSE(engine::input::cursorVisible());
  fake::mouseMove({330, 500});
  scene.game.frame();
  EXPECT_TRUE(engine::input::cursorVisible());
  scene.game.run(2.1);
  EXPECT_FALSE(engine::input::cursorVisible());
}
