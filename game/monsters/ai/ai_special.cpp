// AIController: special attacks.
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/lists.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/custom_network.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

void coolDown(AIController& ai, float least, float most) {
  ai.curUseSkillTime = nowSeconds() + ai.useSkillCD * engine::random().range(least, most);
}

void setActive(const Ref<SceneObject>& object, bool active) {
  if (object) object->setActive(active);
}

template <class T>
const T& pickFrom(const std::vector<T>& list) {
  return list.size() == 1 ? list[0]
                          : list[std::size_t(engine::random().range(0, int(list.size())))];
}

void scorch(Container& container, float damage) {
  if (container.canBeDestroyedByTrap) container.SetDamage(damage, true, false, {});
}

}  // namespace

// --- Breath and beam ---

namespace {

void holdChannel(AIController& ai, bool holds) {
  if (ai.anim_directionalMove && ai.EnsureAnim()) ai.anim->set("WizSpecial", holds);
}

DamageStruct breathDamage(const AIController& ai) {
  DamageStruct damage = ai._creature->Damage() * (float(ai.CA_damagePercent) / 100);
  if (ai.CA_damageType != c::DamageTypes::_none)
    damage.SpreadDamagePart(ai.CA_damageType, ai.CA_damageType_SpreadPercent);
  return damage;
}

void creepAfterTarget(AIController& ai) {
  ai.speed_rotate = 0.75f;
  ai.speed_mod = 0.25f;
  ai.staing = 0.22f;
  ai.nextAttack = nowSeconds() + ai._creature->attackCD;
  if (ai.EnsureAnim()) ai.anim->set("speed", 0.25f);
  ai.Rotate(ai._target->position() - ai.object().position());
}

std::vector<Ref<engine::Collider>> collidersInBreath(const AIController& ai) {
  const Vec2 here = ai.object().position(), front = ai.object().forward();
  if (ai.CA_range != 0)
    return engine::physics::inCircle(here + front * ai.CA_distance, ai.CA_range, ai.targets);
  std::vector<Ref<engine::Collider>> found;
  for (const auto& hit : engine::physics::rayAll(here, front, ai.CA_distance, ai.targets))
    found.push_back(hit.collider);
  return found;
}

void afflict(Creature& victim, const Ref<Debuff>& debuff) {
  if (!debuff || victim.BuffsContains(debuff)) return;
  if (debuff->debuffType == DebuffTypes::Pertification)
    victim.AddPetrification(debuff);
  else if (debuff->debuffType == DebuffTypes::Poison)
    victim.AddPoison(debuff);
  else
    victim.AddEffect(debuff);
}

void breatheOn(AIController& ai, const engine::Collider& thing, const DamageStruct& damage) {
  if (&thing.object() == &ai.object() || !brain::sees(ai, thing.object().position())) return;
  const bool hurts = ai.CA_damagePercent > 0;
  if (const auto container = thing.get<Container>(); container && hurts) scorch(*container, 1);
  const auto victim = thing.get<Creature>();
  if (!victim) return;
  if (victim->faction == c::Factions::Human && ai._creature->faction == c::Factions::Human) return;
  if (hurts) victim->SetDamage(damage, {.source = &ai});
  if (victim && !ai.CA_Debuffs.empty()) afflict(*victim, pickFrom(ai.CA_Debuffs));
}

void showLastPuff(const AIController& ai) {
  const SceneObject& mouth = ai.CA_effectGO ? *ai.CA_effectGO : ai.object();
  const auto puff = CustomNetwork::Instantiate(
      ai.CA_effectGO_End, Vec2(mouth.position()) + mouth.forward(), mouth.angle());
  if (puff) engine::destroy(puff, 5);
}

}  // namespace

void AIController::UseContinusAttack(float angle, float distance) {
  if (continusAttack) {
    stop(CA);
    EndContinusAttack();
  } else if (angle < 10 && distance < 2 * CA_distance) {
    CA = start(ContinusAttackCoroutine());
  }
}

engine::Routine AIController::ContinusAttackCoroutine() {
  continusAttack = true;
  coolDown(*this, 0.5f, 1.4f);
  holdChannel(*this, true);
  if (anim_directionalMove) co_await engine::seconds(0.5);
  setActive(CA_effectGO, true);
  const DamageStruct damage = breathDamage(*this);
  if (const auto beam = CA_effectGO ? CA_effectGO->get<BeamController>() : nullptr) {
    beam->SetDamage(float(damage), this);
    co_await engine::seconds(5);
    co_return EndContinusAttack();
  }
  for (bool isEnding = false; nowSeconds() < curUseSkillTime && _target;) {
    if (!continusAttack) co_return;
    creepAfterTarget(*this);
    const auto found = collidersInBreath(*this);
    for (auto thing = found.rbegin(); thing != found.rend(); ++thing)
      if (*thing) breatheOn(*this, **thing, damage);
    if (curUseSkillTime - nowSeconds() < 0.3f && !std::exchange(isEnding, true))
      showLastPuff(*this);
    co_await engine::seconds(CA_timeOffset);
  }
  EndContinusAttack();
}

void AIController::EndContinusAttack() {
  staing = speed_mod = 1;
  speed_rotate = rotateSpeedOld;
  continusAttack = false;
  setActive(CA_effectGO, false);
  coolDown(*this, 2.5f * 0.6f, 2.5f * 1.2f);
  holdChannel(*this, false);
}

// --- Fire all round ---

static void burn(AIController& ai, const engine::Collider& thing) {
  if (const auto container = thing.get<Container>()) return scorch(*container, 0.25f);
  const auto victim = thing.get<Creature>();
  if (!victim || victim == ai._creature) return;
  const auto mob = as<Mob>(victim);
  if ((victim->faction == ai._creature->faction && !ai.explorateAll) ||
      (mob && mob->mobClass == MobClassess::demon))
    return;
  victim->SetDamage(ai._creature->Damage() * 0.125f, {.notPlayerDamage = true, .source = &ai});
}

engine::Routine AIController::AreaFireCoroutine() {
  constexpr float step = 0.5f;  // seconds; each step also costs the monster this much health
  setActive(childParticleFire, true);
  fireEffect = true;
  for (float elapsed = 0; elapsed < useSkillCD; elapsed += step) {
    speed_mod = 0.1f;
    if (EnsureAnim()) UpdateAnimatorDirection();
    ResetVelocity();
    const auto found =
        engine::physics::inCircle(object().position(), explorateRange, engine::LayerMask::all());
    _creature->HP_cur(_creature->HP - step);
    if (_creature->HP <= 4) break;
    for (const Ref<engine::Collider>& thing : found)
      if (thing) burn(*this, *thing);
    co_await engine::seconds(step);
  }
  StopAreaFireCoroutine();
}

void AIController::StopAreaFireCoroutine() {
  fireEffect = false;
  speed_mod = 1;
  animSpeed = defaultAnimSpeed;
  setActive(childParticleFire, false);
}

// --- The charge ---

bool brain::facesWall(const AIController& ai, float cells) {
  const SceneObject& body = ai.object();
  return bool(engine::physics::ray(body.position(), body.forward(), cells * body.worldScale().x,
                                   ai.obstaclesLayer));
}

void brain::showCrash(const AIController& ai) {
  const Vec2 here = ai.object().position();
  show::sound(here, ai.RA_OnWallSFX);
  KeyBinding::Vibrate(0.6f, 0.12f, false, KeyBinding::everybody);
  show::shake(0.25f, 0.4f);
  if (const auto assets = AssetsContainerManager::Instance())
    show::effect(assets->particles_explosion_dust, here, 3);
}

namespace {

void beginCharge(AIController& ai) {
  if (ai._ai) ai._ai->canMove = ai._ai->canTurn = false;
  if (!std::exchange(ai.runAttack, true)) ai.rammed.clear();
}

void endCharge(AIController& ai) {
  ai.runAttack = ai.run = false;
  ai.speed_mod = 1;
  ai.animSpeed = ai.defaultAnimSpeed;
  coolDown(ai, 0.8f, 1.2f);
  ai.speed_rotate = ai.rotateSpeedOld;
  ai.Staing(1);
}

void crash(AIController& ai) {
  brain::showCrash(ai);
  ai._creature->AddEffect(ai.RA_stanOnWallRun);
  engine::log::info(ai.object().name + " ran into a wall", &ai);
}

bool isAhead(const AIController& ai, Vec2 point) {
  return brain::squaredDistanceTo(ai, point) < 0.01f * 0.01f || brain::angleTo(ai, point) <= 90;
}

}  // namespace

void AIController::RunAttack() {
  beginCharge(*this);
  if (EnsureAnim()) anim->trigger("WizHeal");
  coolDown(*this, 0.8f, 1.2f);
  // If a stun interrupts the wind-up before its event, nothing else would end the charge.
  later("RunAttackLost", 2, [this] { runAttack &= RA.running(); });
}

void AIController::RunAttackEvent() {
  if (!RA && !harm::isRemote(*_creature)) RA = start(RunAttackCoroutine());
}

engine::Routine AIController::RunAttackCoroutine() {
  beginCharge(*this);
  if (EnsureAnim()) anim->set("speed", 1.5f);
  run = true;
  rotateSpeedOld = std::exchange(speed_rotate, 0);
  RA_timer = nowSeconds() + 2 + RA_maxTime;
  // Creatures that it already touches do not cause a new contact.
  for (const Ref<engine::Collider>& beside :
       engine::physics::inCircle(object().position(), GetStuckBodyRadius() + 0.1f, targets,
                                 engine::physics::Triggers::Skip))
    if (beside && beside->get<Creature>()) contactBegan(*beside);
  Vec2 last;
  bool hitsWall = false;
  for (int stillSteps = 0;;) {
    if (!runAttack) co_return;
    hitsWall = brain::facesWall(*this);
    run = true;
    speed_mod = brain::chargeSpeedMod;
    animSpeed = 2.2f;
    stillSteps = brain::squaredDistanceTo(*this, last) < 1e-10f ? stillSteps + 1 : 0;
    if (hitsWall || nowSeconds() > RA_timer || stillSteps >= 25) break;
    speed_rotate = rotateSpeedOld;
    UpdateAnimator();
    last = object().position();
    co_await engine::nextPhysicsStep();
  }
  endCharge(*this);
  if (hitsWall) crash(*this);
}

void AIController::breakOffSpecialAttacks() {
  if (continusAttack) UseContinusAttack(0, 0);
  if (fireEffect) {
    stop(areaFire);
    StopAreaFireCoroutine();
  }
  if (runAttack) {
    stop(RA);
    endCharge(*this);
  }
}

void AIController::contactBegan(engine::Collider& other) {
  Controller::contactBegan(other);
  if (!runAttack) return;
  const auto victim = other.get<Creature>();
  if (victim && victim->faction != _creature->faction &&
      isAhead(*this, victim->object().position())) {
    if (contains(rammed, victim)) return;
    rammed.push_back(victim);
    show::shake(0.15f, 0.12f);
    const auto hero = as<Character>(victim);
    if (!hero || hero->NetConfirm())  // another player's hero vibrates in his own game
      KeyBinding::Vibrate(0.4f, 0.07f, false, hero ? hero->playerID() : KeyBinding::everybody);
    harm::hurt(*victim, RA_collisionDamage,
               {.critical = RA_collisionCrit, .notPlayerDamage = true});
    if (victim && harm::isRemote(*victim))  // in the victim's game, this collision has no effect
      harm::push(*victim, object().position(), 5);
    if (victim) victim->AddEffect(RA_stanOnWallRun);
  } else if (const auto container = other.get<Container>()) {
    show::shake(0.15f, 0.12f);
    KeyBinding::Vibrate(0.3f, 0.05f, false, KeyBinding::everybody);
    container->SetDamage(5, true, false, {});
  }
}

// --- Summoning ---

namespace {

bool hasFallen(const AIController& ai) {
  return !ai.object().isActiveInHierarchy() || !ai._creature || !ai._creature->alive;
}

void prepare(const AIController& master, Mob& summon) {
  const Creature& own = *master._creature;
  summon.mobPrice = summon.XP_price = summon.maxLoot = 0;
  summon.lvl = std::max(own.lvl / 2, 1);
  summon.isSummoned = summon.uncheckInGM = true;
  summon.Init();
  if (own.isShadow) {  // a shadow without a master changes sides and joins the run
    summon.SetAsShadow(&summon, false);
    if (const auto mind = summon.get<AIController>()) brain::leaveRun(*mind);
  }
  summon.faction = own.faction;
  summon.object().layer = master.object().layer;
  show::effect(own.bloodParticle, summon.object().position(), 1);
}

void summonAt(AIController& master, Vec2 point) {
  if (!master.spawnedGo) return;
  const auto made =
      CustomNetwork::Instantiate(master.spawnedGo->name, point, master.object().angle());
  if (!made) return;
  const auto mind = made->get<AIController>();
  if (mind) brain::leaveRun(*mind);  // updated by its master
  // Not saved, because it would be restored without its master, and give full rewards.
  if (const auto saving = made->get<SavingObject>()) saving->active = false;
  if (const auto mob = made->get<Mob>()) prepare(master, *mob);
  master.spawnList.push_back(made);
  if (!mind) return;
  brain::followMaster(*mind);
  mind->OverlapTargets(false);
}

}  // namespace

void AIController::Necr_SpawnPet() {
  if (_creature->NetConfirm() && spawnList.size() < 6) start(SpawnCreaturesCoroutine());
}

engine::Routine AIController::SpawnCreaturesCoroutine() {
  const auto [least, most] = spawnedMinMax;
  for (int count = least == most ? least : engine::random().range(least, most); count > 0;
       --count) {
    if (hasFallen(*this) || spawnList.size() > 8) co_return;
    show::effect(spawnedTemplateEffect_onCaster, object().position(), 2);
    const Vec2 point = GetPointNearby(false, 1.2f);
    show::effect(spawnedTemplateEffect, point, 2);
    co_await engine::seconds(0.25);
    if (hasFallen(*this)) co_return;
    summonAt(*this, point);
    co_await engine::seconds(0.35);
  }
}

// --- Blessings and curses ---

static void enchant(AIController& caster, const Ref<IEffect>& effect, bool allies) {
  for (const auto& thing : engine::physics::inCircle(caster.object().position(), 6, caster.targets))
    if (const auto one = thing ? thing->get<Creature>() : nullptr;
        one && (one->faction == caster._creature->faction) == allies &&
        brain::sees(caster, one->object().position()))
      one->AddEffect(effect);
}

void AIController::MagicEvent() {
  if (HasBehavior(BEHAVIORS::USE_MAGIC_BUFF) && !MagicBuffsList.empty() &&
      (engine::random().shareChance(0.5f) || MagicDebuffsList.empty()))
    enchant(*this, pickFrom(MagicBuffsList), true);
  else if (HasBehavior(BEHAVIORS::USE_MAGIC_DEBUFF) && !MagicDebuffsList.empty())
    enchant(*this, pickFrom(MagicDebuffsList), false);
}

// --- A robbed trader ---

bool AIController::ReclaimStolenGroundLoot(NPC& trader) {
  bool found = false;
  const auto take = [&](SceneObject& thing) {
    found |= thing.isActive();
    thing.setActive(false);
  };
  const auto takeAround = [&](Vec2 centre, float radius) {
    const auto drops = engine::LayerMask::of({engine::layers::number("DropParent")});
    for (const auto& thing : engine::physics::inCircle(centre, radius, drops))
      if (thing) take(thing->object());
  };
  for (const Ref<SceneObject>& thing : trader.itsMyDroppedObjects)
    if (thing) take(*thing);
  for (const Vec2 origin : trader.itsMyDropOrigins) takeAround(origin, 5);
  takeAround(trader.object().position(), 8);
  return found;
}
