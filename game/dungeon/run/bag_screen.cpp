// Part of GameManager: opening and closing the bag.
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;
using Modes = InventoryManager::InventoryStates;
using States = GameManager::ScreenStates;

namespace {

// Clears the trade flags along with the mode, so that an earlier sale does not carry over to the
// next opening. DisplaySell() therefore sets them after this call.
void setMode(InventoryManager& bag, Modes mode) {
  bag.sell = bag.onlyTrade = false;
  bag.CurrentState = mode;
}

void shiftViewForBag(bool forBag, int player) {
  if (const auto cameras = CameraController::Instance) {
    // The offset has to be set before the position is updated, or the view would be placed with
    // the old one.
    cameras->inventoryOffset = forBag;
    cameras->HardUpdatePosition();
    if (forBag && InventoryTabs::usesHalves()) cameras->ForcedShowTwoCamera();
  }
  if (const auto panel = slots::panelOf(player)) panel->ActivateInvNew(false);
}

void openBag(GameManager& run, const Ref<Character>& hero) {
  InventoryManager& bag = *run.Inventory;
  // No sound before the run has started successfully.
  if (run.startSucc) show::menuSound(bag.InvOpenSound);
  bag.SetCharacter(hero);
  bag.ShowPlayerPreview(hero);
  run.InvTabs->giveHeroToSheet();
  // Buttons are released for all active players, not only the one who opens the bag. Without a
  // KeyBinding the count is 0 and the loop does nothing.
  const int players = KeyBinding::Instance ? KeyBinding::Instance->activePlayersCount() : 0;
  for (int i = 0; i < players; ++i) run.ResetPlayerInputSkills(i);
  // Closes gaps before the list is shown: {null, sword, null, axe} becomes {sword, axe}. Index 0,
  // selected below, is then a real item unless the bag is empty. Positions remembered from before
  // are no longer valid.
  std::erase(hero->inventory, nullptr);
  run.ChangeState(States::INVENTORY);
  bag.selectedIndex = 0;
  bag.hasChosen = false;
  bag.DisplayInventory(hero->inventory, bag.sell ? nullptr : bag.GetItem());
  bag.UpdateStats();
  bag.UpdateSort();
}

// If the bag was opened from a chest or the forge, that stays open.
void closeBag(GameManager& run) {
  if (display::isShown(run.InventoryGO)) show::menuSound(run.Inventory->InvCloseSound);
  const bool atChest = display::isShown(run.ChestScreen);
  const bool atForge = CraftingForgeUI::Instance && CraftingForgeUI::Instance->IsActive();
  if (atChest || atForge) {
    // Written directly, because only the bag goes away and the other screen stays.
    // ChangeState(GAME) is kept for the case where nothing else is open.
    run.screenState = States::OTHER;
    if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayerOnly(run.Inventory->playerID());
    display::show(run.InventoryGO, false);
    if (atChest && ChestContainer::Instance) {
      ChestContainer::Instance->UpdateNavigation(engine::Control::Navigation::Automatic);
      ChestContainer::Instance->UpdateSelection();
    }
    if (atForge) CraftingForgeUI::Instance->ReturnItem({}, false);
  } else {
    run.ChangeState(States::GAME);
  }
  // Read before setMode() below, which clears sell. With the order reversed, the trader's dialogue
  // would not be refreshed after a sale.
  const auto shop = run.Inventory->sell ? run.Inventory->activeShopObject : nullptr;
  if (shop && shop->npc && !shop->npc->atFight) shop->npc->RefreshDialogueNodes();
  setMode(*run.Inventory, Modes::def);
}

}  // namespace

// Opens or closes the bag for one player. The checks at the top may refuse or postpone the
// request, so callers cannot assume that the bag has changed; DisplaySell() looks again for this
// reason.
void GameManager::ShowInventory(bool show, int playerID, bool ignoreWarning) {
  if (!InvTabs || DeathScreenNew::isOpen() || PassiveSkillsUI::isActive()) return;
  // An open warning takes the first request to close: it disappears and the bag stays. With
  // ignoreWarning both close in one call.
  if (!show && WarningConsumable && WarningConsumable->IsActive()) {
    WarningConsumable->BtnClose();
    if (!ignoreWarning) return;
  }
  // If the tabs ask about open points, closing stops here, and the callback makes the request
  // again.
  if (!show &&
      InvTabs->askAboutOpenPoints([this, playerID] { ShowInventory(false, playerID, false); }))
    return;
  const auto hero = Player_Mine(playerID);
  const bool isThere = hero && hero->object().isActiveInHierarchy();
  // Opening needs an active hero, but closing goes on without one, so that the bag cannot get
  // stuck on the screen.
  if (show && (!isThere || screenState == States::INPUT_SETTINGS)) return;

  // While the bag is open only its owner stays active: player 0 gives (true, false) and player 1
  // gives (false, true). Closing gives (true, true).
  CoopActivatePlayer(!show || playerID == 0, !show || playerID == 1);
  shiftViewForBag(show, playerID);
  if (show)
    openBag(*this, hero);
  else
    closeBag(*this);
  if (isThere) hero->refreshQuickSlots();
  FileBasedPrefs::SetInt(keys::NewItem, 0);
}

// Works as a toggle: a shown bag is closed, a hidden one is opened. Sale, crafting and chest modes
// are left first, so the bag opens in its normal mode.
void GameManager::ShowInventory(int playerID) {
  if (!InvTabs || screenState == States::PAUSE || screenState == States::DEATHSCREEN ||
      lockGamepadInput())
    return;
  setMode(*Inventory, Modes::def);
  Inventory->Btn_ShowQuickSell(false);
  ShowInventory(!display::isShown(InventoryGO), playerID, false);
}

void GameManager::ShowInventory_SelectItem(bool /*forge*/) {
  setMode(*Inventory, Modes::crafting);
  ShowInventory(true, Inventory->playerID(), false);
}

void GameManager::DisplaySell(Ref<UO_Shop> shopObject, bool onlyTrade) {
  setMode(*Inventory, Modes::def);
  // Set before ShowInventory(), because openBag() reads sell when it fills the list.
  Inventory->sell = true;
  Inventory->onlyTrade = onlyTrade;
  Inventory->activeShopObject = shopObject;
  ShowInventory(true, Inventory->playerID(), false);
  const auto hero = Inventory->character;
  // Decided after the opening, when openBag() has removed empty slots, so a list holding only null
  // entries counts as empty. With three items and onlyTrade false the current tab stays; with no
  // items or onlyTrade true the trade tab is chosen.
  const bool sells = !onlyTrade && hero && !hero->inventory.empty();
  if (!InvTabs || sells || !display::isShown(InventoryGO)) return;
  InvTabs->ChangeTab(int(InventoryTabs::Tabs::TRADE));
  // Makes the trade tab count as the one the bag was opened on.
  InvTabs->openedOn = InvTabs->currentTab;
}

void GameManager::DisplayChestInventory() {
  setMode(*Inventory, Modes::chest);
  ShowInventory(true, Inventory->playerID(), false);
}

// Releases all held buttons, because a screen takes over the input.
void GameManager::ResetPlayerInputSkills(int playerID) {
  if (KeyBinding::Instance) KeyBinding::Instance->InputData(playerID).Reset();
  const auto hero = Player_Mine(playerID);
  const auto player = hero ? hero->get<PlayerController>() : nullptr;
  // Needs both the hero's controller and PIM. Without them only the key data above is reset.
  if (player && PIM) slots::releaseButtons(*player);
}
