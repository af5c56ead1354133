// PlayerController: charged and held skills.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/heroes/character.h"
#include "game/heroes/control/charge_time.h"
#include "game/heroes/control/skill_slots.h"
#include "game/skills/effects/charge_particles.h"
#include "game/ui/hud/character_stats_ui.h"

using engine::Ref;
using engine::SceneObject;
using Kinds = CharacterSkill::SkillTypes;

namespace {

constexpr int fullyCharged = -1;
constexpr float noTime = -1;

float agilityFactor(const Character& hero) {
  return chargeTimeFactor(hero.Att_Agility(), hero.chargeSpeedMod);
}

float segmentSeconds(const Character& hero, const CharacterSkill& skill) {
  float seconds = chargeSegment(skill.altActionDelay, agilityFactor(hero));
  if (hero.BuffsContainsType(DebuffTypes::FightSpeedReduce)) seconds *= 2;
  for (const BuffTypes haste : {BuffTypes::SpeedMoveAndFight, BuffTypes::SpeedMoveAndFight_Passive})
    if (const Ref<Buff> buff = hero.BuffsGet(haste)) seconds *= 1 - 0.01f * buff->value();
  return seconds;
}

bool canCharge(const CharacterSkillHolder& holder, int level) {
  return slots::isKind(holder, Kinds::Charged) && !holder.skill->skillCharges.empty() &&
         level >= holder.skill->skillCharges.front().lvlsInterval.x;
}

// Shows or hides the glow, which only appears with the first full segment.
void showGlow(const Ref<SceneObject>& particles, bool on) {
  if (particles && particles->childCount() > 1) particles->child(1)->setActive(on);
}

}  // namespace

void PlayerController::ChargedSkill() {
  CharacterSkillHolder* last = GetLastActiveSkill();
  if (!last || last->nextActivateTimeLoop <= 0) return;
  CharacterSkillHolder& holder = *last;
  const Ref<Character> hero = Hero();
  const float segment = segmentSeconds(*hero, *holder.skill);
  ShowCharge(holder, segment);
  const int level = slots::fullLevel(*this, holder);
  if (engine::time::nowSeconds() < holder.nextActivateTimeLoop) {
    if (holder.wasPressed || !canCharge(holder, level)) return;
    if (holder.chargeCounter > 0) {
      --holder.chargeCounter;  // the segment in progress is lost, but the paid attack is not
      holder.nextActivateTimeLoop = engine::time::nowSeconds();
    }
    return ActivateCharge(holder);
  }
  if (hero->art_autoCharge && holder.chargeCounter == fullyCharged &&
      !holder.skill->ignoreAutoCharge) {
    needResetCharge = true;
    holder.wasPressed = false;
  }
  if (!holder.wasPressed) {
    if (!canCharge(holder, level)) return;
    if (stealth) StopSkills();
    return ActivateCharge(holder);
  }
  switch (holder.skill->skillType) {
    case Kinds::Charged:
      return NextSegment(holder, segment);
    case Kinds::CustomLongPress:
      return LastSkillCustomLongPress();
    case Kinds::LongPress: {
      const float due = holder.nextActivateTimeLoop, now = engine::time::nowSeconds();
      LastSkillAnimationEvent({});
      holder.nextActivateTimeLoop =
          std::max(due + hero->AttackSpeedLongPressDelay(*holder.skill), now);
      return;
    }
    default:
      return LastSkillAnimationEvent({});
  }
}

void PlayerController::ShowCharge(const CharacterSkillHolder& holder, float segment) {
  const CharacterSkill& skill = *holder.skill;
  const Ref<CharacterStatsUI> panel = controlled ? slots::panelOf(playerID()) : nullptr;
  const int segments = skill.MaxChargeLvl(this, slots::fullLevel(*this, holder));
  if (!slots::isKind(holder, Kinds::Charged) || segments == 0) {
    if (!std::exchange(chargeWasEnabled, false)) return;
    if (panel) panel->UpdateChargeIndicator(-1, {}, 0);
    for (const Ref<SceneObject>& particles : chargeParticles_List)
      if (particles) particles->setActive(false);
    return;
  }
  if (holder.chargeCounter > 0) {
    const float progress = (segment * static_cast<float>(holder.chargeCounter) -
                            (holder.nextActivateTimeLoop - engine::time::nowSeconds())) /
                           (segment * static_cast<float>(segments));
    if (panel) panel->UpdateChargeIndicator(progress, skill.skillIcon, segments);
    PlaceChargeParticles(skill, std::clamp(progress, 0.f, 1.f));
  }
  if (panel) panel->UpdateChargePosition();
  chargeWasEnabled = true;
}

// The particles move together as the charge grows.
void PlayerController::PlaceChargeParticles(const CharacterSkill& skill, float progress) {
  const std::size_t count =
      std::min(skill.chargeParticlesPos_start.size(), skill.chargeParticlesPos_end.size());
  for (std::size_t i = 0; i < count && chargeParticles_Template; ++i) {
    if (i >= chargeParticles_List.size())
      chargeParticles_List.push_back(
          engine::spawn(chargeParticles_Template, _creature->heroSpriteTransform()));
    const engine::Vec2 from = skill.chargeParticlesPos_start[i],
                       to = skill.chargeParticlesPos_end[i];
    chargeParticles_List[i]->localPosition(from + (to - from) * progress);
  }
}

void PlayerController::NextSegment(CharacterSkillHolder& holder, float segment) {
  const CharacterSkill& skill = *holder.skill;
  const int level = slots::fullLevel(*this, holder);
  if (holder.chargeCounter == fullyCharged || !canCharge(holder, level)) return;
  const int segments = skill.MaxChargeLvl(this, level);
  const ChargeParticles* looks = slots::chargeLooks(*this, holder);
  const bool isFull = holder.chargeCounter >= segments;

  if (isFull || holder.chargeCounter > 0) {
    if (controlled) {
      ShakeCameraInstance(0.1f, isFull ? 0.1f : 0.05f, false);
      if (const auto panel = slots::panelOf(playerID())) {
        if (isFull) panel->UpdateChargeIndicator(1, skill.skillIcon, segments);
        panel->ShakeChargeIndicator(isFull ? 1.35f : 1, isFull);
      }
    }
    if (looks) looks->SpawnParticles(this);
    if (looks) isFull ? looks->PlaySfxOnComplete(this) : looks->PlaySfxOnCharge(this);
    for (const Ref<SceneObject>& particles : chargeParticles_List) showGlow(particles, true);
    if (isFull) {
      holder.chargeCounter = fullyCharged;
      return;
    }
  } else {
    if (looks) looks->PlaySfxOnStart(this);
    for (std::size_t i = 0; i < chargeParticles_List.size(); ++i)
      if (chargeParticles_List[i])
        chargeParticles_List[i]->setActive(i < skill.chargeParticlesPos_start.size());
    const auto [paid, price] = skill.TryUseSt(this, level);
    if (!paid) return ActivateCharge(holder);
    changeMpCounter = price * 1.5f;
  }

  ++holder.chargeCounter;
  holder.nextActivateTimeLoop = engine::time::nowSeconds() + segment;
  if (!anim) return;
  constexpr float fastest = 3.8f;
  const Ref<Character> hero = Hero();
  const float speed =
      hero->AttackSpeed(skill.animationSpeedAgilityMultiplier, skill.animationSpeedUseWeaponMod) *
      skill.animationSpeedMod;
  anim->set("speedAttack", std::clamp(speed, 0.f, fastest) + 0.3f * agilityFactor(*hero) +
                               0.01f * static_cast<float>(hero->chargeSpeedMod));
  slots::showCharging(*this, skill, true);
}

void PlayerController::ActivateCharge(CharacterSkillHolder& holder) {
  constexpr float tooEarly = 0.3f;  // seconds that the first segment may lack
  const Ref<Character> hero = Hero();
  const int level = holder.usedLevel = slots::nextLevel(*this, holder);
  slots::showCharging(*this, *holder.skill, false);
  DamageStruct damage = hero->DamageFull();
  if (int perk = 0;
      hero->HasPassiveParam(PerkEffectTypes::special_mana_dmgPercentFromMpPrice, perk))
    damage = damage * (1 + changeMpCounter * static_cast<float>(perk) * 0.01f);
  const float left = holder.nextActivateTimeLoop - engine::time::nowSeconds();
  if (holder.nextActivateTimeLoop > 0 && (holder.chargeCounter != 0 || left <= tooEarly)) {
    holder.skill->ActivateCharge(damage, this, level, holder.chargeCounter, holder.wasPressed);
    hero->GetSkillLvlsModifiers(true);
    StopSkills();
  }
  holder.chargeCounter = 0;
  holder.nextActivateTimeLoop = noTime;
  changeMpCounter = 0;
  if (controlled)
    if (const auto panel = slots::panelOf(playerID())) panel->UpdateChargeIndicator(-1, {}, -1);
  if (const ChargeParticles* looks = slots::chargeLooks(*this, holder))
    looks->DisableParticles(this);
  ConsumePendingAnimSkill(&holder);
  DisableSkill(&holder);
  HideCharge();
}

void PlayerController::HideCharge() {
  for (const Ref<SceneObject>& particles : chargeParticles_List) {
    if (!particles) continue;
    showGlow(particles, false);
    particles->setActive(false);
  }
}

void PlayerController::StopCharges() {
  for (CharacterSkillHolder* holder :
       {&characterSkillHolder_Spd, &characterSkillHolder_Str, &characterSkillHolder_Spec})
    if (slots::isKind(*holder, Kinds::Charged) && holder->nextActivateTimeLoop > 0)
      ActivateCharge(*holder);
}
