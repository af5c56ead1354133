// PlayerController: the three skill slots, from pressing a button to the end of the skill.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/control/skill_trace.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/net/creature_net_controller.h"
#include "game/skills/effects/small_effects.h"
#include "game/ui/hud/character_stats_ui.h"

using engine::Ref;
using Kinds = CharacterSkill::SkillTypes;
using Triggers = CharacterSkill::AnimationTriggers;

namespace {

constexpr float noTime = -1;

bool isCharging(const CharacterSkillHolder& holder) {
  return slots::isKind(holder, Kinds::Charged) && holder.nextActivateTimeLoop > 0;
}

// Whether the clip only starts when the button is released.
bool waitsForRelease(const CharacterSkillHolder& holder) {
  return !slots::isKind(holder, Kinds::LongPress) && holder.nextActivateTimeLoop > 0;
}

}  // namespace

// --- Buttons ---

// A press that closes a window does not attack. Releases always count, or the skill would not end.
void PlayerController::UseSkill(SkillType slot, bool pressed, bool fromNetwork) {
  const Ref<GameManager> run = GameManager::Instance;
  if (pressed && _creature->NetConfirm() && run &&
      engine::time::nowSeconds() <= run->stateChangeDelay)
    return;
  CharacterSkillHolder* holder = GetSkill(slot);
  if (fromNetwork && pressed) {  // the player's own game has checked this
    nextAttack = 0;
    pendingAnimSkills.clear();
    // Some skills only end in the player's own game, so they must be ended here.
    if (holder && holder->skill && slots::isKind(*holder, Kinds::Normal)) DisableSkill(holder);
  }
  if (!holder || !holder->skill || !UseSkill(*holder, pressed, false)) return;
  const Ref<CreatureNetController> net = _creature->NetEntityCreature();
  if (!net || fromNetwork || slots::isKind(*holder, Kinds::Switch)) return;
  if (slot == SkillType::SpeedAttack) net->SendEvent_Attack(0, pressed);
  if (slot == SkillType::StrengthSkill) net->SendEvent_AttackStrength(0, pressed);
  if (slot == SkillType::SpecialSkill) net->SendEvent_AttackSpecial(pressed);
}

bool PlayerController::UseSkill(CharacterSkillHolder& holder, bool pressed, bool) {
  if (pressed && !CanStart(holder)) return false;
  if (!pressed) {
    Release(holder);
    lockLastSkill = false;
    return true;
  }
  if (_creature->NetConfirm() && lockLastSkill) return false;
  if (holder.PlayAnimation(this, pressed)) {
    const bool charges = isCharging(holder), waits = waitsForRelease(holder);
    ActivateSkill(&holder);
    if (!waits) RegisterPendingAnimSkill(&holder);
    lastActiveSkill = &holder;
    skill_trace::taken(*this, holder, charges);
  }
  nextAttack = engine::time::nowSeconds() + holder.skill->animationDelay;
  return true;
}

void PlayerController::Release(CharacterSkillHolder& holder) {
  if (holder.withoutMana == false) holder.withoutMana.reset();
  const bool isHeldSkill = slots::isKind(holder, Kinds::LongPress),
             waited = waitsForRelease(holder);
  // Even a short tap gets the attack that was paid for.
  if (isHeldSkill && holder.wasPressed && staing > 0 && IsPendingAnimSkill(&holder)) Strike(holder);
  if (!holder.PlayAnimation(this, false)) return;
  if (isHeldSkill) DisableSkill(&holder);
  if (waited) RegisterPendingAnimSkill(&holder);
}

bool PlayerController::CanStart(const CharacterSkillHolder& holder) {
  if (staing == 0) return false;  // stunned or held
  if (IsSkillContainsNotSwitch() && engine::time::nowSeconds() > nextAttack) DisableForgotten();
  if (!slots::isKind(holder, Kinds::Switch) && IsSkillActive(&holder)) return false;
  const CharacterSkillHolder* last = GetLastActiveSkill();
  if (engine::time::nowSeconds() <= nextAttack || (last && last->nextActivateTimeLoop > 0)) {
    skill_trace::tooEarly(*this, holder);
    return false;
  }
  if (!HasBlockingPendingAnim(&holder)) return true;
  skill_trace::blocked(*this, holder);
  return false;
}

// Ends skills whose button was released unnoticed, and attacks that a stagger stopped before their
// animation began, even if the button is still held. A charge released in this very frame stays: it
// is paid for, and its attack is still to come.
void PlayerController::DisableForgotten() {
  for (std::size_t i = activeSkills.size(); i-- > 0;) {
    if (i >= activeSkills.size()) continue;
    CharacterSkillHolder* holder = activeSkills[i];
    const bool isPaid = isCharging(*holder) && holder->chargeCounter != 0;
    const bool mayGoOn = holder->wasPressed && !slots::isKind(*holder, Kinds::Normal);
    if (!mayGoOn && !isPaid && !IsPendingAnimSkill(holder)) DisableSkill(holder);
  }
}

CharacterSkillHolder* PlayerController::GetSkill(SkillType slot) {
  switch (slot) {
    case SkillType::SpeedAttack:
      return &characterSkillHolder_Spd;
    case SkillType::StrengthSkill:
      return &characterSkillHolder_Str;
    case SkillType::SpecialSkill:
      return &characterSkillHolder_Spec;
  }
  return nullptr;
}

CharacterSkillHolder* PlayerController::GetSkill(Ref<CharacterSkill> skill) {
  for (CharacterSkillHolder* holder :
       {&characterSkillHolder_Spd, &characterSkillHolder_Str, &characterSkillHolder_Spec})
    if (holder->skill == skill) return holder;
  return nullptr;
}

// --- Running skills ---

bool PlayerController::IsSkillActive(const CharacterSkillHolder* holder) const {
  return std::find(activeSkills.begin(), activeSkills.end(), holder) != activeSkills.end();
}

bool PlayerController::IsSkillActive(SkillType slot) const {
  return IsSkillActive(const_cast<PlayerController*>(this)->GetSkill(slot));
}

CharacterSkillHolder* PlayerController::GetLastActiveSkill() const {
  return activeSkills.empty() ? nullptr : activeSkills.back();
}

bool PlayerController::IsSkillContainsNotSwitch() const {
  return std::any_of(activeSkills.begin(), activeSkills.end(),
                     [](const auto* holder) { return !slots::isKind(*holder, Kinds::Switch); });
}

void PlayerController::ActivateSkill(CharacterSkillHolder* holder) {
  DisableSkill(holder);
  holder->skill->ActivateSkillStates(this, slots::fullLevel(*this, *holder), true);
  activeSkills.push_back(holder);
}

void PlayerController::ActivateSkill(SkillType slot) {
  DisableSkill(slot);
  for (std::size_t i = activeSkills.size(); i-- > 0;)
    if (i < activeSkills.size() && !slots::isKind(*activeSkills[i], Kinds::Switch))
      DisableSkill(activeSkills[i]);
  CharacterSkillHolder* holder = GetSkill(slot);
  if (!holder || !holder->skill) return;
  holder->skill->ActivateSkillStates(this, slots::fullLevel(*this, *holder), true);
  activeSkills.push_back(holder);
}

void PlayerController::DisableSkill(CharacterSkillHolder* holder) {
  if (!std::erase(activeSkills, holder)) return;
  if (needResetCharge && slots::isKind(*holder, Kinds::Charged)) {
    needResetCharge = false;
    holder->PlayAnimation(this, false);
    holder->OnExit(this);
  }
  holder->skill->ActivateSkillStates(this, slots::fullLevel(*this, *holder), false);
  holder->nextActivateTimeLoop = noTime;
}

void PlayerController::DisableSkill(SkillType slot) {
  CharacterSkillHolder* holder = GetSkill(slot);
  if (std::erase(activeSkills, holder))
    holder->skill->ActivateSkillStates(this, slots::fullLevel(*this, *holder), false);
}

void PlayerController::InvokeTarget(Ref<engine::SceneObject> target) {
  if (harm::isRemote(*_creature)) return;  // decided by the player's own game
  const CharacterSkillHolder* last = GetLastActiveSkill();
  if (last && last->wasPressed) last->skill->InvokeTarget(target, slots::fullLevel(*this, *last));
}

void PlayerController::LastSkillCustomLongPress() {
  if (CharacterSkillHolder* last = GetLastActiveSkill()) last->CustomLongPress(this);
}

// --- Ends ---

// For other players' heroes, their own games decide.
void PlayerController::StopSkills() {
  if (_creature->NetConfirm() && SE_StopOtherSkills) SE_StopOtherSkills->Activate(this, 0, nullptr);
}

void PlayerController::SkillStop(Ref<CharacterSkill> skill) {
  for (const SkillType slot :
       {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill})
    if (const CharacterSkillHolder* holder = GetSkill(slot);
        holder->skill == skill && holder->wasPressed)
      return SkillStop(slot, false, true);
}

void PlayerController::SkillStop(SkillType slot, bool useAnimation, bool activateSkill) {
  CharacterSkillHolder* holder = GetSkill(slot);
  if (!holder || !holder->skill) return;
  const Ref<Character> hero = Hero();
  const int level = slots::fullLevel(*this, *holder);
  const bool isSwitch = slots::isKind(*holder, Kinds::Switch), isHeld = holder->wasPressed;
  if (isSwitch || slots::isKind(*holder, Kinds::LongPress)) ConsumePendingAnimSkill(holder);
  if (useAnimation) {
    holder->PlayAnimation(this, isSwitch);
  } else {
    holder->wasPressed = false;
    if (activateSkill) holder->Activate(hero->DamageFull(), this, false);
  }
  if (slots::isKind(*holder, Kinds::Charged)) {
    if (const auto panel = slots::panelOf(playerID())) panel->UpdateChargeIndicator(-1, {}, 0);
    slots::showCharging(*this, *holder->skill, false);
    holder->chargeCounter = 0;
    if (lastActiveSkill && lastActiveSkill->skill)
      if (const ChargeParticles* looks = slots::chargeLooks(*this, *lastActiveSkill))
        looks->DisableParticles(this);
    if (isHeld) lockLastSkill = true;
  } else if (isSwitch) {
    holder->OnDeactivate(hero->DamageFull(), this, level);
  }
  holder->nextActivateTimeLoop = noTime;
  DisableSkill(slot);
}

bool PlayerController::StopAllSkills(bool includeSwitchSkills, bool forceIgnoreActivation) {
  bool anyStopped = false;
  for (const SkillType slot :
       {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill}) {
    const CharacterSkillHolder& holder = *GetSkill(slot);
    const bool isSwitch = slots::isKind(holder, Kinds::Switch);
    if (!IsSkillActive(&holder) || (isSwitch && !includeSwitchSkills)) continue;
    const bool activates = isSwitch || slots::isKind(holder, Kinds::Charged);
    SkillStop(slot, slots::isKind(holder, Kinds::LongPress), activates && !forceIgnoreActivation);
    anyStopped = true;
  }
  HideCharge();
  return anyStopped;
}

void PlayerController::LastSkillStop(bool lockBeforeRelease) {
  CharacterSkillHolder* last = GetLastActiveSkill();
  if (!last) return;
  if (lockBeforeRelease && last->wasPressed) lockLastSkill = true;
  last->PlayAnimation(this, false);
  last->nextActivateTimeLoop = noTime;
  last->chargeCounter = 0;
  if (slots::isKind(*last, Kinds::Charged)) {
    if (const auto panel = slots::panelOf(playerID())) panel->UpdateChargeIndicator(-1, {}, 0);
    slots::showCharging(*this, *last->skill, false);
  }
  DisableSkill(last);
}

// --- A perk of warriors: raising the shield makes thunder strike around them ---

void PlayerController::OnAcitvateSkill(Ref<CharacterSkill> skill) {
  using Perks = PerkEffectTypes;
  const Ref<Character> hero = Hero();
  int cooldown = 0;
  if (!hero || hero->charClass != CharacterClasses::WARRIOR ||
      skill->animationID != Triggers::Block)
    return;
  if (engine::time::nowSeconds() < hero->perk_war_blockThunderTimer ||
      !hero->HasPassiveParam(Perks::perk_war_blockThunder_dmgTimer, cooldown))
    return;

  Ref<Debuff> sign;
  const int percent = hero->GetPassiveParam(Perks::perk_war_blockThunder_debuff);
  const Ref<Debuff> shared =
      AssetsContainerManager::shared(&AssetsContainerManager::eff_d_hunterSign);
  if (percent > 0 && shared) {
    constexpr float seconds = 6;
    sign = engine::clone(shared);
    sign->time(seconds);
    sign->timeReal(seconds);
    sign->value(static_cast<float>(percent));
  }
  DamageStruct thunder;
  thunder.SetDamageType(c::DamageTypes::Phys_bludge, 1.5f * static_cast<float>(hero->DamageFull()));
  const int stun = hero->GetPassiveParam(Perks::perk_war_blockThunder_stunChance);
  ShakeCameraInstance(0.07f, 0.12f, false);
  StrikeByThunder(thunder, static_cast<float>(stun) * 0.01f, sign);
  hero->perk_war_blockThunderTimer = engine::time::nowSeconds() + static_cast<float>(cooldown);
  if (hero->effectManager) hero->effectManager->OnPerkUsed(PassiveSkillTypes::Warrior_BlockThunder);
}

void PlayerController::StrikeByThunder(const DamageStruct& damage, float stunChance,
                                       Ref<Debuff> debuff) {
  constexpr float radius = 3;
  for (const Ref<engine::Collider>& near :
       engine::physics::inCircle(object().position(), radius, targets)) {
    if (!near) continue;
    const engine::Vec3 place = near->object().position();
    if (const auto other = near->get<Creature>(); other && !ObstacleToTarget(place, true, false)) {
      if (other->faction == _creature->faction) continue;
      other->SetDamage(damage, {.source = this, .strAttack = true});
      if (!other) continue;
      if (stunChance > 0 && stunChance > engine::random().unit() && _creature->stuning)
        other->AddEffect(_creature->stuning);
      if (debuff && !other->BuffsContainsType(DebuffTypes::HunterSign)) other->AddEffect(debuff);
    } else if (const auto container = near->get<Container>();
               container && container->canBeDestroyedByTrap &&
               !ObstacleToTarget(place, false, false)) {
      blow::damageContainer(*_creature, *container, 0.5f * _creature->attackDamageContainers);
    }
  }
}
