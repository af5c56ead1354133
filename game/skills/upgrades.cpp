#include "game/skills/upgrades.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(UpgradeClass, valueDefault, valuePerLvl, percents, plus, id, translate, onlyOdd, notInt,
       step, Custom_RU, Custom_EN, replaceTexts, customLvls, customValues, customTranslateArray)

ASSET(SO_Skill, nameID, defaultClass, enumIndex, lvl, icon, _default, _skillTitle,
      _skillDescription, upgrades, workAsSkill, skillEffect, customObject)

COMPONENT(Skill, _skillHolder, img_skillIcon, upgrades)

std::string UpgradeClass::GetTranslate(int lvl, bool showPrevLvl) const { return UNBUILT(); }

std::string UpgradeClass::GetValue(const std::string& text, int lvl, float customValue) const {
  return UNBUILT();
}

std::string SO_Skill::Name() const { return UNBUILT(); }

std::string SO_Skill::Description() const { return UNBUILT(); }

std::string SO_Skill::Upgrage(int lvl) const { return UNBUILT(); }

std::string SO_Skill::UpgrageClear() const { return UNBUILT(); }

void SO_Skill::ReloadSkill() { UNBUILT(); }

void SO_Skill::SaveSkill() const { UNBUILT(); }

void SO_Skill::CopySkill(const SO_Skill& s2, engine::Ref<SO_Skill>& s1) { UNBUILT(); }

std::string Skill::GetID() const { return UNBUILT(); }

engine::Ref<engine::Picture> Skill::GetIcon() const { return UNBUILT(); }

bool Skill::IsDefault() const { return UNBUILT(); }

std::string Skill::Name() const { return UNBUILT(); }

std::string Skill::Description() const { return UNBUILT(); }

void Skill::ReloadSkill() { UNBUILT(); }

void Skill::SaveSkill() const { UNBUILT(); }
