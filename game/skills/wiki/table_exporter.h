#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/skills/forward.h"

class CraftingForgeUI_SkillStat;

// Copies what a skill does at each level as a table of the wiki. Players' games only warn.
class SkillWikiTableExporter {
 public:
  static constexpr int MaxLvl = 25;
  static constexpr const char* StatLinePrefabPath = "ui/sheet/skill_stat";

  struct WikiEffectRow {
    std::string headerTitle, iconWiki;
    std::array<std::string, MaxLvl> cells;
    bool isFullWidth = false;  // the same at all levels, and without a value
    std::string fullWidthText;
    bool isHoldRow = false;  // of a long press
  };

  static bool isEditor;  // set by the pages of developers

  static void ExportToClipboard(const engine::Ref<CharacterSkill>& skill);
  static void ExportToClipboard(const engine::Ref<CharacterSkill>& skill, bool charged);
  static void ExportChargedToClipboard(const engine::Ref<CharacterSkill>& skill);
  static bool CanExportCharged(const engine::Ref<CharacterSkill>& skill);
  static std::string table(const CharacterSkill& skill, bool charged);

 private:
  // What the line of the character sheet says at one level.
  struct CellExtract {
    std::string headerTitle, iconWiki, cellValue;
    bool fullWidth = false;
    std::string fullWidthText;
    bool embeddedValueInTitle = false;
    std::string embeddedCellValue, rawTitle;
    float resultValue = 0;
    bool active = false;  // the effect works at that level
  };
  using Levels = std::array<CellExtract, MaxLvl>;

  // values: those that the text may hold; the first that it does is the cell's
  static CellExtract extract(const std::vector<float>& values,
                             const SkillDamageInjectContainer* injector);
  static WikiEffectRow rowOf(const Levels& levels);
  static void addStates(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill);
  static void addLongPresses(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill);
  static void addInjectors(std::vector<WikiEffectRow>& rows, const SkillLvl& block,
                           const std::vector<SkillDamageInjectContainer>& injectors);

  static engine::Ref<CraftingForgeUI_SkillStat> _previewStat;
};
