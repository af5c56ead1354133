/*
 * Draws one hero's bag, worn gear and stats, and turns presses on cells into selecting, equipping,
 * using, dropping, destroying or selling. selectedIndex links it all: from 0 up it is a cell of
 * the bag or of a trader's list, below 0 a worn place, and slot numbers convert to places as -slot
 * - 1. DisplayInventory draws a given list and runs Init on first use; redraw calls it with the
 * list that suits the current page. Handlers for right and middle clicks set selectedIndex and
 * redraw before they act, because the actions depend on the selection and on the state of the
 * buttons.
 */
#include "game/ui/inventory/inventory_manager.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/hero_portrait.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/inventory_slot.h"

COMPONENT(InventoryManager, selectedIndex, character, sell, onlyTrade, CurrentState,
          activeShopObject, activeItemSmeltingObject, curUsableIndex, _sortType,
          slotIconColor_normal, slotIconColor_cantCraft, bg_all, bg_itemDetails, bgColors,
          coopCharsColors, coopPlayerPrev, coopPlayerColorImg, coopPlayerIcon, coopPlayerID,
          txt_Coins, txt_Gems, portrait, bar_HP, bar_MP, txt_HP, txt_MP, equipmentSlots,
          artifactSlots, bonusChestObjectIcon, inventorySlotTemplate, invSizeRect, gridScroll,
          txt_room, quickTitle, usSlots, sortButton, sortButtonsContainer, sortButtonTemplate,
          sortTypePreview, detailsPreview, detTitle, detailsDescription, detLinesRoot,
          detLineTemplate, det_EfListTitle, EffectsContainer, EffectGO, EffectsPreviewContainer,
          EffectPreviewGo, DescriptionEffectsScroll, inputTips_pc, gamepadIcon_minimizeDescr,
          detailsCustomSkillContainer, detailsCustomSkillText, detailsCustomSkillPreview,
          detailsCustomSkill, loc_detIcon_Price, loc_detIcon_DmgShort, loc_detIcon_DmgSec,
          loc_detIcon_AttackSpeed, loc_detIcon_MoveSpeed, loc_detIcon_HeadView,
          loc_detIcon_ArmorDefShort, loc_detIcon_ShieldMod, loc_detIcon_ManaMod,
          loc_detIcon_Manareduce, loc_detIcon_Quality, loc_detIcon_Type, loc_detIcon_CritChance,
          butEquip, butUse, butDrop, butDestroy, butDestroyAll, butLockItem, butLock_Icon,
          lockIconColor_def, lockIconColor_disabled, DestroyWarning, txt_destroyWarning, butSell,
          butSellAll, txt_butSellPrice, txt_butSellAllPrice, img_butSellCurrencyIcon,
          img_butSellAllCurrencyIcon, icon_currencyGold, icon_currencyGems, captionColour,
          refusedColour, itemIdentifyPopup, quickSellGo, quickSellItemTemplate, quickSellListRoot,
          quickSellBtn, quickSell_textPrice, quickSell_scroll, colorArtifacts, colorUsables,
          colorPassives, colorTreasures, QualitySlotBg, SlotBg_Empty, SlotBg_Arts,
          SlotBg_Consumables, SlotBg_Material, SlotBg_Passives, SlotBg_Treasures, InvOpenSound,
          InvCloseSound, EquipItemSound, UnequipItemSound, SelectItemSound, SellSound,
          ItemLockSound, ItemUnlockSound, CantDestroySound, OnSlotDown, OnEquipDown,
          OnSelectMoveVerticalBar, equipOnce, EquipThisItemButton, UseItem, SetUsableSlotButton,
          DropItemButton, DestroyWarningButton, DestroyALL_WarningButton, DestroyWarningConfirm,
          DestroyWarningCancel, Btn_LockItem, ToggleSortContainer, SellThisButton, SellAllItems,
          Btn_ShowQuickSell, Btn_QuickSellConfirm, Switch_ShowDetails_CustomSkill)

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;
using States = InventoryManager::InventoryStates;

namespace {

// In the order of equipmentSlots.
constexpr int gearPlaces[] = {worn::Ring1,  worn::Head, worn::Ring2,
                              worn::Weapon, worn::Body, worn::OffHand};

int capacityOf(const Character& hero) { return static_cast<int>(hero.invSize) + hero.inv_mod; }

engine::Colour ofClass(const std::vector<engine::Colour>& colours, const Character& hero) {
  return colours.at(static_cast<std::size_t>(hero.charClass));
}

// A maximum of 0 gives an empty bar instead of a division by zero. Both numbers are rounded up, so
// a hero with 0.3 of 99.5 left reads 1/100 and not 0/100.
void drawBar(engine::Image& bar, const Ref<engine::Label>& text, float value, float most) {
  bar.fillAmount(most > 0 ? value / most : 0);
  display::write(
      text, std::to_string(int(std::ceil(value))) + "/" + std::to_string(int(std::ceil(most))));
}

void showWorn(InventorySlot& view, int place, const Item& item) {
  view.Initialize(place, item);
  // Only an empty, unlocked place shows its silhouette. The lock's state is read from the scene,
  // so showSlotLock must have run before; Init sees to that through UpdateEquipedInteractable.
  view.object().child("silhouette")->setActive(!item && !view.object().child("lock")->isActive());
}

// The building that unlocks slots for rings or artifacts.
struct OpenedBy {
  const char *building, *title;
  int level = 0;  // 0: always unlocked
};

// The lock and its hint depend on the building alone, while the button also needs usable. On a
// trader's page an unlocked place therefore can't be pressed but shows no lock.
void showSlotLock(const InventorySlot& view, const OpenedBy& need, bool usable) {
  const bool isUnlocked = FileBasedPrefs::GetInt(need.building, 0) >= need.level;
  view.get<engine::Button>()->interactable(usable && isUnlocked);
  view.object().child("lock")->setActive(!isUnlocked);
  TipOnSelect& hint = *view.get<TipOnSelect>();
  hint.Active = !isUnlocked;
  hint.customText = replaceAll(replaceAll(engine::texts::translate("UI/Other/RequiresBuilding"),
                                          "{[LVL]}", std::to_string(need.level)),
                               "{[BUILDING]}", engine::texts::translate(need.title));
}

}  // namespace

InventoryManager::InventoryManager() = default;

InventoryManager::~InventoryManager() = default;

// --- Questions ---

int InventoryManager::playerID() { return character ? character->playerID() : 0; }

// Accepts any index: a negative one, one past the end or a missing hero gives an empty item, so
// callers can pass selectedIndex unchecked.
Item InventoryManager::carriedAt(int index) const {
  if (!character || index < 0 || index >= int(character->inventory.size())) return {};
  return character->inventory[std::size_t(index)];
}

// The hero's bag is also the fallback when a trader's page has no trader. That case reads
// character without a check, so a hero must be set; shownAt tests this first.
const std::vector<Item>& InventoryManager::shownItems() const {
  if (!showsTradersItems() || !activeShopObject) return character->inventory;
  return CurrentState == States::trade ? activeShopObject->ItemsForTrade()
                                       : activeShopObject->ItemsPlayerSold();
}

Item InventoryManager::shownAt(int index) const {
  if (!character || index < 0 || index >= int(shownItems().size())) return {};
  return shownItems()[std::size_t(index)];
}

// Not a pure question, as it can change selectedIndex. With a two-handed weapon the off-hand cell
// displays that weapon, so a selection there is moved to the weapon's place, and later actions
// find the real item.
Item InventoryManager::GetItem() {
  if (!character || selectedIndex >= 0) return carriedAt(selectedIndex);
  if (selectedIndex == worn::OffHand && worn::isTwoHanded(character->Weapon))
    selectedIndex = worn::Weapon;
  return worn::at(*character, selectedIndex);
}

// Gives the slot number of the worn item that matches the selection, or -1 if there is none. A
// worn selection converts directly, so -4 gives 3. For rings and weapons altSlot asks for the
// second one, but falls back to the first if no second is worn.
int InventoryManager::GetCorrespondingEquipSlot(bool altSlot) {
  if (selectedIndex < 0) return -selectedIndex - 1;
  const Item item = carriedAt(selectedIndex);
  if (!item) return -1;
  const Character& hero = *character;
  if (is<SO_ItemRing>(item)) return altSlot && hero.Ring2 ? 2 : hero.Ring1 ? 0 : -1;
  if (is<SO_ItemWeapon>(item)) return altSlot && hero.ShieldWeapon ? 5 : hero.Weapon ? 3 : -1;
  if (is<SO_ItemHead>(item) && hero.Head) return 1;
  if (is<SO_ItemBody>(item) && hero.Body) return 4;
  return is<SO_ItemShield>(item) && hero.Shield ? 5 : -1;
}

// Asks about Player_Mine(0), which need not be the hero shown here. Without a run or a hero the
// answer is full, so callers don't try to add anything.
bool InventoryManager::IsInventoryFull() {
  const auto hero = GameManager::Instance ? GameManager::Instance->Player_Mine(0) : nullptr;
  return !hero || !hero->IsInventoryHasPlace();
}

// Shields are decided first, by the list of classes alone. Other equipment has no class limit
// here, and trash can be worn only if it is an artifact.
bool InventoryManager::canWear(const Item& item) const {
  if (const auto offHand = as<SO_ItemShield>(item))
    return std::ranges::count(offHand->characterClasses, character->charClass) > 0;
  const auto trash = as<SO_ItemTrash>(item);
  return is<SO_ItemEquip>(item) || (trash && trash->Artifact);
}

// A bag index without a cell gives null. Worn places are looked up instead: artifacts count
// downwards from Art1, and the rest take their position in gearPlaces, so equipmentSlots has to
// keep that order.
Ref<InventorySlot> InventoryManager::viewOf(int index) const {
  if (index >= 0)
    return index < int(inventorySlots.size()) ? inventorySlots[std::size_t(index)] : nullptr;
  if (index <= worn::Art1) return artifactSlots.at(std::size_t(worn::Art1 - index));
  return equipmentSlots.at(std::size_t(std::ranges::find(gearPlaces, index) - gearPlaces));
}

// --- Setting up ---

void InventoryManager::Init() {
  if (inited) return;
  UpdateInventorySlots();
  gridScroll->value({1, 1});
  UpdateEquipedInteractable(!showsTradersItems());
  // True where the bag doesn't pause the game: online, or with a single local player under
  // DisableInvPause. physicsStep then refreshes the stats continuously and tintBackdrop keeps the
  // view clear.
  autoUpdateStats =
      GameManager::isOnline() || (KeyBinding::localPlayerCount() == 1 &&
                                  TowerMod::isActive(TowerMod::ModTypes::DisableInvPause));
  loadFolds();
  Btn_ShowQuickSell(false);
  ShowSortContainer(false);
  inited = true;
}

void InventoryManager::SetCharacter(Ref<Character> hero) {
  character = hero;
  if (!hero || !bg_all) return;
  bg_all->colour = ofClass(bgColors, *hero);
  // Set after the colour, which brings its own alpha. Both values lie outside the limits in
  // tintBackdrop, 0.25 below 0.3 and 0.8 above 0.6, so on the default page the class colour isn't
  // replaced by black.
  bg_all->colour.a = autoUpdateStats ? 0.25f : 0.8f;
}

void InventoryManager::ShowPlayerPreview(Ref<Character> hero) {
  const bool shown = hero && KeyBinding::localPlayerCount() > 1;
  display::show(coopPlayerPrev, shown);
  if (!shown || !coopPlayerPrev) return;
  coopPlayerColorImg->colour = coopPlayerID->colour = ofClass(coopCharsColors, *hero);
  coopPlayerIcon->picture = hero->icon;
  // IDs start at 0, but players are counted from 1 on the screen.
  coopPlayerID->text(engine::texts::format(
      engine::texts::translate("Network/SplitScreen/PlayerIdShort"), {hero->playerID() + 1}));
}

// Existing cells are kept, so that they don't lose the focus.
void InventoryManager::fitCells(int count) {
  // The object is destroyed in the loop's body, before pop_back drops the reference that leads to
  // it.
  for (; int(inventorySlots.size()) > count; inventorySlots.pop_back())
    engine::destroy(Ref(&inventorySlots.back()->object()));
  while (int(inventorySlots.size()) < count) {
    const auto cell = engine::spawn(inventorySlotTemplate, &invSizeRect->object());
    cell->name = "cell" + std::to_string(inventorySlots.size());
    inventorySlots.push_back(cell->get<InventorySlot>());
    // Cells are added and removed only at the end, so a cell's index stays equal to its position
    // in inventorySlots.
    inventorySlots.back()->Initialize(int(inventorySlots.size()) - 1, {});
  }
}

void InventoryManager::UpdateInventorySlots() {
  if (!invSizeRect || !character) return;
  // Closes gaps without moving selectedIndex; InventoryNormalize is the one that looks after the
  // selection.
  std::erase(character->inventory, nullptr);
  if (isActiveAndEnabled()) fitCells(capacityOf(*character));
  gridScroll->value({1, 1});
}

void InventoryManager::UpdateEquipedInteractable(bool defaultState) {
  // The first artifact place needs level 0 and is open from the start, the next two need levels 1
  // and 2.
  for (int i = 0; i < 3; ++i)
    showSlotLock(*viewOf(worn::Art1 - i), {keys::bld_arts, "Fortress/Buildings/Arts", i},
                 defaultState);
  for (const int place : gearPlaces) {
    const int level = place == worn::Ring1 ? 1 : place == worn::Ring2 ? 2 : 0;
    showSlotLock(*viewOf(place), {keys::bld_jeweler, "Fortress/Buildings/Jeweler", level},
                 defaultState);
  }
}

void InventoryManager::InventoryNormalize() {
  if (!character) return;
  auto& carried = character->inventory;
  // Runs backwards, so that erasing doesn't shift entries still to be checked. A selected gap
  // passes the selection to the entry before it, and on again if that is a gap too: with gaps at 2
  // and 3, a selection of 3 ends at 1.
  for (int i = int(carried.size()) - 1; i >= 0; --i) {
    if (carried[std::size_t(i)]) continue;
    carried.erase(carried.begin() + i);
    if (selectedIndex == i) selectedIndex = std::max(i - 1, 0);
  }
}

void InventoryManager::UpdateAnimationState() {
  if (character) character->UpdateAnimationState();
}

// --- Drawing ---

void InventoryManager::drawWorn() {
  const Character& hero = *character;
  display::show(bonusChestObjectIcon, hero.bonusChestActive);
  // Places are negative, so the loop counts down from the first ring to the last artifact.
  for (int place = worn::Ring1; place >= worn::Art3; --place)
    showWorn(*viewOf(place), place, worn::at(hero, place));
  // A bastard grip takes both hands only while no shield is worn.
  const bool bothHands =
      worn::isTwoHanded(hero.Weapon) ||
      (hero.Weapon && hero.Weapon->gripType == WeaponGrip::Bastard && !hero.Shield);
  InventorySlot& offHand = *viewOf(worn::OffHand);
  // Overwrites what the loop has just drawn, so it must follow it. The cell gets the weapon's
  // place and not its own.
  if (bothHands) showWorn(offHand, worn::Weapon, hero.Weapon);
  // Set in both cases, since the cell is reused and would otherwise stay faded after a change of
  // weapon.
  offHand.ChangeIconColor({1, 1, 1, bothHands ? 0.4f : 1});
}

// Keeps the dungeon visible while it continues behind the bag.
void InventoryManager::tintBackdrop() {
  // Colours change only when the alpha is on the wrong side of its limit, so repeated redraws
  // leave a suitable backdrop alone.
  if (autoUpdateStats && CurrentState == States::def) {
    if (bg_all->colour.a > 0.3f) bg_all->colour = {0, 0, 0, 0.25f};
    bg_itemDetails->colour = {0, 0, 0, 0.2f};
  } else if (bg_all->colour.a < 0.6f) {
    bg_all->colour = {0, 0, 0, 0.85f};
    bg_itemDetails->colour = {0.1f, 0.1f, 0.1f, 0.5f};
  }
}

void InventoryManager::DisplayInventory(const std::vector<Item>& itemsList, Item curItem) {
  if (!invSizeRect) return;
  Init();
  showInventoryDelay = true;
  if (!character) return;
  drawWorn();
  // If the bag has shrunk, all its items are still shown, and so are all of a trader's.
  const int capacity = capacityOf(*character), carried = int(character->inventory.size());
  fitCells(std::max(capacity, int(itemsList.size())));
  for (std::size_t i = 0; i < inventorySlots.size(); ++i) {
    const Item item = i < itemsList.size() ? itemsList[i] : Item();
    // While smelting, items are dimmed unless the smelting object highlights them, and all are if
    // there is no such object. While crafting, nothing is dimmed until the forge holds an item.
    const bool isUnwanted =
        item &&
        ((CurrentState == States::smelting &&
          !(activeItemSmeltingObject && activeItemSmeltingObject->ShouldHighlightItem(item))) ||
         (CurrentState == States::crafting && CraftingForgeUI::HasAnyItem() &&
          !CraftingForgeUI::CanCraft(item)));
    inventorySlots[i]->GetIcon()->colour =
        isUnwanted ? slotIconColor_cantCraft : slotIconColor_normal;
    inventorySlots[i]->Initialize(int(i), item);
  }
  const std::string room = std::to_string(carried) + " / " + std::to_string(capacity);
  // On a trader's page, the numbers alone would seem to refer to the trader's items.
  txt_room->text(showsTradersItems() ? engine::texts::translate("UI/Inventory/Bag") + ": " + room
                                     : room);
  // A warning left open would refer to the item selected before.
  DestroyWarning->setActive(false);
  DisplayItemDetails(curItem, 1);
  tintBackdrop();

  const auto focus = engine::selection::get();
  // Takes the focus only if nothing has it or if it rests on the first tab. Otherwise a redraw
  // would pull it away from the button the player is using.
  if (focus && focus != &get<InventoryTabs>()->buttons.at(0)->object()) return;
  const auto cell = viewOf(std::max(selectedIndex, 0));
  // A worn selection, or an index past the last cell, puts the focus on the first cell, which
  // therefore must exist.
  engine::selection::set(&(cell ? cell : viewOf(0))->object());
}

// For a worn selection shownAt gives an empty item, so the details are drawn without one.
void InventoryManager::redraw() {
  if (isOpen()) DisplayInventory(shownItems(), shownAt(selectedIndex));
}

void InventoryManager::UpdateStats() {
  if (!character || !isOpen()) return;
  drawBar(*bar_HP, txt_HP, character->HP, character->HP_max());
  drawBar(*bar_MP, txt_MP, character->ST, character->ST_max());
  const GameManager& run = *GameManager::Instance;
  display::write(txt_Coins, display::amountText(run.curMoney + run.moneyMod));
  display::write(txt_Gems, display::amountText(FileBasedPrefs::GetInt(keys::gems)));
  portrait->show(*character);
}

void InventoryManager::physicsStep() {
  if (autoUpdateStats) UpdateStats();
}

void InventoryManager::pulse(int index, float power) {
  if (const auto view = isOpen() ? viewOf(index) : nullptr) view->AnimateIconSize(power, power);
}

void InventoryManager::pulseCoins() {
  if (!isOpen()) return;
  // Ends the previous punch first, so that coins gained in quick succession don't add up their
  // changes of scale.
  engine::tween::kill(&txt_Coins->object(), true);
  engine::tween::punchScale(&txt_Coins->object(), {0.2f, 0.2f}, 0.3f);
}

// --- Presses on cells ---

void InventoryManager::select(int index) {
  hasChosen = true;
  if (std::exchange(selectedIndex, index) != index) show::menuSound(SelectItemSound);
}

void InventoryManager::OnSlotDown(int index) {
  if (!isOpen()) return;
  deals_.forget();  // the player has deliberately chosen another item
  // Turns a worn place back into a slot number: -4 becomes 3.
  if (index < 0) return OnEquipDown(-index - 1);
  DestroyWarning->setActive(false);
  const Item item = shownAt(index);
  // An empty cell clears the details but leaves the selection where it was.
  if (item) select(index);
  DisplayItemDetails(item, 1);
  ShowSortContainer(false);
}

void InventoryManager::OnEquipDown(int slot) {
  // The last test rejects slots beyond the third artifact, for which viewOf has no place.
  if (!isOpen() || !character || showsTradersItems() || slot < 0 || -slot - 1 < worn::Art3) return;
  DestroyWarning->setActive(false);
  select(-slot - 1);
  // Has to precede the lines below, because GetItem may move the selection from the off-hand to
  // the weapon.
  const Item item = GetItem();
  const bool isSecond = selectedIndex == worn::OffHand && character->ShieldWeapon;
  const auto skill = float(character->GetPassiveParam(PerkEffectTypes::perk_bers_secWeaponDmg));
  // Damage factor for a second weapon: half without the perk, 0.75 at a perk value of 50, and full
  // at 100.
  DisplayItemDetails(item, isSecond ? 1 - 0.5f * (1 - skill / 100) : 1);
  pulse(selectedIndex, 0.2f);
}

void InventoryManager::OnSlotDown_RightClick(int index) {
  if (!isOpen() || !character) return;
  DestroyWarning->setActive(false);
  if (sell && showsTradersItems()) return;
  // Reads the hero's own bag even if a trader's list is on display.
  const Item item = carriedAt(index);
  if (index >= 0 && !item) return ShowSortContainer(false);
  clickOnce(index, [&] {
    selectedIndex = index;
    redraw();  // updates the buttons, which the calls below check
    // A worn place has no item from carriedAt, so its index is tested first and canWear is never
    // asked about an empty item.
    index < 0 || canWear(item) ? EquipThisItemButton() : UseItem();
  });
  ShowSortContainer(false);
}

// Drops one piece, or with Shift destroys it. Where selling is possible, Shift sells from the
// displayed list instead, and this is tested before trader's pages are excluded.
void InventoryManager::OnSlotDown_MiddleClick(int index) {
  if (!isOpen() || !character) return;
  const bool withShift = engine::input::keyHeld("Left Shift");
  clickOnce(index, [&] {
    if (index >= 0 && withShift && IsSellingState()) return QuickSell(shownAt(index), index);
    const Item item = index < 0 ? worn::at(*character, index) : carriedAt(index);
    if (!item || showsTradersItems()) return;
    selectedIndex = index;
    redraw();
    withShift ? QuickDestroy(item, index) : Drop(item, 1);
  });
  ShowSortContainer(false);
}

void InventoryManager::OnSelectMoveVerticalBar(int row) {
  if (!isOpen() || !character) return;
  const int rows = int(inventorySlots.size()) / InventorySlot::INVENTORY_ROWS;
  // A scroll value of 1 is the top and 0 the bottom. With 10 rows, row 3 gives 0.7, and row 9
  // gives exactly 0 where the formula would stop at 0.1. For row 0 and up, the first test also
  // avoids dividing by zero when there are no full rows.
  gridScroll->value({1, row + 1 >= rows ? 0 : 1 - float(std::max(row, 0)) / float(rows)});
}
