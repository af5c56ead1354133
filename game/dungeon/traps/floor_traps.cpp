#include "game/dungeon/traps/floor_traps.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/foundation/in_editor.h"
#include "game/monsters/bosses/boss_ai.h"

COMPONENT(TrapSpikesTrigger, damage, damageType, animator, customTimeOffset, customSpeed,
          containersDamageModifier, floorDmgModifierPercent, floorDmgMaxDeep, customType,
          ignoreTrapsPowerMod, damageOnlyAI, debuff, ParentDamageSource, damageStruct, StartParent)
COMPONENT(StatueSpikesTrap, offset)
COMPONENT(TrapDamageContinus, timeCD, damage, currentTime, obstacles, faction, _damageType,
          myFactionDamageMod, parent, pushPower)
COMPONENT(TrapDebuffOnEnter, debuff_fire, debuff, chance, ignoreFaction)
COMPONENT(TrapEnableDisable, firstActiveDelay, timeEnabled, timeDisabled, ActivatedGo, time)

using engine::Collider;
using engine::Ref;
using engine::time::nowSeconds;

// --- Spikes ---

// Returns the same dice in all games, so that all players see a trap strike in the same rhythm.
static engine::Random diceOf(const engine::SceneObject& trap) {
  const auto shared = trap.getInParents<engine::net::Entity>();
  return engine::Random(shared && shared->isAttached()
                            ? shared->id() + std::uint64_t(trap.parent() ? trap.siblingIndex() : 0)
                            : engine::random().bits());
}

void TrapSpikesTrigger::started() {
  if (!animator) return;
  parent = object().getInParents<engine::Animator>();
  if (!parent) return;
  parent->setEnabled(false);
  startAfterRandomDelay();
}

// A trap that a lever switches on again must restart its rhythm.
void TrapSpikesTrigger::enabled() {
  if (parent) startAfterRandomDelay();
}

void TrapSpikesTrigger::startAfterRandomDelay() {
  if (isInEditor()) return;  // traps stand still there
  // Rolled a moment later, because `diceOf` needs the trap's network id, which it may not have yet.
  later("roll", 0, [this] {
    later("start", customTimeOffset != 0 ? customTimeOffset : diceOf(object()).range(0.5f, 2.f),
          [this] { StartParent(); });
  });
}

void TrapSpikesTrigger::StartParent() {
  if (!parent) return;
  parent->setEnabled(true);
  parent->set("Index", customType == -1 ? diceOf(object()).range(0, 2) : customType);
  parent->speed = customSpeed;
}

void TrapSpikesTrigger::triggerEntered(Collider& other) {
  if (other.isTrigger()) return;
  const auto creature = other.get<Creature>();
  if (creature && (!ParentDamageSource || creature->ctrl != ParentDamageSource))
    strike(*creature);
  else if (const auto container = other.get<Container>(); container && containersDamageModifier > 0)
    traps::hit(*container, containersDamageModifier);
}

void TrapSpikesTrigger::strike(Creature& victim) {
  if (damageOnlyAI && traps::isHero(victim)) return;
  if (const auto boss = engine::as<BossAI>(ParentDamageSource); boss && boss->spares(victim))
    return;
  float amount = engine::is<BossAI>(victim.ctrl) ? victim.HP_max() * 0.03f + damage * 0.5f
                                                 : victim.HP_max() * 0.08f + damage;
  if (!ignoreTrapsPowerMod) {
    const float tower = traps::towerFactor(victim);
    if (tower == 0) return;
    const int depth =
        floorDmgMaxDeep > 0 ? std::min(floorDmgMaxDeep, traps::depth()) : traps::depth();
    amount *= tower * (1 + float(depth) / 32 * float(floorDmgModifierPercent) * 0.01f);
  } else if (ParentDamageSource) {
    amount = float(ParentDamageSource->_creature->DamageFull());
  }
  damageStruct = {damageType, amount};
  const Ref<Creature> survivor = &victim;
  const Ref<Debuff> given = debuff;
  traps::hit(victim, damageStruct,
             ParentDamageSource ? Ref<engine::Object>(ParentDamageSource) : this);
  if (given && survivor && !harm::isRemote(victim)) victim.AddEffect(given);
}

void StatueSpikesTrap::triggerEntered(Collider& other) {
  const auto player = get<engine::ClipPlayer>();
  if (!player || !other.get<Creature>() || nowSeconds() < offset) return;
  player->play("StatueSpikes_attack");
  player->queue("StatueSpikes_idle");
  offset = nowSeconds() + 2;
}

// --- Fire and the like ---

// The damage is calculated by the game of the carrier, or if there is none, of the victim.
static bool decides(const TrapDamageContinus& fire, const Creature& victim) {
  const auto shared = fire.get<engine::net::Entity>();
  if (shared && shared->isAttached() && !harm::isAllowed(victim, shared->owner())) return false;
  const bool isCarried = fire.parent && fire.parent->get<Controller>();
  return engine::net::decides(isCarried ? *fire.parent : victim.object());
}

void TrapDamageContinus::triggerStayed(Collider& other) {
  const auto creature = other.get<Creature>();
  float& next = creature ? currentTime : containersTime_;
  if (nowSeconds() <= next || !reaches(other)) return;
  if (creature && !decides(*this, *creature)) return;
  if (creature && (myFactionDamageMod > 0 || creature->faction != faction)) {
    if (traps::towerFactor(*creature) == 0) return;
    burn(*creature);
  } else if (const auto container = other.get<Container>()) {
    traps::hit(*container, damage < 1 ? damage : damage / 3);
  }
  next = nowSeconds() + timeCD;
}

bool TrapDamageContinus::reaches(const Collider& other) const {
  if (!parent) return true;
  return parent != &other.object() &&
         !engine::physics::line(parent->position(), other.object().position(), obstacles);
}

void TrapDamageContinus::burn(Creature& victim) {
  const bool boss = bool(victim.get<BossAI>());
  float amount = damage + victim.HP_max() * (boss ? 0.005f : 0.015f);
  amount = std::clamp(amount * traps::towerFactor(victim) * traps::depthFactor(), 0.f, 10.f);
  if (victim.faction == faction) amount *= myFactionDamageMod;
  if (pushPower > 0 && parent && victim.ctrl)
    victim.ctrl->PushMeFromPoint(parent->position(), pushPower);
  if (amount <= 0.05f) return;
  if (boss || traps::isCompanion(victim)) amount /= 2;
  if (const auto carrier = parent ? parent->get<Controller>() : nullptr)
    traps::hit(victim, carrier->_creature->DamageFull(), carrier);
  else
    traps::hit(victim, {_damageType, amount}, this);
}

// --- Pads and cyclers ---

void TrapDebuffOnEnter::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (!(debuff || debuff_fire) || !creature || creature->Immortal ||
      !engine::net::decides(creature->object()) || creature->faction == ignoreFaction ||
      !engine::random().shareChance(chance))
    return;
  if (debuff_fire)
    creature->AddFireEffect(5, 5);
  else
    creature->AddEffect(debuff);
}

void TrapEnableDisable::physicsStep() {
  if (!ActivatedGo || isInEditor() || nowSeconds() - firstActiveDelay <= time) return;
  const bool wasOn = ActivatedGo->isActiveInHierarchy();
  time = nowSeconds() + firstActiveDelay + (wasOn ? timeEnabled : timeDisabled);
  ActivatedGo->setActive(!wasOn);
}
