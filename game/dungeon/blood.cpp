#include "game/dungeon/blood.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BloodManager, bloodTemplate, bloodsPool, bloodsIndex, bloodRootGo, bloodSize)

engine::Ref<BloodManager> BloodManager::Instance;

void BloodManager::created() { UNBUILT(); }

void BloodManager::destroyed() { UNBUILT(); }

void BloodManager::CreateBloodPool(int size) { UNBUILT(); }

void BloodManager::SpawnBlood(BloodType type, engine::Vec2 position, float randomRange) {
  UNBUILT();
}

int BloodManager::CheckStaingOnBlood(engine::Vec2 position, float range) { return UNBUILT(); }

void BloodManager::RefreshActiveBloodList() { UNBUILT(); }

void BloodManager::UpdateBloodList() { UNBUILT(); }

void BloodManager::BloodListClear() { UNBUILT(); }
