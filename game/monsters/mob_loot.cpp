#include "game/monsters/mob_loot.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/monsters/mob.h"

RECORD(ItemChanceTrash, item, chance)
RECORD(ItemChanceArmor, item, chance)
RECORD(ItemChanceUsable, item, chance)
ASSET(DropList, trash, equipment, usables)

void Mob::GenerateLoot() { UNBUILT(); }

void Mob::NormalizeCoins(std::vector<engine::Ref<ItemDrop>>& coins) { UNBUILT(); }

void Mob::GenerateGuaranteedDeathLootOnly() { UNBUILT(); }

int Mob::ResolveGuaranteedDeathLootDropCount(int poolSize) { return UNBUILT(); }

void Mob::TryAddGuaranteedDeathLootDrop(const QD_ContainerGuaranteedLootEntryData& entry) {
  UNBUILT();
}

void Mob::RegenerateRuntimeDeathLoot() { UNBUILT(); }

void Mob::ClearRuntimeDeathLootDrops() { UNBUILT(); }

void Mob::Death() {
  Creature::Death();
  UNBUILT();
}

engine::Routine Mob::KillDelay(float time) { return UNBUILT(); }

void Mob::OnGetDamage() { UNBUILT(); }

void Mob::AddToGM_RPC() { UNBUILT(); }
