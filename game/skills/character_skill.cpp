/*
 * Carries out one use of an active skill, from the press to the hit. PlayAnimation checks the mana
 * and starts or ends the animation, Activate pays through TryUseSt and passes the damage to the
 * level's effects, and ActivateCharge does the same for a charge step without paying. The methods
 * are const, so what has to be remembered between calls goes into the caster's controller or slot.
 * Casters may be other creatures than heroes: the steps for heroes and players are then skipped.
 */
#include "game/skills/character_skill.h"
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/damage.h"
#include "game/foundation/show.h"
#include "game/foundation/variable.h"
#include "game/items/equipment.h"
#include "game/skills/caster.h"

ASSET(CharacterSkill, skillIcon, localizedTitle, localizedDescription, isDef, serializedVariable,
      skillType, stPrice, stRequired, animationID, randomIndexMax, animationID_charge,
      chargeParticlesPos_start, chargeParticlesPos_end, ignoreAutoCharge, altActionDelay,
      animationDelay, animDelayAfterInvoke, animationSpeedMod, animationSpeedAgilityMultiplier,
      animationSpeedUseWeaponMod, useIfOtherWeaponType, customSprite_RightHand,
      customSprite_LeftHand, skillStates, skillLvls, skillCharges, chargeParticles, spawnOnEnable,
      spawnOnDisable, onDeactivate, sfx_onEnter_volume, sfx_onEnter_delay, sfx_onEnter,
      sfx_onInvoke_volume, sfx_onInvoke_delay, sfx_onInvoke, mainClass, mainSkillSlot)

using engine::Ref;
using Perks = PerkEffectTypes;

namespace {

constexpr std::size_t shortIdLength = 16;
constexpr float fastestAnimation = 3.8f;
// Special values of a charge level, both below 0 so that they can't be mistaken for a step. The
// first makes ActivateCharge do nothing, the second stands for the highest step available.
constexpr int noCharge = -10, fullCharge = -1;

Ref<CharacterSkill> self(const CharacterSkill& skill) {
  return const_cast<CharacterSkill*>(&skill);
}

// Only heroes have their speed adjusted by the skill's agility and weapon settings. The result is
// limited: a speed of 3 with a modifier of 1.5 would be 4.5 and becomes 3.8.
float attackSpeed(const CharacterSkill& skill, const Controller& source) {
  const Creature& creature = *source._creature;
  const auto* hero = dynamic_cast<const Character*>(&creature);
  const float speed = hero ? hero->AttackSpeed(skill.animationSpeedAgilityMultiplier,
                                               skill.animationSpeedUseWeaponMod)
                           : creature.AttackSpeed();
  return std::clamp(speed * skill.animationSpeedMod, 0.f, fastestAnimation);
}

void animate(const CharacterSkill& skill, Controller& source, bool on) {
  using Kinds = CharacterSkill::SkillTypes;
  // Leaves before the long press below, so a skill without an animation pays no attack price here.
  if (skill.animationID == CharacterSkill::AnimationTriggers::_none) return;
  // Chosen before the trigger is set, so that the animation starts with the new index.
  if (skill.randomIndexMax > 0 && on) source.ChangeRandomAnimation(skill.randomIndexMax);
  const Ref<engine::Animator> anim = source.EnsureAnim();
  if (anim) anim->set("speedAttack", attackSpeed(skill, source));
  const std::string parameter = engine::enumName(skill.animationID);
  if (skill.skillType == Kinds::LongPress) {
    Creature& creature = *source._creature;
    // A long press takes this price when it begins, even if the caster has no animator.
    if (on) creature.ST_cur(creature.ST - creature.GetAttackPrice(1));
    if (anim) anim->set(parameter, on);
  } else if (anim && (on || skill.skillType == Kinds::Switch)) {
    // Switches use the same trigger for on and off, while other kinds set it only at the press.
    anim->trigger(parameter);
  }
}

// Returns null if the skill is in none of the caster's slots.
CharacterSkillHolder* slotOf(const CharacterSkill& skill, const Ref<Controller>& source) {
  const Ref<PlayerController> player = playerOf(source);
  // A caster that is not a player has no slots, which gives null as well.
  return player ? player->GetSkill(self(skill)) : nullptr;
}

// Treats the button as released, so that the next press counts as a new one.
void refuse(const CharacterSkill& skill, const Ref<Controller>& source) {
  source->NoMana();
  CharacterSkillHolder* holder = slotOf(skill, source);
  if (!holder) return;
  if (skill.skillType == CharacterSkill::SkillTypes::Switch)
    holder->wasPressed = false;
  else
    playerOf(source)->DisableSkill(holder);
}

// A price that is out of reach may still be waived by the hero's slot. The slot remembers its
// answer until forgetWhetherFree, so the check at the press and the later payment agree.
bool canPay(const CharacterSkill& skill, const Ref<Controller>& source, int lvl) {
  if (skill.stPrice.CheckST(source, skill.skillLvls, lvl)) return true;
  const Ref<Character> hero = heroOf(source);
  CharacterSkillHolder* holder = slotOf(skill, source);
  return hero && holder && holder->GoesWithoutMana(*hero);
}

// Forgets whether this use was free, so that it is decided again for the next one.
void forgetWhetherFree(const CharacterSkill& skill, const Ref<Controller>& source) {
  if (CharacterSkillHolder* holder = slotOf(skill, source)) holder->withoutMana.reset();
}

// A picture for the left hand always replaces the hero's, but one for the right hand does so only
// if the hero holds no weapon or one of another type.
void showInHands(const CharacterSkill& skill, Character& hero) {
  const bool isBow = skill.useIfOtherWeaponType == WeaponTypes::bows;
  if (skill.customSprite_LeftHand) {
    hero.LeftHandSprite->picture = skill.customSprite_LeftHand;
    hero.LeftHandSprite->show();
  } else if (isBow) {
    hero.LeftHandSprite->hide();
  }
  if (!skill.customSprite_RightHand) return;
  if (!hero.Weapon || hero.Weapon->weaponType != skill.useIfOtherWeaponType) {
    hero.RightHandSprite->picture = skill.customSprite_RightHand;
    hero.RightHandSprite->object().localAngle(0);
  }
  if (isBow) hero.BowstringChangeState(true);
}

}  // namespace

// --- What it is ---

std::string CharacterSkill::Title() const { return localizedTitle.text(); }

std::string CharacterSkill::Description() const { return localizedDescription.text(); }

std::string CharacterSkill::GetID() const {
  return serializedVariable ? serializedVariable->GetVariableID() : std::string();
}

std::string CharacterSkill::GetID_Short() const { return GetID().substr(0, shortIdLength); }

// --- One use ---

bool CharacterSkill::PlayAnimation(Ref<Controller> source, int lvl, bool switchState) const {
  // Only looks at the price; paying comes later, in TryUseSt. A skill that doesn't require mana is
  // let through, since it can still work at half damage.
  if (switchState && stRequired && source->_creature->NetConfirm() && !canPay(*this, source, lvl)) {
    refuse(*this, source);
    return false;
  }
  animate(*this, *source, switchState);
  if (!switchState) {
    skillLvls.OnExit(source, lvl);
    return true;
  }
  if (const Ref<Character> hero = heroOf(source)) hero->GetSkillLvlsModifiers(true);
  skillLvls.OnEnter(source, lvl);
  show::sound(source->object().position(), sfx_onEnter, sfx_onEnter_volume, sfx_onEnter_delay);
  if (const Ref<PlayerController> player = playerOf(source)) player->OnAcitvateSkill(self(*this));
  return true;
}

void CharacterSkill::ActivateSkillStates(Ref<Controller> source, int lvl, bool switchState) const {
  for (const SkillState& state : skillStates)
    switchState ? state.OnEnter(source, lvl, animationSpeedMod) : state.OnExit(source, lvl);
  const Ref<Character> hero = heroOf(source);
  if (!hero) return;
  // Only switching on changes the pictures here; switching off leaves the hands to
  // EquipCheckDefaults.
  if (switchState) return showInHands(*this, *hero);
  hero->EquipCheckDefaults();
}

void CharacterSkill::Activate(const SkillLvl& skillLvl, const DamageStruct& damage,
                              Ref<Controller> source, int lvl, bool state, bool ignoreST) const {
  // A copy, because payment and the perk below may change the damage, while the caller's value
  // must stay as it is.
  DamageStruct dealt = damage;
  // Turning a switch off costs nothing.
  if (!ignoreST && (state || skillType != SkillTypes::Switch)) {
    const auto [ok, paid] = TryUseSt(dealt, source, lvl, false);
    if (!ok) {
      CharacterSkillHolder* holder = slotOf(*this, source);
      const bool isFull =
          skillType == SkillTypes::Charged && holder && holder->chargeCounter == fullCharge;
      // A fully charged skill goes ahead even if payment fails. The price paid is then 0, so the
      // perk adds nothing.
      if (!isFull) {
        if (holder) holder->wasPressed = false;
        source->NoMana();
        return;
      }
    }
    const int percent = perkOf(heroOf(source), Perks::special_mana_dmgPercentFromMpPrice);
    // Each point of mana paid adds the perk's percentage: 20 paid at 2 percent gives 1 + 20 * 2 *
    // 0.01, so 1.4 times the damage.
    if (percent != 0) dealt.Multiply(1 + paid * static_cast<float>(percent) * 0.01f);
  }
  skillLvl.Activate(dealt, source, lvl, state);

  if (skillType == SkillTypes::Normal) {
    // Clears a trigger that is still set, which could otherwise start the attack again.
    if (const Ref<engine::Animator> anim = source->EnsureAnim())
      anim->resetTrigger(engine::enumName(animationID));
  } else if (skillType == SkillTypes::Charged) {
    if (const Ref<PlayerController> player = playerOf(source)) player->needResetCharge = true;
  } else if (skillType == SkillTypes::Switch) {
    show::effect(state ? spawnOnEnable : spawnOnDisable, source->object().position(), 1);
  }
  show::sound(source->object().position(), sfx_onInvoke, sfx_onInvoke_volume, sfx_onInvoke_delay);
}

void CharacterSkill::InvokeTarget(Ref<engine::SceneObject> target, int lvl) const {
  const engine::Int2 levels = skillLvls.lvlsInterval;
  // The upper end of the interval is excluded, but it no longer counts above level 24. With an
  // interval of 5 to 10, level 9 passes, 10 to 24 do not, and 25 does.
  if (lvl >= levels.x && (lvl > 24 || lvl < levels.y)) skillLvls.InvokeTarget(target, lvl);
}

void CharacterSkill::CustomLongPress(Ref<Controller> source, int lvl) const {
  skillLvls.CustomLongPress(source, lvl);
}

// --- Charge steps ---

int CharacterSkill::MaxChargeLvl(Ref<Controller> source, int lvl) const {
  return skillType == SkillTypes::Charged ? static_cast<int>(GetCharges(source, lvl).size()) : 0;
}

// Keeps the order of skillCharges but leaves out steps whose conditions fail, so a step's number
// is its place among the available ones: if only the first and third pass, step 2 is the third.
// The pointers lead into skillCharges and are valid only while that list is unchanged.
std::vector<const SkillLvl*> CharacterSkill::GetCharges(Ref<Controller> source, int lvl) const {
  std::vector<const SkillLvl*> charges;
  for (const SkillLvl& charge : skillCharges)
    if (charge.CheckConditions(source, lvl)) charges.push_back(&charge);
  return charges;
}

void CharacterSkill::ActivateCharge(const DamageStruct& damage, Ref<Controller> source, int lvl,
                                    int chargeLvl, bool state) const {
  if (chargeLvl == noCharge) return;
  // The conditions of the steps may have changed since the hero began to charge.
  const std::vector<const SkillLvl*> charges = GetCharges(source, lvl);
  const int reached = static_cast<int>(charges.size());
  // With three steps available, a level of 5 becomes 3, and so does fullCharge.
  if (chargeLvl == fullCharge || chargeLvl > reached) chargeLvl = reached;
  // Below the first step, the basic effects are used. The last argument skips payment there, as
  // for the steps.
  if (chargeLvl <= 0) return Activate(skillLvls, damage, source, lvl, state, true);

  const SkillLvl& charge = *charges[static_cast<std::size_t>(chargeLvl - 1)];
  // PlayAnimation has entered only the basic level, so the step has to be entered here.
  charge.OnEnter(source, lvl);
  charge.Activate(damage, source, lvl, state);
  if (const Ref<PlayerController> player = playerOf(source);
      player && skillType == SkillTypes::Charged)
    player->needResetCharge = true;
  show::sound(source->object().position(), sfx_onInvoke, sfx_onInvoke_volume, sfx_onInvoke_delay);
}

// --- Payment ---

std::pair<bool, float> CharacterSkill::TryUseSt(DamageStruct& damage, Ref<Controller> source,
                                                int lvl, bool ignoreMessage) const {
  // Without this confirmation nothing is checked or paid, and the use counts as a success at price
  // 0.
  if (!source->_creature->NetConfirm()) return {true, 0};
  const bool isAffordable = canPay(*this, source, lvl);
  // Must come after canPay, which uses the remembered answer, and happens on failure as well, so
  // the next use starts afresh.
  forgetWhetherFree(*this, source);
  if (isAffordable) return {true, stPrice.UseST(source, skillLvls, lvl)};
  if (stRequired) {
    if (!ignoreMessage) source->NoMana();
    if (const Ref<PlayerController> player = playerOf(source)) player->LastSkillStop(true);
    return {false, 0};
  }
  // Costs nothing. Otherwise, the hero would never regain enough mana for full damage in a fight.
  damage.Multiply(0.5f);
  SkillSTPrice::GatherCharge(source);
  return {true, 0};
}

std::pair<bool, float> CharacterSkill::TryUseSt(Ref<Controller> source, int lvl) const {
  const bool isAffordable = canPay(*this, source, lvl);
  forgetWhetherFree(*this, source);
  // There is no damage to halve in this form, so a skill that doesn't require mana goes on to
  // UseST even if the price is out of reach.
  if (isAffordable || !stRequired) return {true, stPrice.UseST(source, skillLvls, lvl)};
  source->NoMana();
  if (const Ref<PlayerController> player = playerOf(source)) player->StopAllSkills(true, false);
  return {false, 0};
}
