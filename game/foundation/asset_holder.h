#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"

// Recycles short-lived objects instead of creating new ones. A copy is free whenever it is not
// active in the hierarchy, for whatever reason.
struct InstancePool {
  engine::Ref<engine::SceneObject> template_;
  int initialSize = 10;

  // Only the first call has an effect.
  void Initialize();

  // Places and activates a copy. If `autoReturnSeconds` is above 0 and the runner is active, the
  // copy returns to the pool by itself.
  engine::Ref<engine::SceneObject> Spawn(engine::Ref<engine::Component> runner,
                                         engine::Vec3 position, float rotation,
                                         float autoReturnSeconds = 0);
  engine::Ref<engine::SceneObject> Spawn();

  // If inactive, the copies stay reserved until they are activated.
  std::vector<engine::Ref<engine::SceneObject>> Spawn(int count, bool isActive);

  void Return(engine::Ref<engine::SceneObject> instance);  // destroys objects of other origin
  const std::vector<engine::Ref<engine::SceneObject>>& GetAll() const { return _instances; }

  std::vector<engine::Ref<engine::SceneObject>> _instances;
  bool _isInitialized = false;
};

// Marks the copies that belong to a pool.
class PooledCopy : public engine::Component {
 public:
  bool isReserved = false;  // handed out, but not activated yet

  void enabled() override;
};

using UpperEffectDictionary = SerializedDictionary<MobUppers, engine::Ref<engine::SceneObject>>;

// Templates, effects, sounds and pools that many rules share. On the run controller's object, so
// there is none outside a run.
class AssetsContainerManager : public engine::Component {
 public:
  static constexpr int createdOrder = 1;

  static engine::Ref<AssetsContainerManager> Instance();
  // Returns one of its fields, or an empty value outside a run.
  template <class T>
  static T shared(T AssetsContainerManager::*field) {
    const auto holder = Instance();
    return holder ? (*holder).*field : T{};
  }

  engine::Ref<engine::SceneObject> poolsRoot;  // parent of unused copies

  // Recycled objects
  InstancePool pool_fx_blood_onDie;
  InstancePool pool_fx_arrows_powerShootTrail;
  InstancePool pool_fx_vampireHP;
  InstancePool pool_fx_vampireMP;
  InstancePool pool_fx_vampire_darkEnergy;
  InstancePool pool_fx_sparksOnHitWall;
  InstancePool pool_fx_control_On;
  InstancePool pool_fx_control_Off;
  InstancePool pool_eff_armorReduce_Directed;
  InstancePool pool_eff_armorReduce_Destr;
  InstancePool pool_eff_dmg_fire;
  InstancePool pool_eff_dmg_ice;
  InstancePool pool_eff_dmg_electricity;
  InstancePool pool_eff_dmg_poison;
  InstancePool pool_eff_dmg_bleed;
  InstancePool pool_eff_rollCloud;
  InstancePool pool_drop_coins;
  InstancePool pool_drop_gems;
  InstancePool pool_drop_spheresHP;
  InstancePool pool_drop_spheresMP;
  InstancePool pool_drop_spheresXP;
  InstancePool pool_drop_items;

  // Effects
  engine::Ref<Buff> eff_b_altarDefence;
  engine::Ref<Buff> eff_b_Rage;
  engine::Ref<Buff> eff_b_AddDamage;
  engine::Ref<Buff> eff_b_addXP;
  engine::Ref<Buff> eff_b_xpModRest;
  engine::Ref<Buff> eff_d_weaponMurderer;
  engine::Ref<Debuff> eff_d_damageFire;
  engine::Ref<Debuff> eff_d_damageFireLongEffect;
  engine::Ref<Debuff> eff_d_damageFrost;
  engine::Ref<Debuff> eff_d_damagePoison;
  engine::Ref<Debuff> eff_d_damagePertification;
  engine::Ref<Debuff> eff_d_damageBleeding;
  engine::Ref<Debuff> eff_d_damageMirror;
  engine::Ref<Debuff> eff_d_damageExplosion;
  engine::Ref<Debuff> eff_d_onAttack_slowdown;
  engine::Ref<Debuff> eff_d_hunterSign;
  engine::Ref<Debuff> eff_d_zombieStench;
  engine::Ref<Debuff> eff_d_terror;
  engine::Ref<Debuff> eff_d_stun;
  engine::Ref<Debuff> eff_d_weaponParalisys;
  engine::Ref<Debuff> eff_d_dummy_AdrenalineReload;

  // Sounds
  engine::Ref<engine::Sound> sfx_explosion;
  std::vector<engine::Ref<engine::Sound>> sfx_dmg_fire;
  std::vector<engine::Ref<engine::Sound>> sfx_dmg_ice;
  std::vector<engine::Ref<engine::Sound>> sfx_dmg_electr;
  engine::Ref<engine::Sound> sfx_dmg_poison;
  engine::Ref<engine::Sound> sfx_dmg_bleed;
  engine::Ref<engine::Sound> sfx_dmg_criticalDamage;
  std::vector<engine::Ref<engine::Sound>> sfx_dmg_hightResist;
  std::vector<engine::Ref<engine::Sound>> sfx_armorReduce;
  engine::Ref<engine::Sound> sfx_armorDestr;
  engine::Ref<engine::Sound> sfx_parryBoss;
  engine::Ref<engine::Sound> sfx_dmgEff_emptyBowlBlood;
  engine::Ref<engine::Sound> sfx_getBuff_dmgMod;
  std::vector<engine::Ref<engine::Sound>> sfx_env_hitWallMelee;
  engine::Ref<engine::Sound> sfx_event_showSecretRoom;
  engine::Ref<engine::Sound> sfx_onSale;
  engine::Ref<engine::Sound> sfx_noMana;

  // Projectiles
  engine::Ref<engine::SceneObject> ammo_fireball;  // not read
  engine::Ref<engine::SceneObject> ammo_fireball_mini;

  // Particles
  engine::Ref<engine::SceneObject> particles_explosion;
  engine::Ref<engine::SceneObject> particles_explosion_ice;
  engine::Ref<engine::SceneObject> particles_explosion_dust;
  engine::Ref<engine::SceneObject> particles_shadow_ressurection;
  engine::Ref<engine::SceneObject> particles_stun;  // not read
  engine::Ref<engine::SceneObject> particles_stun_stars;
  engine::Ref<engine::SceneObject> particles_dmg_fire;    // not read
  engine::Ref<engine::SceneObject> particles_dmg_ice;     // not read
  engine::Ref<engine::SceneObject> particles_dmg_electr;  // not read
  engine::Ref<engine::SceneObject> particles_dmg_poison;  // not read
  engine::Ref<engine::SceneObject> particles_dmg_bleed;   // not read
  engine::Ref<engine::SceneObject> particles_blood_shadows;
  engine::Ref<engine::SceneObject> particles_armorReduce_Directed;    // not read
  engine::Ref<engine::SceneObject> particles_armorReduce_Destr;       // not read
  engine::Ref<engine::SceneObject> particles_fx_vampireHP;            // not read
  engine::Ref<engine::SceneObject> particles_fx_vampireMP;            // not read
  engine::Ref<engine::SceneObject> particles_fx_sparksOnHitWall;      // not read
  engine::Ref<engine::SceneObject> particles_arrows_powerShootTrail;  // not read
  engine::Ref<engine::SceneObject> particles_blood_onDie;             // not read
  engine::Ref<engine::SceneObject> particles_control_On;              // not read
  engine::Ref<engine::SceneObject> particles_control_Off;
  engine::Ref<engine::SceneObject> particles_dmgEff_emptyBowlBlood;
  engine::Ref<engine::SceneObject> particles_getBuff_dmgMod;

  // Lasting effects
  engine::Ref<engine::SceneObject> loop_dmg_fire;
  engine::Ref<engine::SceneObject> loop_dmg_ice;
  engine::Ref<engine::SceneObject> loop_dmg_poison;
  engine::Ref<engine::SceneObject> loop_weaponParticles_fire;
  engine::Ref<engine::SceneObject> loop_weaponParticles_ice;
  engine::Ref<engine::SceneObject> loop_weaponParticles_electro;

  // Objects
  engine::Ref<engine::SceneObject> template_container_chest5;  // not read
  engine::Ref<engine::SceneObject> template_container_chest_PERK_BONUS;
  engine::Ref<engine::SceneObject> template_container_randomChest;  // not read
  engine::Ref<engine::SceneObject> template_dec_deadBodyObject;
  engine::Ref<engine::SceneObject> template_dec_destrObject;
  engine::Ref<engine::SceneObject> template_dec_destrObject_randomRotation;  // not read
  engine::Ref<engine::SceneObject> template_dec_explosionTrace;
  engine::Ref<engine::SceneObject> template_eff_explosion;
  engine::Ref<engine::SceneObject> template_eff_curseMagic;
  engine::Ref<engine::SceneObject> template_drop_towerMod;  // not read
  engine::Ref<engine::SceneObject> template_drop_petSkill;  // not read
  engine::Ref<engine::SceneObject> template_drop_note;      // not read

  // Screen effects
  engine::Ref<engine::SceneObject> fx_camera_berserkerAdrenaline;
  engine::Ref<engine::SceneObject> ui_overlayImage;
  engine::Ref<engine::Picture> ui_overlayImage_bleeding_1;
  engine::Ref<engine::Picture> ui_overlayImage_bleeding_2;
  std::vector<engine::Ref<engine::Picture>> deadBody_shadows;

  // Effect shown by monsters with an affix
  UpperEffectDictionary mobUpperEffects;
  engine::LayerMask layer_creaturesAndCharacters;
  static engine::LayerMask creatureLayers();  // all layers, outside a run

  // Copies that will return to their pool
  struct PoolReturn {
    engine::Ref<engine::SceneObject> copy;
    double at = 0;  // game time
  };
  std::vector<PoolReturn> returns;

  engine::Ref<Debuff> GetRandomDebuff();  // slowdown is twice as likely as the others

  AssetsContainerManager();
  ~AssetsContainerManager() override;
  void created() override;
  void frame() override;

 private:
  static engine::Ref<AssetsContainerManager> _instance;
};
