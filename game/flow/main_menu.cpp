/*
 * Leads the player from the menu scene into the next one. enter prepares stored values, then
 * either asks about a waiting floor or calls LoadNormal, which goes to the fortress, asks about
 * the tutorial, or on a fresh installation picks a language and starts NewGame. NewGame looks for
 * an earlier save in the cloud, then in the file, and ends in the tutorial or in LoadComplete,
 * which reloads this scene. Windows are answered by the public handlers, which frame also calls
 * for gamepad buttons. The steps share data, isDataInFile and loadDataFinished, so their order
 * matters.
 */
#include "game/flow/main_menu.h"

#include "engine/animation/animator.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/platform/game_services.h"
#include "engine/platform/window.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/run_end.h"
#include "game/flow/fading.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/mine.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/input/pc_platform_input.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/known_save.h"
#include "game/persistence/platform_save.h"
#include "game/persistence/snapshot.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(MainMenuManager, BETA, CAMERA, LoadWarning, LoadTutorialWarn, LoadDungWarn, warningPopup,
          CheckInput, langButtons, def_Lang, text_checkDataInCloud, LoadNormal, LangButton,
          ShowLoadWarning, LoadComplete, NewGameButton, ChoseInputButton, LoadDungConfirm,
          LoadDungCancel, ButtonStartTutorial, ButtonSkipTutorial)

using engine::Ref;
using engine::SceneObject;
using engine::texts::translate;
namespace services = engine::services;
using Cloud = GameServicesCloudManager;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char *fortress = "Base", *tutorial = "_tutorial_light";

void showWindow(const Ref<SceneObject>& window, bool on) {
  const auto controller = window->get<QDUI_Controller>();
  on ? controller->Show() : controller->Hide();
}

// An active object alone is not enough. frame relies on this to send a button press to the window
// that is being shown.
bool isOpen(const Ref<SceneObject>& window) {
  return window->isActive() && window->get<QDUI_Controller>()->show;
}

// Includes inactive children, because texts are set before their window is shown.
void setText(const Ref<SceneObject>& window, const std::string& text) {
  window->getInChildren<engine::Label>(SceneObject::Inactive::Include)->text(text);
}

void fade(const Ref<engine::Button>& button, float alpha) {
  button->get<engine::CanvasGroup>()->alpha = alpha;
}

void slideOut(const Ref<SceneObject>& panel) { panel->get<engine::Animator>()->set("Show", false); }

// On a television, the launch scene has already detected the device.
void resetOptions() {
  // Read before the reset, so that the detected value can be put back afterwards.
  const int input = Prefs::GetInt(keys::input);
  SettingsManager::StaticResetAllSettings();
  if (engine::platform::device() == engine::platform::Device::TV) Prefs::SetInt(keys::input, input);
}

}  // namespace

// --- Entering ---

void MainMenuManager::created() {
  for (const auto& part : {LoadWarning, LoadDungWarn, LoadTutorialWarn, text_checkDataInCloud})
    display::show(part, false);
  display::show(warningPopup, false);
  // Without a stored language nothing is updated here. LangButton does it after storing one.
  if (Prefs::HasKey(keys::lang)) SettingsManager::UpdateCurrentLocalization();
  for (const auto& button : langButtons) {
    // The buttons stay invisible and locked until ShowLangButtonsCoroutine(true) needs them.
    fade(button, 0);
    button->interactable(false);
  }
}

void MainMenuManager::started() { start(enter()); }

namespace {

void setScreen() {
  // Stored before the check below, so that the display's size is known even if the window is kept
  // as it is.
  const engine::Int2 display = engine::window::displaySize();
  Prefs::SetInt("defRes_X", display.x);
  Prefs::SetInt("defRes_Y", display.y);
  if (SettingsManager::keepsWindow) return;
  engine::window::mode(
      {.size = {Prefs::GetInt(keys::set_resX, 1920), Prefs::GetInt(keys::set_resY, 1080)},
       .fullScreen = Prefs::GetInt(keys::set_fullscreen, 1) == 1});
}

void signIn() {
  try {
    if (Prefs::GetInt(Cloud::switchKey, 1) == 1 && !services::isSignedIn())
      services::signIn([](bool) { engine::log::info("Authenticate => Success!"); });
  } catch (const std::exception&) {
    // Turns the switch off after an exception, so that the next start doesn't try to sign in
    // again.
    Prefs::SetInt(Cloud::switchKey, 0);
  }
}

// Without a gamepad, shows hints for the keyboard. Pressing a gamepad's button changes that back.
void switchToPcWithoutGamepad() {
  if (PcPlatformInput::IsActive() && SettingsManager::inp_autoSwitchGamepad() &&
      engine::input::gamepads().empty())
    Prefs::SetInt(keys::input, int(InputTypes::PC));
}

// Heroes and the fog of war are kept from floor to floor, but must be destroyed after the run.
void destroyRunObjects() {
  // Objects with this tag that hang below another object are skipped.
  for (const Ref<SceneObject>& hero : engine::findByTag("Player"))
    if (!hero->parent()) engine::destroy(hero);
  if (const auto fog = MinimapFowController::Instance) engine::destroy(Ref(&fog->object()));
}

// Repairs stored values: negative money, which the rules never allow, and a missing fortress, as a
// new game would reset gems and levels.
void repairProgress() {
  for (const char* sum : {keys::money, keys::gems})
    if (Prefs::GetInt(sum) < 0) Prefs::SetInt(sum, 0);
  // A fresh installation has no finished tutorial, so it keeps its missing fortress. LoadNormal
  // needs that to recognise a new game.
  if (Prefs::GetInt(keys::bld_base) <= 0 && Prefs::GetInt(keys::tutorialCheck) == 1)
    Prefs::SetInt(keys::bld_base, 1);
}

// Without a fortress no floor is offered, so a new game is not interrupted by the question.
bool isFloorWaiting() { return Prefs::GetInt(keys::bld_base) != 0 && WaitingFloor::isWaiting(); }

}  // namespace

// The order matters: migrations and repairs change values that the later decisions read, and the
// question about a floor comes last, when those values are settled.
engine::Routine MainMenuManager::enter() {
  if (CustomCursorManager::Instance) CustomCursorManager::Instance->SetVisible(false);
  // Includes the check of the aspect ratio settings, so it must run before beginProgram applies
  // the window's size.
  migrations::beforeScreenSetup();
  // So that players can start with a gamepad before they have seen the settings.
  if (!Prefs::HasKey(keys::inp_autoSwitch)) Prefs::SetInt(keys::inp_autoSwitch, 1);
  // Music ends with its scene, so the Cloud object tells whether the program has just started.
  if (!MusicController::Instance) engine::spawn(CAMERA);
  if (Cloud::instance)
    MusicController::Instance->Init();
  else
    co_await beginProgram();
  MusicController::Instance->ChangeState(MusicController::MUSIC_STATE::MAIN_MENU);
  switchToPcWithoutGamepad();
  destroyRunObjects();
  migrations::afterScreenSetup();
  // Must come before isFloorWaiting and LoadNormal, which both read bld_base.
  repairProgress();
  // After a shared run was interrupted, the player is at home, even if one of its floors was saved
  // for the way back from the camp.
  if (Prefs::GetInt(keys::sharedRun) != 0) WaitingFloor::forgetAll();
  // The text depends on whether the floor came from the reserve. It is kept, because askAboutFloor
  // may have to build the message again in later frames.
  question_ = translate(WaitingFloor::recoverFromReserve() ? "UI/MainMenu/LoadDungReserveWarning"
                                                           : "UI/MainMenu/LoadDungWarning");
  if (isFloorWaiting()) {
    // Set before askAboutFloor, which reads it. Without a waiting floor it stays false, and frame
    // leaves the text alone.
    isForTwo_ = WaitingFloor::isForTwo();
    askAboutFloor();
    showWindow(LoadDungWarn, true);
  } else {
    DungeonSaving::undoUnsaved();
    LoadNormal();
  }
  slideOut(CheckInput);
  CheckInput->setActive(false);
}

engine::Routine MainMenuManager::beginProgram() {
  Prefs::SetInt(keys::needSync, 0);
  setScreen();
  // These times count from the program's start. Old values would prevent rare items from appearing.
  Prefs::SetInt(keys::lastRecipeTime, 0);
  for (const char* key : {keys::leg_time, keys::ep_time}) Prefs::SetFloat(key, 0);
  Cloud::CreateInstance();
  co_await engine::realSeconds(1);
  if (!BETA) signIn();
}

// Asks whether the raid goes on, and warns that player 2 stays at home without a gamepad.
void MainMenuManager::askAboutFloor() {
  // Only a run for two needs a gamepad for player 2. For one player the question stays as it is.
  const bool isMissing = isForTwo_ && engine::input::gamepads().empty();
  const std::string who =
      isMissing ? "\n<size=20><color=#ff9a7a>" + display::playerMark(1) + display::lostGamepad() +
                      ". " + translate("UI/MainMenu/SecondStaysHome") + "</color></size>"
                : "";
  setText(LoadDungWarn, question_ + who);
}

void MainMenuManager::frame() {
  if (!KeyBinding::Instance) return;
  // Repeated in each frame of a run for two, so that the warning goes away as soon as a gamepad is
  // connected, and returns when it is lost.
  if (isForTwo_) askAboutFloor();
  const InputDataTriggers& pressed = KeyBinding::Instance->InputData().WasPressed;
  const bool a = pressed.Btn_A.triggered(), b = pressed.Btn_B.triggered();
  if (!a && !b) return;
  // In this window B starts a new game and A loads the save. If both are pressed in the same
  // frame, B wins here, while A wins in the other two windows.
  if (isOpen(LoadWarning))
    b ? NewGameStart() : LoadComplete();
  else if (isOpen(LoadTutorialWarn))
    a ? ButtonStartTutorial() : ButtonSkipTutorial();
  else if (isOpen(LoadDungWarn))
    a ? LoadDungConfirm() : LoadDungCancel();
}

// Closes the windows at once, so that nobody can answer again while the screen gets dark.
void MainMenuManager::closeWindows() {
  for (const auto& window : {LoadWarning, LoadTutorialWarn, LoadDungWarn})
    showWindow(window, false);
}

// Clears what belongs to a single run, then chooses by bld_base: above 0 there is a game to
// continue, otherwise this is a fresh installation. Also called after a saved floor was given up,
// so it must not rely on enter having just run.
void MainMenuManager::LoadNormal() {
  // Also forgets a restart that was chosen, but not carried out before the program ended.
  for (const char* key :
       {keys::curGems, keys::NewItem, keys::clearsList, "clearFloors", keys::newDungeon,
        keys::realDeep, keys::badWordsCounter, keys::reloadDung})
    Prefs::SetInt(key, 0);
  Prefs::SetInt(keys::curDeep, 1);
  Prefs::DeleteKey(keys::prevLocation);
  if (Prefs::GetInt(keys::bld_base) > 0) {
    // The fortress exists, but the tutorial was neither finished nor skipped, so the player
    // decides first. The buttons of that window continue from here.
    if (Prefs::GetInt(keys::tutorialCheck) == 0) return showWindow(LoadTutorialWarn, true);
    return Fading::LoadScene(fortress, true, true, true);
  }
  resetOptions();
  const std::optional<int> language = SettingsManager::SystemLanguage();
  // Must be set before LangButton, which would otherwise play the click and fade out buttons that
  // were never shown. beginAfterTitle reads it too.
  silentSelectLanguage = language.has_value();
  if (language)
    LangButton(*language);
  else
    start(ShowLangButtonsCoroutine(true));
  engine::selection::set(def_Lang);
}

// --- A fresh installation ---

void MainMenuManager::LangButton(int index) {
  // The index is stored as it is, so the order of langButtons must match the language numbers.
  Prefs::SetInt(keys::lang, index);
  if (!silentSelectLanguage) {
    stopAllRoutines();  // the buttons may still be appearing
    show::click();
    start(ShowLangButtonsCoroutine(false));
  }
  Prefs::SetInt(keys::Autosave, 1);
  SettingsManager::UpdateCurrentLocalization();
  // A finished tutorial together with a fortress means that there is a game already, so no earlier
  // save is searched for.
  if (Prefs::GetInt(keys::bld_base) != 0 && Prefs::GetInt(keys::tutorialCheck) == 1)
    Fading::LoadScene(fortress, false, false, true);
  else
    start(NewGame());
}

engine::Routine MainMenuManager::ShowLangButtonsCoroutine(bool show) {
  // Disappearing buttons cannot be pressed again.
  for (const auto& button : langButtons) button->interactable(show);
  // Each frame updates one button and adds to the progress in proportion to its index, so the
  // first button adds nothing. With 4 buttons and 0.02 seconds per frame, a pass adds 0.1 * (0 + 1
  // + 2 + 3) = 0.6, and the fade ends after two passes, or 8 frames.
  for (float way = 0; way < 1;)
    for (std::size_t i = 0; i < langButtons.size(); ++i) {
      fade(langButtons[i], std::clamp(show ? way : 1 - way, 0.f, 1.f));
      way += 5 * engine::time::unscaledDelta() * float(i);
      co_await engine::nextFrame();
    }
  // The loop leaves the buttons at different values, since each was last set at another point of
  // the progress. This brings all of them to the exact end.
  for (const auto& button : langButtons) {
    fade(button, show ? 1 : 0);
    if (!show && button->isSelected()) engine::selection::clear();
  }
}

// Waits for the sign-in, then for the cloud's answer. Without an answer it falls back to the save
// file, and without a usable file to a new game. The window for a found save ends this routine,
// and the player's answer continues.
engine::Routine MainMenuManager::NewGame() {
  constexpr float pause = 0.1f;  // seconds
  co_await engine::realSeconds(pause);
  if (!services::isSignedIn()) Cloud::Instance()->Login();
  display::show(text_checkDataInCloud, true);
  // Ends early when the sign-in succeeds or is no longer in progress. The limit of 10 seconds is
  // about 100 pauses.
  for (float timer = 0; !services::isSignedIn() && services::isSigningIn() && timer < 10;
       timer += pause)
    co_await engine::realSeconds(pause);
  if (services::isSignedIn()) {
    // Starts at the limit. Only a request that returned normally sets it to 0, so after a failed
    // request the waiting loop below is skipped.
    float timer = 5;
    engine::guarded("reading the cloud", this, [&] {
      Cloud::Instance()->LoadFromCloud([self = Ref(this)](const std::optional<std::string>& text) {
        // The answer may arrive when this scene is gone or the wait has been given up. Then it is
        // ignored, so that it cannot open a window over a game that has already begun.
        if (self && !self->loadDataFinished) self->ActionOnLoadFromCloud(text.value_or(""));
      });
      timer = 0;
    });
    while (!loadDataFinished && timer < 5) {
      timer += pause;
      engine::log::info("wait progress from cloud... " + engine::texts::plainNumber(timer, "0.#"));
      co_await engine::realSeconds(pause);
    }
    // If the answer has arrived, ActionOnLoadFromCloud has already chosen how to go on, and this
    // routine must stop. Otherwise the flag is set now, which makes a late answer void.
    if (std::exchange(loadDataFinished, true)) co_return;
  }
  display::show(text_checkDataInCloud, false);
  if (HasLocalSave()) co_return offerFoundSave();
  start(beginAfterTitle());
}

// Gives new players time to see the title before the first dungeon. Any key continues.
engine::Routine MainMenuManager::beginAfterTitle() {
  constexpr float enough = 3;  // seconds
  // Whoever picked a language by hand has seen the title, so the count starts at the limit and
  // there is no wait. After a silent choice it runs for 3 seconds.
  for (float seen = silentSelectLanguage ? 0 : enough;
       seen < enough && !engine::input::anyInputHeld(); seen += engine::time::unscaledDelta())
    co_await engine::nextFrame();
  NewGameStart();
}

void MainMenuManager::ActionOnLoadFromCloud(const std::string& cloudString) {
  display::show(text_checkDataInCloud, false);
  // Set before reading the text, so that the wait in NewGame ends even if the save turns out to be
  // unreadable.
  loadDataFinished = true;
  try {
    // If this throws, data stays empty and the game begins as if there were no save.
    data = SavingDataClass::LoadFromCloud(cloudString);
  } catch (const std::exception& e) {
    engine::log::warning(std::string("The save in the cloud cannot be read: ") + e.what());
  }
  if (data)
    offerFoundSave();
  else
    start(beginAfterTitle());
}

bool MainMenuManager::HasLocalSave() {
  try {
    data = SavingData::GetDATA();
    // A save in the file is offered only from guild level 5 on. At level 4 the result is false and
    // a new game starts. The flag also tells LoadComplete which source to restore from.
    isDataInFile = data && data->guildLvl() > 4;
    return isDataInFile;
  } catch (const std::exception& e) {
    engine::log::warning(std::string(SavingData::path) + " cannot be read: " + e.what());
    return false;
  }
}

// Needs data to hold a value. A save from a newer version of the game is explained, but cannot be
// loaded.
void MainMenuManager::offerFoundSave() {
  if (BaseChangelog::IsSaveNewerThanClient(data->gameVersion)) {
    const auto panel = LoadWarning->child("UI/panel");
    setText(LoadWarning, BaseChangelog::refusalOf(data->gameVersion));
    // Only the refusal remains as an answer, so "no" is also selected for players with a gamepad.
    panel->child("yes")->setActive(false);
    ShowLoadWarning(true);
    return engine::selection::set(panel->child("no"));
  }
  // The minutes get two digits: hour 9 and minute 5 give "9:05".
  const std::string date = engine::texts::format(
      "{0}/{1}/{2} {3}:{4:00}",
      {data->date_day, data->date_month, data->date_year, data->date_hour, data->date_minute});
  const std::string text = replaceAll(translate("Settings/Account/LoadNewGame"), "{[DATE]}", date);
  setText(LoadWarning, replaceAll(text, "{[GUILD_LVL]}", std::to_string(data->guildLvl())));
  ShowLoadWarning(true);
}

void MainMenuManager::ShowLoadWarning(bool show) { showWindow(LoadWarning, show); }

void MainMenuManager::LoadComplete() {
  // The hidden "yes" button is not enough, because frame also calls this method when A is pressed.
  if (data && BaseChangelog::IsSaveNewerThanClient(data->gameVersion)) return;
  // Locks the answers, so that the save is not restored a second time while the scene changes.
  for (const auto& button : LoadWarning->getAllInChildren<engine::Button>())
    button->interactable(false);
  closeWindows();
  const auto save = SavingData::fresh();
  engine::guarded("restoring a save", this, [&] {
    if (isDataInFile) return save->LoadData();
    // The platform's save is continued only after the data was restored. If data is empty, value()
    // throws and the next line is not reached.
    save->LoadConfirm(data.value());
    saves::platform.continueFrom(Cloud::Instance()->loadedData());
  });
  resetOptions();
  // Loads the menu again, so that enter starts over and decides with the restored values.
  Fading::LoadScene("mainMenu", true, false, true);
}

// Writes the starting values of a new game and goes to the tutorial. ChoseInputButton passes
// false, because resetting the options would overwrite the input that the player has just chosen.
void MainMenuManager::NewGameStart(bool resetSettings) {
  if (resetSettings) resetOptions();
  for (const char* key : {"bld_war", keys::bld_base, "catacombs", "dirArrow", keys::autoTarget})
    Prefs::SetInt(key, 1);
  Prefs::SetInt(keys::gems, 50);
  Prefs::SetInt(keys::cursorSelection, 1);  // beginners should see whom they are aiming at
  // The gold mine starts full.
  const engine::Date now = engine::Date::local();
  // Only the year is changed, so the stored moment lies a whole year back.
  Prefs::SetInt(keys::year, now.year() - 1);
  Prefs::SetInt(keys::month, now.month());
  Prefs::SetInt(keys::day, now.day());
  Prefs::SetInt(keys::hour, now.hour());
  startTutorial();
}

void MainMenuManager::NewGameButton() {
  Prefs::SetInt(keys::Autosave, 0);
  NewGameStart();
}

void MainMenuManager::ChoseInputButton(int i) {
  const bool gamepad = i == 1;
  Prefs::SetInt(keys::Autosave, 0);
  Prefs::SetInt(keys::autoTarget, gamepad);
  Prefs::SetInt(keys::input, int(gamepad ? InputTypes::GAMEPAD : InputTypes::PC));
  slideOut(CheckInput);
  NewGameStart(false);
}

// --- The saved floor ---

void MainMenuManager::LoadDungConfirm() {
  if (!WindowLayer::wasRead()) return;  // the question stays open
  closeWindows();
  const std::string before = Prefs::GetString(keys::prevLocation, "");
  std::string place = Prefs::GetString(keys::loc, "");
  engine::log::info("loc: " + place);
  engine::log::info("prevLoc: " + before);
  // The previous place replaces the stored one only if it can be saved and the stored one cannot.
  // With "floor_palace" as the previous place and an unlisted scene in loc, "floor_palace" is
  // loaded. If neither is listed, loc is used unchanged.
  if (!WorldManager::AllLocationsToSaveContains(place) &&
      WorldManager::AllLocationsToSaveContains(before)) {
    Prefs::SetString(keys::loc, place = before);
    engine::log::info("<color=red>Load location replaced: </color>" + place);
  }
  Fading::LoadScene(place, false, true, false);
  Prefs::SetString(keys::prevLocation, before);  // was deleted by LoadScene
  engine::log::info("new prevLoc: " + before);
  Prefs::SetInt(keys::ForcedFullLoading, 1);
}

void MainMenuManager::LoadDungCancel() {
  using engine::texts::upper;
  // While the popup is open the question must be hidden, or frame would answer it with the same
  // button press. Cancelling the popup shows it again.
  showWindow(LoadDungWarn, false);
  constexpr bool hideOnConfirm = true;
  // The warning about lost gear is left out when the run is waiting in the camp, where another
  // text applies.
  const bool losesGear = !WaitingFloor::isInCamp();
  warningPopup->ShowWarning(
      losesGear ? translate("UI/Pause/ExitFromDungeon_WarningText2") +
                      run_end::formatNote(
                          DeadCharacterData::earlierGearWarning(WaitingFloor::isForTwo() ? 2 : 1))
                : translate("UI/Pause/ExitFromDungeon_AtTrader"),
      upper(translate("UI/Warning/Cancel")), upper(translate("UI/Pause/ToFortress")),
      [this] { LoadDungReturnGuild_Cancel(); }, [this] { LoadDungReturnGuild_Confirm(); },
      hideOnConfirm, losesGear);
}

void MainMenuManager::LoadDungReturnGuild_Cancel() { showWindow(LoadDungWarn, true); }

// Also deletes the saved floor, which would otherwise be offered again, or instead of the next run.
void MainMenuManager::LoadDungReturnGuild_Confirm() {
  WaitingFloor::giveUp();
  LoadNormal();
}

// --- The tutorial ---

void MainMenuManager::startTutorial() {
  closeWindows();
  Fading::LoadScene(tutorial, false, true, true);
}

void MainMenuManager::ButtonStartTutorial() {
  Prefs::SetInt(keys::Endless, 0);
  startTutorial();
}

void MainMenuManager::ButtonSkipTutorial() {
  closeWindows();
  // Counts as finished from now on, so LoadNormal goes straight to the fortress next time.
  Prefs::SetInt(keys::tutorialCheck, 1);
  Fading::LoadScene(fortress, false, false, true);
}
