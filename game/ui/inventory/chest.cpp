/*
 * Lets a hero move things between his bag and a chest, and buy the chest more places. Initialize
 * fills the slots from what is saved under the chest's ID and runs again after a purchase.
 * Clicking a full slot leads to give(), directly or through a dialog that asks for the number of
 * pieces; clicking an empty one opens the bag, whose choice comes back through PutInTheChest_Item.
 * Two indices carry the slot across these waits: _index for taking out, selectedIndex for putting
 * in. Exchanges are saved at once and reported to DungeonSaving.
 */
#include "game/ui/inventory/chest.h"

#include "engine/core/date.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/prices.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/warning_consumable.h"

COMPONENT(ChestContainer, slots, warningGO, BtnSlot_Gold, BtnSlot_Gems, PriceSlot_Gold,
          PriceSlot_Gems, defaultSelected, sfx_onShow, sfx_onHide, sfx_onBuyCell, HideChest,
          HideBuySlotWarning, BuySlot_Gold, BuySlot_Gems)

using engine::as, engine::Ref;
using engine::texts::translate;
using Item = Ref<SO_Item>;

namespace {

constexpr int firstPlaces = 5;

// The chest's ID is part of the key, so each chest has its own number of places.
std::string sizeKey(const std::string& chest) { return "chestSlots" + chest; }

// Prices rise with the places owned: the sixth costs 5000 gold or 75 gems, the seventh 10000 or
// 100.
Price nextForGold(int places) { return {5000 * places - 20000}; }
Price nextForGems(int places) { return {25 * places - 50, MoneyType::gems}; }

void playMove(const SO_Item& item) {
  // The sound for equipping is only used for gear that has no sfx_get of its own.
  const auto* gear = dynamic_cast<const SO_ItemEquip*>(&item);
  show::menuSound(gear && gear->sfx_equip && !item.sfx_get ? gear->sfx_equip : item.sfx_get);
}

}  // namespace

int ChestContainer::placesBought() const {
  return FileBasedPrefs::GetInt(sizeKey(tempCustomID), firstPlaces);
}

// --- Opening and closing ---

void ChestContainer::enabled() { Instance = this; }

void ChestContainer::Initialize(Ref<Character> character, const std::string& chestCustomID) {
  tempCharacter = character;
  tempCustomID = chestCustomID;
  const int places = placesBought();
  for (int i = 0; i < std::ssize(slots); ++i) {
    // With 5 places, slots 0 to 4 load their things, slot 5 is locked but marked as the next in
    // line, and those after it are just locked.
    ChestItemSlot& slot = *slots[std::size_t(i)];
    if (i < places)
      slot.Initialize(ChestItemSlot::LoadItem(i, chestCustomID), i);
    else
      slot.InitializeLocked(i == places);
  }
  display::show(warningGO, false);
  later(
      "select", 0.1, [this] { UpdateSelection(); }, engine::Clock::Real);
}

void ChestContainer::ShowChest_SFX() { show::menuSound(sfx_onShow); }

void ChestContainer::HideChest() {
  show::menuSound(sfx_onHide);
  display::close(&object());
  if (KeyBinding::Instance) KeyBinding::Instance->ActivatePlayersAll(true);
  GameManager::Instance->lockGamepadInput(false);
  if (CustomCursorManager::Instance)
    CustomCursorManager::Instance->UpdateType(CustomCursorManager::CursorTypes::Aim);
}

void ChestContainer::UpdateNavigation(engine::Control::Navigation mode) {
  for (const auto& slot : slots) slot->GetItemButton->navigation = mode;
}

void ChestContainer::UpdateSelection() {
  const auto layer = get<WindowLayer>();
  // Leaves the selection alone while another window lies on top or the menus are not used with a
  // gamepad.
  if (!layer->isInnermost() || !KeyBinding::menusUseGamepad()) return;
  const bool isPlace = selectedIndex >= 0 && selectedIndex < std::ssize(slots);
  engine::selection::set(isPlace ? &slots[std::size_t(selectedIndex)]->GetItemButton->object()
                                 : defaultSelected);
}

// --- Things ---

void ChestContainer::BtnSlot_PutItem(int index) {
  if (warningGO->get<QDUI_Controller>()->show) return;
  _index = index;
  const Item item = slots.at(std::size_t(index))->item;
  if (!item) {
    selectedIndex = index;
    // Keeps the selection from wandering over the slots while the bag is open; PutInTheChest_Item
    // turns navigation on again.
    UpdateNavigation(engine::Control::Navigation::None);
    return GameManager::Instance->DisplayChestInventory();
  }
  playMove(*item);
  const int count = carried::pieces(item);
  if (count < 2) return give(1);
  GameManager::Instance->WarningConsumable->ShowWarning(
      engine::texts::format(translate("UI/Warning/PickUpItem"),
                            {engine::coloured("yellow", item->titleLocalized.text())}),
      item->Icon, engine::texts::upper(translate("UI/Words/PickUp")), 1, count,
      [this](int taken) { GetConsumables(taken); }, {}, true);
}

void ChestContainer::GetConsumables(int count) {
  // The slot is read again when the dialog answers, and nothing is given unless it still holds
  // something that stacks.
  if (as<SO_ItemUsable>(slots.at(std::size_t(_index))->item)) give(count);
}

// Pieces that don't fit into the bag are dropped at the hero's feet.
void ChestContainer::give(int count) {
  ChestItemSlot& slot = *slots.at(std::size_t(_index));
  const Item item = slot.item;
  Character& hero = *tempCharacter;
  const int pieces = carried::pieces(item);
  // Asking for 5 of 3 gives 3, and 0 gives 1. The inner max keeps the upper bound from falling
  // below the lower one, which std::clamp requires.
  count = std::clamp(count, 1, std::max(pieces, 1));
  // Tested before anything changes, so a refused item stays in the chest.
  if (!hero.CheckUniqueItem(item)) return;  // the hero cannot take a second one
  // Must be measured before AddItem fills the bag.
  const bool hasRoom = carried::roomFor(hero, item) >= count;

  // The hero gets a copy because the original may stay behind with the rest. Taking 5 of 12 gives
  // the copy 5 and leaves 7, which are saved and shown again.
  const Item part = Character::ItemCopy(item);
  if (const auto stack = as<SO_ItemUsable>(part)) stack->count = count;
  if (count < pieces) {
    as<SO_ItemUsable>(item)->count = pieces - count;
    ChestItemSlot::SaveItem(item, _index, tempCustomID);
    slot.Initialize(item, _index);
  } else {
    ChestItemSlot::EraseItem(_index, tempCustomID);
    slot.Initialize({}, _index);
  }
  hero.AddItem(part, {}, false, false);
  if (GameManager::isOnline() && pieces < 2)
    for (const char* key : {"lastConnectChest_local", "lastConnectChest_cloud"})
      FileBasedPrefs::SetInt(key, engine::Date::local().dayOfYear());
  DungeonSaving::noteExchange();
  if (!hasRoom) HideChest();
}

// Needs an item and relies on selectedIndex, which BtnSlot_PutItem set when the empty slot was
// clicked.
void ChestContainer::PutInTheChest_Item(Item item) {
  UpdateNavigation(engine::Control::Navigation::Automatic);
  ChestItemSlot::SaveItem(item, selectedIndex, tempCustomID);
  slots.at(std::size_t(selectedIndex))->Initialize(item, selectedIndex);
  DungeonSaving::noteExchange();
  UpdateSelection();
  playMove(*item);
}

// --- More places ---

void ChestContainer::ShowBuySlotWarning() {
  display::open(warningGO);
  const engine::Colour normal = slots.at(0)->ColorGet;
  const auto offer = [&](const Price& price, engine::Button& button, engine::Label& label) {
    button.interactable(price.canBePaid());
    label.text(engine::texts::number(price.amount, "0,0"));
    label.colour = price.canBePaid() ? normal : tooDear;
  };
  offer(nextForGold(placesBought()), *BtnSlot_Gold, *PriceSlot_Gold);
  offer(nextForGems(placesBought()), *BtnSlot_Gems, *PriceSlot_Gems);
}

void ChestContainer::HideBuySlotWarning() { display::close(warningGO); }

void ChestContainer::BuySlot_Gold() { buySlot(nextForGold(placesBought())); }

void ChestContainer::BuySlot_Gems() { buySlot(nextForGems(placesBought())); }

void ChestContainer::buySlot(const Price& price) {
  const int places = placesBought();
  // Checked here as well, since the buttons and the gamepad both lead here. A chest with all its
  // slots bought takes no more money.
  if (!price.canBePaid() || places >= std::ssize(slots)) return;
  price.pay();
  // Stored before Initialize, which reads the number again to unlock the place.
  FileBasedPrefs::SetInt(sizeKey(tempCustomID), places + 1);
  DungeonSaving::noteExchange();
  HideBuySlotWarning();
  // Slots count from 0, so the old number is the index of the new place: after 5 places, slot 5
  // gets selected.
  selectedIndex = places;
  Initialize(tempCharacter, tempCustomID);
  GameManager::Instance->ForceUpdateGoldAndGems();
  show::menuSound(sfx_onBuyCell);
}

// WindowLayer handles B.
void ChestContainer::frame() {
  if (!warningGO->get<QDUI_Controller>()->show || !WindowLayer::wasRead()) return;
  // X buys with gold and Y with gems; if both are pressed at once, gold wins.
  const InputDataTriggers pressed = warningGO->get<WindowLayer>()->pressed();
  if (pressed.Btn_X.triggered())
    BtnSlot_Gold->click();
  else if (pressed.Btn_Y.triggered())
    BtnSlot_Gems->click();
}
