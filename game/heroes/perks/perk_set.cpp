/*
 * Keeps a hero's perks and bonuses and adds up what they give in perkParams, so that reading a
 * parameter takes one lookup instead of a walk over the perks. AddSkill adds the values of a
 * perk's current level and RemoveSkillParams takes them off again. Both read the level at the time
 * of the call, so it must not change between the two. One-time bonuses are counted in a list of
 * their own, and AddPerk also feeds some of them into the same sums.
 */
#include "game/heroes/perks/perk_set.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/heroes/perks/perk.h"

namespace {

// Bonuses of other types are only counted by AddPerk and change no sum.
constexpr struct {
  OneTimeBonus::Types type;
  PerkEffectTypes parameter;
} permanentBonuses[] = {
    {OneTimeBonus::Types::AddHP, PerkEffectTypes::stats_HP},
    {OneTimeBonus::Types::AddMP, PerkEffectTypes::stats_MP},
    {OneTimeBonus::Types::AddDmg, PerkEffectTypes::stats_DmgMainSkillValue},
};

const std::vector<PassiveSkillEffect>& effectsOf(const PassiveSkill& skill) {
  return skill.skillLvls.at(static_cast<std::size_t>(skill.lvl())).effects;
}

}  // namespace

// --- Perks ---

int CharacterPassiveSkills::perkSlots() const {
  return static_cast<int>(
      std::ranges::count_if(_skills, [](const auto& skill) { return skill->IsPassiveSkill(); }));
}

bool CharacterPassiveSkills::SkillsProgressDone() const {
  // all_of is true for an empty list, so the slot count has to be tested too. Entries that take no
  // slot must also be at their highest level.
  return perkSlots() >= 8 && std::ranges::all_of(_skills, [](const auto& skill) {
           return skill->lvl() >= skill->maxLvl();
         });
}

bool CharacterPassiveSkills::HasPerk(PassiveSkillTypes perkType) const {
  return static_cast<bool>(GetSkill(perkType));
}

engine::Ref<PassiveSkill> CharacterPassiveSkills::GetSkill(PassiveSkillTypes skillType) const {
  for (const auto& skill : _skills)
    if (skill && skill->type == skillType) return skill;
  return {};
}

// Compares by type alone, so the argument's own level is ignored. -1 means not held, because 0 is
// already the first level.
int CharacterPassiveSkills::GetSkillLvl(const PassiveSkill& characterSkill) const {
  const auto held = GetSkill(characterSkill.type);
  return held ? held->lvl() : -1;
}

std::map<PassiveSkillTypes, std::vector<engine::Ref<engine::SceneObject>>>
CharacterPassiveSkills::GetVisualEffects_MercAndPets() const {
  std::map<PassiveSkillTypes, std::vector<engine::Ref<engine::SceneObject>>> all;
  for (const auto& skill : _skills) all[skill->type] = skill->GetVisualEffects_MercAndPets();
  return all;
}

// --- Parameters ---

int CharacterPassiveSkills::GetValue(PerkEffectTypes type) const {
  const auto found = perkParams.find(type);
  return found == perkParams.end() ? 0 : found->second;
}

bool CharacterPassiveSkills::HasValue(PerkEffectTypes type, int& value) const {
  // Written even if the result is false. A gain of 5 and a penalty of 5 add up to 0, which counts
  // as no value.
  value = GetValue(type);
  return value != 0;
}

void CharacterPassiveSkills::AddParams(PerkEffectTypes type, int value) {
  perkParams[type] += value;
}

// --- Changes ---

void CharacterPassiveSkills::AddSkill(engine::Ref<PassiveSkill> newSkill) {
  const auto held = std::ranges::find_if(
      _skills, [&](const auto& skill) { return skill && skill->type == newSkill->type; });
  if (held == _skills.end()) {
    _skills.push_back(newSkill);
  } else {
    // Without this both would count: replacing a 5 with an 8 must give 5 - 5 + 8 = 8, not 13.
    RemoveSkillParams(**held);
    *held = newSkill;
  }

  for (const PassiveSkillEffect& effect : effectsOf(*newSkill)) {
    AddParams(effect.type, effect.value);
    // One object serves all perks with the same effect type, so a higher level keeps the copy made
    // for the lower one.
    if (!effect.customGO || effectObjectsDictionary.contains(effect.type)) continue;
    const auto copy = engine::spawn(effect.customGO);
    copy->setActive(false);
    engine::scenes::keep(copy);
    effectObjectsDictionary[effect.type] = copy;
  }
  // The one penalty value is taken from each listed parameter in full, not shared out among them.
  for (const PerkEffectTypes type : newSkill->penaltyValue.effects)
    AddParams(type, -newSkill->penaltyValue.value);
}

void CharacterPassiveSkills::RemoveSkillParams(const PassiveSkill& skill) {
  for (const PassiveSkillEffect& effect : effectsOf(skill)) AddParams(effect.type, -effect.value);
  for (const PerkEffectTypes type : skill.penaltyValue.effects)
    AddParams(type, skill.penaltyValue.value);
}

void CharacterPassiveSkills::AddPerk(engine::Ref<OneTimeBonus> bonus) {
  bool held = false;
  for (const auto& other : _otherPerksToSave) {
    if (other->type != bonus->type) continue;
    other->CountIncrement();
    held = true;
  }
  if (!held) {
    // Counting happens on a clone, so the bonus passed in keeps its own count.
    const auto own = engine::clone(bonus);
    own->SetCount(1);
    _otherPerksToSave.push_back(own);
  }
  for (const auto& [type, parameter] : permanentBonuses)
    if (type == bonus->type) AddParams(parameter, 1);
}

void CharacterPassiveSkills::RemovePerk(int index) {
  if (index < 0 || index >= static_cast<int>(_skills.size()))
    return engine::log::error("Index out of range: " + std::to_string(index));
  const auto removed = _skills.begin() + index;
  // Must come before the erase, while the perk can still be read. Later perks then move down by
  // one index.
  RemoveSkillParams(**removed);
  _skills.erase(removed);
}

void CharacterPassiveSkills::destroyEffectObjects() {
  for (const auto& [type, object] : effectObjectsDictionary) engine::destroy(object);
  // AddSkill makes no new copy for a type that is still listed, so the entries must go along with
  // their objects.
  effectObjectsDictionary.clear();
}
