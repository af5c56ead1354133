// Part of GameManager: opens and closes the screens of a run.
#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_display.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/dungeon/usables/hiring.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;

void GameManager::ShowChestScreen(const std::string& chestCustomID, int playerID) {
  if (!ChestScreen) return;
  ChestScreen->setActive(false);
  display::open(ChestScreen);
  const auto title = ChestScreen->child("UI/chestPanel/title")->get<engine::Label>();
  title->text(display::ownerPrefix(playerID) + title->term.text());
  CoopActivatePlayer(playerID == 0, playerID == 1);
  const auto hero = Player_Mine(playerID);
  Inventory->SetCharacter(hero);
  ChestContainer& chest = *ChestScreen->get<ChestContainer>();
  chest.Initialize(hero, chestCustomID);
  chest.ShowChest_SFX();
  if (CustomCursorManager::Instance)
    CustomCursorManager::Instance->UpdateType(CustomCursorManager::CursorTypes::MainArrow);
  lockGamepadInput(true);
  screenState = ScreenStates::OTHER;
  if (!_isConnected) engine::time::scale(0);
}

void display::clickSound(const GameManager& run) {
  if (run.startSucc && run.Inventory && SFXController::Instance)
    SFXController::Instance->PlaySFX(run.Inventory->SelectItemSound, false);
}

// --- Pause and settings ---

namespace {

bool cannotPause(const GameManager& run) {
  return DeathScreenNew::isOpen() || PassiveSkillsUI::isActive() || run.isCrossReviving ||
         Fading::isLeaving() || run.screenState == GameManager::ScreenStates::DEATHSCREEN;
}

void closeSettings(GameManager& run) {
  const auto settings = SettingsManager::Instance;
  if (settings && display::isShown(settings->warningGo))
    settings->WarningClose();
  else if (settings && display::isShown(settings->inp_keyBindingScreen))
    settings->Inp_CloseKeyBinding();
  else if (settings && display::isShown(settings->controlMapper))
    engine::selection::set(settings->controlMapperDefault);
  else
    run.ShowSettings(false);
}

void openPause(GameManager& run) {
  display::show(run.ChestScreen, false);
  const auto hero = run.Player_Mine(0);
  if (const auto controller = hero ? hero->get<PlayerController>() : nullptr)
    slots::releaseSpecialButton(*controller);
  run.ChangeState(GameManager::ScreenStates::PAUSE);
  engine::selection::set(run.DefPause);  // hidden controls cannot be selected
}

void closePause(GameManager& run) {
  if (run.WarningPopup && run.WarningPopup->IsActive()) return run.WarningPopup->Btn_Cancel();
  if (run.WarningConsumable && run.WarningConsumable->IsActive())
    return run.WarningConsumable->BtnClose();
  if (!display::isShown(run.ChestScreen)) return run.ChangeState(GameManager::ScreenStates::GAME);
  run.screenState = GameManager::ScreenStates::GAME;
  if (ChestContainer::Instance) ChestContainer::Instance->HideChest();
  if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayersAll(true);
}

}  // namespace

void display::putSettingsAway(GameManager& run) {
  if (run.screenState == GameManager::ScreenStates::INPUT_SETTINGS)
    TouchLayout::Instance->StickSettings(false);  // this opens the settings again
  if (isShown(run.SettingsGO)) run.ShowSettings(false);
}

void GameManager::ShowPauseMenu(bool show) {
  if (cannotPause(*this)) return;
  pauseMenuDelay = float(engine::time::unscaledNow() + engine::DoublePress::slowestInList);
  if (display::isShown(SettingsGO)) return closeSettings(*this);
  display::clickSound(*this);
  if (show && Fading::GameStarted())
    openPause(*this);
  else
    closePause(*this);
}

void GameManager::ShowPauseMenu(int playerID) {
  if (engine::time::unscaledNow() < pauseMenuDelay || lockGamepadInput()) return;
  if (screenState == ScreenStates::INVENTORY && inputType() == InputTypes::PC)
    return ShowInventory(false, playerID, false);
  if (screenState != ScreenStates::GAME && !display::isShown(SettingsGO))
    return ShowPauseMenu(false);
  // Otherwise, the player would own the next window without having a pause menu to close.
  if (cannotPause(*this) || !Fading::GameStarted()) return;
  if (KeyBinding::Instance) KeyBinding::Instance->lastActivePlayer(playerID);
  ShowPauseMenu(true);
}

// This order moves the focus into the settings, and later back to the button that opened them.
void GameManager::ShowSettings(bool show) {
  display::clickSound(*this);
  if (!SettingsGO || !SettingsManager::Instance) return;
  if (!show) display::show(PauseMenuContainer, true);
  SettingsManager::Instance->ShowSettings(show);
  if (show)
    display::show(PauseMenuContainer, false);
  else if (!engine::selection::get())
    engine::selection::set(DefPause);
}

// --- Hiring ---

void GameManager::ShowHiringScreen(bool show) {
  if (startSucc && show != display::isShown(HiringScreen)) show::menuSound(sfx_showUI);
  display::show(HiringScreen, show);
  if (show)
    ChangeState(ScreenStates::OTHER);
  else if (screenState != ScreenStates::INVENTORY)
    ChangeState(ScreenStates::GAME);
}

void GameManager::SelectHiringPet(Ref<Creature> pet) {
  hiringPet = pet;
  ShowHiringScreen(true);
  const auto panel = HiringScreen->get<HiringController>();
  panel->ShowPetStats(pet, false);
  panel->UpdateBuyButtons(true, true);
}

namespace {

void endHiring(GameManager& run) {
  run.hiringPet = {};
  run.ShowHiringScreen(false);
  if (run.startSucc) show::menuSound(AssetsContainerManager::Instance()->sfx_onSale);
}

}  // namespace

void GameManager::HiringBuy() {
  if (hiringPet) {
    MercenaryController::SetAsMercenary(hiringPet);
    purse::spend(hiringPet->mobPrice);
  }
  endHiring(*this);
}

void GameManager::HiringBuyForGems() {
  if (hiringPet) {
    MercenaryController::SetAsMercenary(hiringPet);
    AddCrystall(-MercenaryController::GetHiringGemsPrice(hiringPet), false, false);
    FileBasedPrefs::ManualySave();
  }
  endHiring(*this);
}

// --- Things to read ---

// Names the player who can close the window, if there are two.
static void showWhoCanClose(const Ref<engine::SceneObject>& window) {
  if (!window) return;  // for runs without a HUD
  const auto hero = heroWhoPressed();
  const auto close =
      window->get<WindowLayer>()->backButton->object().getInChildren<engine::Label>();
  close->text(display::ownerPrefix(hero ? hero->playerID() : 0) + close->term.text());
}

void GameManager::HelpShow(const std::string& text) {
  const auto hero = heroWhoPressed();
  display::open(TextBox);
  showWhoCanClose(TextBox);
  display::write(TextBoxText, text.empty() && hero ? hero->helpID : text);
  ChangeState(ScreenStates::OTHER);
}

void GameManager::HelpShowCustom(const std::string& text) { HelpShow(text); }

void GameManager::HelpShow(Ref<engine::Picture> image) {
  display::open(helpTalbe_Image->object().parent());
  showWhoCanClose(helpTalbe_Image->object().parent());
  helpTalbe_Image->picture = image;
  ChangeState(ScreenStates::OTHER);
}

void GameManager::HelpClose() {
  if (display::isShown(TextBox))
    display::close(TextBox);
  else if (helpTalbe_Image)
    display::close(helpTalbe_Image->object().parent());
  ChangeState(ScreenStates::GAME);
}

// --- The vote for the next floor ---

void GameManager::UseCustomButton() {
  showCustomTxtButton = false;
  if (DungeonNetworkManager::Instance) DungeonNetworkManager::Instance->ClientConfirmNextFloor();
}

// --- Small refreshes ---

void GameManager::CheckPetsUiRightButton() {
  if (!rightBar)
    rightBar = object().getInChildren<UI_RightTopBar>(engine::SceneObject::Inactive::Include);
  if (!rightBar) return;
  const auto hasPets = [](const auto& player) { return player->HasPets(); };
  rightBar->HasPets(_isConnected ||
                    std::ranges::any_of(engine::findAll<PlayerController>(), hasPets));
}

void GameManager::ChangeLang(int) {
  const auto layout = get<TouchLayout>();
  const auto page = layout ? layout->stickSetComplete : nullptr;
  const bool wasActive = page && page->isActive();
  display::show(page, true);
  UpdateTranslation();
  display::show(page, wasActive);
}
