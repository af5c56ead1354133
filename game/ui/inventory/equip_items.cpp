// InventoryManager: putting items on and taking them off.
#include "engine/scene/scene_object.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/net/character_net_controller.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"

namespace {

using engine::as, engine::is;
using Item = engine::Ref<SO_Item>;
using Gear = engine::Ref<SO_ItemEquip>;
using Screen = InventoryManager;
using namespace worn;

void play(const Screen& screen, const engine::Ref<engine::Sound>& own,
          const engine::Ref<engine::Sound>& usual) {
  show::sound(screen.character->object().position(), own ? own : usual);
}

// An item that is neither gear nor artifact, or has no sound of its own, gets the screen's usual
// one.
void playEquipSound(const Screen& screen, const Item& item) {
  const auto gear = as<SO_ItemEquip>(item);
  const auto artifact = as<SO_ItemTrash>(item);
  play(screen,
       gear       ? gear->sfx_equip
       : artifact ? artifact->sfx_equip
                  : nullptr,
       screen.EquipItemSound);
}

void playUnequipSound(const Screen& screen, const Item& item) {
  const auto gear = as<SO_ItemEquip>(item);
  const auto artifact = as<SO_ItemTrash>(item);
  play(screen,
       gear       ? gear->sfx_unequip
       : artifact ? artifact->sfx_unequip
                  : nullptr,
       screen.UnequipItemSound);
}

// --- Taking off ---

// Moves a worn item into the bag. If that is full, the item is dropped, unless it is locked.
void takeOff(Screen& screen, int place) {
  // The bag receives a copy, so the item in the bag is not the same object as the one that was
  // worn. An empty place is left as it is.
  Character& hero = *screen.character;
  const Item item = worn::at(hero, place);
  if (!item) return;
  if (!hero.IsInventoryHasPlace()) return screen.Drop(item, 1);
  hero.inventory.push_back(Character::ItemCopy(item));
  worn::remove(hero, place);
}

// --- Putting on ---

// Removes an item from the bag and puts the displaced one, if any, in its place.
void replaceInBag(Character& hero, int index, const Item& displaced) {
  // With a displaced item, the bag keeps its size and order. Without one, the cells behind the
  // index move up by one, so callers have to fetch the new item from the bag beforehand.
  const auto place = hero.inventory.begin() + index;
  if (displaced)
    *place = displaced;
  else
    hero.inventory.erase(place);
}

// The new item and the old one are both held in locals, because the bag cell and the slot are
// overwritten next. By the time UnequipItem and EquipItem run, the slot and the equiped list
// already hold the new item. The item at the index has to be of the slot's kind, which putOn
// judges by its EquipSlot.
template <class Kind>
void wear(Character& hero, engine::Ref<Kind>& slot, int index) {
  const auto item = as<Kind>(hero.inventory[static_cast<std::size_t>(index)]);
  const auto old = slot;
  replaceInBag(hero, index, old);
  slot = item;
  hero.equiped.push_back(item);
  if (old) hero.UnequipItem(old);
  hero.EquipItem(item);
}

// For rings and artifacts. Unlike in wear, the old item's effects end while it is still in the
// slot, and the equiped list is not touched here. The slot may be overwritten only after its old
// item has gone into the bag.
template <class Kind>
void wearMagic(Character& hero, engine::Ref<Kind>& slot, int index) {
  const auto item = as<Kind>(hero.inventory[static_cast<std::size_t>(index)]);
  if (slot) hero.UnequipArtifact(slot);
  replaceInBag(hero, index, slot);
  slot = item;
  hero.EquipArtifact(item);
}

// Whether the held item cannot be taken off: the bag is full, and locked items are never dropped.
bool isStuck(const Character& hero, const Item& held, int freedCells) {
  // freedCells counts the cells that the change itself will empty. With room for 20 and 20 items
  // in the bag, a locked item is stuck if no cell is freed, but fits if one is, as 19 is below 20.
  return held && held->isLocked &&
         int(hero.inventory.size()) - freedCells >= int(hero.invSize) + hero.inv_mod;
}

void wearOffHand(Screen& screen, int index) {
  Character& hero = *screen.character;
  // Checked before anything moves, so a refusal leaves the gear and the bag as they were. The one
  // freed cell is that of the off-hand item, which the two-handed weapon can then take.
  if (isTwoHanded(hero.Weapon) && isStuck(hero, hero.Weapon, 1)) return screen.LockIconPlayAnim();
  if (const auto second = hero.ShieldWeapon) {
    // Has to happen while hero.Shield still names the old item, since the assignment below
    // replaces it. The second weapon goes into the cell that the new item leaves.
    std::erase(hero.equiped, Gear(hero.Shield));
    const auto item = as<SO_ItemShield>(hero.inventory[static_cast<std::size_t>(index)]);
    replaceInBag(hero, index, second);
    hero.ShieldWeapon = {};
    hero.ShieldTemp = {};
    hero.Shield = item;
    hero.equiped.push_back(item);
    hero.UnequipItem(second);
    hero.EquipItem(item);
  } else {
    wear(hero, hero.Shield, index);
  }
  if (!isTwoHanded(hero.Weapon)) return;
  // Takes the two-handed weapon off as if its place had been pressed: worn places are negative
  // indices, which lead EquipThisItemButton to takeOff. That overwrites selectedIndex, which is
  // why the outer call works with its own copy.
  screen.selectedIndex = Weapon;
  screen.EquipThisItemButton();
}

void wearSecondWeapon(Character& hero, int index) {
  const auto weapon = as<SO_ItemWeapon>(hero.inventory[static_cast<std::size_t>(index)]);
  // The off hand gives up one item, the second weapon if there is one and the shield otherwise. It
  // takes the new weapon's cell, so the bag does not grow.
  const Gear displaced = hero.ShieldWeapon ? Gear(hero.ShieldWeapon) : Gear(hero.Shield);
  std::erase(hero.equiped, Gear(hero.Shield));
  replaceInBag(hero, index, displaced);
  if (displaced) hero.UnequipItem(displaced);
  worn::holdSecond(hero, weapon);
}

void wearWeapon(Screen& screen, int index) {
  Character& hero = *screen.character;
  const auto weapon = as<SO_ItemWeapon>(hero.inventory[static_cast<std::size_t>(index)]);
  // A weapon already held moves into the new one's cell, so no cell is freed for the off-hand
  // item; with an empty hand, one is. An off-hand item that is not locked never blocks the change,
  // as takeOff can drop it.
  if (isTwoHanded(weapon) && isStuck(hero, worn::at(hero, OffHand), hero.Weapon ? 0 : 1))
    return screen.LockIconPlayAnim();
  // A BERSERKER takes a one-handed weapon into the off hand if a one-handed one is already held.
  // hero.Weapon stays the same then, so the off hand is not cleared below.
  const bool asSecond = hero.charClass == CharacterClasses::BERSERKER && hero.Weapon &&
                        !isTwoHanded(hero.Weapon) && !isTwoHanded(weapon);
  if (asSecond)
    wearSecondWeapon(hero, index);
  else
    wear(hero, hero.Weapon, index);
  if (!isTwoHanded(hero.Weapon)) return;
  screen.selectedIndex = OffHand;
  screen.EquipThisItemButton();
}

void wearArtifact(Character& hero, int index) {
  // The stored number counts the places beyond the first. With 1, a second artifact goes to Art2,
  // and a third replaces the one there; Art3 is used from 2 on.
  const int more = FileBasedPrefs::GetInt(keys::bld_arts, 0);
  if (!hero.Art1 || more < 1)
    wearMagic(hero, hero.Art1, index);
  else if (!hero.Art2 || more < 2)
    wearMagic(hero, hero.Art2, index);
  else
    wearMagic(hero, hero.Art3, index);
}

void putOn(Screen& screen, int index) {
  Character& hero = *screen.character;
  const Item item = hero.inventory[static_cast<std::size_t>(index)];
  const auto artifact = as<SO_ItemTrash>(item);
  const auto gear = as<SO_ItemEquip>(item);
  // Rings are left to EquipThisRing, which plays the sound once it knows that there is a place for
  // them.
  if (!is<SO_ItemRing>(item)) playEquipSound(screen, item);
  if (artifact && artifact->Artifact) return wearArtifact(hero, index);
  if (!gear) return;
  switch (gear->EquipSlot) {
    case EquipmentSlots::Rings:
      return screen.EquipThisRing();
    case EquipmentSlots::Head:
      return wear(hero, hero.Head, index);
    case EquipmentSlots::Body:
      return wear(hero, hero.Body, index);
    case EquipmentSlots::Shield:
    case EquipmentSlots::Arrows:
    case EquipmentSlots::Book:
      return wearOffHand(screen, index);
    case EquipmentSlots::Weapon:
    case EquipmentSlots::Bow:
    case EquipmentSlots::Staff:
      return wearWeapon(screen, index);
    default:
      return;
  }
}

int indexOf(EquipmentSlots slot, int otherwise) {
  switch (slot) {
    case EquipmentSlots::Rings:
      return Ring1;
    case EquipmentSlots::Head:
      return Head;
    case EquipmentSlots::Amulet:
      return Ring2;
    case EquipmentSlots::Shield:
    case EquipmentSlots::Arrows:
    case EquipmentSlots::Book:
      return OffHand;
    case EquipmentSlots::Body:
      return Body;
    case EquipmentSlots::Weapon:
    case EquipmentSlots::Bow:
    case EquipmentSlots::Staff:
      return Weapon;
    case EquipmentSlots::Art_1:
    case EquipmentSlots::Art_2:
    case EquipmentSlots::Art_3:
      // The places of the artifacts run downwards while the slots run upwards: Art_3 gives Art1 -
      // 2. This needs the three slots to follow each other in the enumeration.
      return Art1 - (static_cast<int>(slot) - static_cast<int>(EquipmentSlots::Art_1));
    default:
      return otherwise;
  }
}

}  // namespace

// Has to run after each change of gear. The hero's values are settled first, so that the window,
// if open, shows the new ones; the bag is sorted before it is drawn.
void InventoryManager::refreshAfterGearChange() {
  Character& hero = *character;
  hero.HP_cur(hero.HP);  // the new maximum may be lower
  hero.EquipCheckDefaults();
  if (isOpen()) {
    UpdateSort();
    redraw();
    UpdateStats();
  }
  if (const auto player = as<PlayerController>(hero.ctrl)) player->LoadDefault(false);
  if (const auto input = Creature::PIM()) input->UpdateBuffsList(playerID());
}

void InventoryManager::equipOnce() {
  dealOnce([this] { EquipThisItemButton(); });
}

void InventoryManager::EquipThisItemButton() {
  if (!character) return;
  // Kept because putOn can press another place and so change selectedIndex. The carried item is
  // fetched now for a similar reason: afterwards its cell may hold the displaced one.
  const int pressed = selectedIndex;
  const Item carried = carriedAt(pressed);
  if (pressed < 0) {
    playUnequipSound(*this, worn::at(*character, pressed));
    takeOff(*this, pressed);
  } else if (carried) {
    putOn(*this, pressed);
  }
  refreshAfterGearChange();
  if (pressed < 0) return pulse(static_cast<int>(character->inventory.size()) - 1, 0.25f);
  pulse(pressed, 0.3f);
  // Finds the item where it is now worn. If it was refused, it has no such place and just the bag
  // cell pulses.
  if (const auto place = worn::placeOf(*character, carried)) pulse(*place, 0.3f);
}

void InventoryManager::EquipThisRing() {
  const int slots = FileBasedPrefs::GetInt(keys::bld_jeweler, 0);
  Character& hero = *character;
  if (slots < 1 || selectedIndex < 0) return;
  const auto ring = as<SO_ItemRing>(hero.inventory.at(static_cast<std::size_t>(selectedIndex)));
  playEquipSound(*this, ring);
  ring->NormalizeEffects();  // before they apply, so that taking the ring off ends the same ones
  // With one place, a new ring replaces Ring1. With two or more, it fills Ring1 if that is empty
  // and otherwise goes to Ring2, replacing what is there.
  wearMagic(hero, !hero.Ring1 || slots < 2 ? hero.Ring1 : hero.Ring2, selectedIndex);
}

// Puts on an item from outside the bag by adding a copy at the end and pressing it, so the usual
// rules for places and hands apply. The bag may be overfull for that moment; afterwards items are
// dropped from its end until it fits, for instance one of 21 with room for 20. A locked item at
// the end stops this, and the bag then stays overfull.
void InventoryManager::EquipItem(engine::Ref<SO_ItemEquip> item) {
  Character& hero = *character;
  if (!hero.CheckUniqueItem(item)) return;
  const int selected = selectedIndex;
  hero.inventory.push_back(Character::ItemCopy(item));
  selectedIndex = static_cast<int>(hero.inventory.size()) - 1;
  EquipThisItemButton();
  while (static_cast<int>(hero.inventory.size()) > static_cast<int>(hero.invSize) + hero.inv_mod) {
    const Item surplus = hero.inventory.back();
    if (surplus->isLocked) break;
    hero.inventory.pop_back();
    if (const auto drop = surplus->CreateDrop(hero.object().position(), false))
      DropFunction(drop, 0.2f);
  }
  selectedIndex = selected;
}

// Borrows selectedIndex to press the worn place, so the item goes the same way as with the button,
// and then gives the player's selection back.
void InventoryManager::UnequipItem(EquipmentSlots slot) {
  const int selected = selectedIndex;
  selectedIndex = indexOf(slot, selected);
  EquipThisItemButton();
  selectedIndex = selected;
}
