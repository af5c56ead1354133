// Bleeding, poison and petrification fill meters, and start their debuff when the meter is full.
// Fire works at once.
#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/combat/effects/meters.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"

using engine::as;
using engine::Ref;
using Assets = AssetsContainerManager;

namespace {

// Only the game that owns a creature fills its meters, and never while the debuff is active.
bool canFill(Creature& creature, DebuffTypes kind, std::initializer_list<MobClassess> immune) {
  for (const MobClassess each : immune)
    if (isOfClass(&creature, each)) return false;
  if (!creature.alive) return false;
  if (GameManager::isOnline()) {
    const auto entity = creature.NetEntityCreature();
    if (!entity || !entity->isAttached() || !entity->isOwner()) return false;
  }
  return !creature.BuffsContainsType(kind);
}

// Deals a share of the remaining health, ignoring shields and dodging.
void hurtByShare(Creature& creature, c::DamageTypes type, float share, const Ref<Debuff>& source) {
  if (creature.HP <= 1) return;
  HitTerms terms{.notPlayerDamage = true, .source = source};
  terms.ignoreShield = true;
  creature.SetDamage(DamageStruct(type, effects::reducedByIronWill(creature, creature.HP * share)),
                     terms);
}

}  // namespace

// --- Bleeding ---

bool Creature::AddBleed(Ref<Debuff> effect, float scaleMod) {
  return AddBleed(effect->value(), scaleMod, effect);
}

bool Creature::AddBleed(float value, float scaleMod, Ref<Debuff> bleed) {
  if (!canFill(*this, DebuffTypes::Bleeding, {MobClassess::undead, MobClassess::mechanism}))
    return false;
  BleedCur(this->bleed + value * scaleMod);
  if (this->bleed < BleedMaxFull()) return false;
  const auto usual = Assets::shared(&Assets::eff_d_damageBleeding);
  AddEffect(bleed ? bleed : usual);
  hurtByShare(*this, c::DamageTypes::Phys_pierc, 0.15f, usual);
  this->bleed = 0;
  if (dynamic_cast<Mob*>(this)) BleedMax = BleedMax * 1.2f + 5;  // next time, it takes more
  return true;
}

// --- Poison ---

bool Creature::AddPoison(Ref<Debuff> effect, float scaleMod) {
  return AddPoison(effect->value(), scaleMod, effect);
}

bool Creature::AddPoison(float value, float scaleMod, Ref<Debuff> poison) {
  if (debuffDamagePoison != 0 ||
      !canFill(*this, DebuffTypes::Poison, {MobClassess::undead, MobClassess::elemental}))
    return false;
  PoisonCur(pois + value * scaleMod * poisonShare);
  if (pois < PoisonMaxFull()) return false;
  if (!poison) poison = Assets::shared(&Assets::eff_d_damagePoison);
  AddEffect(poison, {.customValue = CalculatePoisonDoTDamage(value, scaleMod, poison)});
  pois = 0;
  return true;
}

float Creature::GetPoisonDungLvl() const {
  return GameManager::Instance ? float(std::clamp(GameManager::Instance->curDungLvl, 1, 250)) : 1;
}

float Creature::ResolvePoisonStrengthTier(float applyValue, float scaleMod,
                                          Ref<Debuff> poison) const {
  const float strength = std::max(applyValue * scaleMod, 0.5f);
  const float own = poison && poison->value() <= 8 ? std::max(poison->value(), 0.f) : 0;
  if (own > 0 && strength <= 8.01f) return own;
  return std::max(std::clamp(strength / 3, 1.f, 5.f), own);
}

float Creature::CalculatePoisonDoTDamage(float applyValue, float scaleMod,
                                         Ref<Debuff> poison) const {
  return ResolvePoisonStrengthTier(applyValue, scaleMod, poison) * GetPoisonDungLvl() * 1.1f;
}

// --- Petrification ---

bool Creature::AddPetrification(Ref<Debuff> effect, float scaleMod) {
  return AddPetrification(effect->value(), scaleMod, effect);
}

bool Creature::AddPetrification(float value, float scaleMod, Ref<Debuff> pertification) {
  if (!canFill(*this, DebuffTypes::Pertification, {MobClassess::elemental})) return false;
  PertificationCur(pert + value * scaleMod);
  if (pert < PertificationMaxFull()) return false;
  const auto usual = Assets::shared(&Assets::eff_d_damagePertification);
  AddEffect(pertification ? pertification : usual);
  hurtByShare(*this, c::DamageTypes::Phys_bludge, 0.33334f, usual);
  pert = 0;
  const engine::Vec2 at = object().position();
  const std::string term = "Effects/Debuffs/PetrificationGorgon";
  show::text(at, engine::texts::translate(term), {1, 0, 0, 1},
             dynamic_cast<Character*>(this) ? 1.5f : 1);
  show::textForPeers(at, term, {1, 0, 0, 1});
  return true;
}

// --- Fire ---

namespace {

constexpr float betweenFlames = 0.75f;  // seconds

bool burns(const Creature& creature) {
  return creature.currentFloorType != FloorSurfaceTypes::Water &&
         creature.BuffsContainsType(DebuffTypes::FireEffect);
}

void showFlame(Creature& creature, float seconds) {
  const engine::Vec2 at = creature.object().position();
  show::pooled(&Assets::pool_eff_dmg_fire, creature, at, seconds);
  show::sound(at, Assets::shared(&Assets::sfx_dmg_fire));
}

// Sets how long the creature can burn at most. Shadows do not continue to burn.
void startBurnTimer(Creature& creature, float damage, float count) {
  const auto model = Assets::shared(&Assets::eff_d_damageFireLongEffect);
  if (!model || creature.customBodySprites.empty() || creature.hpDamagePerSecond != 0) return;
  const auto timer = engine::clone(model);
  timer->time((count - 1) * betweenFlames);
  timer->timeReal(timer->time());
  timer->value(damage);  // used by the creature's owner
  creature.AddEffect(timer, {.pop = false});
}

}  // namespace

float effects::burnTicksIn(float seconds) { return std::round(seconds / betweenFlames) + 1; }

void Creature::AddFireEffect(float damage, float count) {
  if (!object().isActiveInHierarchy() || isOfClass(this, MobClassess::demon) || tempFireCoroutine)
    return;
  tempFireCoroutine = start(WE_FireCoroutine(damage, count));
}

void Creature::WeaponEffect_FireDamage(float damage, float count) { AddFireEffect(damage, count); }

engine::Routine Creature::WE_FireCoroutine(float damage, float count) {
  startBurnTimer(*this, damage, count);
  const auto player = as<PlayerController>(ctrl);
  if (player) player->OnRollDash.add(this, &Creature::ReduceFireTimer);
  const engine::OnExit over([&] {
    if (player) player->OnRollDash.remove(this, &Creature::ReduceFireTimer);
    RemoveEffect(DebuffTypes::FireEffect);
  });
  for (; count > 0 && burns(*this); --count) {
    co_await engine::seconds(betweenFlames);
    if (!burns(*this)) break;
    SetDamage(damage,
              {.notPlayerDamage = true, .source = Assets::shared(&Assets::eff_d_damageFire)});
    showFlame(*this, 1);
  }
}

void Creature::ReduceFireTimer() {
  const auto timer = BuffsGet(DebuffTypes::FireEffect);
  if (!timer) return;
  timer->timeReal(timer->timeReal() - 2);
  showFlame(*this, 2);
}

// --- Harmful ground ---

engine::Routine Creature::CoroutineDamageZone(engine::Vec2 position, DamageStruct damage,
                                              float range, float ignoreDefPersent,
                                              c::Factions ignoreFaction) {
  const auto found = engine::physics::inCircle(position, range, ctrl->targets);
  for (const Ref<engine::Collider>& coll : found) {
    const auto victim =
        coll && coll->object().isActiveInHierarchy() ? coll->get<Creature>() : nullptr;
    if (!victim || victim->faction == ignoreFaction) continue;
    HitTerms terms{.source = ctrl, .strAttack = true};
    terms.ignoreDefencePersent = ignoreDefPersent;
    victim->SetDamage(damage, terms);
    co_await engine::nextGameFrame();
  }
}
