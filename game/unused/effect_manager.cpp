/*
 * Puts effects on one creature and turns their values into whole-number modifiers, changes to its
 * controller and animation parameters. AddEffect is the main way in: a kind already listed only
 * takes new times, while a new one is listed, applied, shown and, if timed, scheduled for removal.
 * An effect's kind is its buffType or debuffType, and list lookups, removal and visuals all go by
 * it rather than by object. Some buffs do their work later, through handlers on the owner's damage
 * and kill events, which look up the base buff again at each event.
 */
#include "game/unused/effect_manager.h"

#include "engine/animation/animator.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

using engine::Ref;
using Slot = ModifierType;

namespace {

// A bit position, not a mask: 1u << 8 gives 256.
constexpr int wallsLayer = 8;

// A buff never matches a debuff, because the cast of the other effect comes back empty. Values and
// times play no part, so two buffs of one buffType match even if one is stronger. An empty
// reference matches nothing, not even another empty one.
bool isSameKind(const Ref<IEffect>& a, const Ref<IEffect>& b) {
  if (!a || !b) return false;
  if (const auto buff = as<Buff>(a)) return as<Buff>(b) && as<Buff>(b)->buffType == buff->buffType;
  const auto debuff = as<Debuff>(a), other = as<Debuff>(b);
  return debuff && other && debuff->debuffType == other->debuffType;
}

// The modifiers to which a buff's value is added.
struct BuffRow {
  // Kinds are unique in the table below, but one kind may feed several slots, each of which gets
  // the full value: Mad_GetAndDealDamagePercent with 10 adds 10 to damage dealt and 10 to damage
  // taken.
  BuffTypes kind;
  std::vector<Slot> slots;
};
// A buff that only adds its value needs just a row here. Kinds that must do more, such as HP_mod
// or FightSpeed, also have a case in ApplyBuffEffect, which runs after the row.
const BuffRow addingBuffs[] = {
    {BuffTypes::HP_reg, {Slot::HpRegMod}},
    {BuffTypes::LifeAura, {Slot::HpRegMod}},
    {BuffTypes::HPReg_Rapture, {Slot::HpRegMod}},
    {BuffTypes::ST_reg, {Slot::StRegMod}},
    {BuffTypes::HP_mod, {Slot::HpMod}},
    {BuffTypes::ST_mod, {Slot::MpMod}},
    {BuffTypes::XP_mod, {Slot::XpMod}},
    {BuffTypes::ItemEff_XPmod, {Slot::XpMod}},
    {BuffTypes::Gold_mod, {Slot::GetGoldModEffect}},
    {BuffTypes::ItemEff_AddItemsPrice, {Slot::BuffItemsPriceMod}},
    {BuffTypes::ItemEff_AddGoldPrice, {Slot::CoinsPrice}},
    {BuffTypes::StoneDefence, {Slot::BuffStoneResist}},
    {BuffTypes::PoisonDefence, {Slot::BuffPoisonResist}},
    {BuffTypes::FightSpeed, {Slot::FightSpeedMod}},
    {BuffTypes::FightSpeedRage, {Slot::FightSpeedMod}},
    {BuffTypes::ReplaceDmgType_Holy, {Slot::ReplaceDmgHoly}},
    {BuffTypes::Mad_GetAndDealDamagePercent, {Slot::DamageModPercent, Slot::GetDamageModPercent}},
    {BuffTypes::SpeedMoveAndFight, {Slot::MoveSpeedMod, Slot::FightSpeedMod}},
    {BuffTypes::SpeedMoveAndFight_Passive, {Slot::MoveSpeedMod, Slot::FightSpeedMod}},
};

// Damage types without a case of their own share the general DamageMod.
Slot damageSlot(c::DamageTypes type) {
  switch (type) {
    case c::DamageTypes::Magic:
      return Slot::DamageModMagic;
    case c::DamageTypes::Light:
      return Slot::DamageModLight;
    case c::DamageTypes::Dark:
      return Slot::DamageModDark;
    case c::DamageTypes::Fire:
      return Slot::DamageModFire;
    case c::DamageTypes::Ice:
      return Slot::DamageModIce;
    case c::DamageTypes::Electricity:
      return Slot::DamageModElectr;
    default:
      return Slot::DamageMod;
  }
}

// None stands for all three armours, so a value of 5 adds 5 to each of them. Types not named here
// count as physical.
std::vector<Slot> armourSlots(c::ArmorTypes type) {
  switch (type) {
    case c::ArmorTypes::Elemental:
      return {Slot::ArmorModElem};
    case c::ArmorTypes::Magic:
      return {Slot::ArmorModMagic};
    case c::ArmorTypes::None:
      return {Slot::ArmorModMagic, Slot::ArmorModElem, Slot::ArmorModPhys};
    default:
      return {Slot::ArmorModPhys};
  }
}

// Does nothing for a creature without a controller or animator, so callers needn't check.
void animate(const Creature& owner, const char* parameter, float value) {
  if (owner.ctrl && owner.ctrl->anim) owner.ctrl->anim->set(parameter, value);
}

// Prevents monsters from seeing through walls.
void endSightThroughWalls() {
  // Clears one bit and leaves the other layers: a mask of 257 becomes 1. It covers the monsters in
  // mobsAI at this moment, not those added later.
  if (!GameManager::Instance) return;
  for (const Ref<AIController>& ai : GameManager::Instance->mobsAI)
    if (ai && ai->HasBehavior(BEHAVIORS::NO_BODY)) ai->obstaclesLayer.bits &= ~(1u << wallsLayer);
}

// Serves both visual maps. The entry is erased even if its reference is empty, and an unknown kind
// changes nothing, so a second call for the same kind is harmless.
template <class Kind, class Shown>
void hideVisual(Shown& shown, Kind kind) {
  const auto entry = shown.find(kind);
  if (entry == shown.end()) return;
  if (entry->second) engine::destroy(entry->second);
  shown.erase(entry);
}

}  // namespace

// --- List ---

void EffectManager::AddEffect(Ref<IEffect> effect) {
  if (!effect) return;
  // The listed object stays and keeps its value; the new one is dropped after handing over its
  // times. Modifiers are therefore not added twice for one kind.
  if (const auto listed = BuffsGet(effect)) {
    listed->time(effect->time());
    listed->timeReal(effect->timeReal());
    return;
  }
  // Listing comes before applying, so that BuffsGet already finds the effect if applying it sets
  // off one of the event handlers.
  buffsList.push_back(effect);
  UseEffect(effect);
  ActivateEffectVisuals(effect);
  // Whether the effect ends is decided by time(), the delay by timeReal(). With a time of 0 or
  // less it stays until someone calls RemoveEffect.
  if (effect->time() > 0)
    owner->later("end of an effect", effect->timeReal(), [this, effect] { RemoveEffect(effect); });
}

void EffectManager::RemoveEffect(Ref<IEffect> effect) {
  // The overloads by type rely on this check: BuffsGet gives them an empty reference when the kind
  // isn't listed.
  if (!effect) return;
  // OnRemove runs while the effect is still listed and its visual still exists.
  effect->OnRemove(owner);
  RemoveEffectType(effect);
  DeactivateEffectVisuals(effect);
}

void EffectManager::RemoveEffect(BuffTypes type) { RemoveEffect(BuffsGet(type)); }

void EffectManager::RemoveEffect(DebuffTypes type) { RemoveEffect(BuffsGet(type)); }

// Erases by kind, so the argument may be a different object from the listed one. It neither calls
// OnRemove nor touches the visual; RemoveEffect does all three.
void EffectManager::RemoveEffectType(Ref<IEffect> effect) {
  std::erase_if(buffsList, [&](const Ref<IEffect>& listed) { return isSameKind(listed, effect); });
}

bool EffectManager::BuffsContains(Ref<IEffect> effect) const { return bool(BuffsGet(effect)); }

bool EffectManager::BuffsContainsType(BuffTypes type) const { return bool(BuffsGet(type)); }

bool EffectManager::BuffsContainsType(DebuffTypes type) const { return bool(BuffsGet(type)); }

// Returns the listed object, not the argument, which is how AddEffect reaches the one whose times
// it must change.
Ref<IEffect> EffectManager::BuffsGet(Ref<IEffect> effect) const {
  for (const Ref<IEffect>& listed : buffsList)
    if (isSameKind(listed, effect)) return listed;
  return {};
}

Ref<Buff> EffectManager::BuffsGet(BuffTypes type) const {
  for (const Ref<IEffect>& listed : buffsList)
    if (const auto buff = as<Buff>(listed); buff && buff->buffType == type) return buff;
  return {};
}

Ref<Debuff> EffectManager::BuffsGet(DebuffTypes type) const {
  for (const Ref<IEffect>& listed : buffsList)
    if (const auto debuff = as<Debuff>(listed); debuff && debuff->debuffType == type) return debuff;
  return {};
}

// --- Visuals ---

void EffectManager::ActivateEffectVisuals(Ref<IEffect> effect) {
  // Effects without child particles leave the visual maps untouched. The effect itself must not be
  // empty here.
  if (!effect->goAsChildParticles()) return;
  // The old visual of this kind has to go first: the assignments below would overwrite its map
  // entry, and hideVisual could no longer find it.
  DeactivateEffectVisuals(effect);
  if (!effect->OnUseGo()) return;
  const Ref<engine::SceneObject> visual = engine::spawn(effect->OnUseGo(), &owner->object());
  if (const auto buff = as<Buff>(effect)) activeEffectsGo_Buffs[buff->buffType] = visual;
  if (const auto debuff = as<Debuff>(effect)) activeEffectsGo_Debuffs[debuff->debuffType] = visual;
  // The engine destroys a timed visual by itself, but its map entry remains until
  // DeactivateEffectVisuals erases it.
  if (effect->timeReal() > 0) engine::destroy(visual, effect->timeReal());
}

void EffectManager::DeactivateEffectVisuals(Ref<IEffect> effect) {
  if (const auto buff = as<Buff>(effect)) DeactivateEffectVisuals(buff->buffType);
  if (const auto debuff = as<Debuff>(effect)) DeactivateEffectVisuals(debuff->debuffType);
}

void EffectManager::DeactivateEffectVisuals(BuffTypes type) {
  hideVisual(activeEffectsGo_Buffs, type);
}

void EffectManager::DeactivateEffectVisuals(DebuffTypes type) {
  hideVisual(activeEffectsGo_Debuffs, type);
}

// --- Buffs ---

void EffectManager::UseEffect(Ref<IEffect> effect) {
  if (const auto buff = as<Buff>(effect)) ApplyBuffEffect(buff);
  if (const auto debuff = as<Debuff>(effect)) ApplyDebuffEffect(debuff);
}

void EffectManager::ApplyBuffEffect(Ref<Buff> buff) {
  // Modifiers are whole numbers, so 7.9 counts as 7 and -7.9 as -7. Calls that take buff->value()
  // directly keep the fraction.
  const int value = engine::toIntTowardZero(buff->value());
  for (const BuffRow& row : addingBuffs)
    if (row.kind == buff->buffType)
      for (const Slot slot : row.slots) modifiers.AddModifier(slot, value);
  // The table's additions are done by now, and several cases depend on that: those that set
  // animation speeds read modifiers or AttackSpeed() after the change. HP_mod with 12.5 has added
  // 12 to HpMod and now passes 12.5 to AddHP.
  switch (buff->buffType) {
    case BuffTypes::HP_mod:
      return owner->AddHP(buff->value());
    case BuffTypes::ST_mod:
      return owner->ST_cur(owner->ST + buff->value());
    case BuffTypes::damageMod:
    case BuffTypes::damageMod_Elemental:
      return modifiers.AddModifier(damageSlot(buff->damageType()), value);
    case BuffTypes::ArmorDefence_Mod:
      for (const Slot slot : armourSlots(buff->armorType())) modifiers.AddModifier(slot, value);
      return;
    case BuffTypes::FullDefence:
      // Switches are set to 1 rather than added to, so applying one again leaves it at 1.
      return modifiers.SetModifier(Slot::MaxDefence, 1);
    case BuffTypes::DieExplosion:
      return modifiers.SetModifier(Slot::ExplOnDie, 1);
    case BuffTypes::ItemEff_Stench:
      return modifiers.SetModifier(Slot::ZombieStench, 1);
    case BuffTypes::ItemEff_Terror:
      return modifiers.SetModifier(Slot::TerrorValue, value);
    case BuffTypes::Rage:
      return owner->OnDamageEvent.add(owner.get(), std::function([this] { OnGetDamage_Rage(); }));
    case BuffTypes::BattleMad:
      return owner->OnKillCreature.add(owner.get(), std::function([this](Ref<Creature> victim) {
                                         OnKillCreature_BersMad_AddDmg(victim);
                                       }));
    case BuffTypes::RaptureOfBattle:
      return owner->OnKillCreature.add(owner.get(), std::function([this](Ref<Creature> victim) {
                                         OnKillCreature_BersAuraVamp(victim);
                                       }));
    case BuffTypes::PoisonDamage:
      // Only creatures run by an AIController get the poison attack; for others the cast is empty
      // and nothing happens.
      if (const auto ai = as<AIController>(owner->ctrl)) ai->AddBehavior(BEHAVIORS::POISON_ATTACK);
      return;
    case BuffTypes::Blood:
      // Blood uses fixed amounts and ignores the buff's value. Current health is cut to the
      // maximum last, once HpMod has been lowered, so that it can't stay above the new limit.
      modifiers.AddModifier(Slot::DamageMod, 10);
      modifiers.AddModifier(Slot::MpMod, 10);
      modifiers.AddModifier(Slot::HpMod, -10);
      owner->HP_cur(std::min(owner->HP, owner->HP_max()));
      return;
    case BuffTypes::ItemUniqueEff_GhostIgnore:
      modifiers.SetModifier(Slot::GhostIgnore, 1);
      return endSightThroughWalls();
    case BuffTypes::SpeedMoveAndFight:
    case BuffTypes::SpeedMoveAndFight_Passive:
      // One is the normal speed, so a float modifier of 0.2 gives 1.2. The fall-through then
      // refreshes the attack speed, as these kinds raise FightSpeedMod too.
      animate(*owner, "moveAnimSpeed", 1 + modifiers.GetFloatModifier(Slot::MoveSpeedMod));
      [[fallthrough]];
    case BuffTypes::FightSpeed:
    case BuffTypes::FightSpeedRage:
      return animate(*owner, "speedAttack", owner->AttackSpeed());
    default:
      return;
  }
}

void EffectManager::OnGetDamage_Rage() { ModifyEffect(BuffTypes::Rage, BuffTypes::damageModRage); }

void EffectManager::OnKillCreature_BersMad_AddDmg(Ref<Creature>) {
  ModifyEffect(BuffTypes::BattleMad, BuffTypes::damageModRage);
}

void EffectManager::OnKillCreature_BersAuraVamp(Ref<Creature>) {
  // Looked up at each kill, so the handler has no effect once the buff has left the list. The
  // buff's value goes to both health and stamina, whoever was killed.
  const Ref<Buff> rapture = BuffsGet(BuffTypes::RaptureOfBattle);
  if (!rapture) return;
  owner->AddHP(rapture->value());
  owner->AddST(rapture->value());
}

void EffectManager::ModifyEffect(BuffTypes baseType, BuffTypes effectType) {
  const Ref<Buff> base = BuffsGet(baseType);
  // Ends the step when the base buff is no longer listed, as its event handler may still be
  // called. A base without _customSO never starts or grows a second buff.
  if (!base || !base->_customSO) return;
  if (const Ref<Buff> grown = BuffsGet(effectType)) {
    // The grown buff stores the total, but grow gets just this step's share: going from 10 to 15
    // passes 5. Passing the total would count earlier steps again.
    grown->value(grown->value() + base->value());
    return grow(effectType, base->value());
  }
  // Works on a clone, so that the kind, times and value set below don't change the shared
  // template.
  const Ref<Buff> added = engine::clone(as<Buff>(base->_customSO));
  // The kind must be set before AddEffect, which uses it to search the list, apply the buff and
  // file its visual.
  added->buffType = effectType;
  added->time(base->time());
  added->timeReal(base->timeReal());
  added->value(base->value());
  AddEffect(added);
}

void EffectManager::grow(BuffTypes type, float value) {
  // Rounding happens at each step, so two steps of 2.5 add 4 to a whole-number modifier, not 5.
  // Critical chance and attack range use the unrounded value.
  const int whole = engine::toIntTowardZero(value);
  const auto hero = as<Character>(owner);
  switch (type) {
    case BuffTypes::damageModRage:
      return modifiers.AddModifier(Slot::DamageMod, whole);
    case BuffTypes::FightSpeedRage:
      modifiers.AddModifier(Slot::FightSpeedMod, whole);
      return animate(*owner, "speedAttack", owner->AttackSpeed());
    case BuffTypes::HPReg_Rapture:
      return modifiers.AddModifier(Slot::HpRegMod, whole);
    case BuffTypes::CritChance_Rapture:
      if (hero) hero->critChanceMod += value;
      return;
    case BuffTypes::DodgeChance_Mad:
      if (hero) hero->PassiveSkills().AddParams(PerkEffectTypes::stats_dodgeChance, whole);
      return;
    case BuffTypes::AttackRange_Mad:
      // Values are hundredths: 25 adds 0.25 to the range. A hero gets the same amount in
      // attackDistanceMod as well.
      owner->rangeMod += value * 0.01f;
      if (hero) hero->attackDistanceMod += value * 0.01f;
      return;
    default:
      return;
  }
}

// --- Debuffs ---

void EffectManager::slowDown(float factor) {
  // Replaces the current factor instead of multiplying it, so a caller that wants slowdowns to add
  // up must work out the sum first. The owner must have a controller.
  owner->ctrl->speed_modSlowly = factor;
  animate(*owner, "speed", factor);
}

void EffectManager::ApplyDebuffEffect(Ref<Debuff> debuff) {
  // Values are percentages: 30 gives a share of 0.3.
  const float share = debuff->value() * 0.01f;
  const int value = engine::toIntTowardZero(debuff->value());
  switch (debuff->debuffType) {
    case DebuffTypes::Poison:
      modifiers.AddModifier(Slot::DebuffDamage, value);
      return modifiers.SetModifier(Slot::DebuffDamageIsPoison, 1);
    case DebuffTypes::Slowly:
    case DebuffTypes::SlowlyFull:
      // Starts from full speed, whatever slowed the creature before: 30 gives a factor of 0.7.
      return slowDown(1 - share);
    case DebuffTypes::Pertification:
      return slowDown(0.15f);
    case DebuffTypes::Frost:
    case DebuffTypes::SlowlySpeedAndAttack:
      owner->ctrl->animSpeed -= share;
      // Subtracts from the current factor instead: with 20, a creature already at 0.7 drops to
      // 0.5.
      return slowDown(owner->ctrl->speed_modSlowly - share);
    case DebuffTypes::ZombieStenchDebuff:
      owner->ctrl->speed_modSlowly -= share;
      return modifiers.AddModifier(Slot::DefenceMod, -value);
    case DebuffTypes::HunterSign:
      modifiers.SetModifier(Slot::AntiRegen, 0);
      return modifiers.AddModifier(Slot::DebuffGetDamageMod, value);
    case DebuffTypes::NecroLife:
      modifiers.SetModifier(Slot::NecroLife, 1);
      return modifiers.AddModifier(Slot::RingRestoreHpPercentMod, value);
    case DebuffTypes::NecroRessurection:
      modifiers.SetModifier(Slot::NecroRessurection, 1);
      return modifiers.AddModifier(Slot::RingRestoreMpPercentMod, value);
    case DebuffTypes::MonsterRessurection:
      // Leaves out both the switch and the amount if the slot is already in use, for example by
      // NecroRessurection, so the two amounts don't add up.
      if (modifiers.GetModifier(Slot::RingRestoreMpPercentMod) != 0) return;
      modifiers.SetModifier(Slot::MonsterRessurection, 1);
      return modifiers.AddModifier(Slot::RingRestoreMpPercentMod, value);
    case DebuffTypes::MP_Seal:
      return modifiers.AddModifier(Slot::MpMod, -12);
    case DebuffTypes::Bleeding: {
      const auto assets = AssetsContainerManager::Instance();
      // Deals 15% of maximum health at once, 30 out of 200, whatever the debuff's value; the value
      // goes into DebuffDamage below. Without the asset container the damage has an empty source.
      owner->SetDamage(0.15f * owner->HP_max(),
                       {.source = assets ? assets->eff_d_damageBleeding : Ref<Debuff>()});
      return modifiers.AddModifier(Slot::DebuffDamage, value);
    }
    case DebuffTypes::CantRegen:
      return modifiers.SetModifier(Slot::AntiRegen, 0);
    case DebuffTypes::TerrorDebuff:
      return modifiers.AddModifier(Slot::RingDefMod, value);
    case DebuffTypes::MonsterMirrorPlayer:
      if (!as<Mob>(owner)) return;
      // Fixed amounts, given to monsters only; the debuff's value isn't used.
      modifiers.AddModifier(Slot::MirrorDamageMod, 30);
      return modifiers.AddModifier(Slot::MirrorDamageArrows, 10);
    case DebuffTypes::WeaknessReduceDmg:
      return modifiers.AddModifier(Slot::DamageModPercent, -value);
    case DebuffTypes::DefenceIgnore_Phys:
      return modifiers.AddModifier(Slot::IgnoreDefencePhys, value);
    case DebuffTypes::DefenceIgnore_Magic:
      return modifiers.AddModifier(Slot::IgnoreDefenceMagic, value);
    case DebuffTypes::DefenceIgnore_Elemental:
      return modifiers.AddModifier(Slot::IgnoreDefenceElemental, value);
    case DebuffTypes::FightSpeedReduce:
      // Must come before AttackSpeed() is read, so that the animation follows the reduced speed.
      modifiers.AddModifier(Slot::FightSpeedMod, -value);
      return animate(*owner, "speedAttack", owner->AttackSpeed());
    case DebuffTypes::AntiRegen:
      return modifiers.AddModifier(
          Slot::AntiRegen,
          engine::toIntTowardZero(debuff->value() * (as<Character>(owner) ? 0.2f : 1)));
    default:
      return;
  }
}
