// Stages of a hit: fire, ice, lightning, and how magic affects different monsters.
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

namespace {

using engine::as;
using engine::Ref;
using Assets = AssetsContainerManager;
using Kind = MobClassess;

bool isInWater(const Creature& creature) {
  return creature.currentFloorType == FloorSurfaceTypes::Water;
}

DamageStruct magic(float amount) { return {c::DamageTypes::Magic, amount}; }

// The chance of additional effects of elemental damage.
struct SideEffect {
  const ArmorStruct& armor;
  Ref<Character> attacker;
  const Creature& judge;

  // `base` is a share from 0 to 1.
  bool rollChance(float base, float factor = 1) const {
    const float skill = valueOf(attacker, PerkEffectTypes::special_dmgElemental_effChance);
    const float chance = (base - 0.0006f * armor.armor_elemental) * (1 + 0.01f * skill) * factor;
    return harm::rollChance(judge, 100 * chance);
  }
};

void burn(Creature& victim, DamageStruct& damage, const SideEffect& side) {
  if (damage.dmg_element_fire <= 0 || isInWater(victim) || isOfClass(&victim, Kind::demon)) return;
  const float fur = isOfClass(&victim, Kind::animal) ? 1.5f : 1;
  damage.dmg_element_fire *= fur;
  if (side.rollChance(0.22f, fur))
    victim.AddFireEffect(damage.dmg_element_fire,
                         static_cast<float>(engine::random().rangeInclusive(5, 10)));
}

void freeze(Creature& victim, DamageStruct& damage, const SideEffect& side) {
  if (damage.dmg_element_ice <= 0 || isOfClass(&victim, Kind::mechanism) ||
      victim.BuffsContainsType(DebuffTypes::Frost))
    return;
  if (isOfClass(&victim, Kind::demon)) damage.dmg_element_ice *= 1.5f;
  if (side.rollChance(0.22f))
    if (const auto frost = Assets::shared(&Assets::eff_d_damageFrost)) victim.AddEffect(frost);
  const engine::Vec3 at = victim.object().position();
  show::pooled(&Assets::pool_eff_dmg_ice, victim, at, 1);
  show::sound(at, Assets::shared(&Assets::sfx_dmg_ice));
}

// --- Electricity ---

bool arcReaches(Creature& victim, const Ref<Creature>& other) {
  return other && other != &victim && other->faction == victim.faction &&
         !isOfClass(other.get(), Kind::elemental) &&
         !victim.ctrl->ObstacleToTarget(other->object().position(), true, false);
}

// Lightning jumps to creatures nearby. It deals magic damage there, so that it does not go on.
void arcToNeighbours(Creature& victim, float strength) {
  constexpr int mostArcs = 4;
  if (!victim.ctrl) return;
  const engine::Vec2 at = victim.object().position();
  int arcs = 0;
  for (const auto& collider :
       engine::physics::inCircle(at, isInWater(victim) ? 4 : 2, victim.ctrl->targets)) {
    if (arcs == mostArcs) return;
    if (!collider || !engine::random().percentChance(70)) continue;
    const auto other = collider->get<Creature>();
    if (!arcReaches(victim, other)) continue;
    ++arcs;
    const bool wet = isInWater(*other);
    show::lightning(at, other->object().position(), {.scale = wet ? 1.7f : 1});
    harm::hurt(*other, magic(wet ? 3 * strength : strength));
  }
}

// In water, electricity spreads further and hurts both sides.
void spreadThroughWater(Creature& victim, float strength, const Ref<Controller>& source) {
  if (!isInWater(victim) || !source || !source->_creature || !source->isActiveAndEnabled()) return;
  const engine::Vec2 at = victim.object().position();
  for (int i = 0; i < 3; ++i) {
    show::lightning(at, at + engine::cosmeticRandom().inDisc() * 2, {.scale = 0.7f});
    source->start(source->_creature->CoroutineDamageZone(at, magic(0.3f * strength), 0.5f, 0,
                                                         c::Factions::_NoFaction));
  }
}

void electrify(Creature& victim, DamageStruct& damage, const SideEffect& side,
               const Ref<Controller>& source) {
  if (damage.dmg_element_electricity <= 0 || isOfClass(&victim, Kind::elemental)) return;
  const float weakness = isOfClass(&victim, Kind::mutant) ? 1.5f : 1;
  damage.dmg_element_electricity *= weakness;
  if (!side.rollChance(0.35f, weakness) && (harm::isRemote(side.judge) || !isInWater(victim)))
    return;
  const float strength = damage.dmg_element_electricity;
  arcToNeighbours(victim, strength);
  spreadThroughWater(victim, strength, source);
  const engine::Vec3 at = victim.object().position();
  show::pooled(&Assets::pool_eff_dmg_electricity, victim, at, 1);
  show::sound(at, Assets::shared(&Assets::sfx_dmg_electr));
  victim.GetDamageState();
}

// --- How magic affects different monsters ---

void applyWeaknesses(const Mob& monster, DamageStruct& damage) {
  const Kind kind = monster.mobClass;
  if (damage.dmg_magic_main > 0 && (kind == Kind::mechanism || kind == Kind::elemental))
    damage.dmg_magic_main *= 1.2f;
  if (damage.dmg_magic_dark > 0)
    damage.dmg_magic_dark *= kind == Kind::animal || kind == Kind::humanoid ? 1.25f : 0.8f;
  if (damage.dmg_magic_light > 0)
    damage.dmg_magic_light *=
        kind == Kind::undead || kind == Kind::demon || monster.isSummoned ? 1.25f : 0.8f;
}

}  // namespace

HitStep elementalEffects(Creature& victim, Hit& hit) {
  victim.CheckDamageEffects(hit.damage, hit.armor, hit.attacker);
  return HitStep::Go;
}

void Creature::CheckDamageEffects(DamageStruct& damage, const ArmorStruct& armor,
                                  Ref<Controller> source) {
  const Ref<Creature> striker = source ? source->_creature : nullptr;
  const auto hero = as<Character>(striker);
  const SideEffect side{armor, hero, harm::decidingCreature(*this, striker)};
  burn(*this, damage, side);
  freeze(*this, damage, side);
  // Electricity also hurts others, so the attacker's game rolls for it.
  electrify(*this, damage, {armor, hero, striker ? *striker : *this}, source);
  if (const auto* monster = dynamic_cast<const Mob*>(this)) applyWeaknesses(*monster, damage);
}
