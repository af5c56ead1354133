#pragma once

#include <string>

#include "game/foundation/constants.h"
#include "game/skills/forward.h"
#include "game/ui/rows/item_stat_line.h"

class SkillEffectCustomLongPress;

// One effect of a skill, with its value now and at the next level. Level 0 means not learnt yet.
// The layout sets the height.
class CraftingForgeUI_SkillStat : public CraftingForgeUI_ItemStat {
 public:
  using Injector = SkillDamageInjectContainer;
  static constexpr char richTag_arrow_right[] = "<sprite name=\"Arrows_Right\">";

  engine::Ref<engine::SceneObject> newStatIcon;     // the effect is new at the next level
  engine::Ref<engine::SceneObject> arrowUpperIcon;  // the effect increases with the next level
  engine::Ref<engine::SceneObject> effectsRoot;     // parent of the rows below the text
  engine::Ref<engine::SceneObject> effectTemplate, creatureTemplate, nextBottomArrowTemplate;

  void SetValue(const SkillState& skillState, int lvl);
  void SetValue(const SkillEffectCustomLongPress& longPress, int lvl);
  // damageInjectorNext: an effect that only begins at the next level, or null. shortLine: without
  // rows. wikiTablePreview: values within the text are not compared.
  CraftingForgeUI_SkillStat& SetValue(const Injector& damageInjectorCurrent,
                                      const Injector* damageInjectorNext, int lvl, bool shortLine,
                                      bool wikiTablePreview);

  // Changes after SetValue
  void AddTitle(const std::string& text, bool before);
  void SetAsOnActive();
  void ActivateTextTip(const std::string& mTerm);

  // Steps of SetValue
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
  static std::string DamageTypeText(c::DamageTypes damageType);  // empty: unknown type
  static std::string ArmorTypeText(c::ArmorTypes armorTypes);
};
