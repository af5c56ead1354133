/*
 * Fires a skill's projectiles, throws the shield or has it returned, and places the trail of a
 * slash. A shot first folds the skill's injectors into the damage and a volley record, then spawns
 * one projectile at once or starts a coroutine that spreads several over time. Both ways end in
 * SpawnProjectile, which creates the object, calls Init and then sets what Init does not take. The
 * shield follows the same steps for one projectile, which the source remembers in shieldThrowTemp.
 * The slash trail spawns nothing: it moves and scales the attackTrail the source already has.
 */
#include "game/skills/effects/shoot.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/skills/caster.h"
#include "game/skills/effects/damage_zone.h"
#include "game/skills/effects/injections.h"
#include "game/skills/level.h"
#include "game/skills/levels.h"
#include "game/ui/settings/settings_manager.h"

RECORD(CustomLvlPrefab, prefab, lvlsInterval)

ASSET(SE_Shoot, arrowPrefab, customLvlPrefabs, useCustomArrowSprice, multiArchSequence, series360,
      spawnOffset, addToCluster, scatter)

ASSET(SE_ShootShieldThrow, projectilePrefab, replaceDamageType, replaceDamagePercent, spawnOffset,
      addToCluster)

ASSET(SE_SlashTrail, distanceMod, rangeMod)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Injector = SkillDamageInjectContainer;
using Perks = PerkEffectTypes;

namespace {

// True when no mob with its AI switched on has the source as its target. Empty entries and mobs
// without an AIController don't count, and without a running GameManager the source is unnoticed
// too.
bool isUnnoticed(const Controller& source) {
  const Ref<GameManager> run = GameManager::Instance;
  if (!run) return true;
  return std::none_of(run->mobsGo.begin(), run->mobsGo.end(), [&](const Ref<SceneObject>& mob) {
    const Ref<AIController> ai = mob ? mob->get<AIController>() : nullptr;
    return ai && ai->_enableAI && ai->_target == &source.object();
  });
}

// A source without a hero gets the fixed value 1.
float criticalChance(const Ref<Character>& hero) { return hero ? hero->CriticalChance() : 1; }

// The offset is given in the shooter's own frame and turned with it, so the spawn point stays on
// the same side whichever way the shooter faces.
Vec2 muzzle(const Controller& source, Vec2 offset) {
  return Vec2(source.object().position()) + offset.turned(source.object().angle());
}

void wakePlacesOnItsWay(ArrowController& arrow) {
  if (ClustersManager::Instance) ClustersManager::Instance->AddTarget(&arrow.object());
}

// --- What injectors make of a volley ---

void changeVolley(const Injector& injector, int amount, SE_Shoot::InjectProjectileData& volley) {
  // Counts are added, while scale and speed are percentages that multiply. An amount of 150 makes
  // the factor 1.5, and a second 150 makes it 2.25. The amount is already cut to an integer, so
  // 2.9 adds 2 targets.
  switch (injector.injectAmmoType) {
    case Injector::InjectAmmoTypes::MaxTargetsThrow:
      volley.maxTargets += amount;
      break;
    case Injector::InjectAmmoTypes::MaxNeighbours:
      volley.maxNeighbours += amount;
      break;
    case Injector::InjectAmmoTypes::MultiShoot:
      volley.maxProjectiles += amount;
      break;
    case Injector::InjectAmmoTypes::ProjectileScale:
      volley.scaleMod *= static_cast<float>(amount) * 0.01f;
      break;
    case Injector::InjectAmmoTypes::ProjectileSpeedMultiplier:
      volley.speedMod *= static_cast<float>(amount) * 0.01f;
      break;
    default:
      break;
  }
}

// --- Directions ---

// Returns the directions of all projectiles after the first, as shares of the shooter's forward and
// left directions. Mirrored ones are neighbours, because they are shot together.
std::vector<Vec2> ringDirections(int projectiles) {
  const std::vector<Vec2> ways = {{1, -0.5f}, {1, 0.5f}, {-1, -0.5f}, {-1, 0.5f},
                                  {0, 1},     {0, -1},   {1, -0.2f},  {1, 0.2f}};
  // Rounds down to whole mirrored pairs and stops at the 8 ways listed. For 4 projectiles, 3 / 2 *
  // 2 gives 2 ways; for 5 it gives 4; for 2 it gives none.
  const int count = std::clamp((projectiles - 1) / 2 * 2, 0, 8);
  return {ways.begin(), ways.begin() + count};
}

// Needs at least 2 projectiles, since fewer would make the index into the table negative. Each way
// is one share forward plus a share aside, and mirrored shares stand next to each other because
// ShootCoroutine fires them in pairs.
std::vector<Vec2> fanDirections(int projectiles) {
  static const std::vector<float> fans[] = {
      {-1 / 3.f, 1 / 3.f},
      {-1 / 4.f, 1 / 4.f, 1 / 2.f, -1 / 2.f},
      {-1 / 5.f, 1 / 5.f, -1 / 3.5f, 1 / 3.5f, 1 / 2.f, -1 / 2.f},
      {-1 / 6.f, 1 / 6.f, -1 / 4.3f, 1 / 4.3f, -1 / 3.f, 1 / 3.f, 1 / 1.5f, -1 / 1.5f},
      {-1 / 8.f, 1 / 8.f, -1 / 6.f, 1 / 6.f, -1 / 4.3f, 1 / 4.3f, -1 / 3.f, 1 / 3.f, 1 / 1.5f,
       -1 / 1.5f}};
  // A single extra projectile has no mirror partner, so its side is drawn at random.
  if (projectiles == 2) return {{1, engine::random().shareChance(0.5f) ? 0.3f : -0.3f}};
  std::vector<Vec2> ways;
  // Each row serves two counts: 3 and 4 projectiles take row 0 with 2 ways, 5 and 6 take row 1
  // with 4. From 11 upwards the last row is used, so the fan stops growing at 10 ways.
  for (const float aside : fans[std::min((projectiles - 3) / 2, 4)]) ways.push_back({1, aside});
  return ways;
}

// --- One projectile ---

void applyProjectileSpeed(ArrowController& arrow, const SO_ItemWeapon& weapon) {
  // The first ProjectileSpeed effect found on the weapon decides; later ones of the same kind are
  // not looked at.
  const auto effect = std::find_if(weapon.effects.begin(), weapon.effects.end(),
                                   [](const Ref<ItemEffectWeapon>& one) {
                                     return one && one->effect == WeaponEffects::ProjectileSpeed;
                                   });
  int level = 0;
  if (effect == weapon.effects.end() || !weapon.TryGetEffectLevel(*effect, level)) return;
  arrow.MultiplySpeed(increaseFactor(weapon.GetEffectCustomValue(*effect)));
  if (SettingsManager::vid_otherEffects() && (*effect)->effectVisual) {
    // The visual is a child of the arrow, so it travels with it until its own delayed removal. The
    // setting hides only this visual: the speed change and the sound come either way.
    const Ref<SceneObject> visual = engine::spawn((*effect)->effectVisual, &arrow.object());
    visual->localPosition(Vec2{-0.225f, 0});
    visual->localAngle(0);
    engine::destroy(visual, 2);
  }
  show::sound(arrow.object().position(), (*effect)->effectProcSound, 0.5f);
}

// Homing costs speed: the arrow keeps 0.7 of its speedMod, and a power of 2 gives a following
// force of 1. It needs both a positive power and a current playerTarget.
void follow(ArrowController& arrow, const Controller& source, const Character& hero) {
  if (hero.followTargetProjectilesPower <= 0 || !source.playerTarget) return;
  arrow.followTarget = &source.playerTarget->object();
  arrow.speedMod *= 0.7f;
  arrow.followingForce = static_cast<float>(hero.followTargetProjectilesPower) * 0.5f;
}

}  // namespace

// --- Projectiles ---

void SE_Shoot::Invoke(DamageStruct damage, Ref<Controller> source, int lvl,
                      const SkillLvl* effectsContainer) const {
  const Ref<Character> hero = heroOf(source);
  InjectProjectileData volley;
  bool powerShoot = false;
  // Injectors apply in list order, and those that fail CheckTarget are skipped whole. A Projectile
  // injector changes only the volley, while a Standart one can change the damage, the volley's
  // explosion and critical values, or the power flag.
  for (const Injector& injector : effectsContainer->damageInjectors) {
    if (!injector.CheckTarget({}, lvl, &source->object())) continue;
    const float result = injector.GetResult(lvl);
    if (injector.mainType == Injector::InjectGlobalType::Projectile) {
      changeVolley(injector, engine::toIntTowardZero(result), volley);
    } else if (injector.mainType == Injector::InjectGlobalType::Standart) {
      injections::changeDamage(injector, hero, lvl, damage, effectsContainer->mainDamageType);
      if (injector.injectType == Injector::InjectTypes::PowerAttack) powerShoot = true;
      if (injector.injectType == Injector::InjectTypes::Explosion)
        volley.explDamagePercent += std::trunc(result);
      if (injector.injectType == Injector::InjectTypes::CritChance) volley.critChanceMod += result;
      if (injector.injectType == Injector::InjectTypes::DmgPercentOnHide && isUnnoticed(*source))
        damage.Multiply(increaseFactor(result));
    }
  }
  // Runs after the loop, so it works on the damage with all injectors applied. The hero's own
  // update and then the perk for hiding build on that result.
  injections::setDamageType(damage, *effectsContainer);
  if (hero) hero->UpdateDamage(damage);
  // The percentage is tested first, so the mobs are searched only when the perk has a value.
  if (const int percent = perkOf(hero, Perks::skills_dmgPercentIfHide);
      percent != 0 && isUnnoticed(*source))
    damage.Multiply(increaseFactor(static_cast<float>(percent)));

  // Injectors may bring the count down to 0 or less, and then nothing is fired.
  if (volley.maxProjectiles > 1) {
    // The coroutine outlives this call, so it takes copies of the damage, the source reference and
    // the volley. The container is passed as a bare pointer and must stay alive until the last
    // projectile is out.
    source->start(ShootCoroutine(volley.maxProjectiles, damage, source, lvl, effectsContainer,
                                 volley, powerShoot));
  } else if (volley.maxProjectiles == 1) {
    tryDuplicate(damage, source, lvl, effectsContainer, powerShoot, volley);
    SpawnProjectile(source->object().forward(), damage, source, lvl, effectsContainer, powerShoot,
                    volley, addToCluster, spawnOffset);
  }
}

// Rolls for an extra projectile with half the damage, shifted 0.15 sideways so that it doesn't lie
// on the main one. It comes on top of the volley's count, and the result tells the coroutine
// whether to wait a frame.
bool SE_Shoot::tryDuplicate(const DamageStruct& damage, const Ref<Controller>& source, int lvl,
                            const SkillLvl* effectsContainer, bool powerShoot,
                            InjectProjectileData& volley) const {
  if (!engine::random().percentChance(perkOf(heroOf(source), Perks::stats_arrowDuplicateChance)))
    return false;
  SpawnProjectile(source->object().forward(), damage * 0.5f, source, lvl, effectsContainer,
                  powerShoot, volley, false, spawnOffset + Vec2{0, 0.15f});
  return true;
}

void SE_Shoot::SpawnProjectile(Vec2 direction, DamageStruct damage, Ref<Controller> source, int lvl,
                               const SkillLvl* effectsContainer, bool powerShoot,
                               InjectProjectileData& projectileData, bool addToCluster,
                               Vec2 spawnOffset) const {
  // The ArrowController may sit on a child of the prefab, so scaling applies to the spawned root
  // and the search goes into the children. If there is none, the remaining setup is skipped.
  const Ref<SceneObject> made =
      engine::spawn(templateAt(lvl), engine::Place{muzzle(*source, spawnOffset)});
  const Ref<ArrowController> arrow = made ? made->getInChildren<ArrowController>() : nullptr;
  if (!arrow) return;
  made->localScale(made->localScale() * projectileData.scaleMod);
  // Adds a random sideways part to the direction. With a scatter of 0.2 it lies between -0.2 and
  // 0.2 of the shooter's forward length.
  if (scatter != 0)
    direction +=
        source->object().forward().turned(90) * (scatter * engine::random().range(-1.f, 1.f));

  const Ref<Character> hero = heroOf(source);
  // A successful roll here or in the next check is written into the caller's volley record, so
  // projectiles spawned later from the same record start with the raised counts.
  if (engine::random().percentChance(perkOf(hero, Perks::stats_arrowRicochetChance)))
    ++projectileData.maxNeighbours;
  if (engine::random().percentChance(perkOf(hero, Perks::stats_arrowThrowChance)))
    ++projectileData.maxTargets;
  const bool isArmed = hero && hero->Weapon;
  // The target limit is raised to the neighbour count where that is larger, so 1 target and 3
  // neighbours give a limit of 3.
  arrow->Init(damage,
              {.parent = source->_creature->faction,
               .direction = direction,
               .maxTargets = std::max(projectileData.maxTargets, projectileData.maxNeighbours),
               .maxNeighbours = projectileData.maxNeighbours,
               .strAttack = powerShoot,
               .source = source,
               .criticalChance = criticalChance(hero) + projectileData.critChanceMod,
               .criticalMod = source->stealthDamageMod,
               .explRadius = 1.5f,
               .effects = isArmed ? hero->Weapon->effects : std::vector<Ref<ItemEffectWeapon>>()});
  arrow->InjectSkill(*effectsContainer, lvl);
  // A count of 1 leaves the search for neighbours off, so it takes at least 2 to turn it on.
  arrow->findNeighbours = projectileData.maxNeighbours > 1;
  arrow->explDamagePercent = projectileData.explDamagePercent;
  // The speed changes build on each other: weapon effect, homing, volley and, further down, the
  // power shot's 1.2.
  if (isArmed) applyProjectileSpeed(*arrow, *hero->Weapon);
  if (hero) follow(*arrow, *source, *hero);
  arrow->MultiplySpeed(projectileData.speedMod);
  if (hero) arrow->missChance = hero->debuff_missAttackChance;
  if (useCustomArrowSprice) arrow->takePictureOf(*source->_creature);
  if (const int factor = perkOf(hero, Perks::params_containers_destrChest); factor != 0)
    arrow->containersDamage =
        engine::toIntTowardZero(hero->attackDamageContainers * static_cast<float>(factor));
  // Only one element is added: with both debuffs on the shooter, fire wins over frost.
  if (source->_creature->BuffsContainsType(DebuffTypes::FireEffect))
    arrow->AddDamageElemental(c::DamageTypes::Fire, true);
  else if (source->_creature->BuffsContainsType(DebuffTypes::Frost))
    arrow->AddDamageElemental(c::DamageTypes::Ice, true);
  arrow->blackenForShadow(*source->_creature);
  if (powerShoot) {
    arrow->addPowerTrail();
    arrow->MultiplySpeed(1.2f);
  }
  if (addToCluster) wakePlacesOnItsWay(*arrow);
}

// The first interval that holds the level wins, so the order of the list matters where intervals
// overlap. Levels outside all of them use arrowPrefab.
Ref<SceneObject> SE_Shoot::templateAt(int lvl) const {
  for (const CustomLvlPrefab& custom : customLvlPrefabs)
    if (holdsLevel(custom.lvlsInterval, lvl)) return custom.prefab;
  return arrowPrefab;
}

// Fires the first projectile at full damage straight ahead and the others at half damage, spread
// over frames or short pauses. The volley is this coroutine's own copy, shared by all its shots.
engine::Routine SE_Shoot::ShootCoroutine(int maxProjectiles, DamageStruct damage,
                                         Ref<Controller> source, int lvl,
                                         const SkillLvl* effectsContainer,
                                         InjectProjectileData projectileData,
                                         bool powerShoot) const {
  SpawnProjectile(source->object().forward(), damage, source, lvl, effectsContainer, powerShoot,
                  projectileData, addToCluster, spawnOffset);
  co_await engine::nextGameFrame();
  if (tryDuplicate(damage, source, lvl, effectsContainer, powerShoot, projectileData))
    co_await engine::nextGameFrame();

  std::vector<Vec2> ways;
  if (series360)
    ways = ringDirections(maxProjectiles);
  else if (multiArchSequence)
    ways.assign(static_cast<std::size_t>(maxProjectiles - 1), Vec2{1, 0});
  else
    ways = fanDirections(maxProjectiles);
  // The angle is read once, so the side shots keep their pattern if the shooter turns meanwhile.
  // Their starting point is still taken from where the shooter stands at each spawn.
  const float facing = source->object().angle();
  for (std::size_t i = 0; i < ways.size(); ++i) {
    if (multiArchSequence) {
      // In sequence mode each further projectile has its own pause and its own roll for a
      // duplicate. Five projectiles therefore take at least 4 * 0.07 = 0.28 seconds.
      co_await engine::seconds(0.07);
      if (tryDuplicate(damage, source, lvl, effectsContainer, powerShoot, projectileData))
        co_await engine::nextGameFrame();
    } else if (i % 2 == 0) {
      // Waiting before even indexes only lets both halves of a mirrored pair leave in the same
      // frame.
      co_await engine::nextGameFrame();
    }
    SpawnProjectile(ways[i].turned(facing), damage * 0.5f, source, lvl, effectsContainer,
                    powerShoot, projectileData, false, spawnOffset);
  }
}

// --- The warrior's shield ---

void SE_ShootShieldThrow::Invoke(DamageStruct damage, Ref<Controller> source, int lvl,
                                 const SkillLvl* effectsContainer) const {
  // The same skill serves both halves of the throw: without a shield to throw, using it asks for
  // the shield's return and fires nothing.
  if (!source->HasShieldToThrow()) return source->ShieldThrowReturns();
  const Ref<Character> hero = heroOf(source);
  // Done before the injectors, so their bonuses apply to the damage after the replacement.
  if (replaceDamageType != c::DamageTypes::_none)
    damage.SpreadDamagePart(replaceDamageType, replaceDamagePercent);
  // Both counts start at 1 and injectors add to them, so an injected 2 gives 3. Here the ammo type
  // is checked without looking at mainType.
  int targets = 1, neighbours = 1;
  float explosion = 0;
  for (const Injector& injector : effectsContainer->damageInjectors) {
    if (!injector.CheckTarget({}, lvl, &source->object())) continue;
    const float result = injector.GetResult(lvl);
    change(injector, hero, lvl, damage, effectsContainer->mainDamageType);
    if (injector.injectType == Injector::InjectTypes::Explosion) explosion += std::trunc(result);
    if (injector.injectAmmoType == Injector::InjectAmmoTypes::MaxTargetsThrow)
      targets += engine::toIntTowardZero(result);
    if (injector.injectAmmoType == Injector::InjectAmmoTypes::MaxNeighbours)
      neighbours += engine::toIntTowardZero(result);
  }
  injections::setDamageType(damage, *effectsContainer);
  if (hero) hero->UpdateDamage(damage);

  const Ref<SceneObject> made =
      engine::spawn(projectilePrefab, engine::Place{muzzle(*source, spawnOffset)});
  const Ref<ArrowController> shield = made ? made->getInChildren<ArrowController>() : nullptr;
  if (!shield) return;
  // Stored only once a shield has really been spawned. The hand sprite is hidden after the same
  // check, so a failed spawn leaves the shield visible in the hand.
  source->shieldThrowTemp = shield;
  if (hero && hero->LeftHandSprite) hero->LeftHandSprite->colour = {0, 0, 0, 0};
  shield->Init(damage, {.parent = source->_creature->faction,
                        .direction = source->object().forward(),
                        .maxTargets = targets,
                        .maxNeighbours = neighbours,
                        .strAttack = true,
                        .source = source,
                        .stunMod = 0,
                        .criticalChance = criticalChance(hero),
                        .explRadius = 1.5f});
  shield->InjectSkill(*effectsContainer, lvl);
  shield->findNeighbours = neighbours > 1;
  shield->explDamagePercent = explosion;
  if (hero) {
    shield->addPushOnHit = hero->ring_pushAttackPercentMod * 0.1f;
    shield->missChance = hero->debuff_missAttackChance;
  }
  if (addToCluster) wakePlacesOnItsWay(*shield);
}

// Unlike other skills, a percentage only raises one type of damage here.
void SE_ShootShieldThrow::change(const Injector& injector, const Ref<Character>& hero, int lvl,
                                 DamageStruct& damage, c::DamageTypes mainType) {
  // An injector without a damage type of its own falls back to the skill's main type.
  const bool usesMain = injector.UseMainDmgType() || injector.DamageType() == c::DamageTypes::_none;
  switch (injector.injectType) {
    case Injector::InjectTypes::AddDamagePercent:
      // The factor starts from 0.95, so a result of 30 multiplies that type by 1.25 and a result
      // of 5 leaves it as it was.
      damage.Multiply(usesMain ? mainType : injector.DamageType(),
                      0.95f + injector.GetResult(lvl) * 0.01f);
      break;
    case Injector::InjectTypes::AddDamageValue:
      // A flat value goes by the main type the damage has at this moment, which may differ from
      // the skill's, while the bonus from shield defence below uses the skill's.
      injections::changeDamage(injector, hero, lvl, damage, damage.GetMainDamageType());
      break;
    case Injector::InjectTypes::AddDamage_FromShieldDefence:
      injections::changeDamage(injector, hero, lvl, damage, mainType);
      break;
    default:
      break;
  }
}

// --- The trail of a slash ---

void SE_SlashTrail::Activate(Ref<Controller> source, int lvl,
                             const SkillLvl* effectsContainer) const {
  const Ref<SceneObject> trail = source->attackTrail;
  if (!trail || !source->_creature || !source->_creature->coll) return;
  float range = rangeMod;
  for (const Injector& injector : effectsContainer->damageInjectors)
    if (injector.injectType == Injector::InjectTypes::MultiplyRange) {
      // Only the first range injector counts, and its result is a percentage: 150 makes the range
      // 1.5 times as long.
      range *= injector.GetResult(lvl) * 0.01f;
      break;
    }
  range *= injections::reachFactor(source);

  // The trail stays at the source's position unless a damage zone works at this level. The first
  // such zone places it, so the picture lies where that zone strikes.
  Vec2 at = source->object().position();
  for (const SkillEffectContainer& entry : effectsContainer->effectsList) {
    const Ref<SE_DamageZone> zone = engine::as<SE_DamageZone>(entry.effect);
    if (!zone || !worksAtLevel(entry.lvlsInterval, lvl)) continue;
    // A zone that shifts with range moves out by half of it: a distanceMod of 1 and a range of 1.5
    // give 1.75.
    at = zone->GetPosition(source, distanceMod + (zone->offsetWithRange ? range * 0.5f : 0));
    break;
  }
  trail->position(at);
  trail->localAngle(-90);
  // The size follows the creature's reach: an attackRange of 2 with a range of 1.5 gives 2 * 1.5 *
  // 1.5 = 4.5. It is set outright, so repeated slashes don't add up.
  trail->localScale(source->_creature->attackRange * range * 1.5f);
}
