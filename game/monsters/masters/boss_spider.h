#pragma once

#include "game/monsters/bosses/boss_ai.h"

// A point on the spider's way through its arena.
class Waypoints : public engine::Component {
 public:
  std::vector<engine::Ref<Waypoints>> neighbours;

  engine::Ref<Waypoints> GetNextWaypoint() const;
};

// Runs around its lair from point to point, and sometimes leaps away and lands on its target.
class BossAI_M_GiantSpider : public BossAI {
 public:
  NESTED_ENUM(States, MoveArena_lookWaypoint = 0, MoveArena_lookTarget = 1,
              MoveArena_lookTargetSlow = 2, AttackMelee = 3, _end = 4)
  static constexpr float jumpToWP_time = 1;

  // Lair
  std::vector<engine::Ref<Waypoints>> waypoints;
  engine::Ref<Waypoints> prevWaypoint, currentWaypoint;
  std::vector<engine::Ref<engine::SceneObject>> webPositions, webPositionsMini;
  engine::Ref<engine::SceneObject> webTemplate;  // has a Container

  // Body
  engine::Ref<engine::SceneObject> archPoint;
  std::vector<engine::Ref<engine::BoxCollider>> legs;
  std::vector<engine::Ref<engine::Collider>> allColliders;
  engine::Curve jumpCurve;  // rises from 0 to 1 within a second
  std::vector<engine::Ref<TrapSpikesTrigger>> attackTriggers;

  std::vector<engine::Ref<engine::Sound>> sfx_hitGroundSound, sfx_webArrow, sfx_spawnWeb;
  engine::Ref<engine::Sound> sfx_fallSound, sfx_secondPhaseScream;

  // State. Times are game time.
  States curState = States::_end, prevState = States::_end;
  float nextStateTimer = 0;
  float changeDirectionTimer = 0;
  GlobalDirection moveDirection{};
  float nextJumpTimer = 0;
  bool jumpToWaypoint = false;  // it is leaping
  float jumpToWaypointProgress = 0;
  float nextDushTimer = 0;
  float jumpHideTimer = 0, nextJumpAndHide = 0;
  bool secondPhase = false;
  bool jumpHideState = false;

  BossAI_M_GiantSpider();
  ~BossAI_M_GiantSpider() override;

  void started() override;
  void physicsStep() override;
  void OnGetDamage() override;

  void Attack360();

  // Called by its animations
  void AttackEvent_Dist();
  void JumpToWaypoint_Start();
  void SpawnWeb();
  void SpawnWebMini();
  void SpawnDust(int legIndex);
  void SpawnDustAll();
  void PlaySFX_SecondPhaseScream();
  void PlaySFX_SpawnWeb();
  void TurnAbout();  // towards its target, at once

 private:
  // Distances are squared. Angles are positive to its left.
  struct Sight {
    engine::Vec2 prey;
    float distance, degrees;
  };
  float degreesTo(engine::Vec2 point) const;
  void fly();
  void ChangeState();
  void enterSecondPhase();
  void showTurn(float degrees);

  // Returns whether its turn is over
  bool fightHandToHand(const Sight& sight);
  void walkAside();
  bool TryDush(GlobalDirection side);
  engine::Vec2 directionTo(GlobalDirection side) const;

  void MoveToWaypoint(const Sight& sight);
  bool hasRoomToLeap() const;
  void JumpToWaypoint();
  void JumpAndHide();
  void JumpAndHideFinish();
  void strike(const char* trigger, float pause);
  void AttackDist_Web();
  void Attack_Jump();
  void Rotate180();
  void Attack_Melee_F_TwoLegs();
  void Attack_Melee_F();

  void hurtInWeb(engine::Vec2 web);
  engine::Routine SpawnWebCoroutine();
  engine::Routine SpawnWebMiniCoroutine();
  engine::RoutineHandle webs_, smallWebs_;
};
