#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/skills/effects/effect.h"

// A template for certain levels. An upper end of 25 means no limit.
struct CustomLvlPrefab {
  engine::Ref<engine::SceneObject> prefab;
  engine::Int2 lvlsInterval = {0, 25};
};

// Fires projectiles.
class SE_Shoot : public SkillEffect {
 public:
  // Shared by all projectiles of a volley.
  struct InjectProjectileData {
    int maxTargets = 1;     // creatures that each can hit
    int maxNeighbours = 1;  // jumps to creatures nearby; only above 1
    float explDamagePercent = 0;
    int maxProjectiles = 1;
    float scaleMod = 1;
    float speedMod = 1;
    float critChanceMod = 1;  // added to the caster's chance
  };

  engine::Ref<engine::SceneObject> arrowPrefab;
  std::vector<CustomLvlPrefab> customLvlPrefabs;
  bool useCustomArrowSprice = false;      // looks like the caster's own arrows
  bool multiArchSequence = false;         // one after the other, forwards
  bool series360 = false;                 // in all directions
  engine::Vec2 spawnOffset = {0.15f, 0};  // relative to the caster's direction
  bool addToCluster = true;               // activates cells of the floor that it flies over
  float scatter = 0;

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
  void SpawnProjectile(engine::Vec2 direction, DamageStruct damage, engine::Ref<Controller> source,
                       int lvl, const SkillLvl* effectsContainer, bool powerShoot,
                       InjectProjectileData& projectileData, bool addToCluster,
                       engine::Vec2 spawnOffset) const;
  engine::Routine ShootCoroutine(int maxProjectiles, DamageStruct damage,
                                 engine::Ref<Controller> source, int lvl,
                                 const SkillLvl* effectsContainer,
                                 InjectProjectileData projectileData, bool powerShoot) const;

 private:
  engine::Ref<engine::SceneObject> templateAt(int lvl) const;
  // With a certain perk, fires a second projectile beside the first.
  bool tryDuplicate(const DamageStruct& damage, const engine::Ref<Controller>& source, int lvl,
                    const SkillLvl* effectsContainer, bool powerShoot,
                    InjectProjectileData& volley) const;
};

// Throws the hero's shield, or calls it back.
class SE_ShootShieldThrow : public SkillEffect {
 public:
  engine::Ref<engine::SceneObject> projectilePrefab;
  c::DamageTypes replaceDamageType = c::DamageTypes::Phys_bludge;
  float replaceDamagePercent = 1;  // 0 to 1
  engine::Vec2 spawnOffset = {0.15f, 0};
  bool addToCluster = true;

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;

 private:
  static void change(const SkillDamageInjectContainer& injector, const engine::Ref<Character>& hero,
                     int lvl, DamageStruct& damage, c::DamageTypes mainType);
};

// Shows the trail of a slash.
class SE_SlashTrail : public SkillEffect {
 public:
  float distanceMod = 1.5f;
  float rangeMod = 1;

  using SkillEffect::Activate;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
};
