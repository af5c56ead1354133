#include "game/monsters/bosses/boss_states.h"

#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/champions/boss_guardian.h"
#include "game/monsters/masters/boss_butcher.h"

RECORD(MB_Staing, lockOnUpdate, usePathfinder, useOnEnter, useOnExit)
RECORD(MB_StaingRunAttack, ready)
RECORD(MB_StartFight)
RECORD(MB_ZG_ThrowSpear, Evnt)

using engine::Animator;

void MB_Staing::entered(Animator& animator) {
  if (useOnEnter) hold(animator, true);
}

void MB_Staing::frame(Animator& animator) {
  if (lockOnUpdate) hold(animator, true);
}

void MB_Staing::left(Animator& animator) {
  if (useOnExit) hold(animator, false);
}

void MB_Staing::hold(Animator& animator, bool isHeld) const {
  const auto controller = animator.get<Controller>();
  if (!controller) return;
  isHeld |= animator.getBool("stun");  // a stun may have ended this state, and still continues
  controller->staing = isHeld ? 0 : 1;
  if (!usePathfinder)
    controller->canMove = !isHeld;
  else if (const auto agent = animator.get<engine::PathAgent>())
    agent->canMove = !isHeld;
}

static void setCharging(Animator& animator, bool charges) {
  if (const auto controller = animator.get<Controller>()) controller->staing = charges ? 0 : 1;
  if (const auto boss = animator.get<BossAI>()) boss->ChangeRigidType(charges ? 2 : 0);
}

void MB_StaingRunAttack::entered(Animator& animator) {
  ready = false;
  setCharging(animator, true);
}

void MB_StaingRunAttack::frame(Animator& animator) {
  constexpr engine::LayerMask obstacles{Controller::WallsLayerMask.bits | 1u << 21 | 1u << 25};
  const engine::SceneObject& runner = animator.object();
  if (ready || !engine::physics::ray(runner.position(), runner.forward(),
                                     1.5f * runner.localScale().x, obstacles))
    return;
  animator.trigger("attackRunStop");
  if (const auto boss = animator.get<BossAI>()) boss->ShakeScene(0.75f);
  ready = true;
}

void MB_StaingRunAttack::left(Animator& animator) {
  ready = true;
  setCharging(animator, false);
}

void MB_StartFight::left(Animator& animator) {
  if (const auto butcher = animator.get<BossAI_M_Butcher>()) butcher->InitFinish();
}

void MB_ZG_ThrowSpear::entered(Animator& animator) {
  if (const auto guardian = animator.get<BossAI_H_ZombieGuardian>())
    Evnt == events::throwSpear ? guardian->ThrowSpear() : guardian->ResetThrowSpear();
}
