#pragma once

#include "game/monsters/bosses/boss_ai.h"

class FollowForObject;
class ModifyLineRenderer;

// Fights with a blade and two axes. When wounded, he also throws them on chains.
class BossAI_M_Butcher : public BossAI {
 public:
  NESTED_ENUM(ChainDushState, _none = 0, StartAxeChain = 1, AxeFoundTarget = 2, WaitButcherJump = 3,
              ButcherJump = 4)

  // State. Times are game time, distances are squared.
  bool secondPhase = false;
  bool sideMoveMod = false;  // steps aside from a greater distance, too
  float nextBackMove = 0;
  float nextLongAttack = 10;
  float nextLongAttack_run = 0, nextLongAttack_arch = 0, nextLongAttack_main = 0;
  GlobalDirection sideMove{2};  // Up: not set

  // Axe 1 is held with both hands. The shafts may be empty.
  engine::Ref<engine::Collider> collShaft_blade, collShaft_axe1, collShaft_axe2;
  engine::Ref<engine::Collider> collBlade, collAxe1, collAxe2;
  engine::Ref<engine::SceneObject> legsRoot;

  // Things he throws
  engine::Ref<engine::SceneObject> fireballTemplate;
  engine::Ref<engine::SceneObject> dummyAxe_Template, dummyAxe_Temp;
  engine::Ref<engine::SceneObject> dummyBlade_Template, dummyBlade_Temp;
  engine::Ref<FollowForObject> firePreview;
  engine::Ref<engine::SceneObject> fireExplosionTemplate;
  engine::Ref<engine::Picture> axe_def, axe_inGround;
  engine::Ref<ModifyLineRenderer> mlr_blade, mlr_axe;

  // He throws an axe at a wall behind his target, and pulls himself to it.
  engine::Vec2 axeFoundPosition;
  ChainDushState chainDushState = ChainDushState::_none;
  bool _debug = false;

  BossAI_M_Butcher();
  ~BossAI_M_Butcher() override;

  void started() override;
  void physicsStep() override;
  void disabled() override;

  void InitFinish();  // called after his entrance

  // Called by his animations. ChangeWeaponState takes 1 for the blade, 2 for the two-handed axe or
  // 3 for the axe; negative to turn it off, and 0 to turn all off.
  void ChangeWeaponState(int value);
  void ChangeState_CollBlade(bool hurts);
  void ChangeState_CollAxe_TwoHanded(bool hurts);
  void ChangeState_CollAxe(bool hurts);
  void ChangeState_ChainDush() { chainDushState = ChainDushState::ButcherJump; }
  void SpawnDummy(int index);
  void ArchEvent_3();
  void ArchEvent_Circle();
  void ArchFireball_Single();
  void ArchFireballs();
  void AttachFirePreview(int weapon);
  void ButcherExplosion();

 private:
  struct Sight {
    float distance, degrees;
  };
  void followChain();
  void takeBackThrown();
  bool flyAxe();  // returns whether it has arrived
  void followOwner();
  void wait();
  void resetLegs();
  void showPace(const Sight& sight);
  bool tryEnterSecondPhase(const Sight& sight);

  bool stepAside(const Sight& sight);  // returns whether his turn is over
  engine::Vec2 directionTo(GlobalDirection side) const;
  bool CheckObstacle(GlobalDirection side, float cells);

  void AttackFirstPhase_Long(const Sight& sight);
  void AttackFirstPhase(const Sight& sight);
  const char* chooseRun();
  const char* chooseShot(const Sight& sight, float roll);
  const char* chooseMain(const Sight& sight);
  bool TryGetAxeChainPosition();
  void throwFireball(engine::Vec2 direction, float damageMod);
};
