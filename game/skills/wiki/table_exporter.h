#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/skills/forward.h"

class CraftingForgeUI_SkillStat;

// Copies a wiki table of what a skill does at each level. Only works on developers' pages.
class SkillWikiTableExporter {
 public:
  static constexpr int MaxLvl = 25;
  static constexpr const char* StatLinePrefabPath = "ui/sheet/skill_stat";

  struct WikiEffectRow {
    std::string headerTitle, iconWiki;
    std::array<std::string, MaxLvl> cells;
    bool isFullWidth = false;  // the same text at all levels, without a value
    std::string fullWidthText;
    bool isHoldRow = false;  // for a long press
  };

  static bool isEditor;  // set by developers' pages

  static void ExportToClipboard(const engine::Ref<CharacterSkill>& skill);
  static void ExportToClipboard(const engine::Ref<CharacterSkill>& skill, bool charged);
  static void ExportChargedToClipboard(const engine::Ref<CharacterSkill>& skill);
  static bool CanExportCharged(const engine::Ref<CharacterSkill>& skill);
  static std::string table(const CharacterSkill& skill, bool charged);

 private:
  // The line of the character sheet for one level.
  struct CellExtract {
    std::string headerTitle, iconWiki, cellValue;
    bool fullWidth = false;
    std::string fullWidthText;
    bool embeddedValueInTitle = false;
    std::string embeddedCellValue, rawTitle;
    float resultValue = 0;
    bool active = false;  // the effect works at this level
  };
  using Levels = std::array<CellExtract, MaxLvl>;

  // `values` are possible values in the text. The first one found goes into the cell.
  static CellExtract extract(const std::vector<float>& values,
                             const SkillDamageInjectContainer* injector);
  static WikiEffectRow rowOf(const Levels& levels);
  static void addStates(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill);
  static void addLongPresses(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill);
  static void addInjectors(std::vector<WikiEffectRow>& rows, const SkillLvl& block,
                           const std::vector<SkillDamageInjectContainer>& injectors);

  static engine::Ref<CraftingForgeUI_SkillStat> _previewStat;
};
