// What each kind of effect changes in a creature while it lasts. Kinds that are not listed here
// only serve as marks for other code.
#include "game/combat/effects/effect_kinds.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/counter.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::as;
using engine::Ref;
using C = Creature;

namespace {

// --- Kinds that change totals ---

// While the effect lasts, `sum` is increased by this share of its value plus a fixed amount.
template <class Kind>
struct Amount {
  Kind kind;
  Counter<Creature> sum;
  float share = 1;
  float fixed = 0;
};

constexpr Amount<BuffTypes> buffAmounts[] = {
    {BuffTypes::HP_reg, &C::hpReg_mod},
    {BuffTypes::HPReg_Rapture, &C::hpReg_mod},
    {BuffTypes::LifeAura, &C::hpReg_mod},
    {BuffTypes::ST_reg, &C::stReg_mod},
    {BuffTypes::HP_mod, &C::hpMod},
    {BuffTypes::ItemEff_HPmod, &C::hpMod},
    {BuffTypes::ST_mod, &C::mpMod},
    {BuffTypes::ItemEff_STmod, &C::mpMod},
    {BuffTypes::DamageModMulti, &C::damageMod, 0.01f},
    {BuffTypes::Blood, &C::damageMod, 0.01f},
    {BuffTypes::Blood, &C::mpMod, 0, 10},
    {BuffTypes::Blood, &C::hpMod, 0, -10},
    {BuffTypes::XP_mod, &C::xpMod, 0.01f},
    {BuffTypes::XP_Mod_Temp, &C::xpMod, 0.01f},
    {BuffTypes::ItemEff_XPmod, &C::xpMod, 0.01f},
    {BuffTypes::XP_mod_rest, &C::xpMod, 0.01f},
    {BuffTypes::XP_And_Armor_Temp, &C::xpMod, 0.01f},
    {BuffTypes::XP_And_Armor_Temp, &C::armorMod_phys, 0, 30},
    {BuffTypes::AddDefenseAndDamage, &C::armorMod_phys},
    {BuffTypes::AddDefenseAndDamage, &C::damageMod_Value, 0, 3},
    {BuffTypes::Gold_mod, &C::getGoldModEffect},
    {BuffTypes::ItemEff_AddItemsPrice, &C::buff_itemsPriceMod},
    {BuffTypes::ItemEff_AddGoldPrice, &C::coinsPrice},
    {BuffTypes::PoisonDefence, &C::buff_poisonResist},
    {BuffTypes::StoneDefence, &C::buff_stoneResist},
    {BuffTypes::FightSpeed, &C::fightSpeedMod},
    {BuffTypes::FightSpeedRage, &C::fightSpeedMod},
    {BuffTypes::SpeedMoveAndFight, &C::fightSpeedMod},
    {BuffTypes::SpeedMoveAndFight, &C::moveSpeedMod},
    {BuffTypes::SpeedMoveAndFight_Passive, &C::fightSpeedMod},
    {BuffTypes::SpeedMoveAndFight_Passive, &C::moveSpeedMod},
    {BuffTypes::ReplaceDmgType_Holy, &C::replaceDmg_Holy},
    {BuffTypes::Mad_GetAndDealDamagePercent, &C::damageModPersent},
    {BuffTypes::Mad_GetAndDealDamagePercent, &C::getDamageModPersent},
    {BuffTypes::CritChanceDefence, &C::critChanceDefenceMod},
};

constexpr Amount<DebuffTypes> debuffAmounts[] = {
    {DebuffTypes::Poison, &C::debuffDamagePoison},
    {DebuffTypes::Bleeding, &C::debuffDamageBleeding},
    {DebuffTypes::HunterSign, &C::debuffGetDamageMod},
    {DebuffTypes::MP_Seal, &C::mpMod, 0, -12},
    {DebuffTypes::NecroLife, &C::necrBloodHpRes},
    {DebuffTypes::ZombieStenchDebuff, &C::defenceMod, -0.01f},
    {DebuffTypes::TerrorDebuff, &C::reduceDefenceOnHitPersent, 0.01f},
    {DebuffTypes::WeaknessReduceDmg, &C::damageModPersent, -1},
    {DebuffTypes::DefenceIgnore_Phys, &C::ignoreDefence_phys},
    {DebuffTypes::DefenceIgnore_Magic, &C::ignoreDefence_magic},
    {DebuffTypes::DefenceIgnore_Elemental, &C::ignoreDefence_elemental},
    {DebuffTypes::FightSpeedReduce, &C::fightSpeedMod, -1},
};

Counter<Creature> damageSum(c::DamageTypes type) {
  switch (type) {
    case c::DamageTypes::Magic:
      return &C::damageMod_magic;
    case c::DamageTypes::Light:
      return &C::damageMod_light;
    case c::DamageTypes::Dark:
      return &C::damageMod_dark;
    case c::DamageTypes::Fire:
      return &C::damageMod_fire;
    case c::DamageTypes::Ice:
      return &C::damageMod_ice;
    case c::DamageTypes::Electricity:
      return &C::damageMod_electr;
    default:
      return &C::damageMod;
  }
}

void countArmour(Creature& creature, c::ArmorTypes type, float value) {
  const bool all = type == c::ArmorTypes::None;
  if (all || type == c::ArmorTypes::Magic) creature.armorMod_magic += value;
  if (all || type == c::ArmorTypes::Elemental) creature.armorMod_elem += value;
  if (type != c::ArmorTypes::Magic && type != c::ArmorTypes::Elemental)
    creature.armorMod_phys += value;
}

// `sign` is 1 when the effect begins and -1 when it ends.
void count(Creature& creature, const Buff& buff, float sign) {
  const float value = sign * buff.value();
  for (const auto& [kind, sum, share, fixed] : buffAmounts)
    if (kind == buff.buffType) sum.add(creature, value * share + sign * fixed);
  switch (buff.buffType) {
    case BuffTypes::damageMod:
    case BuffTypes::damageModRage:
    case BuffTypes::damageMod_Elemental:
      return damageSum(buff.damageType()).add(creature, value / 100);
    case BuffTypes::ArmorDefence_Mod:
      return countArmour(creature, buff.armorType(), value);
    default:
      return;
  }
}

void count(Creature& creature, const Debuff& debuff, float sign) {
  const float value = sign * debuff.value();
  for (const auto& [kind, sum, share, fixed] : debuffAmounts)
    if (kind == debuff.debuffType) sum.add(creature, value * share + sign * fixed);
  if (debuff.debuffType == DebuffTypes::AntiRegen)
    creature.antiRegen += dynamic_cast<Character*>(&creature) ? value * 0.2f : value;
}

// --- Kinds whose removal clears their sums ---

// `counted` is an empty creature to which one buff was applied. Returns whether that has changed a
// total that is cleared by removing this kind.
bool clearsTotal(BuffTypes kind, const Creature& counted) {
  switch (kind) {
    case BuffTypes::HP_reg:
    case BuffTypes::HPReg_Rapture:
      return counted.hpReg_mod != 0;
    case BuffTypes::HP_mod:
    case BuffTypes::ItemEff_HPmod:
      return counted.hpMod != 0;
    case BuffTypes::ST_mod:
    case BuffTypes::ItemEff_STmod:
      return counted.mpMod != 0;
    case BuffTypes::damageMod:
    case BuffTypes::damageMod_Elemental:
      return counted.damageMod || counted.damageMod_magic || counted.damageMod_light ||
             counted.damageMod_dark || counted.damageMod_fire || counted.damageMod_ice ||
             counted.damageMod_electr;
    case BuffTypes::XP_mod:
    case BuffTypes::XP_Mod_Temp:
      return counted.xpMod != 0;
    case BuffTypes::XP_And_Armor_Temp:
      return counted.xpMod || counted.armorMod_phys;
    case BuffTypes::ArmorDefence_Mod:
      return counted.armorMod_phys || counted.armorMod_magic || counted.armorMod_elem;
    case BuffTypes::AddDefenseAndDamage:
      return counted.armorMod_phys || counted.damageMod_Value;
    default:
      return false;
  }
}

// --- Kinds that set a flag ---

constexpr struct {
  BuffTypes kind;
  bool Creature::*flag;
} flags[] = {
    {BuffTypes::FullDefence, &C::maxDefence},
    {BuffTypes::DieExplosion, &C::explOnDie},
    {BuffTypes::Gold_GetMe, &C::GetGoldNow},
    {BuffTypes::ItemEff_Stench, &C::zombieStench},
};

// --- Kinds that increase another buff at certain events ---

constexpr struct {
  BuffTypes kind;
  void (Creature::*step)();
} hurtSteps[] = {
    {BuffTypes::Rage, &C::OnGetDamage_Rage},
    {BuffTypes::Rage_FightSpeed, &C::OnGetDamage_RageFightSpeed},
};

constexpr struct {
  BuffTypes kind;
  void (Creature::*step)(Ref<Creature>);
} killSteps[] = {
    {BuffTypes::BattleMad, &C::OnKillCreature_BersMad_AddDmg},
    {BuffTypes::BattleMad_DodgeChanceOnKIll, &C::OnKIllCreature_BersMad_AddDodgeChance},
    {BuffTypes::BattleMad_AttackRangeOnKIll, &C::OnKIllCreature_BersMad_AddRange},
    {BuffTypes::RaptureOfBattle, &C::OnKillCreature_BersAuraVamp},
    {BuffTypes::RaptureOfBattle_RegHP, &C::OnKillCreature_BersAura_RegHP},
    {BuffTypes::RaptureOfBattle_OnFullHP_Crit, &C::OnKillCreature_BersAura_OnFullHP_Crit},
};

void listen(Creature& creature, BuffTypes buff) {
  for (const auto& [kind, step] : hurtSteps)
    if (kind == buff) {
      creature.ResetOnEventBuffModifier(kind);
      creature.OnDamageEvent.add(&creature, step);
    }
  for (const auto& [kind, step] : killSteps)
    if (kind == buff) {
      creature.ResetOnEventBuffModifier(kind);
      creature.OnKillCreature.add(&creature, step);
    }
}

void unlisten(Creature& creature, BuffTypes buff) {
  for (const auto& [kind, step] : hurtSteps)
    if (kind == buff) creature.OnDamageEvent.remove(&creature, step);
  for (const auto& [kind, step] : killSteps)
    if (kind == buff) creature.OnKillCreature.remove(&creature, step);
  if (!creature.BuffsContainsType(buff)) creature.effectModificationCounters.erase(buff);
}

// --- Visuals ---

void animate(const Creature& creature, const char* parameter, float value) {
  if (creature.ctrl && creature.ctrl->EnsureAnim()) creature.ctrl->anim->set(parameter, value);
}

void showAttackSpeed(const Creature& creature) {
  animate(creature, "speedAttack", creature.AttackSpeed());
}

void showSpeeds(const Creature& creature) {
  showAttackSpeed(creature);
  animate(creature, "moveAnimSpeed", 1 + creature.moveSpeedMod / 100);
}

// --- Buffs with their own code ---

bool beginBuff(Creature& creature, const Buff& buff) {
  auto* hero = dynamic_cast<Character*>(&creature);
  switch (buff.buffType) {
    case BuffTypes::HP_mod:
      creature.AddHP(buff.value());
      break;
    case BuffTypes::ST_mod:
      creature.ST_cur(creature.ST + buff.value());
      break;
    case BuffTypes::Blood:
    case BuffTypes::ItemEff_HPmod:
      creature.HP_cur(creature.HP);
      break;
    case BuffTypes::PoisonDamage: {  // monsters that are poisonous anyway keep that afterwards
      const auto ai = as<AIController>(creature.ctrl);
      return !ai || ai->AddBehavior(BEHAVIORS::POISON_ATTACK);
    }
    case BuffTypes::ItemEff_Terror:
      creature.terrorValue = engine::toIntTowardZero(buff.value());
      break;
    case BuffTypes::Lvl_mod:
      creature.lvl += 5;
      break;
    case BuffTypes::AddInvSlots:
      if (!hero || hero->bonusChestActive) break;
      hero->bonusChestActive = true;
      hero->inv_mod += engine::toIntTowardZero(buff.value());
      if (GameManager::Instance && GameManager::Instance->Inventory)
        GameManager::Instance->Inventory->UpdateInventorySlots();
      break;
    case BuffTypes::GetWeapon_Torch:
      if (const auto player = as<PlayerController>(creature.ctrl); player && player->stealth)
        player->StopSkills();
      break;
    case BuffTypes::Usable_SummonCreatureByStat:
      if (hero) effects::summon(*hero, buff);
      break;
    default:
      break;
  }
  return true;
}

void endBuff(Creature& creature, const Buff& buff) {
  switch (buff.buffType) {
    case BuffTypes::PoisonDamage:
      if (const auto ai = as<AIController>(creature.ctrl))
        ai->RemoveBehavior(BEHAVIORS::POISON_ATTACK);
      return;
    case BuffTypes::ItemEff_Terror: {
      const auto other = creature.BuffsGet(BuffTypes::ItemEff_Terror);
      creature.terrorValue = other ? engine::toIntTowardZero(other->value()) : 0;
      return;
    }
    case BuffTypes::Control:
      if (creature.ctrl) creature.ctrl->Pets_OverlapTargets();
      return;
    case BuffTypes::Usable_SummonCreatureByStat:
      if (auto* hero = dynamic_cast<Character*>(&creature)) effects::dismiss(*hero);
      return;
    default:
      return;
  }
}

// Whether the limits of health or mana change.
bool changesBars(BuffTypes kind) {
  return kind == BuffTypes::HP_mod || kind == BuffTypes::ST_mod ||
         kind == BuffTypes::ItemEff_HPmod || kind == BuffTypes::ItemEff_STmod ||
         kind == BuffTypes::Blood;
}

bool changesSpeeds(BuffTypes kind) {
  return kind == BuffTypes::FightSpeed || kind == BuffTypes::FightSpeedRage ||
         kind == BuffTypes::SpeedMoveAndFight || kind == BuffTypes::SpeedMoveAndFight_Passive;
}

// --- Debuffs with their own code ---

void stun(Creature& creature, bool on) {
  if (const auto player = as<PlayerController>(creature.ctrl); on && player) {
    slots::releaseButtons(*player);
    player->BreakOffClips();
  }
  if (creature.stuningParticles) creature.stuningParticles->setActive(on);
  if (!creature.ctrl) return;
  if (on && creature.ctrl->rigid && creature.ctrl->rigid->kind() != engine::Body::Kind::Static)
    creature.ctrl->ResetVelocity();
  if (const auto ai = as<AIController>(creature.ctrl); on && ai) ai->breakOffSpecialAttacks();
  creature.ctrl->Staing(on ? 0 : 1);
  if (creature.ctrl->EnsureAnim()) creature.ctrl->anim->set("stun", on);
}

void setBodyMaterial(Creature& creature, const Ref<engine::Material>& material) {
  if (!material) return;
  for (const auto& sprite : creature.customBodySprites)
    if (sprite) sprite->material = material;
}

void bleed(Creature& creature) {
  HitTerms terms{.source =
                     AssetsContainerManager::shared(&AssetsContainerManager::eff_d_damageBleeding)};
  terms.ignoreShield = true;
  terms.ignoreDefencePersent = 100;
  creature.SetDamage(effects::reducedByIronWill(creature, creature.HP_max() * 0.15f), terms);
  const auto player = as<PlayerController>(creature.ctrl);
  const auto assets = AssetsContainerManager::Instance();
  if (!player || !creature.NetConfirm() || !assets || !SettingsManager::Instance ||
      !SettingsManager::main_blood())
    return;
  if (const auto panel = slots::panelOf(player->playerID()))
    panel->ShowScreenOverlay(assets->ui_overlayImage_bleeding_1, assets->ui_overlayImage_bleeding_2,
                             0.2f, 0.6f, 0.85f, 0.8f);
}

// Only common monsters rise as hostile shadows.
bool canBecomeShadow(const Creature& creature) {
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  return monster && monster->mobPriority <= MobPriority::elite && monster->hpDamagePerSecond == 0;
}

// Returns how long its shadow will last. It can have both debuffs, and one may end first.
float shadowSeconds(const Creature& creature) {
  for (const auto kind : {DebuffTypes::MonsterRessurection, DebuffTypes::NecroRessurection})
    if (const auto mark = creature.BuffsGet(kind);
        mark && (kind == DebuffTypes::NecroRessurection || canBecomeShadow(creature)))
      return mark->value();
  return 0;
}

void mirror(Creature& creature, bool on) {
  if (!dynamic_cast<Mob*>(&creature)) return;
  creature.mirrorDamageMod = on ? 0.3f : 0;
  creature.mirrorDamageArrows = on ? 0.1f : 0;
}

void madden(const Creature& creature, bool on) {
  if (const auto ai = as<AIController>(creature.ctrl); ai && dynamic_cast<const Mob*>(&creature))
    ai->ChangeFaction(on ? c::Factions::Madness : c::Factions::_NoFaction);
}

void showAdrenalineReload(const Creature& creature, const Debuff& debuff) {
  show::effect(debuff.OnUseGo(), creature.object().position(), 3);
  const auto player = as<PlayerController>(creature.ctrl);
  if (player && CameraController::Instance)
    CameraController::Instance->Shake(player->playerID(), 0.5f, 0.5f, false);
}

void beginDebuff(Creature& creature, const Debuff& debuff) {
  switch (debuff.debuffType) {
    case DebuffTypes::Poison:
      creature.debuffDamage_isPoison = true;
      return;
    case DebuffTypes::Slowly:
    case DebuffTypes::SlowlyFull:
      return creature.GetDamageState();
    case DebuffTypes::Stun:
      return stun(creature, true);
    case DebuffTypes::HunterSign:
    case DebuffTypes::CantRegen:
      creature.canRegen = false;
      return;
    case DebuffTypes::Pertification:
      return setBodyMaterial(creature, creature.DamagedMaterial);
    case DebuffTypes::NecroLife:
      creature.necroLife = true;
      return;
    case DebuffTypes::NecroRessurection:
      creature.necroRessurection = true;
      creature.hpDamagePerSecond_temp = debuff.value();
      return;
    case DebuffTypes::MonsterRessurection:
      if (!canBecomeShadow(creature)) return;
      creature.monsterRessurection = true;
      creature.hpDamagePerSecond_temp = debuff.value();
      return;
    case DebuffTypes::Bleeding:
      return bleed(creature);
    case DebuffTypes::FightSpeedReduce:
      return showAttackSpeed(creature);
    case DebuffTypes::MonsterMirrorPlayer:
      return mirror(creature, true);
    case DebuffTypes::Madness:
      return madden(creature, true);
    case DebuffTypes::Dummy_AdrenalineReload:
      return showAdrenalineReload(creature, debuff);
    default:
      return;
  }
}

void endDebuff(Creature& creature, const Debuff& debuff) {
  switch (debuff.debuffType) {
    case DebuffTypes::Poison:
      creature.debuffDamagePoison = std::max(creature.debuffDamagePoison, 0.f);
      creature.debuffDamage_isPoison = false;
      return;
    case DebuffTypes::Bleeding:
      creature.debuffDamageBleeding = std::max(creature.debuffDamageBleeding, 0.f);
      return;
    case DebuffTypes::Stun:
      return stun(creature, false);
    case DebuffTypes::TerrorDebuff:
      creature.terrorHitsCount = 0;
      return;
    case DebuffTypes::HunterSign:
    case DebuffTypes::CantRegen:
      creature.canRegen = !creature.BuffsContainsType(DebuffTypes::HunterSign) &&
                          !creature.BuffsContainsType(DebuffTypes::CantRegen);
      return;
    case DebuffTypes::Pertification:
      return setBodyMaterial(creature, creature.NormalMaterial);
    case DebuffTypes::NecroLife:
      creature.necroLife = false;
      return;
    case DebuffTypes::NecroRessurection:
      creature.necroRessurection = false;
      creature.hpDamagePerSecond_temp = shadowSeconds(creature);
      return;
    case DebuffTypes::MonsterRessurection:
      creature.monsterRessurection = false;
      creature.hpDamagePerSecond_temp = shadowSeconds(creature);
      return;
    case DebuffTypes::FightSpeedReduce:
      return showAttackSpeed(creature);
    case DebuffTypes::MonsterMirrorPlayer:
      return mirror(creature, false);
    case DebuffTypes::Madness:
      return madden(creature, false);
    default:
      return;
  }
}

bool healsItsKiller(const IEffect& effect) {
  const auto* debuff = dynamic_cast<const Debuff*>(&effect);
  return debuff && debuff->source() &&
         (debuff->debuffType == DebuffTypes::HealOnDie_Source ||
          debuff->debuffType == DebuffTypes::HealOnDie_SourceAndSummons);
}

}  // namespace

float effects::reducedByIronWill(const Creature& creature, float damage) {
  const auto* hero = dynamic_cast<const Character*>(&creature);
  const int less =
      hero ? hero->GetPassiveParam(PerkEffectTypes::stats_resist_StatusDmgReduce_CantKill) : 0;
  return damage * (1 - shareOf(less));
}

void effects::refreshBars(const Creature& creature) {
  const auto player = as<PlayerController>(creature.ctrl);
  if (const auto panel = player ? slots::panelOf(player->playerID()) : nullptr)
    panel->RecalculateBarSizes();
}

// --- Removal by kind ---

void effects::endTimedBuffs(Creature& creature, BuffTypes kind) {
  for (const Ref<IEffect>& effect : std::vector(creature.buffsList)) {
    const Ref<Buff> buff = as<Buff>(effect);
    if (!buff || buff->Passive) continue;
    Creature counted;
    count(counted, *buff, 1);
    if (buff->buffType == kind || clearsTotal(kind, counted)) creature.RemoveEffect(effect);
  }
}

bool effects::clearsFlagUnlisted(BuffTypes kind) {
  constexpr BuffTypes switches[] = {BuffTypes::FullDefence,
                                    BuffTypes::DieExplosion,
                                    BuffTypes::Gold_GetMe,
                                    BuffTypes::PoisonDamage,
                                    BuffTypes::Light,
                                    BuffTypes::GetWeapon_Torch,
                                    BuffTypes::CustomSkill_Spd,
                                    BuffTypes::CustomSkill_Str,
                                    BuffTypes::CustomSkill_Spec,
                                    BuffTypes::ShieldGetDamage_CounterAddDmg,
                                    BuffTypes::ShieldGetDamage_CounterAddDmgAndExpl};
  return std::ranges::find(switches, kind) != std::end(switches);
}

// --- Begin and end ---

bool Creature::beginEffect(IEffect& effect) {
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) {
    count(*this, *buff, 1);
    for (const auto& [kind, flag] : flags)
      if (kind == buff->buffType) this->*flag = true;
    listen(*this, buff->buffType);
    if (!beginBuff(*this, *buff)) return false;
    if (changesBars(buff->buffType)) effects::refreshBars(*this);
    if (changesSpeeds(buff->buffType)) showSpeeds(*this);
    return true;
  }
  const auto& debuff = dynamic_cast<const Debuff&>(effect);
  count(*this, debuff, 1);
  beginDebuff(*this, debuff);
  if (healsItsKiller(effect)) {
    if (!tempEffectOnDieHandler) OnDieEvent.add(this, &Creature::healKiller);
    tempEffectOnDieHandler = &effect;
  }
  return true;
}

void Creature::endEffect(const IEffect& effect) {
  if (const auto* buff = dynamic_cast<const Buff*>(&effect)) {
    count(*this, *buff, -1);
    for (const auto& [kind, flag] : flags)
      if (kind == buff->buffType) this->*flag = BuffsContainsType(kind);
    unlisten(*this, buff->buffType);
    endBuff(*this, *buff);
    if (changesSpeeds(buff->buffType)) showSpeeds(*this);
    if (!changesBars(buff->buffType)) return;
    HP_cur(HP);
    ST_cur(ST);
    return effects::refreshBars(*this);
  }
  const auto& debuff = dynamic_cast<const Debuff&>(effect);
  count(*this, debuff, -1);
  endDebuff(*this, debuff);
  if (tempEffectOnDieHandler != &effect) return;
  const auto other =
      std::ranges::find_if(buffsList, [](const Ref<IEffect>& own) { return healsItsKiller(*own); });
  tempEffectOnDieHandler = other == buffsList.end() ? nullptr : *other;
  if (!tempEffectOnDieHandler) OnDieEvent.remove(this, &Creature::healKiller);
}

void Creature::healKiller() {
  for (const Ref<IEffect>& effect : std::vector(buffsList)) {
    if (!healsItsKiller(*effect)) continue;
    const Ref<Controller> killer = effect->source();
    if (killer->_creature) killer->_creature->VampireHP(effect->value(), object().position());
    if (as<Debuff>(effect)->debuffType != DebuffTypes::HealOnDie_SourceAndSummons) continue;
    for (const auto& summoned : killer->SpawnedMobs)
      if (const auto creature = summoned ? summoned->get<Creature>() : nullptr)
        creature->AddHP(effect->value());
  }
}

// --- Results of all effects together ---

namespace {

bool slowsWalking(DebuffTypes kind) {
  return kind == DebuffTypes::Slowly || kind == DebuffTypes::SlowlyFull ||
         kind == DebuffTypes::Pertification || kind == DebuffTypes::ZombieStenchDebuff ||
         kind == DebuffTypes::Frost || kind == DebuffTypes::SlowlySpeedAndAttack;
}

// Returns the factor on speed. Some kinds set it, others reduce it, in the order of the list.
float walkSpeedFactor(const Creature& creature) {
  float pace = 1;
  for (const Ref<IEffect>& effect : creature.buffsList) {
    const auto* debuff = dynamic_cast<const Debuff*>(effect.get());
    if (!debuff || !slowsWalking(debuff->debuffType)) continue;
    const float slower = debuff->value() / 100;
    if (debuff->debuffType == DebuffTypes::Pertification)
      pace = 0.15f;
    else if (debuff->debuffType == DebuffTypes::Slowly ||
             debuff->debuffType == DebuffTypes::SlowlyFull)
      pace = 1 - slower;
    else
      pace -= slower;
  }
  return std::max(pace, 0.f);
}

bool slowsAttacks(DebuffTypes kind) {
  return kind == DebuffTypes::Frost || kind == DebuffTypes::SlowlySpeedAndAttack;
}

float attackSpeedFactor(const Creature& creature) {
  float pace = 1;
  for (const Ref<IEffect>& effect : creature.buffsList)
    if (const auto* debuff = dynamic_cast<const Debuff*>(effect.get());
        debuff && slowsAttacks(debuff->debuffType))
      pace -= debuff->value() / 100;
  return std::max(pace, 0.3f);
}

void refreshPace(Creature& creature, DebuffTypes changed) {
  Controller& controller = *creature.ctrl;
  controller.speed_modSlowly = walkSpeedFactor(creature);
  animate(creature, "speed", controller.speed_modSlowly);
  if (!slowsAttacks(changed)) return;
  controller.animSpeedSlowly = attackSpeedFactor(creature);
  showAttackSpeed(creature);
  if (!controller.anim_directionalMove)
    animate(creature, "animSpeed", controller.animSpeed * controller.animSpeedSlowly);
}

struct Look {
  DebuffTypes kind;
  engine::Colour colour;
  Ref<engine::SceneObject> AssetsContainerManager::*loop = nullptr;  // attached to the body
};
constexpr Look looks[] = {
    {DebuffTypes::Poison, {0.686f, 1, 0, 1}, &AssetsContainerManager::loop_dmg_poison},
    {DebuffTypes::Bleeding, {0.882f, 0.471f, 0.471f, 1}},
    {DebuffTypes::Pertification, {0.5f, 0.52f, 0.56f, 1}},  // stone
    {DebuffTypes::Frost, {0, 1, 1, 1}, &AssetsContainerManager::loop_dmg_ice},
    {DebuffTypes::FireEffect, {1, 0.392f, 0, 1}, &AssetsContainerManager::loop_dmg_fire},
};

const Look* lookOf(const IEffect& effect) {
  const auto* debuff = dynamic_cast<const Debuff*>(&effect);
  for (const Look& look : looks)
    if (debuff && look.kind == debuff->debuffType) return &look;
  return nullptr;
}

void tint(Creature& creature, const Look* look) {
  if (creature.hpDamagePerSecond != 0) return;  // shadows stay black
  creature.StopGetDamageChangeColor();
  const bool wasTinted = std::exchange(creature.colorChangedEffect, look != nullptr);
  auto& own = creature.coloursBelowTint;
  const bool isHero = dynamic_cast<Character*>(&creature);  // their faces stay readable
  for (const auto& sprite : creature.customBodySprites) {
    if (!sprite || sprite->sortingLayer == engine::SortingLayer::Default) continue;
    if (!wasTinted && sprite->colour.a > 0) own[sprite] = sprite->colour;
    engine::Colour colour = own.contains(sprite) ? own[sprite] : engine::Colour(creature._defColor);
    if (look) colour = isHero ? engine::lerp(colour, look->colour, 0.6f) : look->colour;
    sprite->colour = {colour.r, colour.g, colour.b, sprite->colour.a};
  }
  if (!look) own.clear();
}

void playLoop(Creature& creature, const Look* look) {
  if (creature.tempParticleChild) engine::destroy(creature.tempParticleChild);
  creature.tempParticleChild = nullptr;
  const auto model = look ? AssetsContainerManager::shared(look->loop) : nullptr;
  const auto body = creature.heroSprite();
  if (!model || !body) return;
  creature.tempParticleChild = engine::spawn(model, &body->object());
  if (creature.tempParticleChild) creature.tempParticleChild->setActive(true);
}

// Shows the colour and the particles of the latest effects that have them.
void refreshLook(Creature& creature) {
  if (!AssetsContainerManager::Instance() || creature.customBodySprites.empty()) return;
  const Look *coloured = nullptr, *looping = nullptr;
  for (const Ref<IEffect>& effect : creature.buffsList)
    if (const Look* look = lookOf(*effect)) {
      coloured = look;
      if (look->loop) looping = look;
    }
  tint(creature, coloured);
  playLoop(creature, looping);
}

}  // namespace

void effects::refresh(Creature& creature, const IEffect& changed) {
  if (lookOf(changed)) refreshLook(creature);
  if (const auto* buff = dynamic_cast<const Buff*>(&changed)) {
    if (buff->buffType == BuffTypes::Light || buff->buffType == BuffTypes::GetWeapon_Torch)
      creature.RefreshLightEffects();
  } else if (const auto kind = dynamic_cast<const Debuff&>(changed).debuffType;
             creature.ctrl && slowsWalking(kind)) {
    refreshPace(creature, kind);
  }
}
