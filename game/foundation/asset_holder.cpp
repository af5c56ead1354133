#include "game/foundation/asset_holder.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "game/foundation/singleton_gm.h"

COMPONENT(PooledCopy)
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

namespace {

using Copy = engine::Ref<engine::SceneObject>;

bool isFree(const Copy& copy) {
  return copy && !copy->isActiveInHierarchy() && !copy->get<PooledCopy>()->isReserved;
}

Copy poolsRoot() {
  const auto holder = AssetsContainerManager::Instance();
  return holder ? holder->poolsRoot : Copy();
}

void forgetTimer(const Copy& copy) {
  if (const auto holder = AssetsContainerManager::Instance())
    std::erase_if(holder->returns, [&](const auto& timer) { return timer.copy == copy; });
}

void putBack(const Copy& copy) {
  copy->setActive(false);
  if (const Copy root = poolsRoot(); root && copy->parent() != root) copy->setParent(root);
}

// Created in its final place, because it starts playing at once.
Copy addCopy(InstancePool& pool, std::optional<engine::Place> place = {}) {
  const Copy copy = place ? engine::spawn(pool.template_, *place, poolsRoot())
                          : engine::spawn(pool.template_, poolsRoot());
  if (!copy) return {};  // the scene is being unloaded
  copy->add<PooledCopy>();
  return pool._instances.emplace_back(copy);
}

// Returns the first free copy. If its parent has become inactive, moves it back to the pool's root.
Copy takeFree(InstancePool& pool) {
  const auto found = std::find_if(pool._instances.begin(), pool._instances.end(), isFree);
  if (found == pool._instances.end()) return {};
  const Copy copy = *found;
  forgetTimer(copy);
  if (const Copy parent = copy->parent(); parent && !parent->isActiveInHierarchy()) putBack(copy);
  return copy;
}

}  // namespace

// --- Pools ---

void InstancePool::Initialize() {
  if (_isInitialized || !template_) return;
  _isInitialized = true;
  _instances.reserve(std::size_t(std::max(0, initialSize)));
  for (int i = 0; i < initialSize; ++i)
    if (const Copy copy = addCopy(*this)) copy->setActive(false);
}

Copy InstancePool::Spawn(engine::Ref<engine::Component> runner, engine::Vec3 position,
                         float rotation, float autoReturnSeconds) {
  if (!template_) return {};
  Initialize();
  std::erase_if(_instances, [](const Copy& copy) { return !copy; });
  Copy copy = takeFree(*this);
  if (copy) {
    copy->position(position);
    copy->angle(rotation);
    copy->setActive(true);
  } else {
    copy = addCopy(*this, engine::Place{position, rotation});
  }
  const auto holder = AssetsContainerManager::Instance();
  if (copy && holder && autoReturnSeconds > 0 && runner && runner->object().isActiveInHierarchy())
    holder->returns.push_back({copy, engine::time::now() + double(autoReturnSeconds)});
  return copy;
}

Copy InstancePool::Spawn() {
  if (!template_) return {};
  Initialize();
  const Copy copy = takeFree(*this);
  if (!copy) return addCopy(*this);
  copy->setActive(true);
  return copy;
}

std::vector<Copy> InstancePool::Spawn(int count, bool isActive) {
  std::vector<Copy> copies;
  for (int i = 0; i < count; ++i) copies.push_back(Spawn());
  for (const Copy& copy : copies) {
    if (!copy) continue;
    copy->setActive(isActive);
    copy->get<PooledCopy>()->isReserved = !isActive;
  }
  return copies;
}

void InstancePool::Return(Copy instance) {
  if (!instance) return;
  if (std::find(_instances.begin(), _instances.end(), instance) == _instances.end())
    return engine::destroy(instance);
  forgetTimer(instance);
  instance->get<PooledCopy>()->isReserved = false;
  putBack(instance);
}

void PooledCopy::enabled() { isReserved = false; }

// --- The holder ---

engine::Ref<AssetsContainerManager> AssetsContainerManager::Instance() {
  if (!_instance)
    if (const auto run = runControllerObject()) _instance = run->get<AssetsContainerManager>();
  return _instance;
}

engine::LayerMask AssetsContainerManager::creatureLayers() {
  const auto holder = Instance();
  return holder ? holder->layer_creaturesAndCharacters : engine::LayerMask::all();
}

engine::Ref<Debuff> AssetsContainerManager::GetRandomDebuff() {
  const engine::Ref<Debuff> debuffs[] = {eff_d_hunterSign,   eff_d_onAttack_slowdown,
                                         eff_d_zombieStench, eff_d_terror,
                                         eff_d_stun,         eff_d_onAttack_slowdown};
  return debuffs[engine::random().range(0, int(std::size(debuffs)))];
}

AssetsContainerManager::AssetsContainerManager() = default;
AssetsContainerManager::~AssetsContainerManager() = default;

void AssetsContainerManager::created() {
  _instance = this;
  poolsRoot = engine::createObject("_PoolsRoot");
  for (InstancePool* pool : {&pool_fx_blood_onDie,
                             &pool_fx_arrows_powerShootTrail,
                             &pool_fx_vampireHP,
                             &pool_fx_vampireMP,
                             &pool_fx_vampire_darkEnergy,
                             &pool_fx_sparksOnHitWall,
                             &pool_fx_control_On,
                             &pool_fx_control_Off,
                             &pool_eff_armorReduce_Directed,
                             &pool_eff_armorReduce_Destr,
                             &pool_eff_dmg_fire,
                             &pool_eff_dmg_ice,
                             &pool_eff_dmg_electricity,
                             &pool_eff_dmg_poison,
                             &pool_eff_dmg_bleed,
                             &pool_eff_rollCloud,
                             &pool_drop_coins,
                             &pool_drop_gems,
                             &pool_drop_spheresHP,
                             &pool_drop_spheresMP,
                             &pool_drop_spheresXP,
                             &pool_drop_items})
    pool->Initialize();
}

// Returns copies when their time has come, which does not pass during a pause.
void AssetsContainerManager::frame() {
  const double now = engine::time::now();
  for (std::size_t i = returns.size(); i-- > 0;) {
    if (i >= returns.size() || returns[i].at > now) continue;
    const Copy copy = returns[i].copy;
    returns.erase(returns.begin() + std::ptrdiff_t(i));
    if (copy) putBack(copy);
  }
}
