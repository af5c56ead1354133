#include "engine/core/time.h"
#include "engine/core/unbuilt.h"
#include "engine/ui/selection.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/door.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/flow/fading.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"

void GameManager::ShowChestScreen(const std::string& chestCustomID, int playerID) { UNBUILT(); }

void GameManager::OpenDoor() {
  if (doorObj) doorObj->UseDoor();
}

void display::clickSound(const GameManager& run) {
  if (run.startSucc && run.Inventory && SFXController::Instance)
    SFXController::Instance->PlaySFX(run.Inventory->SelectItemSound, false);
}

namespace {

bool cannotPause(const GameManager& run) {
  return (DeathScreenNew::Instance && DeathScreenNew::Instance->IsShowed()) ||
         PassiveSkillsUI::isActive() || run.isCrossReviving ||
         run.screenState == GameManager::ScreenStates::DEATHSCREEN;
}

void closeSettings(GameManager& run) {
  const auto settings = SettingsManager::Instance;
  run.pauseMenuDelay = static_cast<float>(engine::time::unscaledNow()) + 0.1f;
  if (settings && display::isShown(settings->warningGo))
    settings->WarningClose();
  else
    run.ShowSettings(false);
}

void openPause(GameManager& run) {
  display::show(run.ChestScreen, false);
  const auto hero = run.Player_Mine(0);
  if (hero && hero->get<Controller>()->blockWasPressed && run.PIM)
    run.PIM->Block(hero, false, false);
  run.ChangeState(GameManager::ScreenStates::PAUSE);
  engine::selection::set(run.DefPause);  // only what is shown can be selected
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

void GameManager::ShowPauseMenu(bool show) {
  const auto now = static_cast<float>(engine::time::unscaledNow());
  if (cannotPause(*this) || now < pauseMenuDelay) return;
  pauseMenuDelay = now + 0.3f;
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
    return ShowInventory(false, 0, false);
  if (screenState != ScreenStates::GAME && !display::isShown(SettingsGO))
    return ShowPauseMenu(false);
  if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayerOnly(playerID);
  ShowPauseMenu(true);
}

void GameManager::ShowSettings(bool show) { UNBUILT(); }

void GameManager::ShowHiringScreen(bool show) { UNBUILT(); }

void GameManager::SelectHiringPet(engine::Ref<Creature> pet) { UNBUILT(); }

void GameManager::HiringBuy() { UNBUILT(); }

void GameManager::HiringBuyForGems() { UNBUILT(); }

void GameManager::HelpShow(const std::string& text) { UNBUILT(); }

void GameManager::HelpShowCustom(const std::string& text) { UNBUILT(); }

void GameManager::HelpShow(engine::Ref<engine::Picture> image) { UNBUILT(); }

void GameManager::HelpClose() { UNBUILT(); }

void GameManager::ShowCustomButton() { UNBUILT(); }

void GameManager::HideCustomButton() { UNBUILT(); }

void GameManager::UseCustomButton() { UNBUILT(); }

void GameManager::CheckPetsUiRightButton() { UNBUILT(); }

void GameManager::ChangeLang(int index) { UNBUILT(); }
