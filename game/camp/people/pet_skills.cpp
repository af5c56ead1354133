#include "game/camp/people/pet_skills.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/variable.h"
#include "game/monsters/companion.h"

RECORD(PetSkillEffect, index, effectType, newBehaviors, newBehaviors2, addEffectPassive,
       passiveType, passiveValue, customType, customValue, debuff)
RECORD(PetSkillLvl, index, price_skillPoints, price_gems, effects)
ASSET(PetSkill, identifier, _uniqueID, _skillTitle, _skillDescription, skillIcon, effectLvls,
      defaultAvailable, enabledInGameSkill, conditions, incompatibleSkills)
ASSET(PetSkillsDB, allSkills)

engine::Ref<PetSkillsDB> PetSkillsDB::_instance;

int PetSkillEffect::GetValue() const {
  return effectType == EffectType::CustomType          ? customValue
         : effectType == EffectType::PassiveSkillsType ? passiveValue
                                                       : 0;
}

void PetSkillEffect::ChangeValue(int increment) {
  if (effectType == EffectType::CustomType) customValue += increment;
  if (effectType == EffectType::PassiveSkillsType) passiveValue += increment;
}

// The companion's PetPassiveSkills add up the effects of all its skills.
void PetSkillEffect::ActivateEffect(MobPet& pet) const {
  PetPassiveSkills& skills = *pet.petSkillsSystem;
  switch (effectType) {
    case EffectType::AddBehavior:
      return skills.give(pet, newBehaviors);
    case EffectType::AddAdditionalBehavior:
      return skills.give(pet, newBehaviors2);
    case EffectType::AddPassiveBuff:
      if (!pet.BuffsContains(addEffectPassive, true)) pet.AddEffect(addEffectPassive);
      return;
    case EffectType::PassiveSkillsType:
      return skills.AddParams(passiveType, passiveValue);
    case EffectType::CustomType:
      return skills.AddParams(customType, customValue);
    case EffectType::None:
    case EffectType::DebuffType:
      return;
  }
}

void PetSkillEffect::RemoveEffects(MobPet& pet) const {
  PetPassiveSkills& skills = *pet.petSkillsSystem;
  switch (effectType) {
    case EffectType::AddBehavior:
      return skills.takeBack(pet, newBehaviors);
    case EffectType::AddAdditionalBehavior:
      return skills.takeBack(pet, newBehaviors2);
    case EffectType::AddPassiveBuff:
      if (pet.BuffsContains(addEffectPassive, true)) pet.RemoveEffect(addEffectPassive);
      return;
    case EffectType::PassiveSkillsType:
      return skills.AddParams(passiveType, -passiveValue);
    case EffectType::CustomType:
      return skills.AddParams(customType, -customValue);
    case EffectType::None:
    case EffectType::DebuffType:
      return;
  }
}

int PetSkillLvl::GetValue(std::size_t effect) const {
  return effect < effects.size() ? effects[effect].GetValue() : 0;
}

void PetSkillLvl::ActivateEffects(MobPet& pet) const {
  for (const PetSkillEffect& effect : effects) effect.ActivateEffect(pet);
}

void PetSkillLvl::RemoveEffects(MobPet& pet) const {
  for (const PetSkillEffect& effect : effects) effect.RemoveEffects(pet);
}

// --- Skills ---

static std::string unlockKey(const PetSkill& skill) { return "PetSkl_" + skill.identifier; }

bool PetSkill::CheckConditions() const {
  return std::ranges::all_of(conditions,
                             [](const auto& condition) { return condition->IsPerformed(); });
}

bool PetSkill::IsAvailable() const {
  return enabledInGameSkill &&
         (defaultAvailable || FileBasedPrefs::GetInt(unlockKey(*this), 0) != 0 ||
          CheckConditions());
}

void PetSkill::Activate() { FileBasedPrefs::SetInt(unlockKey(*this), 1); }

const PetSkillLvl& PetSkill::levelNear(int lvl) const {
  return effectLvls.at(std::size_t(std::clamp(lvl, 0, std::max(MaxLvl(), 0))));
}

int PetSkill::GetPricePoints(int lvl) const { return levelNear(lvl).price_skillPoints; }

int PetSkill::GetPriceGems(int lvl) const { return levelNear(lvl).price_gems; }

bool PetSkill::CanUpgrade(int lvl, int classIndex) const {
  if (lvl > 1) return false;
  const int points = FileBasedPrefs::GetInt(keys::curPoints + std::to_string(classIndex), 0);
  return points >= GetPricePoints(lvl + 1) &&
         FileBasedPrefs::GetInt(keys::gems, 0) >= GetPriceGems(lvl + 1);
}

void PetSkill::ActivateEffects(engine::Ref<MobPet> pet, int lvl) const {
  effectLvls.at(std::size_t(lvl)).ActivateEffects(*pet);
}

void PetSkill::RemoveEffects(engine::Ref<MobPet> pet, int lvl) const {
  effectLvls.at(std::size_t(lvl)).RemoveEffects(*pet);
}

std::string PetSkill::GetTitle(int lvl) const {
  constexpr const char* marks[] = {" (I)", " (II)", " (III)"};
  return _skillTitle.text() + (lvl >= 0 && lvl < 3 ? marks[lvl] : "");
}

static std::string incompatibilities(const PetSkill& skill) {
  using engine::texts::translate;
  std::string titles;
  for (const auto& other : skill.incompatibleSkills)
    titles += (titles.empty() ? "" : ", ") +
              engine::texts::format(translate("PassiveSkills/UI/IncompatibleSkill"),
                                    {other->GetTitle(-1)});
  return "\n<color=red>" + translate("PassiveSkills/UI/IncompatibleSkills") + " " + titles +
         "</color>";
}

std::string PetSkill::GetDescription(int lvl) const {
  std::string text = _skillDescription.text();
  if (text.empty()) return "- EMPTY -";
  if (lvl >= int(effectLvls.size()) || effectLvls.empty()) return "- effectLvls is empty -";
  for (const char* slot : {"{0}", "{1}", "{2}"})
    text = replaceAll(text, slot, std::string("<color=yellow>") + slot + "</color>");
  if (!incompatibleSkills.empty()) text += incompatibilities(*this);
  const PetSkillLvl& level = levelNear(lvl);
  return engine::texts::format(text, {level.GetValue(0), level.GetValue(1), level.GetValue(2)});
}

// --- All of them ---

engine::Ref<PetSkillsDB> PetSkillsDB::Instance() {
  Load();
  return _instance;
}

void PetSkillsDB::Load() {
  if (!_instance) _instance = engine::resources::find<PetSkillsDB>("PetSkillsDatabase");
}

std::vector<engine::Ref<PetSkill>> PetSkillsDB::GetAllSkills(bool onlyAvailables) const {
  std::vector<engine::Ref<PetSkill>> skills = allSkills;
  if (onlyAvailables)
    std::erase_if(skills, [](const auto& skill) { return !skill->enabledInGameSkill; });
  return skills;
}

std::vector<engine::Ref<PetSkill>> PetSkillsDB::GetAvailableSkills() const {
  std::vector<engine::Ref<PetSkill>> skills = allSkills;
  std::erase_if(skills, [](const auto& skill) { return !skill->IsAvailable(); });
  return skills;
}

engine::Ref<PetSkill> PetSkillsDB::GetByIndex(int index) const {
  const auto found =
      std::ranges::find_if(allSkills, [&](const auto& skill) { return skill->_uniqueID == index; });
  return found != allSkills.end() ? *found : nullptr;
}

engine::Ref<PetSkill> PetSkillsDB::GetByIdentifier(const std::string& id) const {
  const auto found =
      std::ranges::find_if(allSkills, [&](const auto& skill) { return skill->identifier == id; });
  return found != allSkills.end() ? *found : nullptr;
}
