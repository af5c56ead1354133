#include "game/combat/hit/harm.h"

#include "engine/core/routine.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/asset_holder.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/net/protocol/floor_events.h"

using engine::Ref;

namespace {

HitTerms mirrored() {
  return {.notPlayerDamage = true,
          .source = AssetsContainerManager::shared(&AssetsContainerManager::eff_d_damageMirror)};
}

bool isForAnother_ = false;

}  // namespace

bool harm::isForAnother() { return isForAnother_; }

bool harm::isAnothers(const Creature& creature) {
  const auto entity = GameManager::isOnline() ? creature.get<net::Entity>() : nullptr;
  return entity && entity->isAttached() && !entity->isOwner();
}

static void tell(const Creature& victim, const DamageStruct& damage, bool isCredited) {
  Event_Harm event(net::GlobalTargets::Others);
  event.Victim(victim.get<net::Entity>());
  DamageStruct typed = damage;
  typed.AddDamagePhys(damage.dmg_temp);  // a hero's own strength
  for (int type = 0; type < event.Damage.length(); ++type)
    event.Damage[type](typed.GetDamageType(c::DamageTypes(type)));
  event.Credited(isCredited);
  event.Send();
}

void harm::hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  isAnothers(victim) ? tell(victim, damage, true) : victim.SetDamage(damage, terms);
}

void harm::wearPart(const Creature& boss, const DamageStruct& damage) {
  if (isAnothers(boss)) tell(boss, damage, false);
}

bool harm::fill(Creature& victim, Meter meter, float value) {
  if (isAnothers(victim)) {
    Event_Harm event(net::GlobalTargets::Others);
    event.Victim(victim.get<net::Entity>());
    event.Meter(int(meter) + 1);
    event.Value(value);
    event.Send();
    return false;
  }
  if (meter == Meter::Poison) return victim.AddPoison(value);
  if (meter == Meter::Bleeding) return victim.AddBleed(value);
  return victim.AddPetrification(value);
}

void harm::push(Creature& victim, engine::Vec2 from, float strength) {
  if (victim.ctrl) victim.ctrl->PushMeFromPoint(from, strength);
  if (!isAnothers(victim)) return;
  Event_Push event(net::GlobalTargets::Others);
  event.Victim(victim.get<net::Entity>());
  event.From(from);
  event.Strength(strength);
  event.Send();
}

void harm::throwBack(Creature& attacker, float strength) {
  if (!isAnothers(attacker)) return attacker.ctrl->PushMe(strength);
  constexpr float asFar = 4;  // as that goes
  const engine::SceneObject& object = attacker.object();
  push(attacker, engine::Vec2(object.position()) + object.forward(), asFar);
}

Ref<engine::Object> harm::sourceHere(const Ref<engine::Object>& source) {
  const auto attacker = engine::as<Controller>(source);
  return attacker && attacker->_creature && !attacker->_creature->NetConfirm() ? nullptr : source;
}

void harm::reflect(const Creature& victim, const Ref<Creature>& attacker, float damage) {
  if (attacker && victim.OwnsHealth()) hurt(*attacker, damage, mirrored());
}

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
  if (event.Meter() > 0) {
    fill(*victim, Meter(event.Meter() - 1), event.Value());
    return;
  }
  const bool wasAlive = victim->alive;
  DamageStruct damage;
  for (int type = 0; type < event.Damage.length(); ++type)
    damage.SetDamageType(c::DamageTypes(type), event.Damage[type]());
  if (!event.Credited()) {
    if (const auto part = victim->object().getInChildren<BodyPartGetDamage>(); part && wasAlive)
      part->wearDown(float(damage), {});
    return;
  }
  isForAnother_ = true;
  const engine::OnExit over([] { isForAnother_ = false; });
  victim->SetDamage(damage, mirrored());
  if (!net::isHost() || !wasAlive || (victim && victim->alive)) return;
  Event_HarmKilled kill(event.RaisedBy());
  kill.Victim.id(event.Victim.id());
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
