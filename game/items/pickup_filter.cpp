// Decides which finds are turned into coins at once, as the player has chosen in the settings.
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/item_stats.h"
#include "game/ui/settings/settings_manager.h"

namespace {

using engine::as, engine::is;
using Item = engine::Ref<SO_Item>;
using Settings = SettingsManager;

// Uses the price on the item's card.
bool isTooDear(const SO_Item& item) { return item.PriceSell() > Settings::destr_equipPrice(); }

bool isWorseThanWorn(const Character& hero, const Item& item) {
  const int price = item->Price();
  if (is<SO_ItemRing>(item))
    return hero.Ring1 && hero.Ring2 && hero.Ring1->Price() > price && hero.Ring2->Price() > price;
  const Item worn = wornLike(hero, item);
  return worn && worn->Price() >= price;
}

bool sellsEquipment(const Character& hero, const engine::Ref<SO_ItemEquip>& item) {
  if (isTooDear(*item) || int(item->Quality) > Settings::destr_equipQuality()) return false;
  if (is<SO_ItemRing>(item) && !Settings::destr_equipRings()) return false;
  const Item worn = wornLike(hero, item);
  if (Settings::destr_filtEquipIfNotDuplicate() && worn && worn->Name == item->Name) return false;
  return !Settings::destr_filtEquipIfBad() || isWorseThanWorn(hero, item);
}

bool sellsArtifact(const Character& hero, const SO_Item& item) {
  if (!Settings::destr_filtEquip() || !Settings::destr_unusedArts() || isTooDear(item))
    return false;
  const auto isBetter = [&](const auto& worn) { return worn && worn->Price() >= item.Price(); };
  return !Settings::destr_filtEquipIfBad() ||
         (isBetter(hero.Art1) && isBetter(hero.Art2) && isBetter(hero.Art3));
}

bool sellsTrash(const SO_ItemTrash& item) {
  if (!Settings::destr_filtUnused() || item.itemClass == ItemsClasses::Key) return false;
  if (item.GemEffects.empty()) return isIngot(item) && Settings::destr_unusedIngots();
  return Settings::destr_unusedGems() && (item.Quality == Qualities::ARTIFACT ||
                                          int(item.Quality) <= Settings::destr_equipQuality());
}

}  // namespace

Item wornLike(const Character& hero, const Item& item) {
  if (is<SO_ItemWeapon>(item)) return hero.Weapon;
  if (is<SO_ItemBody>(item)) return hero.Body;
  if (is<SO_ItemHead>(item)) return hero.Head;
  return is<SO_ItemShield>(item) ? Item(hero.Shield) : Item();
}

bool ItemDrop::CheckIfAutodestroy(engine::Ref<SO_Item> item, engine::Ref<Character> hero) {
  if (!item || !Settings::destr_enableFilters()) return false;
  if (const auto gear = as<SO_ItemEquip>(item))
    return Settings::destr_filtEquip() && sellsEquipment(*hero, gear);
  const auto trash = as<SO_ItemTrash>(item);
  return trash && (trash->Artifact ? sellsArtifact(*hero, *trash) : sellsTrash(*trash));
}
