/*
 * Applies what areas do to the creatures, containers and projectiles that touch them. Skill zones
 * and auras act on trigger events, and query their circle again when their bearer changes sides or
 * they are switched off. Healing zones and puddles instead collect visitors in a list; the first
 * visitor makes wake() enter the zone in the GameManager's update list, FixedUpdateFunction() then
 * serves the visitors in each step, and disabled() takes the zone out again. The remaining
 * components push, add elements to arrows, let particles strike and uncover hidden rooms,
 * independently of each other.
 */
#include "game/dungeon/traps/zones.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/show.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"

COMPONENT(EffectZone, friendlyBuffs, debuffs, buffConditions, debuffConditions, removeOnExit,
          needBeVisible, showEffectsPopup, parentFaction, skillLvl, minLvl)
COMPONENT(DeBuffZone, effect, removeOnExit, needBeVisible, parentFaction, ignoreCreatures)
COMPONENT(RegenZone, speed, _maxDistanceSqrt)
COMPONENT(HealthRegen)
COMPONENT(ManaRegen)
COMPONENT(PoisonOnStay, classes, AttackDebuff, exceptFaction)
COMPONENT(PoisonTrigger, classes, AttackDebuff, defaultPoison, UsePoisoning, exceptFaction,
          _maxDistanceSqrt)
COMPONENT(PushOnTrigger, pushPower, containersDamage)
COMPONENT(OnTriggerArrowDamageType, damageType, onActivate_go, moveOnActivate_toArrowPosition,
          onActivate_sfx)
COMPONENT(RayParticleDamage, targets, damage)
COMPONENT(HiddenZoneTrigger, onlyMultiplayer, hideZoneSprites, _wasShowed)

using engine::Collider;
using engine::Ref;
using engine::Vec2;

namespace {

// Returns false if the creature was not in the list.
bool eraseOne(std::vector<Ref<Creature>>& list, const Ref<Creature>& creature) {
  // Erases a single entry, because a creature can be listed several times, for example once for
  // each effect it got from an EffectZone.
  const auto entry = std::ranges::find(list, creature);
  if (entry == list.end()) return false;
  list.erase(entry);
  return true;
}

// The result must be compared with squared limits: 2 cells apart gives 4. The conversion to Vec2
// leaves height out.
float squaredGap(const engine::Component& a, const engine::Component& b) {
  return Vec2(a.object().position() - b.object().position()).squaredLength();
}

// Asks the physics for what is inside right now, so it also works when no trigger event occurs.
// Without a circle collider it searches a radius of 2.
std::vector<Ref<Collider>> collidersIn(const engine::Component& zone) {
  const auto circle = zone.get<engine::CircleCollider>();
  return engine::physics::inCircle(zone.object().position(), circle ? circle->radius() : 2,
                                   engine::LayerMask::all());
}

// A creature without a controller counts as seen.
bool isHiddenFrom(const engine::Component& zone, const Creature& creature) {
  return creature.ctrl && creature.ctrl->ObstacleToTarget(zone.object().position());
}

template <class Effect>
void makeLasting(Ref<Effect>& effect, float seconds) {
  // The clone replaces the zone's reference before anything is written, so the shared asset keeps
  // its own times. The instance mark tells give() to clone again for each creature.
  effect = engine::clone(effect);
  effect->instance(true);
  effect->time(seconds);
  effect->timeReal(seconds);
}

// Each creature needs its own copy, because its time runs down, and perks can weaken it.
void give(Creature& creature, const Ref<IEffect>& effect, bool pop, bool fromNet = false) {
  creature.AddEffect(effect->instance() ? engine::clone(effect) : effect,
                     {.pop = pop, .fromNet = fromNet});
}

template <class Zone>
void poison(const Zone& zone, const Ref<Creature>& creature) {
  // The excepted faction is tested first, so it spares heroes too. After that heroes are always
  // poisoned, but other creatures only if they are mobs of a listed class.
  if (!zone.AttackDebuff || creature->faction == zone.exceptFaction) return;
  const auto mob = engine::as<Mob>(creature);
  if (traps::isHero(*creature) || (mob && std::ranges::count(zone.classes, mob->mobClass) > 0))
    creature->AddPoison(zone.AttackDebuff, 1);
}

}  // namespace

// --- Zones of skills ---

void EffectZone::Init(Ref<Controller> source, c::Factions faction, int lvl, int firstLvl) {
  for (Ref<Buff>& buff : friendlyBuffs) {
    // An effect that is already an instance is not cloned again, so a repeated Init only renews
    // its source.
    if (!buff->instance()) {
      makeLasting(buff, 9999);
      buff->Passive = true;
    }
    buff->source(source);
  }
  for (Ref<Debuff>& debuff : debuffs) {
    if (!debuff->instance()) makeLasting(debuff, 999);
    debuff->source(source);
  }
  parentFaction = faction;
  skillLvl = lvl;
  minLvl = firstLvl;
}

void EffectZone::created() { bearer_ = object().getInParents<Creature>(); }

void EffectZone::physicsStep() {
  // The order matters, because effectsFor() chooses by parentFaction. If a monster's aura passes
  // to the heroes' side, heroes must lose its debuffs while it still counts as hostile; only after
  // the change do they enter again and get its buffs.
  if (!bearer_ || bearer_->faction == parentFaction) return;
  const auto inside = collidersIn(*this);
  for (const auto& other : inside)
    if (other) triggerLeft(*other);
  parentFaction = bearer_->faction;
  for (const auto& other : inside)
    if (other) triggerEntered(*other);
}

// Creatures of the zone's faction can only get buffs, and all others only debuffs. An effect
// without an entry in its dictionary needs no condition.
std::vector<Ref<IEffect>> EffectZone::effectsFor(const Creature& creature) const {
  const auto holds = [&](const ConditionClass* condition) {
    return !condition || (condition->CheckLvl(skillLvl) &&
                          condition->Check(&creature.object(), skillLvl, minLvl));
  };
  std::vector<Ref<IEffect>> effects;
  if (creature.faction == parentFaction) {
    for (const Ref<Buff>& buff : friendlyBuffs)
      if (holds(buffConditions.find(buff->buffType))) effects.push_back(buff);
  } else {
    for (const Ref<Debuff>& debuff : debuffs)
      if (holds(debuffConditions.find(debuff->debuffType))) effects.push_back(debuff);
  }
  return effects;
}

void EffectZone::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (!creature || !creature->ctrl || (needBeVisible && isHiddenFrom(*this, *creature))) return;
  for (const Ref<IEffect>& effect : effectsFor(*creature)) {
    // An effect that the creature already has is neither given nor listed. The reference is tested
    // in each round, in case the creature vanishes while it receives an earlier effect.
    if (!creature || creature->BuffsContains(effect, true)) continue;
    give(*creature, effect, showEffectsPopup);
    creaturesWasGetEffect.push_back(creature);
  }
}

void EffectZone::triggerLeft(Collider& other) {
  const auto creature = other.get<Creature>();
  if (!removeOnExit || !creature) return;
  // Each removal uses up one entry of the list, so a creature never loses more effects than this
  // zone has given it. The entry is looked up last, so an effect that has already run out uses up
  // none.
  for (const Ref<IEffect>& effect : effectsFor(*creature))
    if (creature->BuffsContains(effect, true) && eraseOne(creaturesWasGetEffect, creature)) {
      // The end is announced while the creature still has the effect.
      effect_ends::tell(*creature, effect);
      creature->RemoveEffect(effect);
    }
}

// Goes through triggerLeft, so without removeOnExit the effects stay even when the zone is
// switched off.
void EffectZone::disabled() {
  for (const auto& other : collidersIn(*this))
    if (other) triggerLeft(*other);
}

// The effect must be set before this call, since its contents are copied.
void DeBuffZone::Init() {
  const auto own = engine::makeAsset<Debuff>();
  own->CopyEffect(*effect);
  effect = own;
}

void DeBuffZone::created() {
  bearer_ = object().getInParents<Creature>();
  if (!bearer_) return;
  side_ = bearer_->faction;
  // The effect goes to creatures outside parentFaction. If the bearer is outside it too, its
  // friends are the ones who get it: a monster bearing an aura with parentFaction Human helps
  // monsters.
  helpsFriends_ = side_ != parentFaction;
}

void DeBuffZone::physicsStep() {
  // release() must run before side_ changes, because isFor() still has to recognise those who got
  // the effect under the old side. New receivers need no step here, as triggerStayed reaches them.
  if (!bearer_ || bearer_->faction == side_) return;
  for (const auto& other : collidersIn(*this))
    if (other) release(*other);
  side_ = bearer_->faction;
}

bool DeBuffZone::isFor(const Creature& creature) const {
  // A zone on the ground goes by parentFaction alone. A hurting aura goes by the bearer's present
  // side: once its monster joins the Human faction, it spares humans and affects monsters.
  if (!bearer_) return creature.faction != parentFaction;
  if (!helpsFriends_) return creature.faction != side_;
  // An aura that helps monsters has no effect while its bearer follows a hero.
  return side_ != parentFaction && creature.faction != parentFaction;
}

void DeBuffZone::triggerEntered(Collider& other) {
  if (other.get<Controller>()) triggerStayed(other);
}

void DeBuffZone::triggerStayed(Collider& other) {
  // This runs again and again while a creature stays, so the test for an existing effect prevents
  // repeats. It also means that the effect is renewed after it has run out, and that a creature
  // hidden by a wall gets it once it comes into view.
  const auto creature = other.get<Creature>();
  if (!effect || !creature || !isFor(*creature) || creature->BuffsContains(effect, true) ||
      (needBeVisible && isHiddenFrom(*this, *creature)))
    return;
  for (const Ref<Creature>& ignored : ignoreCreatures)
    if (ignored && ignored->creatureID == creature->creatureID) return;
  const bool isOwn = effect->instance();  // each game has created its own
  // A zone's own copy is given in every game, even to remote creatures. A shared asset is given
  // only where the creature is not remote.
  if (isOwn || !harm::isRemote(*creature)) give(*creature, effect, true, isOwn);
}

void DeBuffZone::triggerLeft(Collider& other) {
  if (removeOnExit) release(other);
}

// Calls release() directly, so unlike leaving, switching off removes the effect even without
// removeOnExit.
void DeBuffZone::disabled() {
  for (const auto& other : collidersIn(*this))
    if (other) release(*other);
}

void DeBuffZone::release(const Collider& other) {
  const auto creature = other.get<Creature>();
  if (effect && creature && isFor(*creature) && creature->BuffsContains(effect, true))
    creature->RemoveEffect(effect);
}

// --- Zones that heal and poison ---

void VisitedZone::wake() {
  // The flag keeps the zone from being listed twice. Without a GameManager it stays false, so a
  // later visitor tries again.
  if (_wasRegistered || !GameManager::Instance) return;
  GameManager::Instance->FixedUpdateList().push_back(Ref<IFixedUpdate>(this));
  _wasRegistered = true;
}

void VisitedZone::disabled() {
  // The flag is reset even if the GameManager is gone, so that a zone switched on again can
  // register anew.
  if (!std::exchange(_wasRegistered, false) || !GameManager::Instance) return;
  std::erase_if(GameManager::Instance->FixedUpdateList(),
                [&](const Ref<IFixedUpdate>& listed) { return !listed || listed.get() == this; });
}

void RegenZone::triggerEntered(Collider& other) {
  const auto hero = other.get<Creature>();
  if (!hero || other.object().tag != "Player") return;
  playerTargets.push_back(hero);
  wake();
}

void RegenZone::triggerLeft(Collider& other) {
  if (const auto hero = other.get<Creature>()) eraseOne(playerTargets, hero);
}

void RegenZone::FixedUpdateFunction() {
  // Also drops heroes who got away without a leave event. With the default limit of 10, that
  // happens from about 3.16 cells on.
  std::erase_if(playerTargets, [&](const Ref<Creature>& hero) {
    return !hero || !hero->object().isActive() || squaredGap(*this, *hero) >= _maxDistanceSqrt;
  });
  // Runs over a copy, so that changes to the list during give() cannot break the loop. Dead heroes
  // get nothing but stay listed, so one who is revived in the zone is served again. At a speed of
  // 5 and a step of 0.02 seconds, each step gives 0.1.
  for (const Ref<Creature>& hero : std::vector(playerTargets))
    if (hero->alive && hero->NetConfirm())  // friends are healed in their own games
      give(*hero, engine::time::step() * speed);
}

void RegenZone::disabled() {
  // The override hides the base version, which has to be called to take the zone off the update
  // list.
  VisitedZone::disabled();
  playerTargets.clear();
}

void HealthRegen::give(Creature& hero, float amount) {
  // Each point of bonfireRegEffects adds 1 %, so 50 turns 2 into 3. Negative values count as 0 and
  // never reduce the healing.
  hero.AddHP(amount * (1 + float(std::max(hero.bonfireRegEffects, 0)) * 0.01f), false);
}

void ManaRegen::give(Creature& hero, float amount) { hero.ST_cur(hero.ST_cur() + amount); }

void PoisonOnStay::triggerStayed(Collider& other) {
  if (const auto creature = other.get<Creature>()) poison(*this, creature);
}

void PoisonTrigger::Init(bool defaultTargets) {
  // The old classes go even without default targets, so other classes must be added with AddClass
  // after this call.
  classes.clear();
  if (defaultTargets)
    for (const auto kind : {MobClassess::animal, MobClassess::humanoid, MobClassess::mutant})
      AddClass(kind);
  if (!defaultPoison) return;
  if (const auto sprite = get<engine::Sprite>()) {
    engine::Random& random = engine::cosmeticRandom();
    // The same low value serves as red and blue. It is at most 0.2 while green is at least 0.5, so
    // green always prevails.
    const float tint = random.range(0.f, 0.2f);
    sprite->colour = {tint, random.range(0.5f, 1.f), tint, random.range(0.75f, 1.f)};
  }
  if (const auto circle = get<engine::CircleCollider>()) circle->setEnabled(true);
}

void PoisonTrigger::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (!creature) return;
  // Every creature is listed, whatever its kind; poison() sorts out later who is affected.
  targets.push_back(creature);
  wake();
}

void PoisonTrigger::triggerLeft(Collider& other) {
  if (const auto creature = other.get<Creature>()) eraseOne(targets, creature);
}

void PoisonTrigger::FixedUpdateFunction() {
  if (!UsePoisoning) return;
  std::erase_if(targets, [&](const Ref<Creature>& target) {
    if (!target) return true;
    // With a limit, only distance counts, and a creature exactly at it is dropped: 2 cells away
    // gives 4, which meets the default of 4. Without a limit, creatures are dropped when they
    // become inactive.
    return _maxDistanceSqrt <= 0 ? !target->object().isActive()
                                 : squaredGap(*this, *target) >= _maxDistanceSqrt;
  });
  for (const Ref<Creature>& target : std::vector(targets))
    if (target) poison(*this, target);
}

void PoisonTrigger::disabled() {
  VisitedZone::disabled();
  targets.clear();
}

// --- Others ---

void PushOnTrigger::created() { parentController = object().getInParents<Controller>(); }

void PushOnTrigger::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  // The owner itself is never pushed. The push starts from the owner's position, not the zone's,
  // so a zone held out in front still drives creatures away from its owner.
  if (creature && creature->ctrl && creature->ctrl != parentController) {
    const engine::SceneObject& from = parentController ? parentController->object() : object();
    creature->ctrl->PushMeFromPoint(from.position(), pushPower);
  } else if (const auto container = other.get<Container>(); container && containersDamage > 0) {
    container->SetDamage(containersDamage, true, false, {});
  }
}

void OnTriggerArrowDamageType::Activate(ArrowController& arrow) {
  arrow.AddDamageElemental(damageType, true);
  if (onActivate_go) {
    Vec2 at = arrow.object().position();
    // The object is moved before it is switched on, so it first appears just ahead of the arrow,
    // 0.1 along its flight.
    if (moveOnActivate_toArrowPosition)
      onActivate_go->position(at + arrow.object().forward() * 0.1f);
    onActivate_go->setActive(true);
  }
  show::sound(object().position(), onActivate_sfx);
}

void RayParticleDamage::physicsStep() {
  const auto ray = get<engine::Particles>();
  if (!ray) return;
  // A particle that strikes something is erased at once, so it cannot strike again in the next
  // step. Positions are converted to world coordinates unless the particles already use them.
  std::erase_if(ray->alive(), [&](const engine::Particles::Particle& particle) {
    return tryStrike(ray->inWorld ? particle.position : object().pointToWorld(particle.position));
  });
}

bool RayParticleDamage::tryStrike(Vec2 point) {
  // If several heroes stand in one place, each game hits its own.
  const auto all =
      engine::physics::allAtPoint(point, engine::LayerMask::all(), engine::physics::Triggers::Skip);
  const auto own = std::ranges::find_if(
      all, [](const Ref<Collider>& one) { return engine::net::decides(one->object()); });
  // If this game decides for none of the colliders, the first one is taken, so that the particle
  // can still end there.
  const Ref<Collider> other = own != all.end() ? *own : all.empty() ? nullptr : all.front();
  // A particle within an object that this one hangs below flies on, which spares the creature that
  // emits the ray.
  if (!other || object().isBelow(other->object())) return false;
  const auto creature = other->get<Creature>();
  const auto container = other->get<Container>();
  if (creature) traps::hit(*creature, damage, this);
  if (container) traps::hit(*container, damage);
  // The particle is also used up by a container that traps cannot break. Anything that is neither
  // creature nor container, such as a plain wall collider, does not stop it here.
  return creature || container;
}

void HiddenZoneTrigger::started() { putOutLamps(); }

// Switches off the lamps in the zone, whose flames would be visible through the darkness.
void HiddenZoneTrigger::putOutLamps() {
  const auto floor = Generation::Instance;
  // The collider of the first sprite stands for the whole dark area; without it no lamp is
  // touched.
  const auto dark =
      hideZoneSprites.empty() ? Ref<Collider>() : hideZoneSprites.front()->get<Collider>();
  if (!dark || isInEditor()) return;
  const auto putOut = [this](engine::SceneObject& lamp) {
    lamp.setActive(false);
    lamps_.emplace_back(&lamp);
  };
  if (floor)
    for (engine::SceneObject* lamp : floor->object().children()) {
      // Lamps that are already off are not recorded, so disabled() will not switch them on by
      // mistake.
      if (!lamp->isActive() || !dark->contains(lamp->position())) continue;
      if (lamp->getInChildren<engine::Light>()) putOut(*lamp);
    }
  // Saved things must stay active, or saves would miss them. So only their light is switched off.
  for (const auto& light : engine::findAll<engine::Light>())
    if (dark->contains(light->object().position()) && !light->get<SavingObject>() &&
        light->object().getInParents<SavingObject>())
      putOut(light->object());
}

void HiddenZoneTrigger::disabled() {
  // The list is emptied as it is read, so each lamp is switched on once. Entering the room does
  // not do this itself; it happens when this component is switched off.
  for (const auto& lamp : std::exchange(lamps_, {}))
    if (lamp) lamp->setActive(true);
}

void HiddenZoneTrigger::triggerEntered(Collider& other) {
  if (_wasShowed || other.object().tag != "Player" || (onlyMultiplayer && !GameManager::isOnline()))
    return;
  if (const auto saving = get<SavingObject>()) saving->active = false;
  // Set before the room is shown, so that further heroes who enter do not uncover it again.
  _wasShowed = true;
  const auto floor = GenerationManager::Instance;
  if (floor && floor->GEN) floor->GEN->ShowSecretRoom(hideZoneSprites, false);
}
