#pragma once

#include <map>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/input/forward.h"

struct HitTerms;

// Freezes the animations of attacker and victim for a moment, so that players' attacks feel
// powerful. All times are in real seconds.
class HitStopService : public engine::Component {
 public:
  static engine::Ref<HitStopService> Instance;

  bool enableHitStop = true;
  float durationNormal = 0.045f;
  float durationCrit = 0.065f;
  float durationContainer = 0.035f;
  float cooldown = 0.12f;  // between the beginnings of two freezes

  std::map<engine::Ref<engine::Animator>, float> _savedSpeeds;  // speeds before the freeze
  float _nextAllowedUnscaledTime = 0;
  engine::RoutineHandle _routine;

  void created() override;
  void lateFrame() override;
  void disabled() override;
  void destroyed() override;

  static engine::Ref<HitStopService> Ensure();  // creates it if there is none
  static bool CanPlay();
  static bool IsFreezing(engine::Ref<engine::Animator> animator);
  static void TryFromPlayerMeleeHit(engine::Ref<Creature> victim, const HitTerms& terms,
                                    bool critDamage);
  static void TryFromPlayerContainerHit(engine::Ref<PlayerController> attacker);
  void Request(engine::Ref<engine::Animator> attacker, engine::Ref<engine::Animator> victim,
               float duration);
};
