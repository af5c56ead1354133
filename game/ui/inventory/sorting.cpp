// InventoryManager: sorting the bag, with the buttons for it.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/rows/inventory_slot.h"

using engine::as, engine::is;
using Item = engine::Ref<SO_Item>;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char *typeKey = "invSortType", *reverseKey = "invSortReverse",
                     *autoKey = "invSortAutomod";
// Buttons 0 to 3 are the sort types themselves, in the order of the enum, and the two switches
// follow. With none, no type is stored.
constexpr int none = -1, keyCount = 4, reverseButton = 4, autoButton = 5;
// For usables without an effect and for items of no known kind, far behind the usual numbers.
constexpr int last = 10000;

bool isAutomatic() { return Prefs::GetInt(autoKey, 0) == 1; }
bool isReversed() { return Prefs::GetInt(reverseKey, 0) == 1; }

// Lets through only numbers that have an entry in the table of orders, since the result is cast to
// SortTypes and used as an index there.
int storedType() {
  const int type = Prefs::GetInt(typeKey, none);
  return type >= 0 && type < keyCount ? type : none;
}

// The names come from the buttons and the enum, so renaming a sort type also changes which text is
// looked up.
std::string caption(const std::string& name) {
  return engine::texts::translate("UI/Inventory/Sort/" + name);
}

}  // namespace

// --- Keys ---

int InventoryManager::OrderOnType(const Item& item) {
  // Passive usables stand in front of the rings at 0, the others behind all equipment.
  if (const auto usable = as<SO_ItemUsable>(item)) return usable->passive ? -1 : 8;
  if (const auto trash = as<SO_ItemTrash>(item))
    return !trash->ArtEffects.empty() ? 5 : !trash->GemEffects.empty() ? 6 : 7;
  if (is<SO_ItemRing>(item)) return 0;
  if (is<SO_ItemHead>(item)) return 1;
  if (is<SO_ItemBody>(item)) return 2;
  if (is<SO_ItemShield>(item)) return 3;
  return is<SO_ItemWeapon>(item) ? 4 : 9;
}

// Low prices come first here. SortInventoryFunction turns the list round for this type.
int InventoryManager::OrderOnPrice(const Item& item) { return item ? item->PriceSell() : 0; }

// Smaller numbers come first, so the strength is taken off a base. Each kind has a base of its
// own, which keeps the kinds apart: a head item with 30 armour gets 970 and one with 12 gets 988,
// both in front of body armour that starts from 2000.
int InventoryManager::OrderOnEfficiency(const Item& item) {
  if (const auto usable = as<SO_ItemUsable>(item))
    return usable->effect ? (usable->passive ? 0 : 5000) - int(usable->effect->value()) : last;
  if (const auto ring = as<SO_ItemRing>(item)) return 10 - int(ring->Quality);
  if (const auto head = as<SO_ItemHead>(item)) return 1000 - head->Armor;
  if (const auto body = as<SO_ItemBody>(item)) return 2000 - body->Armor;
  if (const auto shield = as<SO_ItemShield>(item))
    return 3000 - int(shield->Armor) + int(shield->DamageDefence);
  if (const auto weapon = as<SO_ItemWeapon>(item)) return 4000 - int(weapon->MiddleDamage());
  return is<SO_ItemTrash>(item) ? 6000 - item->Price() / 10 : last;
}

// Equipment of all kinds is mixed and goes by quality alone: quality 3 gives 47, in front of
// quality 1 with 49. Passive usables follow at 51, then other usables counted down from 700, then
// trash from 5000.
int InventoryManager::OrderOnQuality(const Item& item) {
  if (const auto usable = as<SO_ItemUsable>(item))
    return usable->passive ? 51 : usable->effect ? 700 - int(usable->effect->value()) : last;
  if (const auto gear = as<SO_ItemEquip>(item)) return 50 - int(gear->Quality);
  return is<SO_ItemTrash>(item) ? 5000 - item->Price() / 10 : last;
}

// --- Sorting ---

void InventoryManager::UpdateSort() {
  // The sort works on the hero's bag, so it is left out while the trader's items are on show.
  if (!isAutomatic() || (sell && showsTradersItems())) return;
  // The stored type wins over the one last used.
  if (storedType() != none) _sortType = SortTypes(storedType());
  SortInventoryFunction();
}

void InventoryManager::SortInventoryFunction() {
  if (!character) return;
  // Indexed by SortTypes, so both must keep the same order.
  constexpr int (*orders[])(const Item&) = {OrderOnType, OrderOnPrice, OrderOnEfficiency,
                                            OrderOnQuality};
  auto& carried = character->inventory;
  // Items with equal numbers go by name, and those with the same name too keep their places.
  std::ranges::stable_sort(carried, {}, [&](const Item& item) {
    return std::pair(orders[int(_sortType)](item), item ? item->Name : "");
  });
  // Prices are turned round unless reversed sorting is on, so the dearest item normally comes
  // first. The other types are turned round only when it is on. Names turn with the rest: items of
  // equal price run from Z to A.
  if ((_sortType == SortTypes::Price) != isReversed()) std::ranges::reverse(carried);
  redraw();
}

// --- Buttons ---

void InventoryManager::buildSortButtons() {
  for (int i = 0; i <= autoButton; ++i) {
    const auto button = engine::spawn(sortButtonTemplate, sortButtonsContainer);
    // The name is also the key for the button's caption.
    button->name = i == autoButton      ? "Auto"
                   : i == reverseButton ? "Reverse"
                                        : engine::enumName(SortTypes(i));
    button->get<engine::Button>()->onClick.add(this, [this, i] { SortContainerSet(i); });
    sortButtons.push_back(button->get<ButtonWithCheckmark>());
  }
}

void InventoryManager::ShowSortContainer(bool show) {
  // Asked before the container is hidden, as the focus may not survive that.
  const auto focus = engine::selection::get();
  const bool hadFocus = focus && focus->isBelow(*sortButtonsContainer);
  sortButtonsContainer->setActive(show);
  if (storedType() != none) _sortType = SortTypes(storedType());
  if (show) {
    // Built on the first showing and kept from then on.
    if (sortButtons.empty()) buildSortButtons();
    SortStateButtonsUpdate();
  } else if (hadFocus && viewOf(0)) {
    // The focus was on a button that is now hidden, so it goes to the first cell.
    engine::selection::set(&viewOf(0)->object());
  }
  SortStatePreviewUpdate();
}

void InventoryManager::ToggleSortContainer() {
  show::menuSound(SelectItemSound);
  ShowSortContainer(!sortButtonsContainer->isActive());
}

void InventoryManager::ShowSortButton(bool show) {
  sortButton->setActive(show);
  if (!show) ShowSortContainer(false);
}

void InventoryManager::SortContainerSet(int index) {
  show::menuSound(SelectItemSound);
  if (index == autoButton) {
    Prefs::SetInt(autoKey, !isAutomatic());
  } else if (index == reverseButton) {
    Prefs::SetInt(reverseKey, !isReversed());
  } else {
    Prefs::SetInt(typeKey, index);
    // Set here as well, because SortStateButtonsUpdate wipes the stored type when sorting is
    // manual. The sort below then relies on this copy.
    _sortType = SortTypes(index);
  }
  // Comes before the sort, since switching automatic sorting off also resets the reversed order.
  SortStateButtonsUpdate();
  // In manual mode, choosing a type finishes the job. The two switches leave the buttons open.
  if (index < keyCount && !isAutomatic()) ShowSortContainer(false);
  // Called directly, because UpdateSort would do nothing in manual mode.
  SortInventoryFunction();
  SortStatePreviewUpdate();
}

// The sort type is only stored for automatic sorting.
void InventoryManager::SortStateButtonsUpdate() {
  const bool automatic = isAutomatic();
  // Automatic sorting needs a type. If none is stored, max(-1, 0) gives 0, which sorts by kind of
  // item.
  Prefs::SetInt(typeKey, automatic ? std::max(storedType(), 0) : none);
  if (automatic)
    _sortType = SortTypes(storedType());
  else
    Prefs::SetInt(reverseKey, 0);
  // The settings above are corrected even if the buttons have never been shown.
  if (sortButtons.empty()) return;
  for (int i = 0; i <= autoButton; ++i) {
    ButtonWithCheckmark& button = *sortButtons[std::size_t(i)];
    // In manual mode the stored type is -1, so no type gets a checkmark.
    button.Initialize(caption(button.object().name), i == autoButton      ? automatic
                                                     : i == reverseButton ? isReversed()
                                                                          : i == storedType());
  }
  using engine::Colour;
  sortButtons[reverseButton]->get<engine::Button>()->interactable(automatic);
  sortButtons[reverseButton]->SetColor(isReversed() ? Colour{0, 1, 1, 1}
                                                    : Colour{0, 0.8f, 0.8f, 1});
  sortButtons[autoButton]->SetColor(automatic ? Colour{1, 0.7f, 0, 1} : Colour{0.9f, 0.65f, 0, 1});
}

void InventoryManager::SortStatePreviewUpdate() {
  const bool shown = isAutomatic() && storedType() != none;
  sortTypePreview->object().setActive(shown);
  if (!shown) return;
  // White normally, and cyan when reversed, since only the red part is taken out.
  sortTypePreview->colour = {isReversed() ? 0.f : 1.f, 1, 1, 1};
  // Cut by characters and not by bytes, as the first letter of a translation can take several
  // bytes.
  const auto name = engine::texts::characters(caption(engine::enumName(_sortType)));
  sortTypePreview->object().child("text")->get<engine::Label>()->text(
      engine::texts::fromCharacters(name.substr(0, 1)));
}
