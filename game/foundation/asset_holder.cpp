#include "game/foundation/asset_holder.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/singleton_gm.h"

RECORD(InstancePool, template_, initialSize)
COMPONENT(
    AssetsContainerManager, pool_fx_blood_onDie, pool_fx_arrows_powerShootTrail, pool_fx_vampireHP,
    pool_fx_vampireMP, pool_fx_vampire_darkEnergy, pool_fx_sparksOnHitWall, pool_fx_control_On,
    pool_fx_control_Off, pool_eff_armorReduce_Directed, pool_eff_armorReduce_Destr,
    pool_eff_dmg_fire, pool_eff_dmg_ice, pool_eff_dmg_electricity, pool_eff_dmg_poison,
    pool_eff_dmg_bleed, pool_eff_rollCloud, pool_drop_coins, pool_drop_gems, pool_drop_spheresHP,
    pool_drop_spheresMP, pool_drop_spheresXP, pool_drop_items, eff_b_altarDefence, eff_b_Rage,
    eff_b_AddDamage, eff_b_addXP, eff_b_xpModRest, eff_d_weaponMurderer, eff_d_damageFire,
    eff_d_damageFireLongEffect, eff_d_damageFrost, eff_d_damagePoison, eff_d_damagePertification,
    eff_d_damageBleeding, eff_d_damageMirror, eff_d_damageExplosion, eff_d_onAttack_slowdown,
    eff_d_hunterSign, eff_d_zombieStench, eff_d_terror, eff_d_stun, eff_d_weaponParalisys,
    eff_d_dummy_AdrenalineReload, sfx_explosion, sfx_dmg_fire, sfx_dmg_ice, sfx_dmg_electr,
    sfx_dmg_poison, sfx_dmg_bleed, sfx_dmg_criticalDamage, sfx_dmg_hightResist, sfx_armorReduce,
    sfx_armorDestr, sfx_parryBoss, sfx_dmgEff_emptyBowlBlood, sfx_getBuff_dmgMod,
    sfx_env_hitWallMelee, sfx_event_showSecretRoom, sfx_onSale, sfx_noMana, ammo_fireball,
    ammo_fireball_mini, particles_explosion, particles_explosion_ice, particles_explosion_dust,
    particles_shadow_ressurection, particles_stun, particles_stun_stars, particles_dmg_fire,
    particles_dmg_ice, particles_dmg_electr, particles_dmg_poison, particles_dmg_bleed,
    particles_blood_shadows, particles_armorReduce_Directed, particles_armorReduce_Destr,
    particles_fx_vampireHP, particles_fx_vampireMP, particles_fx_sparksOnHitWall,
    particles_arrows_powerShootTrail, particles_blood_onDie, particles_control_On,
    particles_control_Off, particles_dmgEff_emptyBowlBlood, particles_getBuff_dmgMod, loop_dmg_fire,
    loop_dmg_ice, loop_dmg_poison, loop_weaponParticles_fire, loop_weaponParticles_ice,
    loop_weaponParticles_electro, template_container_chest5, template_container_chest_PERK_BONUS,
    template_container_randomChest, template_dec_deadBodyObject, template_dec_destrObject,
    template_dec_destrObject_randomRotation, template_dec_explosionTrace, template_eff_explosion,
    template_eff_curseMagic, template_drop_towerMod, template_drop_petSkill, template_drop_note,
    fx_camera_berserkerAdrenaline, ui_overlayImage, ui_overlayImage_bleeding_1,
    ui_overlayImage_bleeding_2, deadBody_shadows, mobUpperEffects, layer_creaturesAndCharacters)

engine::Ref<AssetsContainerManager> AssetsContainerManager::_instance;

void InstancePool::Initialize() { UNBUILT(); }
engine::Ref<engine::SceneObject> InstancePool::Spawn(engine::Ref<engine::Component>, engine::Vec3,
                                                     float, float) {
  return UNBUILT(engine::Ref<engine::SceneObject>{});
}
engine::Ref<engine::SceneObject> InstancePool::Spawn() {
  return UNBUILT(engine::Ref<engine::SceneObject>{});
}
std::vector<engine::Ref<engine::SceneObject>> InstancePool::Spawn(int, bool) {
  return UNBUILT(std::vector<engine::Ref<engine::SceneObject>>{});
}
void InstancePool::Return(engine::Ref<engine::SceneObject>) { UNBUILT(); }
engine::Ref<AssetsContainerManager> AssetsContainerManager::Instance() {
  if (!_instance)
    if (const auto run = runControllerObject()) _instance = run->get<AssetsContainerManager>();
  return _instance;
}
engine::Ref<Debuff> AssetsContainerManager::GetRandomDebuff() {
  return UNBUILT(engine::Ref<Debuff>{});
}
AssetsContainerManager::AssetsContainerManager() = default;
AssetsContainerManager::~AssetsContainerManager() = default;
void AssetsContainerManager::created() { UNBUILT(); }
