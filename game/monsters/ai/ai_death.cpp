// AIController: death and change of sides.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/champions/boss_giant_rat.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/looks_net_controller.h"
#include "game/ui/companions/companion_bar.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- What it leaves behind ---

namespace {

// Needs GameManager::Instance to be set. OnDeath returns before it reaches any caller of this when
// there is none.
Vec2 freePlace(const AIController& ai) {
  return GameManager::Instance->GetPositionAround(ai.object().position(), 0.5f, 1, 0);
}

// Runs ahead of the GameManager check in OnDeath, so it makes its own.
void leaveParty(Creature& companion) {
  const auto run = GameManager::Instance;
  if (!run) return;
  for (const Ref<Character>& hero : run->playerList)
    if (hero) hero->CheckControlled(&companion);
  if (run->PetUI) run->PetUI->OnDie(&companion);
}

void killSummons(AIController& ai) {
  // A copy, so that a death which changes spawnList cannot invalidate the loop.
  const std::vector<Ref<SceneObject>> summons = ai.spawnList;
  // Each summon takes one point more than its HP, past shield and defence: with 40 HP it takes 41.
  for (const Ref<SceneObject>& one : summons)
    if (const auto creature = one ? one->get<Creature>() : Ref<Creature>())
      creature->SetDamage(creature->HP + 1, {.ignoreShield = true, .ignoreDefencePersent = 100});
}

// Releases creatures that lived in it. They do not split when they die.
void releaseYoung(AIController& ai) {
  const auto* parent = dynamic_cast<const Mob*>(ai._creature.get());
  for (int count = engine::random().range(1, 6); count > 0; --count) {
    const auto made = CustomNetwork::Instantiate(ai.spawnedGo, freePlace(ai), ai.object().angle());
    const auto creature = made ? made->get<Creature>() : Ref<Creature>();
    const auto theirs = made ? made->get<AIController>() : Ref<AIController>();
    // All young come from the same spawnedGo, so one without these components ends the whole
    // release. split only skips such a part.
    if (!creature || !theirs) return;
    made->setActive(true);
    creature->GetDamageState();
    creature->isSummoned = true;
    // Integer half, but at least 1: level 7 gives 3, level 1 stays 1.
    creature->lvl = std::max(1, ai._creature->lvl / 2);
    if (const auto mob = as<Mob>(creature); mob && parent) mob->uncheckInGM = parent->uncheckInGM;
    // OnDeath looks for this behaviour to decide on a split, so it has to be gone before the young
    // can die.
    theirs->RemoveBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE);
    GameManager::Instance->AddMob(theirs, true);
  }
}

// Makes a part of a split monster smaller, slower and worth less, and unable to split again.
void weaken(const AIController& whole, Mob& part, AIController& ai) {
  // The divisions below work on the part's own fresh values, so it does not matter that the whole
  // is already dying. Only level and faction come from the whole.
  const Creature& from = *whole._creature;
  part.HP /= 5;
  part.hpMax /= 5;
  part.attackDamage /= 6;
  part.isSummoned = true;
  // Integer division would turn levels below 5 into 0, hence the first case. Level 11 gives 2,
  // level 27 gives 5.
  part.lvl = from.lvl <= 4 ? 1 : from.lvl / 5;
  part.mobPrice /= 15;
  part.mobPriority = MobPriority::normal;
  part.upper = MobUppers::normal;
  // The limits keep a part worth something but never much: a price of 3 becomes 0 and is raised to
  // 1, while 1000 becomes 200 and is cut to 99.
  part.XP_price = std::clamp(part.XP_price / 5, 1, 99);
  part.buffsList.clear();
  part.dropedGo.clear();
  part.upperWasUsed = true;
  // ChangeFaction keeps the faction from before a change in oldFaction. The part starts with that
  // one instead of its prefab's.
  if (whole.friendly) part.faction = whole.oldFaction;
  // The count protects the index, since child(2) is the third child.
  if (part.object().childCount() >= 3) destroy(part.object().child(2));
  if (const auto body = part.heroSprite()) body->colour = {1, 1, 1, 1};
  part._defColor = {255, 255, 255, 255};

  ai.friendly = false;
  ai.speed_move *= 0.5f;
  part.fightSpeedMod -= 25;
  part.attackCD *= 1.3f;
  ai.RemoveBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE);
  ai.RemoveBehavior(BEHAVIORS::COMBAT_DISTANCE);
  part.object().localScale(part.object().localScale() / 1.5f);
}

// Parts are instantiated from the path held by the SavingObject, so a creature without one leaves
// none. Level 10 and below do not split either.
void split(AIController& ai) {
  const auto saved = ai.get<SavingObject>();
  if (ai._creature->lvl <= 10 || !saved) return;
  for (int count = engine::random().range(1, 4); count > 0; --count) {
    const auto made = CustomNetwork::Instantiate(saved->GetClearPath(), freePlace(ai));
    const auto mob = made ? made->get<Mob>() : Ref<Mob>();
    const auto theirs = made ? made->get<AIController>() : Ref<AIController>();
    if (!mob || !theirs) continue;
    made->setActive(true);
    // Comes before GetDamageState and AddMob, so that both run with the reduced values in place.
    weaken(ai, *mob, *theirs);
    mob->GetDamageState();
    GameManager::Instance->AddMob(theirs, true);
  }
}

}  // namespace

// Leaving the party and ending control happen in every game that runs this. What it leaves behind
// is made further down, past the network check. Faction and friendly are read before ControllOff,
// so the tests see the state it died in.
void AIController::OnDeath() {
  if (auto* rat = dynamic_cast<BossAI_H_GiantRat*>(this))
    rat->ActivatePendingRatLairContentIfNeeded();
  Creature& own = *_creature;
  if (own.faction == c::Factions::Human) leaveParty(own);
  const auto entity = own.NetEntityCreature();
  // Not sent if it is dead: the other games then end the control themselves, but only after it has
  // exploded on the hero's side.
  if (IsConnected() && friendly && entity && own.alive)
    entity->SendEvent_SetAsControlled(false, 0, {});
  ControllOff();
  // While connected, only a game where NetConfirm holds goes on. Otherwise each game would add its
  // own young and parts. The second test protects the helpers, which use the GameManager
  // unchecked.
  if ((IsConnected() && !own.NetConfirm()) || !GameManager::Instance) return;
  if (HasBehavior(BEHAVIORS::SPAWN_AT_FIGHT)) killSummons(*this);  // nobody leads them any more
  // A shadow still takes its summons with it, but leaves nothing new behind.
  if (own.isShadow) return;
  if (HasBehavior(BEHAVIORS::SPAWN_ON_DIE) && spawnedGo) releaseYoung(*this);
  if (HasBehavior(BEHAVIORS::SPAWN_SELF_ON_DIE)) split(*this);
}

// Dying this way pays no experience and drops nothing. Only a Mob has these rewards to clear, but
// the behaviour is added to any creature.
void brain::makeBurst(AIController& ai) {
  if (auto* mob = dynamic_cast<Mob*>(ai._creature.get())) {
    mob->XP_price = 0;
    mob->dropedGo.clear();
  }
  ai.AddBehavior(BEHAVIORS::EXPLORATION_ON_DIE);
}

// The behaviour has to be there before OnDie runs. HP is set directly, so neither shield nor
// defence can prevent the death.
void AIController::AddExplosionOnDie() {
  if (harm::isRemote(*_creature)) return;  // it may have been stopped in its own game
  brain::makeBurst(*this);
  if (const auto looks = get<LooksNetController>()) looks->tell();  // must arrive before its death
  _creature->HP = 0;
  _creature->OnDie();
}

// --- What it makes of others' deaths and blows ---

void AIController::OnAnyCreatureDiedNearbyFromSignature(Ref<Creature> deadCreature,
                                                        Ref<engine::Object>) {
  OnAnyCreatureDiedNearby(deadCreature);
}

void AIController::OnAnyCreatureDiedNearby(Ref<Creature> deadCreature) {
  // Its own death must not strengthen it, nor may a dead or disabled creature react.
  if (!isActiveAndEnabled() || !_creature || !deadCreature || !_creature->alive ||
      deadCreature == _creature || !HasRageAndHealOnDiesBehavior())
    return;
  const Vec2 there = deadCreature->object().position();
  // Large creatures reach further, small ones no less than the plain range: 4 at scale 1.5 gives
  // 6, at scale 0.5 still 4. Compared squared below.
  const float reach = rageAndHealRange * std::max(object().worldScale().x, 1.f);
  if (brain::squaredDistanceTo(*this, there) > reach * reach || !brain::sees(*this, there)) return;

  const auto theirs = as<AIController>(deadCreature->ctrl);
  // Takes over the victim's target only if it has none of its own.
  if (!HasTarget() && theirs && theirs->_target) _target = theirs->_target;
  const auto assets = AssetsContainerManager::Instance();
  if (assets && assets->eff_b_Rage) _creature->AddEffect(assets->eff_b_Rage);
  // This compounds, so two deaths give about 1.32 times the maximum, while the two modifiers below
  // grow by a flat 0.1. It comes before the healing, which counts from the raised maximum: 100
  // becomes 115, and 20 percent of that heals 23.
  _creature->HP_max(_creature->HP_max() * 1.15f);
  speed_mod += 0.1f;
  attackDamageMod += 0.1f;
  if (rageAndHealHealPercent > 0)
    _creature->VampireHP(_creature->HP_max() * rageAndHealHealPercent / 100, there);
  if (EnsureAnim()) anim->trigger("t_getBuff");
}

// A real faction replaces the current one. _NoFaction means going back: to the master's faction
// while it follows one as a friend, otherwise to the stored one, if any.
void AIController::ChangeFaction(c::Factions newFaction) {
  if (newFaction != c::Factions::_NoFaction) {
    // Only the first change stores the faction, so after several changes in a row it still returns
    // to the original.
    if (oldFaction == c::Factions::_NoFaction) oldFaction = _creature->faction;
    _creature->faction = newFaction;
  } else if (const auto master =
                 friendly && followTarget ? followTarget->get<Creature>() : nullptr) {
    _creature->faction = master->faction;
  } else if (oldFaction != c::Factions::_NoFaction) {
    // Emptying oldFaction lets the next change store a faction again.
    _creature->faction = std::exchange(oldFaction, c::Factions::_NoFaction);
  }
  if (trigger) trigger->ManualOverlap(targets);
  // A bodiless creature that joins the Human faction keeps the layer it has. Others on that side
  // become Pets.
  const bool bodiless = HasBehavior(BEHAVIORS::NO_BODY);
  if (_creature->faction != c::Factions::Human)
    object().layer = engine::layers::number(bodiless ? "MonNoBody" : "Mobs");
  else if (!bodiless)
    object().layer = engine::layers::number("Pets");
}

void AIController::OnDamage() {
  Controller::OnDamage();
  NotifyStuckRelocationDamage();
}
