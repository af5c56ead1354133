/*
 * Holds the rules of the cards on offer: what a one-time bonus is worth on a floor, whether a hero
 * meets a perk's conditions, and how a perk's level and looks change. Perks are matched by type
 * throughout, since a hero may hold a copy of the shared asset. Levels are indices from 0 here,
 * and the overloads that take a character change the level first and then refresh the visuals,
 * which depend on it.
 */
#include "game/heroes/perks/perk.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "game/foundation/constants.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_effect.h"

ASSET(Perk, icon)

ASSET(OneTimeBonus, type, _count)

RECORD(PassiveSkillLvl, effects)

RECORD(PassiveSkillPenalty, effects, value, customDescription)

RECORD(PerkRequirements, universalClass, characterClasses, requiredSkills, requiredSkillLvl,
       varialbeConditions)

RECORD(BodyPartsReplacer, customSprite_head, customSprite_body, customSprite_upperArm_L,
       customSprite_upperArm_R, customSprite_foreArm_L, customSprite_foreArm_R, customSprite_hand_L,
       customSprite_hand_R)

ASSET(PassiveSkill, type, skillLvls, visualEffects, bodyPartsReplacer, penaltyValue,
      incompatibleSkills, perkRequirements, _lvl, perkType)

RECORD(PassiveSkillSynergy, requiredPerks, requiredLvl, resultPerks)

RECORD(AuraSettings, radius, auraBuff, auraDebuff, filterByType, targetTypes, activationCondition,
       excludeSource)

RECORD(PassiveSkillEffect, type, value, customGO, customTerm, hideEffect, tenths, auraSettings)

namespace {

using engine::Ref;
using Skills = std::vector<Ref<PassiveSkill>>;

// Whether all wanted perks are held, at this level index or above.
bool holdsAll(const Skills& held, const Skills& wanted, int lvl) {
  // Nothing wanted counts as fulfilled.
  return std::ranges::all_of(wanted, [&](const Ref<PassiveSkill>& one) {
    const auto found =
        std::ranges::find_if(held, [&](const auto& skill) { return skill->type == one->type; });
    return found != held.end() && (*found)->lvl() >= lvl;
  });
}

void replaceBodyParts(const BodyPartsReplacer& parts, Character& hero) {
  const auto replace = [](const Ref<engine::Sprite>& part, const Ref<engine::Picture>& picture) {
    // Both must exist: the hero may lack the part, and an empty picture keeps the present one.
    if (part && picture) part->picture = picture;
  };
  replace(hero.HeadSprite, parts.customSprite_head);
  replace(hero.BodySprite, parts.customSprite_body);
  replace(hero.UpperArm_L, parts.customSprite_upperArm_L);
  replace(hero.UpperArm_R, parts.customSprite_upperArm_R);
  replace(hero.ForeArm_L, parts.customSprite_foreArm_L);
  replace(hero.ForeArm_R, parts.customSprite_foreArm_R);
  replace(hero.Hand_L, parts.customSprite_hand_L);
  replace(hero.Hand_R, parts.customSprite_hand_R);
}

}  // namespace

// --- One-time bonuses ---

int OneTimeBonus::GetValue(int currentFloor) const {
  // The floor is limited before multiplying, which turns negative floors into 0 and keeps the
  // product of a huge floor within int. Gold on floor 1 is 250, raised to 500; floor 10 gives
  // 2500, and from floor 120 on it stays at 30000.
  const auto byDepth = [&](int perFloor, int least, int most) {
    return std::clamp(std::clamp(currentFloor, 0, most) * perFloor, least, most);
  };
  switch (type) {
    case Types::AddGold:
      return byDepth(250, 500, 30000);
    case Types::AddGems:
      return byDepth(5, 1, 100);
    case Types::AddXP:
      return byDepth(200, 200, 12000);
    case Types::AddHP:
    case Types::AddMP:
    case Types::AddDmg:
      return 1;
    default:
      // Bonuses without an amount, such as the random chest.
      return 0;
  }
}

// Counts as floor 1 if none is stored.
int OneTimeBonus::GetValue() const { return GetValue(FileBasedPrefs::GetInt(keys::curDeep, 1)); }

// --- Conditions ---

bool PerkRequirements::IsValid(const Character& character) const {
  // The class matters only if the perk is not universal and its list has entries.
  if (!universalClass && !characterClasses.empty() &&
      std::ranges::find(characterClasses, character.charClass) == characterClasses.end())
    return false;
  const Skills& held = character.PassiveSkills().skills();
  // The size is compared first to spare the search when too few perks are held. The required level
  // is counted from 1 but holdsAll expects an index, so 5 becomes 4.
  if (held.size() < requiredSkills.size() || !holdsAll(held, requiredSkills, requiredSkillLvl - 1))
    return false;
  return std::ranges::all_of(varialbeConditions,
                             [](const auto& variable) { return variable->IsPerformed(); });
}

Ref<PassiveSkill> PassiveSkillSynergy::GetSynergyResult(const Skills& existSkills) const {
  // Here the level is passed on unchanged, because requiredLvl is an index already.
  return holdsAll(existSkills, requiredPerks, requiredLvl) ? resultPerks : nullptr;
}

// --- Levels ---

void PassiveSkill::IncrementLvl(Character& character) {
  // Goes up by one without checking maxLvl, so callers must make sure that a next level exists.
  IncrementLvl();
  ApplyVisualEffects(character);
}

// With five levels, 9 becomes 4. Without any levels maxLvl is -1, and the inner max keeps the
// upper limit from falling below the lower one, which std::clamp does not allow.
void PassiveSkill::SetLvl(int value) { _lvl = std::clamp(value, 0, std::max(maxLvl(), 0)); }

void PassiveSkill::SetLvl(int value, Character& character) {
  SetLvl(value);
  ApplyVisualEffects(character);
}

// One-time bonuses in the list are passed over, as they are not a PassiveSkill.
bool PassiveSkill::AlreadyInList(const std::vector<Ref<Perk>>& skillsList) const {
  return std::ranges::any_of(skillsList, [&](const Ref<Perk>& card) {
    const auto skill = engine::as<PassiveSkill>(card);
    return skill && skill->type == type;
  });
}

// --- Visuals ---

void PassiveSkill::ApplyVisualEffects(Character& character) {
  // The old effects go first, so that those of the new level do not pile up on them. A hero
  // without an effect manager skips this but still gets the new body pictures.
  if (const auto& visuals = character.effectManager) {
    visuals->RemoveAllEffectsForSkill(type);
    // Perks that are ready or active show their effects again in the hero's next step.
    visuals->perkReadyStates.erase(type);
    visuals->effectStates.erase(type);
  }
  TriggerVisualEffect(VisualEffectTrigger::Always, character);
  replaceBodyParts(bodyPartsReplacer, character);
  character.EquipCheckDefaults();
}

// An effect's required level is compared with the index, so 0 shows it from the first level on.
// The manager receives a pointer into visualEffects, so the list must not change for as long as
// that pointer is in use.
void PassiveSkill::TriggerVisualEffect(VisualEffectTrigger trigger, Character& character) {
  if (!character.effectManager) return;
  for (const PassiveVisualEffect& effect : visualEffects)
    if (effect.requiredLevel <= _lvl && effect.trigger == trigger)
      character.effectManager->TriggerEffect(type, &effect);
}

// Returns the templates themselves without spawning anything, and regardless of their trigger.
std::vector<Ref<engine::SceneObject>> PassiveSkill::GetVisualEffects_MercAndPets() const {
  std::vector<Ref<engine::SceneObject>> templates;
  for (const PassiveVisualEffect& effect : visualEffects)
    if (effect.requiredLevel <= _lvl && effect.target == VisualEffectTarget::MercenariesAndPets)
      templates.push_back(effect.effectPrefab);
  return templates;
}
