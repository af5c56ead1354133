#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/skills/forward.h"
#include "game/skills/holder.h"
#include "game/skills/kinds.h"
#include "game/ui/kit/text_helpers.h"

struct ReplaceText;
struct ReplaceTextContainer;

// A line describing what a level changes.
struct UpgradeClass {
  float valueDefault = 0;
  float valuePerLvl = 0;
  bool percents = false;
  bool plus = false;
  std::string id;
  engine::LocalText translate;
  bool onlyOdd = false;  // shows even numbers one lower
  bool notInt = false;
  int step = 1;                        // levels per increase of the value
  std::vector<std::string> Custom_RU;  // not read
  std::vector<std::string> Custom_EN;  // not read

  // Per level, starting at 0. Levels beyond the end use the last entry.
  std::vector<ReplaceText> replaceTexts;
  std::vector<ReplaceTextContainer> customLvls;
  std::vector<float> customValues;
  std::vector<LocalizedListClass> customTranslateArray;

  std::string GetTranslate(int lvl, bool showPrevLvl) const;
  std::string GetValue(const std::string& text, int lvl, const std::string& customValue) const;
};

// An entry on the hero screen.
class SO_Skill : public engine::Asset {
 public:
  using SkillType = ::SkillType;
  NESTED_ENUM(SkillEffects, activateAnimation = 0, summonPet = 1, spdAttack_Lunge = 2)

  std::string nameID;  // the level is stored as "skill_" plus this; empty: no entry
  CharacterClasses defaultClass{};
  int enumIndex = 0;
  int lvl = 0;  // 0 to 25
  engine::Ref<engine::Picture> icon;
  bool _default = false;  // starts at level 1
  engine::LocalText _skillTitle;
  engine::LocalText _skillDescription;
  std::vector<UpgradeClass> upgrades;
  bool workAsSkill = false;  // not read
  SkillEffects skillEffect = SkillEffects::activateAnimation;
  engine::Ref<engine::SceneObject> customObject;

  std::string Name() const;
  std::string Description() const;
  std::string Upgrage(int lvl) const;
  std::string UpgrageClear() const;
  void ReloadSkill();
  void SaveSkill() const;
  static void CopySkill(const SO_Skill& s2, engine::Ref<SO_Skill>& s1);
};

// A skill's button on the hero screen.
class Skill : public engine::Component {
 public:
  SkillHolder _skillHolder;
  engine::Ref<engine::Image> img_skillIcon;
  std::vector<UpgradeClass> upgrades;

  int lvl() const { return _skillHolder.lvl; }
  void lvl(int value) { _skillHolder.lvl = value; }
  const SkillHolder& GetHolder() const { return _skillHolder; }
  engine::Ref<CharacterSkill> GetSkill() const { return _skillHolder.skill; }
  void SetSkill(const SkillHolder& skillHolder) { _skillHolder = skillHolder; }
  std::string GetID() const;
  engine::Ref<engine::Picture> GetIcon() const;
  bool IsDefault() const;
  std::string Name() const;
  std::string Description() const;
  std::string Upgrage() const { return "ERROR"; }
  void ReloadSkill();
  void SaveSkill() const;
};
