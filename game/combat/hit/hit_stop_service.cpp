#include "game/combat/hit/hit_stop_service.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"

COMPONENT(HitStopService, enableHitStop, durationNormal, durationCrit, durationContainer, cooldown)

using engine::Animator;
using engine::Ref;

Ref<HitStopService> HitStopService::Instance;

void HitStopService::created() {
  if (Instance && Instance != this)
    engine::destroy(Ref<engine::Component>(this));
  else
    Instance = this;
}

// Repeated every frame, because other code may change the speeds during a freeze.
void HitStopService::lateFrame() {
  for (auto& [animator, speed] : _savedSpeeds)
    if (animator) animator->speed = 0;
}

void HitStopService::disabled() { stop(_routine); }

void HitStopService::destroyed() {
  if (Instance == this) Instance = nullptr;
}

Ref<HitStopService> HitStopService::Ensure() {
  if (Instance) return Instance;
  if (CameraController::Instance) {
    engine::SceneObject& camera = CameraController::Instance->object();
    Ref<HitStopService> there = camera.get<HitStopService>();
    return Instance = there ? there : Ref(&camera.add<HitStopService>());
  }
  Ref<engine::SceneObject> home = engine::createObject("HitStopService");
  if (!home) return {};
  engine::scenes::keep(home);
  return Instance = &home->add<HitStopService>();
}

bool HitStopService::CanPlay() {
  Ref<GameManager> run = GameManager::Instance;
  return run && !run->_isConnected && !run->PlayersSplitScreen() && engine::time::scale() >= 0.99f;
}

bool HitStopService::IsFreezing(Ref<Animator> animator) {
  return Instance && animator && Instance->_savedSpeeds.count(animator);
}

void HitStopService::TryFromPlayerMeleeHit(Ref<Creature> victim, const HitTerms& terms,
                                           bool critDamage) {
  Ref<PlayerController> attacker = as<PlayerController>(terms.source);
  if (terms.arrowSource || terms.notPlayerDamage || !attacker || !victim || is<Character>(victim) ||
      !CanPlay())
    return;
  Ref<Animator> own = attacker->EnsureAnim(),
                theirs = victim->ctrl ? victim->ctrl->EnsureAnim() : nullptr;
  if (!own && !theirs) return;
  if (Ref<HitStopService> service = Ensure())
    service->Request(own, theirs, critDamage ? service->durationCrit : service->durationNormal);
}

void HitStopService::TryFromPlayerContainerHit(Ref<PlayerController> attacker) {
  if (!attacker || !CanPlay() || !attacker->EnsureAnim()) return;
  if (Ref<HitStopService> service = Ensure())
    service->Request(attacker->anim, nullptr, service->durationContainer);
}

namespace {

struct Freeze {
  std::map<Ref<Animator>, float>& speeds;

  Freeze(std::map<Ref<Animator>, float>& saved, const Ref<Animator>& a, const Ref<Animator>& b)
      : speeds(saved) {
    for (const Ref<Animator>& animator : {a, b}) {
      if (!animator || speeds.count(animator)) continue;
      speeds[animator] = animator->speed > 0.001f ? animator->speed : 1;
      animator->speed = 0;
    }
  }
  Freeze(const Freeze&) = delete;
  ~Freeze() {
    for (auto& [animator, speed] : speeds)
      if (animator) animator->speed = speed;
    speeds.clear();
  }
};

engine::Routine FreezeRoutine(std::map<Ref<Animator>, float>* saved, Ref<Animator> a,
                              Ref<Animator> b, float duration) {
  Freeze frozen(*saved, a, b);
  co_await engine::realSeconds(duration);
}

}  // namespace

void HitStopService::Request(Ref<Animator> attacker, Ref<Animator> victim, float duration) {
  double now = engine::time::unscaledNow();
  if (!enableHitStop || duration <= 0 || now < double(_nextAllowedUnscaledTime)) return;
  _nextAllowedUnscaledTime = float(now) + cooldown;
  stop(_routine);  // restores the speeds
  _routine = start(FreezeRoutine(&_savedSpeeds, attacker, victim, duration));
}
