#include "game/combat/hit_stop_service.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(HitStopService, enableHitStop, durationNormal, durationCrit, durationContainer, cooldown)

engine::Ref<HitStopService> HitStopService::Instance;

void HitStopService::created() { UNBUILT(); }

void HitStopService::lateFrame() { UNBUILT(); }

void HitStopService::disabled() { UNBUILT(); }

void HitStopService::destroyed() { UNBUILT(); }

engine::Ref<HitStopService> HitStopService::Ensure() { return UNBUILT(); }

bool HitStopService::CanPlay() { return UNBUILT(); }

bool HitStopService::IsFreezing(engine::Ref<engine::Animator> animator) { return UNBUILT(); }

void HitStopService::TryFromPlayerMeleeHit(engine::Ref<Creature> victim, const HitTerms& terms,
                                           bool critDamage) {
  UNBUILT();
}

void HitStopService::TryFromPlayerContainerHit(engine::Ref<PlayerController> attacker) {
  UNBUILT();
}

void HitStopService::Request(engine::Ref<engine::Animator> attacker,
                             engine::Ref<engine::Animator> victim, float duration) {
  UNBUILT();
}
