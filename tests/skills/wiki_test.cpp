// Descriptions of skills for the wiki.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/skills/character_skill.h"
#include "game/skills/skills_data_base.h"
#include "game/skills/wiki/link_map.h"
#include "game/skills/wiki/table_exporter.h"
#include "game/skills/wiki/text_utility.h"

using Links = SkillWikiLinkMap;
using Text = SkillWikiTextUtility;

namespace {

// Runs the game without a window on its real content, since the links and tables take words and
// skills from there. The member game is built before the constructor's body, which then chooses
// Russian, the language of the expected texts.
struct Wiki : testing::Test {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Wiki() { engine::texts::language("ru"); }
};

}  // namespace

TEST_F(Wiki, writesHeadersAndCells) {
  // ToWikiBody must drop this sprite tag together with the spaces around it, leaving one space.
  const std::string arrow = " <sprite name=\"Arrows_Right\"> ";
  // Each pair holds a result and its expected text. Only a separate capital N or X is a variable,
  // so NX and N1 stay. A shortened transition keeps the old number and borrows the unit of the new
  // one: "10 15%" becomes "10%". The placeholder replaces the number passed in, 12.5 written with
  // a comma, and spares the 3. In merged cells, equal neighbours share a colspan, a gap inside
  // becomes a dash, and empty cells at the end are dropped.
  const std::pair<std::string, std::string> cases[] = {
      {Links::EscapeWikiLinkPart("a|b"), "a{{!}}b"},
      {Text::FileToWikiLink("icon", 32), "[[Файл:icon.png|32px|link=]]  "},
      {Text::NormalizePngFileName("ICON.PNG"), "ICON.PNG"},
      {Text::FormatHeaderSubtitle("Шанс (на N с)"), "Шанс<br><small>(на '''<u>N</u>''' с)</small>"},
      {Text::ApplyWikiHeaderVariables("N NX N1 n X"), "'''<u>N</u>''' NX N1 n '''<u>X</u>'''"},
      {Text::CleanupPreviewTransitionText("10 15%", true), "10%"},
      {Text::CleanupPreviewTransitionText("10% 15%", true), "10%"},
      {Text::CleanupPreviewTransitionText("10 15%", false), "10 15%"},
      {Text::ToWikiHeaderWithPlaceholder("[След. уровень]: Шанс 12,5 за 3 с:", 12.5f),
       "Шанс '''<u>X</u>''' за 3 с"},
      {Text::ToWikiBody("Шанс" + arrow + "<b>20%</b>:"), "Шанс '''20%'''"},
      {Text::NormalizeBodySpacing("за 3с и5  раз"), "за 3 с и 5 раз"},
      {Text::FormatEmbeddedLevelCellValue(3, nullptr, "Ещё +3 с и 13 раз"), "'''+3 с'''"},
      {Text::FormatEmbeddedLevelCellValue(2.5f, nullptr, "Ничего"), "'''2,5'''"},
      {Text::BuildMergedLevelCells({"5", "5", "", "7"}),
       "| colspan=\"2\" | 5 || class=\"qd-empty\" colspan=\"1\" | — || 7"},
      {Text::BuildMergedLevelCells({"5", "", ""}), "| 5"}};
  for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST_F(Wiki, linksWholeWordsOnce) {
  ASSERT_GT(Links::GetMappingTable().size(), 20u);
  // Taken from the game's texts, so the test follows the translation.
  const std::string fire = engine::texts::translate("Items/DamageTypes/Fire");
  const std::string link = "[[Типы урона и защиты|" + fire + "]]";
  EXPECT_EQ(Links::ApplyLinksToPlainText("(" + fire + ")"), "(" + link + ")");
  // More letters follow the word, so it is a different word and gets no link.
  EXPECT_EQ(Links::ApplyLinksToPlainText(fire + "ики"), fire + "ики");
  EXPECT_EQ(Links::ApplyLinksToPlainText("живого"), "[[Типы существ|живого]]");
  // The existing link is not wrapped again, and it counts as the one link, so the later word stays
  // plain.
  EXPECT_EQ(Links::ApplyLinksToPlainText(link + " и " + fire), link + " и " + fire);
  EXPECT_EQ(Links::ApplyLinksToRichText("<color=red>" + fire + "</color> <color=red>qqq</color>"),
            link + " qqq");
}

TEST_F(Wiki, tellsWhatASkillDoesAtEachLevel) {
  const auto all = engine::resources::find<SkillsDataBase>("SkillsDB");
  const auto has = [](const std::string& table, const std::string& part) {
    // Prints the whole table on failure, as the missing part alone would not show what was written
    // instead.
    EXPECT_NE(table.find(part), table.npos) << part << "\n" << table;
  };
  const auto stun = all->GetSkill("skill_spdAtckStun");
  const std::string table = SkillWikiTableExporter::table(*stun, false);
  has(table, "урона\n| '''90%''' || '''92%'''");
  has(table, "с шансом '''<u>X</u>'''%<br>[[Негативные эффекты#Оглушение|Оглушение]]\n| '''15%'''");
  // The newline after the cell proves that no further level follows.
  has(table, "'''38%''' || '''39%'''\n");  // the last level
  const auto strong = all->GetSkill("skill_strAtck");
  ASSERT_TRUE(SkillWikiTableExporter::CanExportCharged(strong));
  // The first two levels have no value, so they share one dash cell.
  has(SkillWikiTableExporter::table(*strong, true), "class=\"qd-empty\" colspan=\"2\" | — || ");

  SkillWikiTableExporter::ExportToClipboard(stun);
  has(engine::log::recent().back().text, "only in the editor");
  // The refusal to export is logged, but not as an error.
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
