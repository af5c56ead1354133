#pragma once

#include "engine/core/forward.h"
#include "engine/core/ref.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"

// What some drops bring in place of an item: a skill for companions, a modifier of the tower, or a
// note.
namespace lesson {

engine::Ref<engine::Asset> of(const ItemDrop& drop);  // none: it brings something else
// None: it brings something else, or nobody knows it.
engine::Ref<engine::Asset> named(const std::string& path, DropEffect effect);
void put(ItemDrop& drop, const engine::Ref<engine::Asset>& lesson);
bool isMissing(const ItemDrop& drop);  // a save or a map has named none that is known

}  // namespace lesson
