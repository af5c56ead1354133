/*
 * Plays through the map browser in a headless game, from the files in the user's folder to the
 * list, the title shown and the start of a map. The tests write map files first and then open the
 * browser the way a player does, through a visitor with a mouse or another device. They read the
 * results from the browser's entries and from the labels on screen. Two of them end by requiring
 * that no error was logged, so broken files and changes of scene must pass without one.
 */
#include "game/maps/browser.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "tests/maps/fixtures.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace {

class MapBrowser : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};

  void SetUp() override {
    skipLessons();
    engine::scenes::load("Base");
    game.run(1);
  }

  static void copyIn(const std::string& file, const std::string& text) {
    engine::files::write(std::string(QD_InGameBrowser::UserMapsFolder) + "/" + file, text);
  }
  static std::string mapCalled(const std::string& title) {
    // Takes the ordinary room map and swaps its title, six characters with the quotes. The title
    // goes in as it is, so it must not contain quotes or backslashes.
    std::string text = roomMap("");
    return text.replace(text.find("\"Room\""), 6, "\"" + title + "\"");
  }
  static std::string textOf(const char* label) {
    return Visitor::find(label)->get<engine::Label>()->text();
  }
};

}  // namespace

TEST_F(MapBrowser, listsWhatLiesInTheFolderAtEachOpening) {
  Visitor visitor(Visitor::With::Mouse);
  copyIn("from a friend/b.qdm", mapCalled("  Caves "));
  copyIn("A.qdm", mapCalled(" "));
  copyIn("_backup6.qdm", mapCalled("<color=red>Six"));
  copyIn("deep/_backup3.qdm", mapCalled("a copy of the editor's"));
  copyIn("_BACKUP2.qdm", mapCalled("another"));
  // Cuts the map off in the middle. It has to be left out of the list without an error in the log.
  copyIn("broken.qdm", mapCalled("x").substr(0, 300));
  copyIn("notes.txt", "no map");
  visitor.use("openMaps");
  const auto browser = engine::findFirst<QD_InGameBrowser>();
  const auto names = [&] {
    std::string all;
    for (const auto& entry : browser->entries())
      if (entry.SourceKind == QD_MapBrowserSourceKind::LocalFile) all += entry.DisplayName + "|";
    return all;
  };
  // Titles are trimmed, and a blank one is replaced by the file name, here A. Maps in subfolders
  // count too. The backup numbered 6 is listed, while 2 and 3 are not, whatever their folder or
  // the case of their name.
  EXPECT_EQ(names(), "<color=red>Six|A|Caves|");
  EXPECT_EQ(browser->entries()[0].SourceKind, QD_MapBrowserSourceKind::Builtin);
  EXPECT_NE(textOf("Txt_Title").find("The Drowned Chapel"), std::string::npos);

  visitor.back();
  EXPECT_FALSE(Visitor::find("Txt_Title"));
  // Both files have the same title, so the list adds the file name in brackets to tell them apart.
  // They are written while the browser is closed and show up at the next opening.
  copyIn("new.qdm", mapCalled("New"));
  copyIn("new cellar.qdm", mapCalled("New"));
  visitor.use("openMaps");
  EXPECT_EQ(names(), "<color=red>Six|A|Caves|New (new cellar)|New (new)|");
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST_F(MapBrowser, speaksThePlayersLanguage) {
  engine::texts::language("de");
  copyIn("a.qdm", mapCalled("A"));
  Visitor(Visitor::With::Mouse).use("openMaps");
  const auto browser = engine::findFirst<QD_InGameBrowser>();
  const auto expectNoRussian = [&] {
    // In UTF-8 the Russian letters begin with one of these two bytes, while German umlauts begin
    // with C3 and pass. The labels are collected anew at each call, as the list may have been
    // rebuilt.
    for (const auto& label : browser->object().getAllInChildren<engine::Label>())
      EXPECT_EQ(label->text().find_first_of("\xD0\xD1"), std::string::npos) << label->text();
  };
  expectNoRussian();
  EXPECT_EQ(textOf("Txt_Title"), "<color=yellow>[Eingebaut]</color> Die ertrunkene Kapelle");
  const auto lines = browser->_rightBarContent->getAllInChildren<engine::Label>();
  EXPECT_EQ(lines.back()->text(), "Geändert: 27.12.2026");
  // Without the built-in map the first file of the player is selected, and without that one a
  // notice takes the place of the title. Both states are checked for Russian text as well.
  browser->_builtinMaps.clear();
  browser->RefreshList();
  EXPECT_EQ(textOf("Txt_Title"), "A");
  expectNoRussian();
  engine::files::remove(std::string(QD_InGameBrowser::UserMapsFolder) + "/a.qdm");
  browser->RefreshList();
  EXPECT_EQ(textOf("Txt_Title"), "Keine Karten vorhanden");
  expectNoRussian();
}

TEST_F(MapBrowser, leadsIntoAMapAndBackWithAnyDevice) {
  copyIn("room.qdm", mapCalled("Room"));
  for (const auto device : Visitor::everyDevice) {
    Visitor visitor(device);
    visitor.use("openMaps");
    if (device == Visitor::With::Gamepad) {
      const std::size_t maps = engine::findFirst<QD_InGameBrowser>()->entries().size();
      // The selection starts on the first entry, so one press fewer than there are maps leads to
      // the last. That is the copied room, because the built-in map comes first.
      for (std::size_t i = 1; i < maps; ++i) visitor.press("dpdown");  // the last one
      EXPECT_EQ(textOf("Txt_Title"), "Room");
      visitor.press("x");
    } else {
      visitor.use("Btn_MapPreview_Room");
      EXPECT_EQ(textOf("Txt_Title"), "Room");
      visitor.use("Btn_Start");
    }
    // Stops the test here if the map was not reached, as the lines below use its manager.
    ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
    game.run(1);
    ASSERT_TRUE(CustomMapManager::Current());
    EXPECT_EQ(CustomMapManager::Current()->CurrentMap->SizeX(), 12);
    GameManager::Instance->ReturnToTheFortress();
    game.run(5);
    // Leaving through this button leads back to Base, where the next device begins its turn.
    visitor.use("ButLeave");
    ASSERT_TRUE(arrivesAt("Base"));
    game.run(1);
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
