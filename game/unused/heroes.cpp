#include "game/unused/heroes.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "game/items/equipment.h"

RECORD(DashEffects)
RECORD(DisableSkills)
RECORD(PerkParam, type, value)

template <class Item, class List>
bool appendEffects(const engine::Ref<SO_ItemEquip>& item, const engine::Ref<SO_ItemEquip>& other,
                   List Item::*list) {
  auto to = engine::as<Item>(item), from = engine::as<Item>(other);
  if (!to || !from) return false;
  const List added = (*from).*list;  // an item can be given its own effects
  ((*to).*list).insert(((*to).*list).end(), added.begin(), added.end());
  return true;
}

void SO_ItemEquipExtensions::CopyEffects(engine::Ref<SO_ItemEquip> item,
                                         engine::Ref<SO_ItemEquip> effectsItem) {
  if (!item || engine::is<SO_ItemAmulet>(item)) return;
  const bool appended = appendEffects(item, effectsItem, &SO_ItemWeapon::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemBody::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemShield::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemHead::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemRing::RingResultEffects);
  if (!appended)
    engine::log::warning("On 'Copy Effects': item and effectsItem type is not equals", item.get());
}
