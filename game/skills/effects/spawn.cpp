/*
 * Puts objects, zones and summoned creatures into the scene when a skill is used. The effects
 * themselves are const, so what an effect has placed for a caster is reached through
 * placedBy(*this, source); its result is a reference that the code both reads and assigns, and it
 * links one use with the next, with OnExit and with OnLongPress. Lifetimes, ranges, levels and
 * limits come from the injectors of the skill block passed in. Creatures follow a stricter order:
 * limit and level are worked out first, then the creature is prepared and initialised, and only
 * then bound to its caster.
 */
#include "game/skills/effects/spawn.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/summons.h"
#include "game/combat/effects/effect_ends.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/traps/zones.h"
#include "game/foundation/followers.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/monsters/saveable.h"
#include "game/net/custom_network.h"
#include "game/skills/caster.h"
#include "game/skills/effects/damage_zone.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/traces.h"
#include "game/skills/level.h"
#include "game/skills/levels.h"

ASSET(SE_SpawnObject, spawnPrefab, customLvlPrefabs, setAsChild, disableType, disableOnExit,
      autoDestroyTimer, useAttackOffset, attackOffsetMultiplier, multiplyAttackRange,
      attackRangeMultiplier, particleSize, particleTime, particleLifetimeMod, useLocalRotation,
      additionalAngle, offset, useLocalOffset)

ASSET(SE_SpawnObjectFromInjector, useEffectsDictionary)

ASSET(SE_SpawnSpecialZone, zoneType, mpSealDebuff, prefab_spawnOnDestroy)

ASSET(SE_SpawnCreature, colorPurple)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Injector = SkillDamageInjectContainer;
using Inject = Injector::InjectTypes;
using Summon = Injector::InjectSummonTypes;

namespace {

// Returns the first match in list order, so later matches have no effect, or null if there is
// none. The pointer leads into the block's own list and is valid only as long as that list is
// unchanged.
const Injector* firstInjector(const SkillLvl& block, auto fits) {
  const auto found = std::ranges::find_if(block.damageInjectors, fits);
  return found == block.damageInjectors.end() ? nullptr : &*found;
}

// Includes the level check, so callers need not repeat it.
bool isForSummons(const Injector& injector, int lvl) {
  return injector.mainType == Injector::InjectGlobalType::Summon && injector.CheckLvl(lvl);
}

// Restarts each particle system only once, with its current size.
void restartParticles(SceneObject& object) {
  const auto systems = object.getAllInChildren<engine::Particles>();
  for (const auto& particles : systems) {
    particles->stop();
    particles->clear();
  }
  // A second pass, so that every system is stopped and empty before the first one starts. A system
  // that is already playing by the time its turn comes is left alone.
  for (const auto& particles : systems)
    if (!particles->isPlaying()) particles->play();
}

// Half a unit in front of the caster: from (2, 3) with a forward of (1, 0) this gives (2.5, 3).
Vec2 pointAhead(const Controller& source) {
  return Vec2(source.object().position()) + source.object().forward() * 0.5f;
}

}  // namespace

// --- One object ---

void SE_SpawnObject::OnExit(Ref<Controller> source, int lvl,
                            const SkillLvl* effectsContainer) const {
  SkillEffect::OnExit(source, lvl, effectsContainer);
  // Nothing may have been placed yet, hence the test. The default timer of -1 is clamped to 0 and
  // ends the object without a wait, while a positive one lets it outlast the skill. Any
  // disableType but Destroy hides the object here, even `_none`.
  if (const Ref<SceneObject> object = placedBy(*this, source); object && disableOnExit)
    DisableSpawnedObject(object, source, autoDestroyTimer);
}

void SE_SpawnObject::Activate(DamageStruct, Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  Activate(source, lvl, effectsContainer);
}

void SE_SpawnObject::Activate(Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  // Required even when customLvlPrefabs has an entry for the level, because placeObject falls back
  // to it for the other levels.
  if (!spawnPrefab)
    return engine::log::error("<color=red>Spawned prefab is NULL!</color> - " + name);
  const SkillLvl& block = *effectsContainer;
  float range = 1;
  if (multiplyAttackRange) {
    // The injector's result is a percentage: 150 with an attackRangeMultiplier of 1 gives a range
    // of 1.5. Without such an injector the range stays 1 until the caster's reach is applied.
    if (const Injector* wider = firstInjector(
            block, [](const Injector& one) { return one.injectType == Inject::MultiplyRange; }))
      range = wider->GetResult(lvl) * 0.01f * attackRangeMultiplier;
    range *= injections::reachFactor(source);
  }

  const Ref<SceneObject> object = placeObject(source, lvl, placeFor(source, lvl, block, range));
  if (!object) return;
  // Must come before the restart, so that the particles emitted from then on have the new size and
  // lifetime.
  if (multiplyAttackRange) resize(*object, range);
  restartParticles(*object);

  const Injector* lifetime = firstInjector(
      block, [](const Injector& one) { return one.injectSummon == Summon::Lifetime; });
  // An injector's lifetime replaces the effect's own timer, even a longer one: 3 from the injector
  // beats a timer of 8.
  const float seconds = lifetime ? lifetime->GetResult(lvl) : autoDestroyTimer;
  // A timed end needs a positive time and a disableType. With disableOnExit the end is left to
  // OnExit, so the two do not compete.
  if (seconds > 0 && !disableOnExit && disableType != DisableTypes::_none)
    DisableSpawnedObject(object, source, seconds);
}

// Works out the place without moving anything. `range` is 1 unless multiplyAttackRange is set.
Vec2 SE_SpawnObject::placeFor(Ref<Controller> source, int lvl, const SkillLvl& block,
                              float range) const {
  const SceneObject& caster = source->object();
  const Vec2 here = caster.position();
  if (!useAttackOffset) {
    // `left` is the forward direction turned by a quarter. Facing (0, 1) with a local offset of
    // (2, 1), the object lands at (-1, 2) from the caster; without useLocalOffset it lands at (2,
    // 1) whichever way the caster faces.
    const Vec2 ahead = caster.forward(), left{-ahead.y, ahead.x};
    return here + (useLocalOffset ? ahead * offset.x + left * offset.y : offset);
  }
  // The first damage zone in the list that works at this level sets the point, so that the object
  // appears where the skill strikes. If there is none, the caster's own position is used.
  for (const SkillEffectContainer& entry : block.effectsList)
    if (const auto zone = engine::as<SE_DamageZone>(entry.effect);
        zone && worksAtLevel(entry.lvlsInterval, lvl)) {
      // With a range of 1.2 and both multipliers at 1, `further` is 0.6 and the distance 2.1;
      // without offsetWithRange it is 1.5.
      const float further = zone->offsetWithRange ? range * attackRangeMultiplier * 0.5f : 0;
      return zone->GetPosition(source, (further + 1.5f) * attackOffsetMultiplier);
    }
  return here;
}

// Reuses the object of the last use, or creates one.
Ref<SceneObject> SE_SpawnObject::placeObject(Ref<Controller> source, int lvl, Vec2 at) const {
  // Held by reference, so that the assignment further down also records the new object for the
  // next use.
  Ref<SceneObject>& object = placedBy(*this, source);
  // Drops the removal still pending from the last use, which would otherwise take the reused
  // object away too early. The key has to match the one in DisableSpawnedObject.
  source->cancel("remove " + name);
  if (object) {
    // Reuse renews only the position and the active state. The angle and the template chosen at
    // creation stay.
    object->position(at);
    object->setActive(true);
    return object;
  }
  // The first entry that holds the level wins, so order matters where intervals overlap.
  const auto custom = std::ranges::find_if(customLvlPrefabs, [lvl](const CustomLvlPrefab& entry) {
    return holdsLevel(entry.lvlsInterval, lvl);
  });
  const Ref<SceneObject> model = custom == customLvlPrefabs.end() ? spawnPrefab : custom->prefab;
  // Starts from the caster's angle or from the template's own. A caster at 90 degrees with an
  // additional z of 45 gives 135.
  const float angle = (useLocalRotation ? source->object() : *model).angle() + additionalAngle.z;
  object = engine::spawn(model, engine::Place{at, angle});
  if (object && setAsChild) {
    object->setParent(&source->object(), SceneObject::Keep::LocalPlace);
    // Set again because the change of parent keeps the local place, which would turn the scene
    // position into an offset from the caster.
    object->position(at);
  }
  return object;
}

void SE_SpawnObject::resize(SceneObject& object, float range) const {
  const Ref<engine::Particles> particles = object.get<engine::Particles>();
  // Both ends of the lifetime get the same value: a range of 1.5 with a particleLifetimeMod of 2
  // gives 3.
  if (particles && particleTime) particles->lifetime = Vec2{range, range} * particleLifetimeMod;
  // With particleSize the object's scale is untouched, and only the system on the object itself is
  // sized, not those of its children.
  if (!particleSize)
    object.localScale(range);
  else if (particles)
    particles->size = {range, range};
}

// Removes the object after a delay, unless the skill is used again before.
void SE_SpawnObject::DisableSpawnedObject(Ref<SceneObject> object, Ref<Controller> source,
                                          float seconds) const {
  const bool forGood = disableType == DisableTypes::Destroy;
  // Here the engine does the destroying, with no entry under the caster's key, so a later cancel
  // in placeObject does not reach it.
  if (forGood && (seconds <= 0 || !source)) return engine::destroy(object, std::max(seconds, 0.f));
  // Hiding is scheduled on the caster; without an active one the object stays as it is.
  if (!forGood && (!source || !source->object().isActiveInHierarchy())) return;
  // Runs under the key that placeObject cancels. The object is captured by value and tested again,
  // as it may be gone when the time is up.
  source->later("remove " + name, std::max(seconds, 0.f), [object, forGood] {
    if (object) forGood ? engine::destroy(object) : object->setActive(false);
  });
}

// --- Objects of injectors ---

void SE_SpawnObjectFromInjector::Activate(DamageStruct, Ref<Controller> source, int lvl,
                                          const SkillLvl* effectsContainer) const {
  Activate(source, lvl, effectsContainer);
}

void SE_SpawnObjectFromInjector::Activate(Ref<Controller> source, int,
                                          const SkillLvl* effectsContainer) const {
  Ref<SceneObject>& kept = placedBy(*this, source);
  if (kept) {
    // Switched off during the move and on again after it, so that the object is enabled afresh at
    // the new place. The injectors are not read again in this case.
    kept->setActive(false);
    kept->position(source->object().position());
    kept->setActive(true);
    return;
  }
  const DamageStruct none;
  for (const Injector& injector : effectsContainer->damageInjectors) {
    if (injector.injectType != Inject::SpawnObject) continue;
    const auto made = injector.spawnObjData.SpawnObjects(source, &source->object(), &none,
                                                         SpawnedObjectData::Peers::MakeTheirOwn);
    // Only the first object made is remembered and moved by later uses; others from the same use
    // stay where they were placed. Without useEffectsDictionary nothing is remembered, and each
    // use creates new objects.
    if (useEffectsDictionary && !kept && !made.empty()) kept = made.front();
  }
}

// --- Zones ---

namespace {

// Turns the injectors of this level into the zone's lists of debuffs for targets and buffs for
// friends.
void fill(EffectZone& zone, const Ref<Controller>& source, int lvl, const SkillLvl& block) {
  for (const Injector& injector : block.damageInjectors) {
    if (injector.mainType != Injector::InjectGlobalType::Standart || !injector.CheckLvl(lvl))
      continue;
    const auto& conditions = injector.conditions;
    if (injector.injectType == Inject::AddTargetDebuff && !injector.addDebuffsToTarget.empty()) {
      const Ref<Debuff> debuff = injector.GetDebuff(injector.addDebuffsToTarget.front(), lvl);
      zone.debuffs.push_back(debuff);
      // Conditions are stored by type, and only the first of each injector counts. A second debuff
      // of the same type with a condition replaces the earlier condition.
      if (!conditions.empty()) zone.debuffConditions[debuff->debuffType] = conditions.front();
    } else if (const Ref<Buff> buff = injector.addBuffSelf;
               buff && injector.injectType == Inject::AddBuffSelf) {
      zone.friendlyBuffs.push_back(buff);
      if (!conditions.empty()) zone.buffConditions[buff->buffType] = conditions.front();
    }
  }
  // Comes last, when the lists are complete.
  zone.Init(source, source->_creature->faction, lvl, 0);
}

void fill(Spawner& spawner, const Ref<Controller>& source, int lvl, const SkillLvl& block) {
  // Clears what the template brought along, so that creatures and level come from the injectors
  // alone.
  spawner.mobs.clear();
  spawner.targetLvl = 0;
  for (const Injector& injector : block.damageInjectors) {
    if (!isForSummons(injector, lvl)) continue;
    if (injector.injectSummon == Summon::SummonCreature)
      spawner.mobs.push_back(injector.spawnObjData.spawnedPrefab);
    // Adds up over all summon injectors of this level, not only those that name a creature.
    spawner.targetLvl += injections::addedLevels(injector, lvl);
  }
  if (const Ref<Character> hero = heroOf(source)) hero->tempSpawner = &spawner;
}

}  // namespace

void SE_SpawnSpecialZone::Activate(DamageStruct, Ref<Controller> source, int lvl,
                                   const SkillLvl* effectsContainer) const {
  Activate(source, lvl, effectsContainer);
}

void SE_SpawnSpecialZone::Activate(Ref<Controller> source, int lvl,
                                   const SkillLvl* effectsContainer) const {
  const SkillLvl& block = *effectsContainer;
  Ref<SceneObject>& zone = placedBy(*this, source);
  // A caster has one zone per effect. The old one goes before the search for a maker, so it is
  // removed even if no injector fits this level.
  if (zone) engine::destroy(zone);
  const Injector* maker = firstInjector(block, [lvl](const Injector& one) {
    return one.injectType == Inject::SpawnObject && one.CheckLvl(lvl);
  });
  if (!maker) return;
  Vec2 at = pointAhead(*source);
  // If something blocks the way to the point ahead, the zone is placed at the caster's feet, not
  // inside or behind the obstacle.
  if (source->ObstacleToTarget(at, true, true)) at = source->object().position();
  zone = CustomNetwork::Instantiate(maker->spawnObjData.spawnedPrefab, at);
  // zoneType has to agree with the template: AddEffects needs an EffectZone on it, the other type
  // a Spawner, as the component is used without a test.
  if (zoneType == ZoneTypes::AddEffects)
    fill(*zone->get<EffectZone>(), source, lvl, block);
  else
    fill(*zone->get<Spawner>(), source, lvl, block);

  // Stays 0 without a Lifetime injector. The zone then gets no time limit here and the caster no
  // seal.
  float seconds = 0;
  for (const Injector& injector : block.damageInjectors)
    if (isForSummons(injector, lvl) && injector.injectSummon == Summon::Lifetime) {
      seconds = injector.GetResultTime(lvl);
      engine::destroy(zone, seconds);
    }
  if (seconds <= 0 || !mpSealDebuff) return;
  // The seal is cloned so that setting its time leaves the shared asset unchanged. It gets the
  // zone's seconds, so that both run out together.
  const Ref<Debuff> seal = engine::clone(mpSealDebuff);
  seal->_time = seal->_timeReal = seconds;
  source->_creature->AddEffect(seal, {.pop = false});
}

void SE_SpawnSpecialZone::OnLongPress(Ref<Controller> source, int) const {
  // Stays at zero if no zone is found, which is tested further down.
  Vec2 point;
  if (const Ref<SceneObject> zone = placedBy(*this, source)) {
    point = zone->position();
    traces::show(prefab_spawnOnDestroy, point, 2);
    engine::destroy(zone);
  }
  Creature& caster = *source->_creature;
  // The zone is already removed at this point; only the rest depends on the caster still having
  // the seal.
  if (!mpSealDebuff || !caster.BuffsContains(mpSealDebuff, true)) return;
  if (point != Vec2{}) caster.VampireST(12, point);
  // Told while the seal is still on the caster, then removed.
  effect_ends::tell(caster, mpSealDebuff);
  caster.RemoveEffect(mpSealDebuff);
}

// --- Creatures ---

namespace {

// What one pass over the injectors yields: which creature, how many are allowed, and at which
// level.
struct Summoning {
  Ref<SceneObject> model;
  int limit = 0;
  int lvl = 0;
};

Summoning summoningOf(const Controller& source, int lvl, const SkillLvl& block) {
  Summoning call;
  for (const Injector& injector : block.damageInjectors) {
    if (!isForSummons(injector, lvl)) continue;
    const Summon kind = injector.injectSummon;
    const Ref<SceneObject>& model = injector.spawnObjData.spawnedPrefab;
    // The first creature is taken as it comes. A later one replaces it only if CheckSpawnedPet
    // returns false for it, so the last of those wins.
    if (kind == Summon::SummonCreature && (!call.model || !source.CheckSpawnedPet(model)))
      call.model = model;
    // Both kinds add to the limit, each cut to a whole number first: 1.9 and 2 make 3, not 4.
    if (kind == Summon::SummonCreature || kind == Summon::MaxSummons)
      call.limit += engine::toIntTowardZero(injector.GetResult(lvl));
    call.lvl += injections::addedLevels(injector, lvl);
  }
  if (const auto book = summons::shieldBuff(source); book && book->buffType == BuffTypes::MaxPets)
    ++call.limit;
  return call;
}

// A necromancer's gathered energy goes into the summoned creature. Returns the levels it gains.
int spendDarkEnergy(Character& hero, SceneObject& summon, int lvl, engine::Colour colour) {
  if (hero.charClass != CharacterClasses::NECROM || hero.specialClassPoins <= 0) return 0;
  // Read and reset in one step, so that the same energy cannot be spent on a second creature.
  const int points = std::exchange(hero.specialClassPoins, 0);
  const Vec2 here = hero.object().position();
  show::text(here, "+" + std::to_string(points), colour, 1.2f);
  if (const auto flight =
          show::pooled(&AssetsContainerManager::pool_fx_vampire_darkEnergy, hero, here, 0.6f)) {
    if (const auto particles = flight->get<engine::Particles>())
      particles->rate = std::clamp(5 * float(points), 10.f, 50.f);
    if (const auto follower = flight->get<ParticleToTarget>()) follower->Target = &summon;
  }
  // The result is a gain that the caller adds to the level. 50 points at level 10 give 15, so the
  // creature reaches 25; 30 points at level 4 would give 5, so the 30 points count instead.
  return std::max(points, engine::toIntTowardZero((1 + float(points) * 0.01f) * float(lvl)));
}

int boostedLevel(Character& hero, SceneObject& summon, int lvl, engine::Colour colour) {
  // A percentage, rounded to the nearest level: 20 turns level 10 into 12. It comes first, so the
  // dark energy builds on the raised level.
  if (hero.summonsLvlModifier > 0)
    lvl = engine::toIntNearest(float(lvl) * (1 + float(hero.summonsLvlModifier) * 0.01f));
  lvl += spendDarkEnergy(hero, summon, lvl, colour);
  if (hero.effectManager && hero.HasPassiveParam(PerkEffectTypes::perk_necr_summonHpMod)) {
    // The point has to be set before the trigger, so that the effect shows at the creature.
    hero.effectManager->SetHitPoint(summon.position());
    hero.effectManager->TriggerEffect(PassiveSkillTypes::Necr_SummonUpper);
  }
  return lvl;
}

void prepareSummon(Mob& summon, Controller& source, int lvl) {
  // A summoned creature yields no experience, price or loot.
  summon.XP_price = summon.mobPrice = summon.maxLoot = 0;
  summon.normalLvl = 1;
  if (const auto saving = summon.get<SavingObject>()) saving->active = false;
  summon.lvl = lvl;
  summon.isSummoned = true;
  summon.faction = source._creature->faction;
  if (const auto ai = summon.get<AIController>()) ai->followTarget = &source.object();

  const Ref<Buff> gift = summons::shieldBuff(source);
  // A buff of this type has to be on the creature before Init. The others wait until after it,
  // because their strength is a tenth of the maximum health: 250 gives 25. MaxPets is left out,
  // since summoningOf has already counted it in the limit.
  if (gift && gift->buffType == BuffTypes::Lvl_mod) summon.AddEffect(gift);
  summon.Init();
  if (gift && gift->buffType != BuffTypes::Lvl_mod && gift->buffType != BuffTypes::MaxPets)
    summon.AddEffect(gift, {.customValue = summon.HP_max() / 10});
}

}  // namespace

void SE_SpawnCreature::Invoke(DamageStruct, Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  source->UpdateSpawnedMobsList();  // dead ones do not count for the limit
  const Summoning call = summoningOf(*source, lvl, *effectsContainer);
  if (!call.model) return engine::log::error("The skill of " + name + " names no creature");
  source->CheckSpawnedWithSkillMobsCount(call.limit);

  const Ref<SceneObject> object =
      CustomNetwork::Instantiate(call.model, pointAhead(*source), source->object().angle());
  object->layer = engine::layers::number("Pets");
  const Ref<Character> hero = heroOf(source);
  Mob& summon = *object->get<Mob>();
  // The level is worked out before prepareSummon runs, so energy is spent and bonuses are added
  // before Init. A caster who is no hero passes on the injectors' level unchanged.
  prepareSummon(summon, *source,
                hero ? boostedLevel(*hero, *object, call.lvl, colorPurple) : call.lvl);
  // Makes room under the limit before the new creature is bound and enlisted.
  summons::dismissBeyond(*source, call.limit);
  summons::bind(*source, summon);
  if (const auto pet = summon.get<MobPet>())
    if (const int behaviour = FileBasedPrefs::GetInt(keys::summonBehTemp); behaviour > 0)
      pet->ChangeBegaviour(PetBehaviours(std::min(behaviour, int(PetBehaviours::Angry))), true);
  summons::enlist(*source, summon);
  if (hero) {
    hero->AddCompanionPassiveSkillBonuses(&summon);
    summons::recordSummoning(*hero, summons::Way::Skill);
  }
  summons::showArrival(summon, source->object().position());
}

void SE_SpawnCreature::OnLongPress(Ref<Controller> source, int) const {
  // Refreshed before the choice, so that no dead creature is picked, and again afterwards to bring
  // the list up to date.
  source->UpdateSpawnedMobsList();
  summons::dismiss(summons::weakest(*source, 999));
  source->UpdateSpawnedMobsList();
}
