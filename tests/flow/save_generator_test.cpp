/*
 * Uses the editor of saves as its user would, typing into the fields of its page and pressing its
 * buttons. Values pass from the fields to the preferences and the save file only on saving, so the
 * tests compare the three after each step. Rows exist only once there is a file that can be read,
 * so the first save has to come before any row is used.
 */
#include "game/flow/save_generator.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace {

struct SaveEditor : testing::Test {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  Visitor visitor{Visitor::With::Mouse};

  // The page is reached through its Instance, so the scene has to be there before a test begins.
  SaveEditor() {
    engine::scenes::load("sandbox_saves");
    arrivesAt("sandbox_saves");
  }
  static SaveGenerator_Manager& page() { return *SaveGenerator_Manager::Instance; }
  // The key has to be on the page that is currently chosen, because the result of the search is
  // used without a check.
  static SaveGenerator_Item& row(const std::string& key) {
    return **std::ranges::find_if(page().items, [&](const auto& item) { return item->key == key; });
  }
};

}  // namespace

TEST_F(SaveEditor, changesStoreAndFile) {
  EXPECT_TRUE(page().items.empty());  // there is no file yet
  visitor.use("BtnSave");
  ASSERT_FALSE(page().items.empty());

  row("bld_war").textField->text("4");
  // One field that is not a number holds back the whole save, including the valid 4 beside it.
  // That 4 stays in its field and is stored as soon as the coins are corrected.
  page().coinsField->text("many");
  visitor.use("BtnSave");
  EXPECT_EQ(FileBasedPrefs::GetInt("bld_war"), 0) << "saved beside a field without a number";
  page().coinsField->text("700");
  visitor.use("BtnSave");
  EXPECT_EQ(FileBasedPrefs::GetInt("bld_war"), 4);
  EXPECT_EQ(SavingData::GetDATA()->gold, 700);
  EXPECT_EQ(row("bld_war").textField->text(), "4");

  // Resetting changes the fields alone. The store keeps its 4 until the next save.
  visitor.use("BtnReset");
  EXPECT_EQ(row("bld_war").textField->text(), "0");
  EXPECT_EQ(FileBasedPrefs::GetInt("bld_war"), 4);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST_F(SaveEditor, hasAPageForEachKindOfProgress) {
  visitor.use("BtnSave");
  const struct {
    int page;
    const char *key, *title;
  } cases[] = {{0, "bld_bestiary", "Library (bld_bestiary)"},
               {1, "skill_block", "Block (skill_block)"},
               {2, "catacombs", "Catacombs (catacombs)"},
               {2, "campaignComplete", "locations_ (campaignComplete)"},
               {3, "bread", "Bread (bread)"},
               {4, "gladius", "Gladius (gladius)"},
               {5, "ARCHER_agility", "ARCHER AGL: (ARCHER_agility)"},
               {6, "golem5_def", "NECROM def (golem5_def)"}};
  for (const auto& [number, key, title] : cases) {
    // Choosing a page changes which rows there are, so the row is looked up by its key each time
    // and no reference to it is kept.
    page().dropdown->value(number);
    EXPECT_EQ(row(key).title->text(), title);
    row(key).textField->text("3");
    page().SaveFunction();
    EXPECT_EQ(FileBasedPrefs::GetInt(key), 3);
    EXPECT_EQ(row(key).textField->text(), "3");
  }
  // This counts the rows of the page chosen last, number 6.
  EXPECT_EQ(page().items.size(), 72u);
}

TEST_F(SaveEditor, tellsOfABrokenFile) {
  // The text breaks off inside a list, so it cannot be parsed. The page then shows a message and
  // no rows.
  engine::files::write(SavingData::path, "{\"gold\": [");
  page().LoadFunction();
  EXPECT_TRUE(page().items.empty());
  EXPECT_NE(page().message->text().find("broken"), std::string::npos);
}
