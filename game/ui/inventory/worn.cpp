/*
 * Translates the negative place numbers into the hero's equipment slots, to read, find and empty
 * them. The search goes through the same lookup as reading, so both agree on what a place holds.
 * The off hand spans two fields: ShieldWeapon for a second weapon, and Shield for a real shield or
 * the placeholder. With a second weapon, both fields must be set and cleared together, along with
 * the placeholder's entry in the hero's list of equipment.
 */
#include "game/ui/inventory/worn.h"

#include "game/heroes/character.h"
#include "game/items/equipment.h"

using Item = engine::Ref<SO_Item>;

Item worn::at(const Character& hero, int place) {
  const Item offHand = hero.ShieldWeapon ? Item(hero.ShieldWeapon) : Item(hero.Shield);
  // The order must match Place: place p is element -p - 1, so OffHand, -4, is element 3. Zero and
  // above are positions in the bag and give an empty result.
  const Item items[] = {hero.Ring1,  hero.Head, hero.Ring2, offHand,  hero.Body,
                        hero.Weapon, hero.Art1, hero.Art2,  hero.Art3};
  return place < 0 && place >= Art3 ? items[-place - 1] : Item();
}

std::optional<int> worn::placeOf(const Character& hero, const Item& item) {
  // An empty item ends the loop at once; otherwise it would match the first empty slot.
  for (int place = Ring1; item && place >= Art3; --place)
    if (at(hero, place) == item) return place;
  return {};
}

void worn::remove(Character& hero, int place) {
  // The slot is already empty when UnequipItem runs, the reverse of the order for magic items
  // below.
  const auto gear = [&](auto& slot) {
    if (slot) hero.UnequipItem(std::exchange(slot, {}));
  };
  const auto magic = [&](auto& slot) {
    if (slot) hero.UnequipArtifact(slot);  // before the slot is emptied, which this call reads
    slot = {};
  };
  switch (place) {
    case Ring1:
      return magic(hero.Ring1);
    case Ring2:
      return magic(hero.Ring2);
    case Head:
      return gear(hero.Head);
    case Body:
      return gear(hero.Body);
    case Weapon:
      return gear(hero.Weapon);
    case OffHand:
      if (!hero.ShieldWeapon) return gear(hero.Shield);
      // Only the real weapon goes through UnequipItem. The placeholder was put into the list
      // directly by holdSecond, so it is just erased from it.
      gear(hero.ShieldWeapon);
      // For a second weapon, hero.Shield is only a placeholder.
      std::erase(hero.equiped, engine::Ref<SO_ItemEquip>(std::exchange(hero.Shield, {})));
      return;
    case Art1:
      return magic(hero.Art1);
    case Art2:
      return magic(hero.Art2);
    case Art3:
      return magic(hero.Art3);
    default:
      return;
  }
}

// A placeholder in the shield's slot represents the second weapon.
void worn::holdSecond(Character& hero, const engine::Ref<SO_ItemWeapon>& weapon) {
  // One placeholder is made per hero and used again, so the skill left from the previous weapon is
  // cleared before Init.
  if (!hero.ShieldTemp) {
    hero.ShieldTemp = engine::makeAsset<SO_ItemShield>();
    hero.ShieldTemp->EquipSlot = EquipmentSlots::Arrows;
  }
  hero.ShieldTemp->defaultSkill = {};
  hero.ShieldTemp->Init(weapon);
  hero.ShieldWeapon = weapon;
  hero.Shield = hero.ShieldTemp;
  hero.equiped.push_back(hero.Shield);
  hero.EquipItem(weapon);
}

bool worn::isTwoHanded(const engine::Ref<SO_ItemWeapon>& weapon) {
  return weapon && weapon->gripType == WeaponGrip::TwoHanded;
}
