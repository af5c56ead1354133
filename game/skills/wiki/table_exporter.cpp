/*
 * Builds a MediaWiki table with a row for each described effect of a skill and a column for each
 * of 25 levels, and copies it to the clipboard. The texts come from a line of the character sheet,
 * which is filled for one level after another and read back. For each row, readLevels creates this
 * shared line and has extract read it at each level where the effect works, then rowOf condenses
 * the results. The line exists only while readLevels runs, so extract depends on being called from
 * there.
 */
#include "game/skills/wiki/table_exporter.h"

#include <cmath>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/regeneration.h"
#include "game/combat/effects/effect_asset.h"
#include "game/skills/character_skill.h"
#include "game/skills/effects/effect.h"
#include "game/skills/levels.h"
#include "game/skills/wiki/link_map.h"
#include "game/skills/wiki/text_utility.h"
#include "game/ui/sheet/skill_stat.h"
#include "game/ui/sheet/skill_text.h"

using engine::Ref;
using Exporter = SkillWikiTableExporter;
using Injector = SkillDamageInjectContainer;
using Utility = SkillWikiTextUtility;

bool Exporter::isEditor = false;
Ref<CraftingForgeUI_SkillStat> Exporter::_previewStat;

namespace {

// Links everything that an injector gives or summons.
std::string linksOf(const Injector& injector) {
  std::vector<std::string> links;
  for (const auto& debuff : injector.addDebuffsToTarget)
    links.push_back(SkillWikiLinkMap::FormatDebuffWikiLink(debuff));
  links.push_back(SkillWikiLinkMap::FormatBuffWikiLink(injector.addBuffSelf));
  if (const auto model = injector.spawnObjData.GetPrefab())
    links.push_back(SkillWikiLinkMap::FormatCreatureWikiLink(model->get<Creature>()));
  std::string all;
  // A line break precedes the first link and commas the others, so the result can be appended
  // directly to a title. Effects that are not set gave empty links, which are skipped.
  for (const std::string& link : links)
    if (!link.empty()) all += (all.empty() ? "<br>" : ", ") + link;
  return all;
}

// Mana has its own line on the character sheet.
void showMana(CraftingForgeUI_SkillStat& line, const SkillState& state, int lvl) {
  // Overwrites what SetValue has just filled in, so it has to run between SetValue and extract.
  line.statTitle->text(skill_text::term("stateStRegMod"));
  line.showColumns(
      "",
      engine::texts::number(staminaPerSecond(state.GetResult(lvl)), "F1") + skill_text::perSecond(),
      false, false);
}

// Returns all values that the text of an injector may contain, chances first. Some values are shown
// as whole numbers, so both forms are included.
std::vector<float> valuesOf(const Injector& injector, int lvl) {
  // The order decides which value is used if the title contains several: extract takes the first
  // one it finds. For 12.6 shown as 12, only the truncated entry at the end matches.
  std::vector<float> values;
  for (const ConditionClass& condition : injector.conditions)
    if (condition.condition == ConditionClass::ConditionType::Chance)
      values.push_back(condition.GetResult(lvl, injector.GetMinLvl()));
  const float value = injector.GetResult(lvl);
  values.insert(values.end(), {injector.GetResultTime(lvl), value, std::trunc(value)});
  return values;
}

}  // namespace

void Exporter::ExportToClipboard(const Ref<CharacterSkill>& skill) {
  ExportToClipboard(skill, false);
}

void Exporter::ExportChargedToClipboard(const Ref<CharacterSkill>& skill) {
  ExportToClipboard(skill, true);
}

void Exporter::ExportToClipboard(const Ref<CharacterSkill>& skill, bool charged) {
  if (!isEditor)
    return engine::log::warning("SkillWikiTableExporter: the wiki export works only in the editor");
  if (charged && !CanExportCharged(skill))
    return engine::log::warning("SkillWikiTableExporter: " + skill->name + " is not charged");
  engine::window::clipboard(table(*skill, charged));
  engine::log::info("SkillWikiTableExporter: copied " + skill->name);
}

bool Exporter::CanExportCharged(const Ref<CharacterSkill>& skill) {
  return skill && skill->skillType == CharacterSkill::SkillTypes::Charged &&
         !skill->skillCharges.empty();
}

std::string Exporter::table(const CharacterSkill& skill, bool charged) {
  std::vector<WikiEffectRow> rows;
  if (charged) {
    for (const SkillLvl& block : skill.skillCharges)
      addInjectors(rows, block, block.damageInjectors);
  } else {
    addLongPresses(rows, skill);
    addStates(rows, skill);
    for (const SkillLvl* block : {&skill.skillLvls, &skill.onDeactivate})
      addInjectors(rows, *block, block->damageInjectors);
  }

  // The first header cell stays empty above the effect titles. With the 25 levels this makes 26
  // columns, hence the span of MaxLvl + 1 for full-width rows.
  std::string text = "{| class=\"wikitable\"\n|+ " + skill.Title() + "\n! ";
  for (int lvl = 1; lvl <= MaxLvl; ++lvl) text += " !! " + std::to_string(lvl);
  for (const WikiEffectRow& row : rows) {
    text += row.isHoldRow ? "\n|- class=\"qd-hold\"\n" : "\n|-\n";
    if (row.isFullWidth)
      text +=
          "| colspan=\"" + std::to_string(MaxLvl + 1) + "\" | " + row.iconWiki + row.fullWidthText;
    else
      text += "! " + row.iconWiki + row.headerTitle + "\n" +
              Utility::BuildMergedLevelCells({row.cells.begin(), row.cells.end()});
  }
  return text + "\n|}\n";
}

// --- Rows ---

Exporter::CellExtract Exporter::extract(const std::vector<float>& values,
                                        const Injector* injector) {
  const CraftingForgeUI_SkillStat& line = *_previewStat;
  CellExtract cell{.rawTitle = line.statTitle->text(), .active = true};
  cell.iconWiki = Utility::SpriteToWikiLink(line.statIcon->picture);
  const auto& column =
      line.statValue_prev->object().isActive() ? line.statValue_prev : line.statValue_next;
  cell.cellValue = Utility::ToWikiBody(column->text());
  const std::string plain = Utility::StripRichText(cell.rawTitle);
  const auto value = std::ranges::find_if(
      values, [&](float v) { return Utility::TitleContainsResultValue(plain, v); });
  // If the title shows none of the values, the first one is used, so the list must not be empty.
  cell.resultValue = value == values.end() ? values.front() : *value;
  // There are three cases. A filled value column goes into the cell. Without one, a value found in
  // the title moves to the cell and leaves a placeholder in the header: a state titled "Chance
  // 10%" with the value 10 gets the cell "10%". With neither, the whole title is the text.
  cell.embeddedValueInTitle = cell.cellValue.empty() && value != values.end();
  cell.headerTitle = cell.embeddedValueInTitle
                         ? Utility::ToWikiHeaderWithPlaceholder(cell.rawTitle, cell.resultValue)
                         : Utility::ToWikiHeaderWithLinks(cell.rawTitle);
  if (cell.embeddedValueInTitle)
    cell.embeddedCellValue =
        Utility::FormatEmbeddedLevelCellValue(cell.resultValue, injector, cell.rawTitle);
  cell.fullWidth = cell.cellValue.empty() && !cell.embeddedValueInTitle;
  cell.fullWidthText = Utility::ToWikiBody(cell.rawTitle);
  return cell;
}

Exporter::WikiEffectRow Exporter::rowOf(const Levels& levels) {
  // At least one level must be active, or there would be no element to refer to. The callers
  // ensure this by going on only if readLevels returned true.
  const CellExtract& first = *std::ranges::find(levels, true, &CellExtract::active);
  WikiEffectRow row{.headerTitle = first.headerTitle, .iconWiki = first.iconWiki};
  row.fullWidthText = first.fullWidthText;
  row.isFullWidth = std::ranges::all_of(levels, [&](const CellExtract& cell) {
    return !cell.active || (cell.fullWidth && cell.fullWidthText == first.fullWidthText);
  });
  std::ranges::transform(levels, row.cells.begin(), [](const CellExtract& cell) {
    // A level where the effect does not work has both flags false and an empty cellValue, so its
    // cell stays empty.
    return cell.embeddedValueInTitle ? cell.embeddedCellValue
           : cell.fullWidth          ? cell.fullWidthText
                                     : cell.cellValue;
  });
  return row;
}

namespace {

// Fills the preview for each level where the effect works, and reads its text.
template <class Levels>
bool readLevels(Levels& levels, Ref<CraftingForgeUI_SkillStat>& preview, engine::Int2 interval,
                const auto& read) {
  // Levels is a template parameter because that type is private to the exporter. The preview is
  // passed by reference so that read, which uses _previewStat, sees the line created here.
  bool any = false;
  preview =
      engine::spawn(engine::resources::find<engine::SceneObject>(Exporter::StatLinePrefabPath))
          ->get<CraftingForgeUI_SkillStat>();
  for (int lvl = 1; lvl <= Exporter::MaxLvl; ++lvl)
    if (worksAtLevel(interval, lvl)) {
      levels[std::size_t(lvl - 1)] = read(lvl);
      any = true;
    }
  // The texts have been copied into the levels by now. The line is removed even if no level
  // applied.
  engine::destroy(&preview->object());
  return any;
}

}  // namespace

void Exporter::addStates(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill) {
  for (const SkillState& state : skill.skillStates) {
    Levels levels;
    const auto read = [&](int lvl) {
      _previewStat->SetValue(state, lvl);
      if (state.stateType == SkillState::StateTypes::ST_reg_value)
        showMana(*_previewStat, state, lvl);
      return extract({state.GetResult(lvl)}, nullptr);
    };
    if (!state.showDescriptionLine ||
        !readLevels(levels, _previewStat, {state.GetMinLvl(), state.GetMaxLvl()}, read))
      continue;
    rows.push_back(rowOf(levels));
    // An icon chosen for the state replaces the one read from the line; an empty result leaves
    // that one in place.
    if (const auto icon = Utility::ResolveSkillStateIconWiki(&state); !icon.empty())
      rows.back().iconWiki = icon;
  }
}

void Exporter::addLongPresses(std::vector<WikiEffectRow>& rows, const CharacterSkill& skill) {
  if (skill.skillType != CharacterSkill::SkillTypes::CustomLongPress) return;
  for (const SkillEffectContainer& entry : skill.skillLvls.effectsList) {
    const auto effect = engine::as<SkillEffectCustomLongPress>(entry.effect);
    Levels levels;
    const auto read = [&](int lvl) {
      _previewStat->SetValue(*effect, lvl);
      // With 0 as the only candidate, a text without a value column is used whole unless it
      // contains a separate 0.
      return extract({0}, nullptr);
    };
    // The check for null must come first, since read dereferences the effect and runs only within
    // readLevels.
    if (!effect || !readLevels(levels, _previewStat, entry.lvlsInterval, read)) continue;
    rows.push_back(rowOf(levels));
    rows.back().isHoldRow = true;
  }
}

void Exporter::addInjectors(std::vector<WikiEffectRow>& rows, const SkillLvl& block,
                            const std::vector<Injector>& injectors) {
  for (const Injector& injector : injectors) {
    Levels levels;
    const auto read = [&](int lvl) {
      _previewStat->SetValue(injector, nullptr, lvl, true, true);
      return extract(valuesOf(injector, lvl), &injector);
    };
    // The row covers the levels that both allow: a block for levels 1 to 10 and an injector for 5
    // to 25 give 5 to 10.
    const engine::Int2 interval{std::max(block.lvlsInterval.x, injector.GetMinLvl()),
                                std::min(block.lvlsInterval.y, injector.GetMaxLvl())};
    if (injector.showDescriptionLine && injector.IsEnabled &&
        readLevels(levels, _previewStat, interval, read)) {
      // This reference must not be used after the block ends, because the recursion below adds
      // rows and may move the existing ones.
      WikiEffectRow& row = rows.emplace_back(rowOf(levels));
      (row.isFullWidth ? row.fullWidthText : row.headerTitle) += linksOf(injector);
    }
    // Also runs for a hidden or disabled injector. The injectors in onActivate get rows of their
    // own, limited by the same block and their own levels, not by the levels of this injector.
    addInjectors(rows, block, injector.onActivate);
  }
}
