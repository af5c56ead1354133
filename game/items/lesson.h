#pragma once

#include "engine/core/forward.h"
#include "engine/core/ref.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"

// Drops that unlock something instead of giving an item: a skill for companions, a tower modifier
// or a note.
namespace lesson {

engine::Ref<engine::Asset> of(const ItemDrop& drop);  // null: the drop is not one of these
// Returns null if the name is unknown, or the drop is not one of these.
engine::Ref<engine::Asset> named(const std::string& path, DropEffect effect);
void put(ItemDrop& drop, const engine::Ref<engine::Asset>& lesson);
bool isMissing(const ItemDrop& drop);  // the one named in a save or a map is unknown

}  // namespace lesson
