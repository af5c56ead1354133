#pragma once

#include <map>
#include <utility>
#include <vector>

#include "engine/core/types/values.h"
#include "game/heroes/forward.h"

ENUM(VisualEffectTarget, Character = 0, Weapon = 1, ActiveHand = 2, Projectile = 3, HitPoint = 4,
     SecondaryHand = 5, MercenariesAndPets = 6, Summons = 7)

ENUM(VisualEffectTrigger, Always = 0, OnAttack = 1, OnHit = 2, OnManual = 3, OnPerkReady = 4,
     OnPerkUsed = 5)

// Local effects follow their target; global ones stay where they were created.
ENUM(VisualEffectScope, Local = 0, Global = 1)

// A visible effect of a perk on the hero, the weapon or companions.
struct PassiveVisualEffect {
  engine::Ref<engine::SceneObject> effectPrefab;
  VisualEffectTarget target = VisualEffectTarget::Character;
  VisualEffectTrigger trigger = VisualEffectTrigger::Always;
  VisualEffectScope scope = VisualEffectScope::Local;
  bool looped = false;  // until it is removed
  float duration = 2;   // seconds, unless looped; 0 or less: unlimited
  int requiredLevel = 0;
  engine::Vec2 offset;
  bool isLocalOffset = true;
  bool inheritRotation = false;
  float additionalRotation = 0;  // degrees
  float camShakePower = 0;       // 0: none
  float camShakeDuration = 0.12f;
  std::vector<engine::Ref<engine::Sound>> sfx_onActivate;
};

// Shows the effects of a hero's perks when these are ready, used, enabled or disabled.
class PassiveVisualEffectManager {
 public:
  explicit PassiveVisualEffectManager(engine::Ref<Character> character);

  // State. Effects without a perk are listed under _Null.
  engine::Ref<Character> character;
  std::map<std::pair<PassiveSkillTypes, const PassiveVisualEffect*>,
           engine::Ref<engine::SceneObject>>
      activeEffects;
  std::map<PassiveSkillTypes, bool> perkReadyStates;
  std::map<PassiveSkillTypes, bool> effectStates;
  engine::Vec2 lastHitPoint;
  engine::Ref<engine::SceneObject> hitPointObject;

  // Events of a perk. Without an effect, triggers all that have OnManual.
  void TriggerEffect(PassiveSkillTypes skillType, const PassiveVisualEffect* effect = nullptr);
  void OnPerkReady(PassiveSkillTypes skillType);
  void OnPerkUsed(PassiveSkillTypes skillType);
  void OnGetHit(PassiveSkillTypes skillType);
  void SetHitPoint(engine::Vec2 hitPoint);

  // Lasting effects
  void ToggleEffect(PassiveSkillTypes skillType, bool enable);
  void ToggleEffect(const PassiveVisualEffect& effect, bool enable);
  bool IsEffectActive(const PassiveVisualEffect& effect) const;
  void RemoveAllEffectsForSkill(PassiveSkillTypes skillType);

 private:
  using Key = decltype(activeEffects)::key_type;

  engine::Ref<engine::SceneObject> GetTargetTransform(VisualEffectTarget target);
  engine::Ref<engine::SceneObject> GetActiveHandTransform(bool altHand) const;
  void EnsureHitPointObject();
  bool isActive(const Key& key) const;
  void remove(const Key& key);
};
