#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/skills/effects/effect.h"
#include "game/skills/effects/injector.h"

// Leaps to a target or towards the cursor.
class SE_JumpToTarget : public SkillEffect {
 public:
  NESTED_ENUM(SelectTargetType, Nearest = 0, Random = 1, Distant = 2)

  SelectTargetType selectTargetType = SelectTargetType::Nearest;
  bool jumpToCursorIfPossible = false;
  bool damageEveryoneInRay = false;  // hits everyone in the way
  bool lerpMovement = false;         // over several frames, not at once
  bool preferBack = false;           // lands behind the target
  float sfx_onFinish_volume = 1;
  std::vector<engine::Ref<engine::Sound>> sfx_onFinish;
  float rangeMod = 1;

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
  engine::Routine JumpToTargetCoroutine(DamageStruct damage, engine::Ref<Controller> source,
                                        int lvl, const SkillLvl* effectsContainer,
                                        engine::Vec2 targetPoint, engine::Vec2 direction,
                                        int steps) const;
  float GetColliderRadius(engine::Ref<engine::Collider> collider,
                          engine::Ref<Creature> creature) const;

 private:
  struct Goal {
    engine::Vec2 landing, facing;
  };
  Goal goalAmongEnemies(Controller& source, float reach) const;
};

// Takes control of a creature. A long press frees it.
class SE_Control : public SkillEffectCustomLongPress {
 public:
  float range = 0;
  bool multiplyRangeInjector = false;
  float sfx_onSuccess_volume = 0.6f;
  std::vector<engine::Ref<engine::Sound>> sfx_onSuccess;
  float sfx_onFail_volume = 0.5f;
  std::vector<engine::Ref<engine::Sound>> sfx_onFail;
  engine::Ref<engine::Sound> sfx_onCancelControl;

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void OnLongPress(engine::Ref<Controller> source, int lvl) const override;
};

// Gives the effects of the skill's injectors to the caster, friends or enemies nearby.
class SE_AddEffect : public SkillEffect {
 public:
  bool targets_self = false;
  bool targets_friends = false;
  bool targets_enemies = false;
  float range = 0;
  bool multiplyRangeInjector = false;

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void ActivateEffect(engine::Ref<Controller> source, const SkillDamageInjectContainer& injector,
                      int lvl, float rangeFactor) const;
};

// A long press places a point, and the next use returns to it.
class SE_LongPress_CreateReturnPoint : public SkillEffectCustomLongPress {
 public:
  engine::Ref<engine::SceneObject> returnPointPrefab;
  engine::Ref<engine::SceneObject> onReturningParticles;
  engine::Ref<engine::Sound> sfx_onInstall;
  engine::Ref<engine::Sound> sfx_onRemove;
  engine::Ref<engine::Sound> sfx_onUse;
  engine::Ref<Buff> onCreateEffect;  // on the hero while the point exists
  InjectorValue effectTimer;         // seconds

  using SkillEffect::Activate;
  void OnLongPress(engine::Ref<Controller> source, int lvl) const override;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void DisableSkill(engine::Ref<Creature> creature) const;
};

class SE_SwitchStealth : public SkillEffectSwitcher {
 public:
  using SkillEffectSwitcher::Invoke;
  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              bool state) const override;
};
