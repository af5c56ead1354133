#include "game/combat/effects/aura_manager.h"

#include <tuple>

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(AuraManager, updateInterval, maxCreaturesPerFrame, debugDrawAuras, debugLogs)

engine::Ref<AuraManager> AuraManager::Instance;

bool AuraManager::AuraBuffKey::operator<(const AuraBuffKey& other) const {
  auto identity = [](const AuraBuffKey& key) {
    const int kind = key.effectType == EffectKeyType::Buff ? static_cast<int>(key.buffType)
                                                           : static_cast<int>(key.debuffType);
    return std::tuple(key.source, key.effectType, kind);
  };
  return identity(*this) < identity(other);
}

void AuraManager::created() { UNBUILT(); }

void AuraManager::enabled() { UNBUILT(); }

void AuraManager::disabled() { UNBUILT(); }

void AuraManager::destroyed() { UNBUILT(); }

void AuraManager::RegisterAuraSource(engine::Ref<Character> character) { UNBUILT(); }

void AuraManager::UnregisterAuraSource(engine::Ref<Character> character) { UNBUILT(); }

void AuraManager::RegisterCreature(engine::Ref<Creature> creature) { UNBUILT(); }

void AuraManager::UnregisterCreature(engine::Ref<Creature> creature) { UNBUILT(); }

void AuraManager::RemoveAllAuraBuffsFromSource(engine::Ref<Character> source) { UNBUILT(); }

void AuraManager::CleanupAllAuraBuffs() { UNBUILT(); }

void AuraManager::UpdateAurasBatch() { UNBUILT(); }

void AuraManager::UpdateAllAuras() { UNBUILT(); }

void AuraManager::ApplyOrRefreshAuraBuff(engine::Ref<Creature> target,
                                         engine::Ref<Character> source, BuffTypes buffType,
                                         int value) {
  UNBUILT();
}

void AuraManager::ApplyOrRefreshAuraDebuff(engine::Ref<Creature> target,
                                           engine::Ref<Character> source, DebuffTypes debuffType,
                                           int value) {
  UNBUILT();
}

void AuraManager::RemoveExpiredAuraBuffs(const ActiveBuffs& activeAuraBuffs) { UNBUILT(); }

bool AuraManager::IsAuraConditionMet(engine::Ref<Character> source, const AuraData& aura) {
  return UNBUILT(true);
}

bool AuraManager::IsAlly(engine::Ref<Creature> source, engine::Ref<Creature> target) {
  return UNBUILT();
}

bool AuraManager::IsValidTarget(engine::Ref<Creature> target, AuraTargetType allowedTypes,
                                c::Factions auraSourceFaction) {
  return UNBUILT();
}

bool AuraManager::IsUndead(engine::Ref<Creature> creature) { return UNBUILT(); }
