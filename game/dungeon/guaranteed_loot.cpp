/*
 * Lists the fields of a guaranteed-loot entry and defines the `Container` methods for such loot,
 * whose bodies are calls to `UNBUILT`.
 */
#include "game/dungeon/guaranteed_loot.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/container.h"

RECORD(QD_ContainerGuaranteedLootEntryData, itemName, weight, usableStackCount, equipQuality)

void Container::GenerateGuaranteedLootOnly() { UNBUILT(); }

int Container::ResolveGuaranteedLootDropCount(int poolSize) { return UNBUILT(); }

void Container::TryAddGuaranteedLootDrop(const QD_ContainerGuaranteedLootEntryData& entry) {
  UNBUILT();
}
