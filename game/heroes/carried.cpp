#include "game/heroes/carried.h"

#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item.h"

using engine::as;
using Item = engine::Ref<SO_Item>;

int carried::pieces(const Item& item) {
  const auto stack = as<SO_ItemUsable>(item);
  return stack ? stack->count : 1;
}

int carried::stackLimit() { return std::max(3 + FileBasedPrefs::GetInt(keys::bld_stacks), 1); }

int carried::roomFor(const Character& hero, const Item& item) {
  const int cells = std::max(int(hero.invSize) + hero.inv_mod - int(hero.inventory.size()), 0);
  const auto usable = as<SO_ItemUsable>(item);
  if (!usable || usable->passive) return cells;
  const int limit = stackLimit();
  int room = cells * limit;
  for (const Item& entry : hero.inventory)
    if (const auto stack = as<SO_ItemUsable>(entry); stack && stack->Name == item->Name)
      room += std::max(limit - stack->count, 0);
  return room;
}

Item carried::take(Character& hero, Item item, int count) {
  const auto stack = as<SO_ItemUsable>(item);
  if (stack && count < stack->count) {
    const auto part = SO_ItemUsable::Copy(stack);
    part->count = count;
    stack->count -= count;
    hero.refreshQuickSlots();
    return part;
  }
  std::erase(hero.inventory, item);
  if (!stack) return item;
  std::ranges::replace(hero.usables, stack, engine::Ref<SO_ItemUsable>());
  hero.refreshQuickSlots();
  if (stack->passive && stack->effect && hero.ContainsEffectAndValue(stack->effect)) {
    hero.RemoveEffect(stack->effect, 0);
    effect_ends::tell(hero, stack->effect);
    if (const auto other = hero.InventoryGetBuffs(stack->effect->buffType)) hero.AddEffect(other);
  }
  return item;
}

Item carried::giveAway(Character& hero, const Item& item, int count) {
  takeFromShelf(hero, item, std::min(count, pieces(item)));
  return take(hero, item, count);
}

Item carried::putDown(Character& hero, const Item& item, int count) {
  count = std::min(count, pieces(item));
  const bool areFromShelf = takeFromShelf(hero, item, count) == count;
  const Item part = take(hero, item, count);
  if (areFromShelf) part->wasCreatedInFortress = true;
  return part;
}

// Only consumables are still on their shelves; the rest was removed at the start of the run. Of two
// players, only the first brings any.
int carried::takeFromShelf(const Character& hero, const Item& item, int count) {
  const auto usable = as<SO_ItemUsable>(item);
  if (!usable || usable->passive || hero.playerID() > 0) return 0;
  // A value of 1 or more means that the fortress's shop offers the item.
  const int stock = FileBasedPrefs::GetInt(item->Name, 0);
  const int left = std::clamp(count, 0, std::max(stock - 1, 0));
  if (left > 0) FileBasedPrefs::SetInt(item->Name, stock - left);
  return left;
}
