#include "game/combat/hit/harm.h"

#include <set>

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"
#include "game/net/protocol/floor_events.h"

using engine::Ref;

namespace {

HitTerms reflectionTerms() {
  return {.notPlayerDamage = true,
          .source = AssetsContainerManager::shared(&AssetsContainerManager::eff_d_damageMirror)};
}

DebuffTypes debuffOf(harm::Meter meter) {
  constexpr DebuffTypes each[] = {DebuffTypes::Poison, DebuffTypes::Bleeding,
                                  DebuffTypes::Pertification};
  return each[int(meter)];
}

bool fillHere(Creature& victim, harm::Meter meter, float value) {
  if (meter == harm::Meter::Poison) return victim.AddPoison(value);
  if (meter == harm::Meter::Bleeding) return victim.AddBleed(value);
  return victim.AddPetrification(value);
}

engine::Routine runOnceFull(Ref<Creature> victim, DebuffTypes debuff, std::function<void()> then) {
  co_await harm::awaitOutcome(victim);
  if (victim->BuffsContainsType(debuff)) then();
}

void tell(const Creature& victim, const DamageStruct& damage, bool isCredited,
          const HitTerms& terms = {}) {
  Event_Harm event(net::GlobalTargets::Others);
  event.Victim(victim.get<net::Entity>());
  DamageStruct typed = damage;
  typed.AddDamagePhys(damage.dmg_temp);  // untyped damage comes from the hero's own strength
  for (int type = 0; type < event.Damage.length(); ++type)
    event.Damage[type](typed.GetDamageType(c::DamageTypes(type)));
  event.Credited(isCredited);
  event.Reflected(engine::is<IEffect>(terms.source));
  event.Critical(terms.critical);
  event.Send();
}

}  // namespace

bool harm::isRemote(const Creature& creature) {
  const auto entity = GameManager::isOnline() ? creature.get<net::Entity>() : nullptr;
  return entity && entity->isAttached() && !entity->isOwner();
}

// --- Chances ---

bool harm::rollChance(const Creature& bearer, float percent) {
  return !isRemote(bearer) && engine::random().percentChance(percent);
}

const Creature& harm::decidingCreature(const Creature& victim, const Ref<Creature>& attacker) {
  const bool defends =
      dynamic_cast<const Character*>(&victim) || dynamic_cast<const MobPet*>(&victim);
  return defends || !attacker ? victim : *attacker;
}

// --- Waiting for the owner ---

// Messages to a creature's owner arrive in order, so the answer to a question sent after a hit
// includes the effects of that hit.
static int lastQuestion = 0;
static std::set<int> questions;

engine::Routine harm::awaitOutcome(Ref<Creature> victim) {
  if (!victim || !isRemote(*victim)) co_return;
  const auto entity = victim->get<net::Entity>();
  Event_Fate event(entity->owner());
  const int question = lastQuestion = lastQuestion % event.mostQuestions + 1;
  event.Victim(entity);
  event.Question(question);
  event.Send();
  questions.insert(question);
  const engine::OnExit over([question] { questions.erase(question); });
  const double patience = engine::time::now() + 1;  // the owner may be leaving the session
  while (victim && questions.contains(question) && engine::time::now() < patience)
    co_await engine::nextGameFrame();
}

void harm::hear(const Event_Fate& event) {
  const auto entity = event.Victim();
  if (event.Victim.owner() == net::ownNumber()) {
    const auto victim = entity ? entity->get<Creature>() : nullptr;
    Event_Fate answer(event.RaisedBy());
    answer.Victim.id(event.Victim.id());
    answer.Question(event.Question());
    answer.Fallen(victim && !victim->alive);
    answer.Send();
  } else if (event.Victim.owner() == event.RaisedBy()) {
    const auto shown = entity ? entity->get<CreatureNetController>() : nullptr;
    if (shown && event.Fallen()) shown->followDeath();
    questions.erase(event.Question());
  }
}

// --- Effects calculated by the owner ---

void harm::hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  isRemote(victim) ? tell(victim, damage, true, terms) : victim.SetDamage(damage, terms);
}

void harm::sendPartDamage(const Creature& boss, const DamageStruct& damage) {
  if (isRemote(boss)) tell(boss, damage, false);
}

void harm::fill(Creature& victim, Meter meter, float value, std::function<void()> whenFull) {
  if (!isRemote(victim)) {
    if (fillHere(victim, meter, value) && whenFull) whenFull();
    return;
  }
  Event_Harm event(net::GlobalTargets::Others);
  event.Victim(victim.get<net::Entity>());
  event.Meter(int(meter) + 1);
  event.Value(value);
  event.Send();
  if (whenFull && !victim.BuffsContainsType(debuffOf(meter)))
    victim.start(runOnceFull(&victim, debuffOf(meter), whenFull));
}

void harm::push(Creature& victim, engine::Vec2 from, float strength) {
  if (victim.ctrl) victim.ctrl->PushMeFromPoint(from, strength);
  if (!isRemote(victim)) return;
  Event_Push event(net::GlobalTargets::Others);
  event.Victim(victim.get<net::Entity>());
  event.From(from);
  event.Strength(strength);
  event.Send();
}

void harm::throwBack(Creature& attacker, float strength) {
  if (!isRemote(attacker)) return attacker.ctrl->PushMe(strength);
  constexpr float asFar = 4;  // matches the distance of PushMe
  const engine::SceneObject& object = attacker.object();
  push(attacker, engine::Vec2(object.position()) + object.forward(), asFar);
}

Ref<engine::Object> harm::localSource(const Ref<engine::Object>& source) {
  const auto attacker = engine::as<Controller>(source);
  return attacker && attacker->_creature && !attacker->_creature->NetConfirm() ? nullptr : source;
}

void harm::reflect(const Creature& victim, const Ref<Creature>& attacker, float damage) {
  if (attacker && victim.OwnsHealth()) hurt(*attacker, damage, reflectionTerms());
}

// --- Messages from other players ---

bool harm::isAllowed(const Creature& victim, int player) {
  constexpr int host = 1;
  const auto shared = victim.get<net::Entity>();
  return victim.faction != c::Factions::Human || player == host ||
         (shared && shared->owner() == player);
}

void harm::hear(const Event_Harm& event) {
  const auto entity = event.Victim();
  const auto victim = entity && entity->isOwner() ? entity->get<Creature>() : nullptr;
  if (!victim || !isAllowed(*victim, event.RaisedBy())) return;
  if (event.Meter() > 0) return fill(*victim, Meter(event.Meter() - 1), event.Value());
  DamageStruct damage;
  for (int type = 0; type < event.Damage.length(); ++type)
    damage.SetDamageType(c::DamageTypes(type), event.Damage[type]());
  if (event.Credited()) {
    HitTerms terms = event.Reflected() ? reflectionTerms() : HitTerms{.notPlayerDamage = true};
    terms.critical = event.Critical();
    Hit hit = beginHit(*victim, damage, terms);
    hit.reporter = event.RaisedBy();
    return deal(*victim, hit);
  }
  if (const auto part = victim->object().getInChildren<BodyPartGetDamage>(); part && victim->alive)
    part->wearDown(float(damage), {});
}

void harm::creditKill(const Creature& victim, int player) {
  if (!net::isHost()) return;
  Event_HarmKilled kill(player);
  kill.Victim(victim.get<net::Entity>());
  kill.Send();
}

void harm::hear(const Event_HarmKilled& event) {
  const auto entity = event.Victim();
  if (const auto victim = entity ? entity->get<Creature>() : nullptr)
    victim->SetAsKilledByPlayer(soleHero());
}

void harm::hear(const Event_Push& event) {
  const auto entity = event.Victim();
  const auto victim = entity && entity->isOwner() ? entity->get<Creature>() : nullptr;
  if (victim && victim->ctrl && isAllowed(*victim, event.RaisedBy()))
    victim->ctrl->PushMeFromPoint(event.From(), event.Strength());
}
