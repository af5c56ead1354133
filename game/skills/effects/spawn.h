#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/skills/effects/effect.h"
#include "game/skills/effects/shoot.h"

// Places an object at the caster. Every peer makes its own.
class SE_SpawnObject : public SkillEffect {
 public:
  // Disable keeps the object for the next use.
  NESTED_ENUM(DisableTypes, _none = 0, Disable = 1, Destroy = 2)

  engine::Ref<engine::SceneObject> spawnPrefab;
  std::vector<CustomLvlPrefab> customLvlPrefabs;
  bool setAsChild = false;

  // Its end
  DisableTypes disableType = DisableTypes::_none;
  bool disableOnExit = false;   // with the skill, not by time
  float autoDestroyTimer = -1;  // seconds

  // Place and size
  bool useAttackOffset = false;  // where the skill strikes
  float attackOffsetMultiplier = 1;
  bool multiplyAttackRange = false;
  float attackRangeMultiplier = 1;
  bool particleSize = false;  // the range changes the particles, not the object
  bool particleTime = false;
  float particleLifetimeMod = 1;
  bool useLocalRotation = false;
  engine::Vec3 additionalAngle;  // degrees
  engine::Vec2 offset;
  bool useLocalOffset = false;

  using SkillEffect::Activate;
  void OnExit(engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void DisableSpawnedObject(engine::Ref<engine::SceneObject> object, engine::Ref<Controller> source,
                            float seconds) const;

 private:
  engine::Ref<engine::SceneObject> placeObject(engine::Ref<Controller> source, int lvl,
                                               engine::Vec2 at) const;
  engine::Vec2 placeFor(engine::Ref<Controller> source, int lvl, const SkillLvl& block,
                        float range) const;
  void resize(engine::SceneObject& object, float range) const;
};

// Places what the skill's injectors name.
class SE_SpawnObjectFromInjector : public SkillEffect {
 public:
  bool useEffectsDictionary = true;  // the next use takes the same object again

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
};

// Places a zone that summons or gives effects; a long press removes it.
class SE_SpawnSpecialZone : public SkillEffectCustomLongPress {
 public:
  NESTED_ENUM(ZoneTypes, Spawner = 0, AddEffects = 1)

  ZoneTypes zoneType = ZoneTypes::Spawner;
  engine::Ref<Debuff> mpSealDebuff;  // on the caster while the zone lasts
  engine::Ref<engine::SceneObject> prefab_spawnOnDestroy;

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void OnLongPress(engine::Ref<Controller> source, int lvl) const override;
};

// Summons creatures.
class SE_SpawnCreature : public SkillEffectCustomLongPress {
 public:
  engine::Colour colorPurple = {0.65f, 0, 0.75f, 1};

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
  void OnLongPress(engine::Ref<Controller> source, int lvl) const override;
};
