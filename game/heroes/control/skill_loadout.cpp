// PlayerController: which skill is in which slot.
#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/net/character_net_controller.h"
#include "game/skills/skills_data_base.h"

using engine::Ref;
using ClassSkills = SkillsDataBase::CharacterSkillsData;

namespace {

constexpr SkillType allSlots[] = {SkillType::SpeedAttack, SkillType::StrengthSkill,
                                  SkillType::SpecialSkill};

// Where each class's selected skills are stored, in the order of CharacterClasses.
struct ClassRow {
  ClassSkills SkillsDataBase::*skills;
  void (*remember)(Controller&, int spd, int str, int spec);
};
const ClassRow classRows[] = {
    {&SkillsDataBase::skills_warrior,
     [](Controller& c, int spd, int str, int spec) {
       c.warriorSkill_Speed = WarriorSkillsSpeed(spd);
       c.warriorSkill_Strength = WarriorSkillsStrength(str);
       c.warriorSkill_Special = WarriorSkillsSpecial(spec);
     }},
    {&SkillsDataBase::skills_archer,
     [](Controller& c, int spd, int str, int spec) {
       c.archerSkill_Speed = ArcherSkillsSpeed(spd);
       c.archerSkill_Strength = ArcherSkillsStrength(str);
       c.archerSkill_Special = ArcherSkillsSpecial(spec);
     }},
    {&SkillsDataBase::skills_wizard,
     [](Controller& c, int spd, int str, int spec) {
       c.wizardSkill_Speed = WizardSkillsSpeed(spd);
       c.wizardSkill_Strength = WizardSkillsStrength(str);
       c.wizardSkill_Special = WizardSkillsSpecial(spec);
     }},
    {&SkillsDataBase::skills_hunter,
     [](Controller& c, int spd, int str, int spec) {
       c.hunterSkill_Speed = HunterSkillsSpeed(spd);
       c.hunterSkill_Strength = HunterSkillsStrength(str);
       c.hunterSkill_Special = HunterSkillsSpecial(spec);
     }},
    {&SkillsDataBase::skills_berserk,
     [](Controller& c, int spd, int str, int spec) {
       c.bersSkill_Speed = BerserkerSkillsSpeed(spd);
       c.bersSkill_Strength = BerserkerSkillsStrength(str);
       c.bersSkill_Special = BerserkerSkillsSpecial(spec);
     }},
    {&SkillsDataBase::skills_necrom,
     [](Controller& c, int spd, int str, int spec) {
       c.NecroSPD = NecromSkillSpeed(spd);
       c.NecroSTR = NecromSkillStrength(str);
       c.NecroSPEC = NecromSkillSpecial(spec);
     }},
};

// The stored index may come from another version. If it is invalid, the first skill is used.
int validIndex(int chosen, const std::vector<SkillHolder>& skills) {
  return chosen >= 0 && chosen < static_cast<int>(skills.size()) ? chosen : 0;
}

Ref<CharacterSkill> skillAt(const std::vector<SkillHolder>& skills, int index) {
  return skills.empty() ? nullptr : skills[static_cast<std::size_t>(index)].skill;
}

Ref<SkillsDataBase> catalogue() { return engine::resources::find<SkillsDataBase>("SkillsDB"); }

int chosenAtHome(CharacterClasses heroClass, SkillType slot) {
  constexpr const char* names[] = {"_spd", "_str", "_spc"};
  return FileBasedPrefs::GetInt("curSkill" + std::to_string(int(heroClass)) + names[int(slot)], 0);
}

void sendStatsToPeers(const PlayerController& hero) {
  if (!Controller::IsConnected() || !hero._creature->NetConfirm()) return;
  if (const auto net = hero.get<CharacterNetController>()) net->UpdateCharacterStats();
}

// Some weapons only replace the skill of classes that do not normally use them.
bool isOwnWeapon(const Character& hero) {
  return hero.Weapon && hero.Weapon->replaceSkillOnlyOtherClass &&
         hero.Weapon->weaponType == hero.weaponType;
}

// Returns the worn items that replace a skill.
std::vector<Ref<SO_ItemEquip>> skillGivers(const Character& hero) {
  std::vector<Ref<SO_ItemEquip>> all;
  for (const Ref<SO_ItemEquip>& item :
       {Ref<SO_ItemEquip>(isOwnWeapon(hero) ? nullptr : hero.Weapon),
        Ref<SO_ItemEquip>(hero.Shield), Ref<SO_ItemEquip>(hero.Body), Ref<SO_ItemEquip>(hero.Head)})
    if (item && item->defaultSkill) all.push_back(item);
  return all;
}

void keepChoices(PlayerController& hero) {
  for (const SkillType slot : allSlots) {
    const auto& [chosen, insteadOf] = hero.skillChoices[static_cast<std::size_t>(slot)];
    if (!chosen || hero.GetSkill(slot)->skill != insteadOf) continue;
    for (const SkillHolder& choice : hero.GetReplaceSkills(slot)) {
      if (choice.skill != chosen) continue;
      hero.SetSkill(slot, chosen, choice.lvl, choice.customLvlStat);
      hero.GetSkill(slot)->LoadSkill();
    }
  }
}

}  // namespace

Ref<CharacterSkill> slots::learntSkill(CharacterClasses heroClass, SkillType slot) {
  constexpr std::vector<SkillHolder> ClassSkills::*lists[] = {
      &ClassSkills::skills_Speed, &ClassSkills::skills_Power, &ClassSkills::skills_Special};
  const Ref<SkillsDataBase> all = catalogue();
  const auto& skills = (*all).*classRows[int(heroClass)].skills.*lists[int(slot)];
  return skillAt(skills, validIndex(chosenAtHome(heroClass, slot), skills));
}

int PlayerController::GetSkillLvlFromStat(CharacterStats stat) const {
  const Ref<Character> hero = Hero();
  switch (stat) {
    case CharacterStats::STR:
      return (hero->Att_Strength() + 1) / 2;
    case CharacterStats::AGL:
      return (hero->Att_Agility() + 1) / 2;
    case CharacterStats::END:
      return (hero->Att_Endurance() + 1) / 2;
    case CharacterStats::INT:
      return (hero->Att_Intelegence() + 1) / 2;
    default:
      return 0;
  }
}

void PlayerController::SetSkill(SkillType slot, Ref<CharacterSkill> skill, int customLvl,
                                CharacterStats customStat) {
  CharacterSkillHolder* holder = GetSkill(slot);
  if (!skill || !holder) return;
  if (holder->skill && IsSkillActive(holder)) {
    SkillStop(slot, false, true);
    std::erase(activeSkills, holder);
  }
  holder->skill = skill;
  holder->customLvlStat = customStat;  // determines whether the skill has a stored level
  if (customLvl < 0)
    holder->LoadSkill();
  else
    holder->lvl = std::max(customLvl, 1);
  sendStatsToPeers(*this);
}

void PlayerController::AddCustomSkill(SkillType slot, Ref<CharacterSkill> skill, int customLvl,
                                      CharacterStats customStat) {
  SetSkill(slot, skill, customLvl == 0 ? 1 : customLvl, customStat);
}

// --- Skills chosen by the player, dealt by the tower, or from equipment ---

void PlayerController::LoadDefault(bool initLoad) {
  const Ref<Character> hero = Hero();
  if (!hero) return;
  if (!initLoad) {
    for (const SkillType slot : allSlots) {
      if (GetSkill(slot)->skill == GetSkillDefault(slot) || !IsSkillActive(slot)) continue;
      SkillStop(slot, false, true);
      std::erase(activeSkills, GetSkill(slot));
    }
  }
  if (TowerMod::isActive(TowerMod::ModTypes::RandomSkillsEachFloor)) {
    if (initLoad) {
      LoadRandomSkills(hero->charClass);
    } else {
      LoadSkills_DrinkMaster();
      LoadSkillsFromEquip();
    }
  } else {
    LoadDefaultRPC(hero->charClass, chosenAtHome(hero->charClass, SkillType::SpeedAttack),
                   chosenAtHome(hero->charClass, SkillType::StrengthSkill),
                   chosenAtHome(hero->charClass, SkillType::SpecialSkill));
    if (initLoad) RememberDefaults();
    LoadSkillsFromEquip();
  }
  keepChoices(*this);
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->UpdateSkillsIcons();
  if (EnsureAnim()) anim->set("ClassIndex", static_cast<int>(hero->charClass));
  sendStatsToPeers(*this);
}

void PlayerController::LoadDefaultRPC(CharacterClasses characterClass, int spd, int str, int spec) {
  const Ref<SkillsDataBase> all = catalogue();
  const auto index = static_cast<std::size_t>(characterClass);
  if (all && index < std::size(classRows)) {
    const ClassRow& row = classRows[index];
    const ClassSkills& skills = (*all).*row.skills;
    spd = validIndex(spd, skills.skills_Speed);
    str = validIndex(str, skills.skills_Power);
    spec = validIndex(spec, skills.skills_Special);
    row.remember(*this, spd, str, spec);
    characterSkillHolder_Spd.skill = skillAt(skills.skills_Speed, spd);
    characterSkillHolder_Str.skill = skillAt(skills.skills_Power, str);
    characterSkillHolder_Spec.skill = skillAt(skills.skills_Special, spec);
  }
  for (const SkillType slot : allSlots) {
    GetSkill(slot)->customLvlStat = CharacterStats::_null;
    GetSkill(slot)->LoadSkill();
  }
}

void PlayerController::RememberDefaults() {
  def_skillsCached_spd = characterSkillHolder_Spd.skill;
  def_skillsCached_str = characterSkillHolder_Str.skill;
  def_skillsCached_spec = characterSkillHolder_Spec.skill;
}

void PlayerController::LoadRandomSkills(CharacterClasses characterClass) {
  StopAllSkills(true, false);
  StopCharges();
  if (const Ref<SkillsDataBase> all = catalogue())
    for (const SkillType slot : allSlots)
      SetSkill(slot, all->GetRandomSkill(characterClass, slot), -1, CharacterStats::_null);
  RememberDefaults();
  LoadSkillsFromEquip();
}

void PlayerController::LoadSkills_DrinkMaster() {
  for (const SkillType slot : allSlots)
    SetSkill(slot, GetSkillDefault(slot), -1, CharacterStats::_null);
}

void PlayerController::LoadSkillsFromEquip() {
  const Ref<Character> hero = Hero();
  const auto apply = [this](const SO_ItemEquip& item) {
    SetSkill(item.defSkillType, item.defaultSkill, GetSkillLvlFromStat(item.defSkillStat),
             item.defSkillStat);
  };
  if (hero->Weapon && !isOwnWeapon(*hero)) apply(*hero->Weapon);
  if (hero->Head) apply(*hero->Head);
  if (hero->Shield) apply(*hero->Shield);
}

Ref<CharacterSkill> PlayerController::GetSkillDefault(SkillType slot) const {
  switch (slot) {
    case SkillType::SpeedAttack:
      return def_skillsCached_spd;
    case SkillType::StrengthSkill:
      return def_skillsCached_str;
    case SkillType::SpecialSkill:
      return def_skillsCached_spec;
  }
  return {};
}

std::vector<SkillHolder> PlayerController::GetReplaceSkills(
    SkillType slot, std::vector<Ref<SO_Item>>* items) const {
  std::vector<SkillHolder> all{{GetSkillDefault(slot), 0, CharacterStats::_null}};
  if (items) items->push_back({});
  for (const Ref<SO_ItemEquip>& item : skillGivers(*Hero())) {
    if (item->defSkillType != slot) continue;
    all.emplace_back(item->defaultSkill, GetSkillLvlFromStat(item->defSkillStat),
                     item->defSkillStat);
    if (items) items->push_back(item);
  }
  return all;
}

bool PlayerController::HasReplaceSkills(SkillType slot) const {
  const std::vector<Ref<SO_ItemEquip>> all = skillGivers(*Hero());
  return std::any_of(all.begin(), all.end(),
                     [slot](const auto& item) { return item->defSkillType == slot; });
}

void PlayerController::ChooseSkill(SkillType slot, Ref<CharacterSkill> skill) {
  SkillChoice& choice = skillChoices[static_cast<std::size_t>(slot)];
  choice = {};
  LoadDefault(false);
  choice = {skill, GetSkill(slot)->skill};
  LoadDefault(false);
}
