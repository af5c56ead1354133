#include "game/items/equipment.h"

#include "engine/core/unbuilt.h"
#include "game/items/item.h"

void SO_ItemEquip::RandomQuality() { UNBUILT(); }

void SO_ItemEquip::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemEquip::InitializeEffects() { UNBUILT(); }

float SO_ItemEquip::GetRingQualityMult(int ringEff) { return UNBUILT(1.f); }

float SO_ItemEquip::GetRingCooldownMult(int ringEff) { return UNBUILT(1.f); }

float SO_ItemEquip::GetRingAdjustedThreshold(float baseThreshold, float ringMult) {
  return UNBUILT(baseThreshold);
}

float SO_ItemEquip::GetRingAdjustedLegendaryGate(float ringMult) {
  return UNBUILT(QualityGateLegendary);
}

engine::Ref<SO_ItemEquip> SO_ItemEquip::LoadResourcesEquipTemplate() const { return UNBUILT(); }

bool SO_ItemEquip::RestoreBaseCombatStatsFromResourcesTemplate() { return UNBUILT(); }

void SO_ItemEquip::UpdateProgress(int mod) { UNBUILT(); }

int SO_ItemEquip::NextQualityProgress() const { return UNBUILT(); }

void SO_ItemWeapon::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemWeapon::AddRandomEffect(engine::Ref<SO_ItemWeapon> item, int count) { UNBUILT(); }

void SO_ItemBody::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemBody::AddRandomEffect(engine::Ref<SO_ItemBody> item, int count, bool& success) {
  UNBUILT();
}

void SO_ItemHead::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemHead::AddRandomEffect(engine::Ref<SO_ItemHead> item, int count, bool& success) {
  UNBUILT();
}

void SO_ItemShield::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemShield::AddRandomEffect(engine::Ref<SO_ItemShield> item, int count) { UNBUILT(); }

void SO_ItemRing::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) { UNBUILT(); }

void SO_ItemRing::AddRandomEffect(engine::Ref<SO_ItemRing> item, int count) { UNBUILT(); }

void SO_ItemTrash::CraftGem_RandomQuality() { UNBUILT(); }

void SO_ItemTrash::CraftGem_SetQuality(Qualities quality, bool updatePrice) { UNBUILT(); }
