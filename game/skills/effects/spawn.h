#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/skills/effects/effect.h"
#include "game/skills/effects/shoot.h"

// Places an object at the caster. Every player's game creates its own.
class SE_SpawnObject : public SkillEffect {
 public:
  // `Disable` keeps the object for the next use.
  NESTED_ENUM(DisableTypes, _none = 0, Disable = 1, Destroy = 2)

  engine::Ref<engine::SceneObject> spawnPrefab;
  std::vector<CustomLvlPrefab> customLvlPrefabs;
  bool setAsChild = false;

  // How it ends
  DisableTypes disableType = DisableTypes::_none;
  bool disableOnExit = false;   // when the skill ends, not after a time
  float autoDestroyTimer = -1;  // seconds

  // Place and size
  bool useAttackOffset = false;  // at the skill's point of attack
  float attackOffsetMultiplier = 1;
  bool multiplyAttackRange = false;
  float attackRangeMultiplier = 1;
  bool particleSize = false;  // the range scales the particles, not the object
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

// Places the objects of the skill's injectors.
class SE_SpawnObjectFromInjector : public SkillEffect {
 public:
  bool useEffectsDictionary = true;  // the next use moves the same object

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
};

// Places a zone that summons creatures or gives effects. A long press removes it.
class SE_SpawnSpecialZone : public SkillEffectCustomLongPress {
 public:
  NESTED_ENUM(ZoneTypes, Spawner = 0, AddEffects = 1)

  ZoneTypes zoneType = ZoneTypes::Spawner;
  engine::Ref<Debuff> mpSealDebuff;  // on the caster while the zone exists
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
