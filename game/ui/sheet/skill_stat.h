#pragma once

#include <string>

#include "game/foundation/constants.h"
#include "game/skills/forward.h"
#include "game/ui/rows/item_stat_line.h"

class SkillEffectCustomLongPress;

// One thing that a skill does, with its value now and at the next level. Level 0: not learned yet.
// Its layout makes it as high as its text and its rows need.
class CraftingForgeUI_SkillStat : public CraftingForgeUI_ItemStat {
 public:
  using Injector = SkillDamageInjectContainer;
  static constexpr char richTag_arrow_right[] = "<sprite name=\"Arrows_Right\">";

  engine::Ref<engine::SceneObject> newStatIcon;     // it begins with the next level
  engine::Ref<engine::SceneObject> arrowUpperIcon;  // it grows with the next level
  engine::Ref<engine::SceneObject> effectsRoot;     // of the rows below the text
  engine::Ref<engine::SceneObject> effectTemplate, creatureTemplate, nextBottomArrowTemplate;

  void SetValue(const SkillState& skillState, int lvl);
  void SetValue(const SkillEffectCustomLongPress& longPress, int lvl);
  // damageInjectorNext: what begins with the next level, or none. shortLine: without rows.
  // wikiTablePreview: a value within the text is not compared.
  CraftingForgeUI_SkillStat& SetValue(const Injector& damageInjectorCurrent,
                                      const Injector* damageInjectorNext, int lvl, bool shortLine,
                                      bool wikiTablePreview);

  // After the filling
  void AddTitle(const std::string& text, bool before);
  void SetAsOnActive();
  void ActivateTextTip(const std::string& mTerm);

  // Steps of the filling
  void InitialReset();
  void ClearEffectsRootChildren();
  void CreateEffectPreview(const Injector& damageInjectorCurrent, int lvl, int& effectsCounter,
                           const std::string& timeSelfBuff);
  void CreateSummonPreview(const Injector& damageInjectorCurrent,
                           const Injector* damageInjectorNext, int lvl, int& effectsCounter);
  void showColumns(const std::string& now, const std::string& next, bool changes, bool compares);
  void hideColumns();
  void markAsNew();

  static std::string NextLvlTag();
  static std::string DamageTypeText(c::DamageTypes damageType);  // empty: no such type
  static std::string ArmorTypeText(c::ArmorTypes armorTypes);
};
