// Effects of buffs that only heroes have. Those of all creatures are applied in addition.
#include "engine/animation/animator.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/counter.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/net/custom_network.h"
#include "game/skills/effects/traces.h"
#include "game/skills/upgrades.h"

namespace {

using Perks = PerkEffectTypes;
using C = Character;

// --- Effects that only change a number ---

// The value is added when the effect starts, and subtracted when it ends.
constexpr struct {
  BuffTypes kind;
  // Rows may share a counter, as CritChance and CritChance_Rapture do with critChanceMod. A
  // counter is therefore a sum over all running buffs, to be added to and not set.
  HeroCounter counter;
  // Scales the value before it is added. ItemEff_DamagePersent with 20 adds 0.2 to damageMod,
  // while rows without a share add the value unchanged.
  float share = 1;
} counters[] = {
    {BuffTypes::WeaponEff_IgnoreShield, &C::eff_ignoreShield},
    {BuffTypes::WeaponEff_Devouring, &C::eff_devouring},
    {BuffTypes::WeaponEff_Murderer, &C::eff_murderer},
    {BuffTypes::WeaponEff_Paralysis, &C::eff_paralysis},
    {BuffTypes::WeaponEff_Bum, &C::eff_bum},
    {BuffTypes::WeaponEff_Duel, &C::armorMod_phys},
    {BuffTypes::WeaponEff_AddDamageValue, &C::damageMod_Value},
    {BuffTypes::ItemEff_DamageMod, &C::damageMod_Value},
    {BuffTypes::ItemEff_SpeedMod_OutOfBattle, &C::eff_speedOutOfBattle},
    {BuffTypes::ItemEff_SpeedMod_InBattle, &C::eff_speedInBattle},
    {BuffTypes::ItemEff_DefencePersent, &C::damageResist},
    {BuffTypes::ItemEff_DamagePersent, &C::damageMod, 0.01f},
    {BuffTypes::ItemEff_ArrowsDefence, &C::eff_arrow_protection},
    {BuffTypes::ItemEff_ArrowsMirror, &C::eff_arrow_mirror},
    {BuffTypes::ItemEff_Bloodsucker, &C::eff_bloodsucker},
    {BuffTypes::ItemUniqueEff_GhostIgnore, &C::armor_defGhost},
    {BuffTypes::ArmorUnq_SummonsLvlModifier, &C::summonsLvlModifier},
    {BuffTypes::CritChance, &C::critChanceMod},
    {BuffTypes::CritChance_Rapture, &C::critChanceMod},
    {BuffTypes::FullHp_MpReg, &C::mpRegIfFullHP},
    {BuffTypes::MoveSpeed, &C::moveSpeedMod},
    {BuffTypes::DebuffTimerReduce, &C::debuffTimerReduce},
    {BuffTypes::LessMpOnLowHP, &C::lessMpOnLowHp},
    {BuffTypes::HealthItemsEffs, &C::healthEffectsMod},
    {BuffTypes::ReduceSkillsPrice, &C::skillDiscountMod},
};

// These kinds go to the hero's perk parameters instead of a field, so a buff and a perk for the
// same chance add up.
constexpr struct {
  BuffTypes kind;
  Perks parameter;
} parameters[] = {
    {BuffTypes::ChanceIgnoreDamage, Perks::skills_ignoreDmgChance},
    {BuffTypes::RicochetChance, Perks::stats_arrowRicochetChance},
    {BuffTypes::DuplicateProjectileChance, Perks::stats_arrowDuplicateChance},
    {BuffTypes::ThrowTarget, Perks::stats_arrowThrowChance},
    {BuffTypes::DodgeChance_Mad, Perks::stats_dodgeChance},
};

// Used for ChangeDamageForWeaponType alone, where the buff's targetWeaponType picks the row.
constexpr struct {
  WeaponTypesAdditional weapon;
  int C::*counter;
} weaponTypes[] = {
    {WeaponTypesAdditional::sword, &C::eff_weaponTypeDmg_sword},
    {WeaponTypesAdditional::dagger, &C::eff_weaponTypeDmg_dagger},
    {WeaponTypesAdditional::axe, &C::eff_weaponTypeDmg_axe},
    {WeaponTypesAdditional::bow, &C::eff_weaponTypeDmg_bow},
    {WeaponTypesAdditional::staff, &C::eff_weaponTypeDmg_staff},
    {WeaponTypesAdditional::wand, &C::eff_weaponTypeDmg_wand},
};

// --- Kinds that depend on a type of damage ---

struct DamageKind {
  c::ArmorTypes armour;  // None: the damage type decides
  c::DamageTypes damage;
  Perks more, cheaper;  // for damage and for mana costs
};
// Fills the damage column of rows in which the armour type decides; damageKindOf does not compare
// it there.
constexpr c::DamageTypes any = c::DamageTypes::_none;
// Rows with an armour type name the parameters of a whole group. Rows with None name those of a
// single damage type, except that the three physical ones share the group's. No two rows match the
// same effect, so their order does not matter.
constexpr DamageKind damageKinds[] = {
    {c::ArmorTypes::Light, any, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::Medium, any, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::Heavy, any, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::Magic, any, Perks::stats_DmgPercent_MagicALL,
     Perks::items_ReduceMpDmgType_MagicALL},
    {c::ArmorTypes::Elemental, any, Perks::stats_DmgPercent_ElementalALL,
     Perks::items_ReduceMpDmgType_ElementalALL},
    {c::ArmorTypes::None, c::DamageTypes::Phys_slash, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::None, c::DamageTypes::Phys_pierc, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::None, c::DamageTypes::Phys_bludge, Perks::stats_DmgPercent_PhysALL,
     Perks::items_ReduceMpDmgType_PhysALL},
    {c::ArmorTypes::None, c::DamageTypes::Magic, Perks::stats_DmgPercent_MagicMain,
     Perks::items_ReduceMpDmgType_MagicMain},
    {c::ArmorTypes::None, c::DamageTypes::Light, Perks::stats_DmgPercent_MagicLight,
     Perks::items_ReduceMpDmgType_MagicLight},
    {c::ArmorTypes::None, c::DamageTypes::Dark, Perks::stats_DmgPercent_MagicDark,
     Perks::items_ReduceMpDmgType_MagicDark},
    {c::ArmorTypes::None, c::DamageTypes::Fire, Perks::stats_DmgPercent_ElemFire,
     Perks::items_ReduceMpDmgType_ElemFire},
    {c::ArmorTypes::None, c::DamageTypes::Ice, Perks::stats_DmgPercent_ElemIce,
     Perks::items_ReduceMpDmgType_ElemIce},
    {c::ArmorTypes::None, c::DamageTypes::Electricity, Perks::stats_DmgPercent_ElemElectro,
     Perks::items_ReduceMpDmgType_ElemElectro},
};

// An armour type other than None decides alone: Elemental armour with Ice damage gives the
// parameters for all elements, not those for ice. With None, the damage type has to match as well.
// Returns null if no row fits, which callers must test. The result points into the constant table.
const DamageKind* damageKindOf(const IEffect& effect) {
  for (const DamageKind& kind : damageKinds)
    if (kind.armour == effect.armorType() &&
        (kind.armour != c::ArmorTypes::None || kind.damage == effect.damageType()))
      return &kind;
  return nullptr;
}

// Adds the effect's value. A negative one removes it.
void count(Character& hero, const Buff& buff, float value) {
  // Perk parameters and weapon counters take whole numbers. Cutting toward zero makes start and
  // end cancel out: 2.7 adds 2 and -2.7 takes off 2, where rounding down would take off 3.
  const int whole = engine::toIntTowardZero(value);
  for (const auto& [kind, counter, share] : counters)
    if (kind == buff.buffType) counter.add(hero, value * share);
  for (const auto& [kind, parameter] : parameters)
    if (kind == buff.buffType) hero.PassiveSkills().AddParams(parameter, whole);
  if (buff.buffType == BuffTypes::ChangeDamageForWeaponType)
    for (const auto& [weapon, counter] : weaponTypes)
      if (weapon == buff.targetWeaponType) hero.*counter += whole;

  // Looked up for every buff, but used for just the two kinds below. Null simply means that the
  // buff has no matching armour or damage type.
  const DamageKind* kind = damageKindOf(buff);
  if (kind && buff.buffType == BuffTypes::addDmgTypePercent)
    hero.PassiveSkills().AddParams(kind->more, whole);
  if (kind && buff.buffType == BuffTypes::ReduceMpForDmgType)
    hero.PassiveSkills().AddParams(kind->cheaper, whole);
}

// --- Effects with their own logic ---

void refreshSkillIcons() {
  if (const auto input = Creature::PIM()) input->UpdateSkillsIcons();
}

// Serves the start and the end of an effect; dropCustomSkill empties the slot by passing no skill
// and _null. A hero without a PlayerController has no such slots and is left as it is.
void setCustomSkill(Character& hero, BuffTypes kind, const engine::Ref<SO_Skill>& skill,
                    CharacterStats stat) {
  const auto player = engine::as<PlayerController>(hero.ctrl);
  if (!player) return;
  switch (kind) {
    case BuffTypes::CustomSkill_Spd:
      player->customSkill_Spd = skill;
      player->customSkill_Spd_stat = stat;
      break;
    case BuffTypes::CustomSkill_Str:
      player->customSkill_Str = skill;
      player->customSkill_Str_stat = stat;
      break;
    default:
      // Stands for CustomSkill_Spec, since begin and end pass on no kinds but the three for custom
      // skills.
      player->customSkill_Spec = skill;
      player->customSkill_Spec_stat = stat;
      // Both filling and emptying this slot stop the skills of a player in stealth, so that none
      // goes on from the skill that was replaced.
      if (player->stealth) player->StopSkills();
  }
}

void takeCustomSkill(Character& hero, const Buff& buff) {
  // A buff whose _customSO is not a skill leaves the slot as it was.
  if (const auto skill = engine::as<SO_Skill>(buff._customSO))
    setCustomSkill(hero, buff.buffType, skill, buff.targetStat);
  refreshSkillIcons();
}

void dropCustomSkill(Character& hero, BuffTypes kind) {
  setCustomSkill(hero, kind, {}, CharacterStats::_null);
  refreshSkillIcons();
}

void prepareBloodsucker(Character& hero, const Buff& buff) {
  // The visual is made once and starts hidden. The end of the effect hides it but does not destroy
  // it, so the next buff of this kind finds it here and needs no second one.
  if (hero.eff_bloodsucker_visual || !buff.OnUseGo()) return;
  hero.eff_bloodsucker_visual = engine::spawn(buff.OnUseGo(), &hero.object());
  hero.eff_bloodsucker_visual->localPosition({});
  hero.eff_bloodsucker_visual->setActive(false);
}

// The value is in percent: 25 adds 0.25 to both modifiers.
void changeReach(Character& hero, float value) {
  hero.rangeMod += value / 100;
  hero.attackDistanceMod += value / 100;
}

// Rounding errors often leave a tiny rest instead of 0. Larger values come from other weapons.
void endReach(Character& hero, float value) {
  constexpr float nothing = 0.001f;
  changeReach(hero, -value);
  // Whatever lies below the limit becomes 0, a negative rest included. If 25 and 10 percent are
  // active and the first ends, about 0.1 remains and is kept.
  if (hero.rangeMod < nothing) hero.rangeMod = 0;
  if (hero.attackDistanceMod < nothing) hero.attackDistanceMod = 0;
}

// Reads the sum in moveSpeedMod, so begin and end call it after count has changed that. A sum of
// 20 plays the animation at 1.2 times its speed.
void showMoveSpeed(const Character& hero) {
  if (const auto animator = hero.ctrl ? hero.ctrl->EnsureAnim() : engine::Ref<engine::Animator>())
    animator->set("moveAnimSpeed", 1 + hero.moveSpeedMod / 100);
}

// Needs a running GameManager and a buff with an object to create; UseEffect tests the latter. The
// angle is that of the direction from the portal back to the hero, so it follows from the place
// that was found.
void openPortal(const Character& hero, const Buff& buff) {
  const engine::Vec2 at = hero.object().position();
  const engine::Vec2 place = GameManager::Instance->GetPositionAround(at, 1, 1.5f, 0);
  CustomNetwork::Instantiate(buff.OnUseGo(), place, (at - place).angle());
}

// --- Counting blocked hits for a counterattack ---

constexpr int counting = 1000;  // added to the number of blocked hits while counting

// Makes both ways of counting comparable: 1003 and 3 each mean 3 hits. The -1 of an ended effect
// passes through unchanged, and callers reject it together with 0.
int blockedHits(int counter) { return counter >= counting ? counter - counting : counter; }

void shakeCamera(const Character& hero, float seconds, float strength) {
  if (const auto player = engine::as<PlayerController>(hero.ctrl))
    player->ShakeCameraInstance(seconds, strength, false);
}

void rewardBlocks(Character& hero) {
  // Reads the count and ends the counting in one step. This comes before the early return, so the
  // counter is -1 afterwards even if there is nothing to reward.
  const int hits = blockedHits(std::exchange(hero.blockAttacksCounter, -1));
  const auto assets = AssetsContainerManager::Instance();
  if (hits <= 0 || !assets) return;
  shakeCamera(hero, 0.14f, 0.12f);
  // The asset is shared, so its value and times are changed on a clone; otherwise each reward
  // would alter the template for later ones.
  const auto buff = engine::clone(assets->eff_b_AddDamage);
  // The first hit is worth 5 and each further one 2, so 4 hits give 3 * 2 + 5 = 11.
  buff->value(static_cast<float>((hits - 1) * 2 + 5));
  buff->time(10);
  buff->timeReal(10);
  hero.AddEffect(buff);
  traces::show(assets->particles_getBuff_dmgMod, hero.object().position(), 2);
  show::sound(hero.object().position(), assets->sfx_getBuff_dmgMod);
}

void explodeBlocks(Character& hero) {
  constexpr float radius = 2.5f;
  const int hits = blockedHits(std::exchange(hero.blockAttacksCounterExpl, -1));
  const auto assets = AssetsContainerManager::Instance();
  if (hits <= 0 || !assets) return;
  const engine::Vec2 at = hero.object().position();
  // Needs a hero with a controller, whose targets limit what the circle finds. The blast is
  // centred on the hero, not on whoever was blocked.
  const auto found = engine::physics::inCircle(at, radius, hero.ctrl->targets);
  traces::show(assets->particles_explosion, at, 2);
  show::sound(at, assets->sfx_explosion);
  shakeCamera(hero, 0.2f, 0.15f);
  // The blast deals 30 percent of the hero's damage and 2 percent more for each hit: 5 hits give a
  // share of 0.4.
  const float share = static_cast<float>(hits) * 0.02f + 0.3f;
  hero.ctrl->OverlapAttackEvent(found, hero.Damage() * share, false);
}

// First count handles the kinds in the tables, then the switch handles those that need more. Some
// need both: ItemUniqueEff_GhostIgnore raises a counter and sets a flag. A lasting change made
// here needs its counterpart in end.
void begin(Character& hero, const Buff& buff) {
  const float value = buff.value();
  count(hero, buff, value);
  switch (buff.buffType) {
    case BuffTypes::WeaponEff_Range:
    case BuffTypes::AttackRange_Mad:
      return changeReach(hero, value);
    case BuffTypes::ItemEff_Bloodsucker:
      return prepareBloodsucker(hero, buff);
    case BuffTypes::CustomSkill_Spd:
    case BuffTypes::CustomSkill_Str:
    case BuffTypes::CustomSkill_Spec:
      return takeCustomSkill(hero, buff);
    case BuffTypes::ItemUniqueEff_GhostIgnore:
      hero.ghostIgnore = true;
      return;
    case BuffTypes::CustomDash_Shadow_Long:
      hero.rollType = Character::customRollTypes::cloak_shadow;
      hero.rollCustomParticle = buff.OnUseGo();
      return;
    case BuffTypes::MoveSpeed:
      return showMoveSpeed(hero);
    case BuffTypes::ShieldGetDamage_CounterAddDmg:
      // A value of 1 starts the count at 1000, any other at 0, which tells the two ways of
      // counting apart while hits are added. Starting the effect again discards the hits counted
      // so far.
      hero.blockAttacksCounter = value == 1 ? counting : 0;
      return;
    case BuffTypes::ShieldGetDamage_CounterAddDmgAndExpl:
      hero.blockAttacksCounterExpl = value == 1 ? counting : 0;
      return;
    case BuffTypes::FollowTargetProjectile:
      // Counts the running buffs and ignores their value, so end takes off exactly one.
      ++hero.followTargetProjectilesPower;
      return;
    default:
      return;
  }
}

// The value is read from the buff again, so it must not change while the effect runs; otherwise
// the counters would keep the difference for good.
void end(Character& hero, const Buff& buff) {
  const float value = buff.value();
  count(hero, buff, -value);
  switch (buff.buffType) {
    case BuffTypes::WeaponEff_Range:
    case BuffTypes::AttackRange_Mad:
      return endReach(hero, value);
    case BuffTypes::ItemEff_Bloodsucker:
      // Hidden but kept, ready for prepareBloodsucker.
      if (hero.eff_bloodsucker_visual) hero.eff_bloodsucker_visual->setActive(false);
      return;
    case BuffTypes::CustomSkill_Spd:
    case BuffTypes::CustomSkill_Str:
    case BuffTypes::CustomSkill_Spec:
      return dropCustomSkill(hero, buff.buffType);
    case BuffTypes::ItemUniqueEff_GhostIgnore:
      // By now count has subtracted this buff's value, so armor_defGhost holds what the others
      // contribute. Testing it before that would leave the flag set.
      hero.ghostIgnore = hero.armor_defGhost > 0;  // another item may have the same effect
      return;
    case BuffTypes::CustomDash_Shadow_Long:
      hero.rollType = Character::customRollTypes::_default;
      hero.rollCustomParticle = {};
      return;
    case BuffTypes::MoveSpeed:
      return showMoveSpeed(hero);
    case BuffTypes::ShieldGetDamage_CounterAddDmg:
      // The reward is paid when the effect ends, because the number of blocked hits is not final
      // before that.
      return rewardBlocks(hero);
    case BuffTypes::ShieldGetDamage_CounterAddDmgAndExpl:
      return explodeBlocks(hero);
    case BuffTypes::FollowTargetProjectile:
      --hero.followTargetProjectilesPower;
      return;
    default:
      return;
  }
}

// --- Counting the effects of worn items ---

// Counts an item's effects, except those granted as buffs, which are already in the hero's list.
int ownEffects(const auto& item) {
  using Kind = std::decay_t<decltype(item.effects.front()->effect)>;
  // Kind is the enum of this item's own effect class, so one function serves armour and weapons,
  // provided that their enums have an _addEffect. Null entries are not counted. The call of
  // front() above is not evaluated, so an empty list does no harm.
  return static_cast<int>(std::ranges::count_if(item.effects, [](const auto& effect) {
    return effect && effect->effect != Kind::_addEffect;
  }));
}

struct Carried {
  int effects = 0;
  int curses = 0;  // of items that have effects
};

Carried carriedBy(const Character& hero) {
  Carried sum;
  // An item without effects returns before its curses are added. The length of its list decides
  // this, not the number counted: if all its effects are granted as buffs, it adds 0 effects but
  // still adds its curses.
  const auto add = [&](const auto& item, const auto& effects, int counted) {
    if (effects.empty()) return;
    sum.effects += counted;
    sum.curses += static_cast<int>(item.curseEffects.size());
  };
  if (hero.Head) add(*hero.Head, hero.Head->effects, ownEffects(*hero.Head));
  if (hero.Body) add(*hero.Body, hero.Body->effects, ownEffects(*hero.Body));
  if (hero.Shield) add(*hero.Shield, hero.Shield->effects, ownEffects(*hero.Shield));
  if (hero.Weapon) add(*hero.Weapon, hero.Weapon->effects, ownEffects(*hero.Weapon));
  // Rings and artifacts have lists of their own, which count in full; granted buffs are filtered
  // out for armour and weapons only.
  for (const auto& ring : {hero.Ring1, hero.Ring2})
    if (ring) add(*ring, ring->RingResultEffects, static_cast<int>(ring->RingResultEffects.size()));
  for (const auto& artifact : {hero.Art1, hero.Art2, hero.Art3})
    if (artifact)
      add(*artifact, artifact->ArtEffects, static_cast<int>(artifact->ArtEffects.size()));
  return sum;
}

}  // namespace

// The hero's part comes first, then the part for all creatures, which supplies the result. Effects
// that are not a Buff have no hero's part.
bool Character::beginEffect(IEffect& effect) {
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) begin(*this, *buff);
  return Creature::beginEffect(effect);
}

// Makes the same test as beginEffect, so what was added there for a Buff is taken off here.
void Character::endEffect(const IEffect& effect) {
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) end(*this, *buff);
  Creature::endEffect(effect);
}

// The sound comes first, so it is played for portals as well. A portal opens at once and does not
// go through Creature::UseEffect like other effects; an OpenPortal buff without an object does.
void Character::UseEffect(engine::Ref<IEffect> effect, bool pop) {
  show::sound(object().position(), effect->OnUse_SFX());
  const auto buff = engine::as<Buff>(effect);
  if (buff && buff->buffType == BuffTypes::OpenPortal && buff->OnUseGo())
    return openPortal(*this, *buff);
  Creature::UseEffect(effect, pop, 1);
}

// Item effects and passive buffs count without a perk. Other buffs need the first perk, debuffs
// and curses the second. Take 3 item effects, 1 curse, 1 passive buff, 1 other buff and 1 debuff:
// the sum is 4 without perks, 5 with the first, 6 with the second and 7 with both.
int Character::GetActiveEffectsCount() const {
  const bool buffsCount = HasPassiveParam(Perks::special_dmgMagic_fromBuffs);
  const bool debuffsCount = HasPassiveParam(Perks::special_dmgMagic_fromDebuffs);
  const Carried carried = carriedBy(*this);
  int sum = carried.effects + (debuffsCount ? carried.curses : 0);
  for (const auto& effect : buffsList) {
    const auto buff = engine::as<Buff>(effect);
    // Whatever is not a Buff counts as a debuff here. Buffs granted by items are counted in this
    // loop and not in carriedBy, so they are not counted twice.
    if (buff ? buffsCount || buff->Passive : debuffsCount) ++sum;
  }
  return sum;
}

// Asks for no perk, unlike GetActiveEffectsCount, and always includes curses: 2 debuffs and 1
// curse give 3. Curses of an item without effects are left out, as carriedBy skips such items.
int Character::GetDebuffsCount() const {
  const auto debuffs = std::ranges::count_if(
      buffsList, [](const auto& effect) { return engine::is<Debuff>(effect); });
  return static_cast<int>(debuffs) + carriedBy(*this).curses;
}
