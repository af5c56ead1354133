// Saving, loading, backups and test play. No map may get lost.
#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/editor_camera.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/tile_author.h"
#include "tests/start.h"

namespace fs = std::filesystem;
namespace files = engine::files;
using engine::log::Level;

// The tests work the editor through its buttons and compare the text of the map, taken by saved(),
// before and after. GoogleTest makes a new fixture for each test, so the count of drawn strokes
// starts at zero again.
class MapFiles : public TileAuthor {
 protected:
  // The result is relative to the data folder, as the files functions take it. Calls to
  // std::filesystem have to put files::dataFolder() in front.
  static std::string pathOf(const std::string& name) {
    return std::string(InEditor_System::Path_MapsFolder) + "/" + name;
  }
  // Gives the empty text when nothing is found, so a closed window and an empty warning look the
  // same here. A thing that is found needs a label beneath it.
  static std::string textOf(const std::string& label) {
    const auto found = Visitor::find(label);
    return found ? found->getInChildren<engine::Label>()->text() : "";
  }
  // Each call draws one step further to the right, at x 22, 23, 24 and so on, so that it makes a
  // new change and doesn't repeat the last one.
  void draw() {
    hands.use("kindWalls");
    hands.use("catacombsWall [1]");
    drawAt({22.f + float(drawn++), 22});
  }
  // Expects errors in the log, caused by the test on purpose.
  static void expectErrors() {
    // Belongs after each deliberate failure. Forgetting the errors lets the next call prove that
    // new ones were logged.
    EXPECT_GT(engine::log::count(Level::Error), 0);
    engine::log::forget();
  }

 private:
  int drawn = 0;
};

TEST_F(MapFiles, areMadeSavedAndOpenedByMouse) {
  EXPECT_FALSE(system().btn_SaveFile->interactable());
  makeMap();
  EXPECT_EQ(manager().MapManifestBaseLanguage, "en");  // the editor's language
  hands.use("saveMap");  // asks nothing, because the map has no name yet
  EXPECT_TRUE(files::exists(pathOf("New Map.qdm")));
  const std::string before = saved();

  hands.use("saveMap");
  // A map may replace the file it was saved to without permission to overwrite.
  hands.use("saveWindow/save");  // overwrites its own file
  EXPECT_FALSE(Visitor::find("saveWindow"));

  files::write(pathOf("Tomb.qdm"), "of another map");
  hands.use("saveMap");
  // The names are tried in the same window, which has to stay open while they are refused. The
  // last one is accepted: its empty mistake is found in any text, even in the empty one that
  // textOf() gives for a closed window.
  const struct {
    const char *name, *mistake;
  } names[] = {
      {"ab", "at least 3"},     {"a/b", "another name"},      {"..x", "another name"},
      {"who?", "another name"}, {"_backup3", "another name"}, {"Tomb", "file with this name"},
      {"Höhle жß", ""}};
  for (const auto& [name, mistake] : names) {
    hands.use("saveWindow/fileName");
    // A single Backspace has to clear the whole field, or the new name would be joined to the one
    // before.
    hands.press("Backspace");
    hands.type(name);
    hands.use("saveWindow/save");
    EXPECT_NE(textOf("saveWindow/warning").find(mistake), std::string::npos) << name;
  }
  EXPECT_FALSE(Visitor::find("saveWindow"));
  EXPECT_EQ(system().currentMapPath(), pathOf("Höhle жß.qdm"));

  makeMap();
  // The new map must not inherit the path of the one before.
  EXPECT_FALSE(system().wasMapSavedBefore());
  files::write(pathOf("broken.qdm"), files::read(pathOf("Höhle жß.qdm"))->substr(0, 200));
  hands.use("openMap");
  EXPECT_NE(textOf("loadWindow/broken.qdm").find("[DAMAGED]"), std::string::npos);
  hands.use("loadWindow/Höhle жß.qdm");
  EXPECT_FALSE(Visitor::find("loadWindow"));
  EXPECT_EQ(saved(), before);
}

// The list shows local time, which is three hours ahead.
TEST_F(MapFiles, areListedWithTheTimeOfTheirSaving) {
  // TZ belongs to the whole process, so it is removed again however the test ends. tzset() makes
  // the C library read the change.
  const engine::OnExit restore([] { unsetenv("TZ"), tzset(); });
  // POSIX counts the offset westwards, so a minus sign means ahead of UTC.
  setenv("TZ", "HERE-3", 1), tzset();
  // 22:05 on 30 December plus three hours is 01:05 on 31 December, so the day has to change along
  // with the hour.
  files::write(pathOf("Old.qdm"), R"({"magic": "QDM", "formatVersion": 2,
      "manifest": {"updatedAtUtc": "2026-12-30T22:05:00.0000000Z"}})");
  hands.use("openMap");
  EXPECT_EQ(textOf("loadWindow/Old.qdm"), "Old.qdm [31/12/2026 01:05]");
}

TEST_F(MapFiles, areNotNeededByTheToolbar) {
  // Leaves the editor without a map, so the tools below run while CurrentMap is null.
  hands.use("newMapWindow/Btn_Close");
  for (const char* tool : {"grid", "shadows", "light", "borders", "snap", "move", "undo", "paste"})
    hands.use(tool);
  drawAt({12, 12});
  EXPECT_FALSE(manager().CurrentMap);
}

TEST_F(MapFiles, surviveWhatGoesWrong) {
  const auto chapel = engine::resources::find<engine::TextAsset>("Maps/DrownedChapel");
  files::write(pathOf("Chapel.qdm"), chapel->text);
  hands.use("openMap");
  hands.use("loadWindow/Chapel.qdm");
  const std::string before = saved(), whole = chapel->text;
  // Kept to compare the pointer: after a failed load, the same map object must still be open, not
  // just an equal one.
  const auto open = manager().CurrentMap;

  // Half a file, an empty one, and one without layers.
  std::string empty = whole;
  // Both texts have 11 characters, and the misspelt key keeps the JSON well formed. So this case
  // fails for want of layers, not as broken JSON.
  empty.replace(empty.find("\"layers\": ["), 11, "\"layres\": [");
  for (const std::string& text : {whole.substr(0, whole.size() / 2), std::string("{}"), empty}) {
    files::write(pathOf("bad.qdm"), text);
    EXPECT_FALSE(system().LoadFile_Function(pathOf("bad.qdm")));
    expectErrors();
    EXPECT_EQ(manager().CurrentMap, open);
    EXPECT_EQ(saved(), before);
  }
  EXPECT_EQ(system().currentMapPath(), pathOf("Chapel.qdm"));

  // A folder of the same name makes writing fail, like a full disk.
  fs::create_directories(files::dataFolder() + "/" + pathOf("Full.qdm/x"));
  hands.use("saveMap");
  hands.use("saveWindow/fileName");
  hands.press("Backspace");
  hands.type("Full");
  // With overwriting allowed, an existing name can't be the reason for the refusal, which leaves
  // the writing itself.
  hands.use("saveWindow/overwrite");
  hands.use("saveWindow/save");
  EXPECT_NE(textOf("saveWindow/warning").find("disk full"), std::string::npos);
  // A failed save must not move the map to the new path.
  EXPECT_EQ(system().currentMapPath(), pathOf("Chapel.qdm"));
  EXPECT_EQ(saved(), before);
}

TEST_F(MapFiles, haveFiveBackupsInTurn) {
  makeMap();
  // Goes through the five slots and back to the first, so the oldest backup is the one that is
  // replaced.
  for (int slot : {1, 2, 3, 4, 5, 1}) {
    // Once the file is gone, its return proves that Autosaving() wrote to this slot and no other.
    files::remove(pathOf("_backup" + std::to_string(slot) + ".qdm"));
    draw();
    // The second pass has nothing new to save. Autosaving() still reports success, but the index
    // must stay, or an idle editor would gradually push out the older states.
    for (const char* state : {"new", "unchanged"}) {
      EXPECT_TRUE(system().Autosaving());
      EXPECT_TRUE(files::exists(pathOf("_backup" + std::to_string(slot) + ".qdm")));
      EXPECT_EQ(FileBasedPrefs::GetInt("mapAutosavingIndex"), slot) << state;
    }
  }
  EXPECT_FALSE(system().wasMapSavedBefore());

  // An unreadable backup must not lead to overwriting the others.
  files::write(pathOf("_backup1.qdm"), "{");
  // The loop ended with slot 1, so the damaged backup is the newest one when the editor starts.
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
  expectErrors();
  EXPECT_FALSE(manager().CurrentMap);
  EXPECT_FALSE(system().Autosaving());
  EXPECT_EQ(files::read(pathOf("_backup1.qdm")), "{");
}

// Only the answer "Discard" drops changes, and they remain in the backups.
TEST_F(MapFiles, areNotDroppedWithoutAQuestion) {
  makeMap();
  makeMap();  // asks nothing, because nothing was drawn
  files::write(pathOf("Toll.qdm"),
               engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text);
  // The order matters. In the first round the map has no file, and saving it creates New Map.qdm.
  // This is then opened, so the second round changes a map that has a file.
  for (const bool hasFile : {false, true}) {
    draw();
    const std::string state = saved();
    const auto open = manager().CurrentMap;
    // A null answer stands for Escape. The load window may still be open from the attempt before,
    // so it is opened only if it is missing. ASSERT_TRUE leaves just this lambda, not the test.
    const auto tryToLeave = [&](const char* answer) {
      if (hasFile) {
        if (!Visitor::find("loadWindow")) hands.use("openMap");
        hands.use("loadWindow/Toll.qdm");
      } else {
        makeMap();
      }
      ASSERT_TRUE(Visitor::find("question"));
      answer ? hands.use(answer) : hands.press("Escape");
      game.run(0.5);
      EXPECT_FALSE(Visitor::find("question"));
    };
    tryToLeave(nullptr);
    EXPECT_EQ(manager().CurrentMap, open);
    // Escape closes only the question.
    EXPECT_TRUE(Visitor::find(hasFile ? "loadWindow" : "newMapWindow"));
    // This answer saves the map before leaving it, which is why New Map.qdm holds the drawn state
    // afterwards.
    tryToLeave("question/btn_confirm");
    EXPECT_NE(manager().CurrentMap, open);
    EXPECT_TRUE(system().LoadFile_Function(pathOf("New Map.qdm")));
    EXPECT_TRUE(saved() == state) << hasFile;
  }
}

TEST_F(MapFiles, areNotLeftWithoutAQuestion) {
  // Runs frames until the editor is gone, then starts it afresh. An answer that stays in the
  // editor would keep the loop running forever, so btn_cancel is used without this helper.
  const auto leave = [&](const char* answer) {
    hands.use("exit");
    hands.use(answer);
    while (InEditor_System::exists()) game.frame();
    engine::scenes::load("EDITOR_Scene_New");
    game.run(0.5);
  };
  makeMap();
  draw();
  const std::string first = saved();
  leave("question/btn_third");  // without a file, the backup is restored
  EXPECT_TRUE(saved() == first);
  leave("question/btn_confirm");
  EXPECT_TRUE(saved() == first);
  EXPECT_TRUE(files::exists(pathOf("New Map.qdm")));

  draw();
  const std::string second = saved();
  hands.use("saveMap");  // then goes back to the editor
  hands.use("exit");
  hands.use("question/btn_cancel");
  EXPECT_TRUE(saved() == second);
  // The map has a file by now, so discarding brings back the state of the file and not the backup.
  // The dropped drawing is still in slot 2, as slot 1 took the first one.
  leave("question/btn_third");
  EXPECT_TRUE(saved() == first);
  EXPECT_TRUE(system().LoadFile_Function(pathOf("_backup2.qdm")));
  EXPECT_TRUE(saved() == second);

  EXPECT_TRUE(system().LoadFile_Function(pathOf("New Map.qdm")));
  hands.use("saveMap");
  // Nothing is drawn here. The title typed into the open save window is the only change, and
  // saving on exit must include it.
  hands.use("saveWindow/mapTitle");
  hands.press("Backspace");
  hands.type("Crypt");
  leave("question/btn_confirm");
  EXPECT_EQ(manager().MapManifestTitle, "Crypt");
}

TEST_F(MapFiles, areNotReplacedByAnAuthorWhoChangedHisMind) {
  files::write(pathOf("New Map.qdm"), "of another map");
  makeMap();
  draw();
  hands.use("saveMap");
  // The permission is given, but the window is closed without saving, so it must lapse. Saving on
  // exit then meets a foreign file and has to show the window again.
  hands.use("saveWindow/overwrite");
  hands.use("saveWindow/Btn_Close");
  hands.use("exit");
  hands.use("question/btn_confirm");
  EXPECT_TRUE(Visitor::find("saveWindow"));
  EXPECT_TRUE(files::read(pathOf("New Map.qdm")) == "of another map");
}

TEST_F(MapFiles, areOfferedAnewWhenTheNewestIsLost) {
  makeMap();
  // Slot 1 gets the new map, slot 2 the first drawing and slot 3 the second, which is also in New
  // Map.qdm.
  system().Autosaving();
  draw();
  const std::string older = saved();
  system().Autosaving();
  draw();
  hands.use("saveMap");
  const std::string newest = saved();
  system().Autosaving();
  const struct {
    const char* lost;
    const std::string& offered;
  } cases[] = {{"New Map.qdm", newest}, {"_backup3.qdm", older}};
  // The damage adds up. First only the file is lost, and slot 3 still has the newest state. Then
  // slot 3 is lost too, and slot 2 offers the older one.
  for (const auto& [lost, offered] : cases) {
    files::write(pathOf(lost), "{");
    // Declining must not settle the matter: the next start asks the same question again, and then
    // the offer is accepted.
    for (const char* answer : {"question/btn_cancel", "question/btn_confirm"}) {
      engine::scenes::load("EDITOR_Scene_New");
      game.run(0.5);
      expectErrors();
      EXPECT_FALSE(manager().CurrentMap);
      EXPECT_NE(textOf("question").find("\"New Map.qdm\" is damaged"), std::string::npos);
      hands.use(answer);
      game.run(0.5);
    }
    EXPECT_TRUE(saved() == offered) << lost;
    // The restored map has to ask before it replaces the damaged file, which stays as it is until
    // then.
    hands.use("saveMap");
    EXPECT_EQ(textOf("saveWindow/warning"), "A file with this name already exists");
    EXPECT_EQ(files::read(pathOf("New Map.qdm")), "{");
  }
}

// The editor's warnings are errors in the log, so they would fail the test.
TEST_F(MapFiles, areNotChangedByOpeningThem) {
  for (const char* name : {"AstronomersHouse", "CuratorsHall", "DrownedChapel", "FloodedWell",
                           "GrubnaksRing", "TollHouse"}) {
    openMap(name);
    // Making a new map asks about unsaved changes, so the missing question shows that opening
    // changed nothing.
    makeMap();
    EXPECT_FALSE(Visitor::find("question")) << name;
  }
  // A map without its creation date.
  std::string toll = *files::read(pathOf("TollHouse.qdm"));
  // Replaces the first seven letters, so createdAtUtc becomes unknownAtUtc and the JSON stays
  // valid.
  files::write(pathOf("Toll.qdm"), toll.replace(toll.find("createdAtUtc"), 7, "unknown"));
  EXPECT_TRUE(system().LoadFile_Function(pathOf("Toll.qdm")));
  makeMap();
  EXPECT_FALSE(Visitor::find("question"));
}

TEST_F(MapFiles, takeTheirMovedThingsAlong) {
  makeMapWithoutWalls();
  for (const char* step : {"objectsTab", "objectsKind", "Item 1: CONTAINERS", "Barrel"})
    hands.use(step);
  drawAt({20, 22});
  tap("Q");
  drawAt({20, 22});
  ASSERT_EQ(manager().SelectedObjects.size(), 1u);
  tap("Up");  // the objects start to move
  game.run(1);
  // The old map is thrown away while its barrel is selected and was set in motion. No expectation
  // follows, because trouble would show as errors in the log.
  makeMap();
  hands.use("question/btn_third");
}

// The game is killed after a map was saved, so the backup is older than the file.
TEST_F(MapFiles, comeBackAsTheyWereSaved) {
  makeMap();
  hands.use("saveMap");
  fs::create_directories(files::dataFolder() + "/" + pathOf("Towers"));
  // With another folder and another name, the later steps show whether the whole path is
  // remembered. If the folder were forgotten, saving would create High.qdm directly among the
  // maps.
  fs::rename(files::dataFolder() + "/" + pathOf("New Map.qdm"),
             files::dataFolder() + "/" + pathOf("Towers/High.qdm"));
  EXPECT_TRUE(system().LoadFile_Function(pathOf("Towers/High.qdm")));
  draw();
  system().Autosaving();
  draw();
  hands.use("saveMap");
  hands.use("saveWindow/save");
  const std::string newest = saved();
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
  EXPECT_TRUE(saved() == newest);
  EXPECT_EQ(system().currentMapPath(), pathOf("Towers/High.qdm"));
  EXPECT_FALSE(files::exists(pathOf("High.qdm")));
}

// The backup keeps the changes, and must not be mistaken for the map that was opened next.
TEST_F(MapFiles, keepWhatWasNotSavedWhenAnotherMapOpens) {
  makeMap();
  hands.use("saveMap");
  const std::string before = saved();
  draw();
  const std::string changed = saved();
  EXPECT_TRUE(changed != before);
  // Opening another map first puts the changes into a backup. The next start has to bring back
  // both these changes and the path they belong to, although TollHouse was open last.
  openMap("TollHouse");
  engine::scenes::load("EDITOR_Scene_New");  // as after a crash
  game.run(0.5);
  EXPECT_TRUE(saved() == changed);
  EXPECT_EQ(system().currentMapPath(), pathOf("New Map.qdm"));
}

TEST_F(MapFiles, areBackedUpWhileTheirAuthorIsElsewhere) {
  makeMap();
  draw();
  const std::string drawn = saved();
  // Losing the focus has to write the backup, as nothing here calls Autosaving().
  game.focus(false);
  engine::scenes::load("EDITOR_Scene_New");  // as after a crash
  game.run(0.5);
  EXPECT_TRUE(saved() == drawn);

  game.focus(true);
  // Five of the six rounds have a new drawing to back up. If each took the next slot, they would
  // fill 2, 3, 4, 5 and then 1, and the first backup would be gone.
  for (int i = 0; i < 6; ++i) {  // first without a change
    game.focus(false);
    game.focus(true);
    draw();
  }
  EXPECT_TRUE(withoutTime(files::read(pathOf("_backup1.qdm")).value_or("")) == drawn)
      << "overwritten by a later backup";
}

// A folder of the same name makes writing fail, like a full disk.
TEST_F(MapFiles, stayOpenWhenNoBackupCanBeWritten) {
  makeMap();
  draw();
  const std::string before = saved();
  fs::create_directories(files::dataFolder() + "/" + pathOf("_backup1.qdm/x"));
  files::write(pathOf("Toll.qdm"),
               engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text);
  // A map is left only after its changes are backed up, so opening another one is refused while
  // slot 1 can't be written.
  EXPECT_FALSE(system().LoadFile_Function(pathOf("Toll.qdm")));
  expectErrors();
  EXPECT_EQ(saved(), before);
  makeMap();
  // Even discarding needs the backup. When that fails, the save window appears with the reason and
  // the map stays open.
  hands.use("question/btn_third");
  EXPECT_NE(textOf("saveWindow/warning").find("disk full"), std::string::npos);
  EXPECT_EQ(saved(), before);

  EXPECT_FALSE(system().Autosaving());                   // the editor is closed
  FileBasedPrefs::SetString(keys::customMapDATA, "{}");  // and another map is played
  fs::remove_all(files::dataFolder() + "/" + pathOf("_backup1.qdm"));
  for (int visit : {1, 2}) {
    engine::scenes::load("EDITOR_Scene_New");
    game.run(0.5);
    ASSERT_TRUE(manager().CurrentMap) << visit;
    EXPECT_TRUE(saved() == before) << visit;
    // The restored map can now go into a backup, and the second visit shows that it comes back
    // from there too.
    openMap("TollHouse");  // backups are possible again
  }
}

// The map that was open replaces the oldest backup, which is the one being opened.
TEST_F(MapFiles, areNotLostWhenABackupIsOpened) {
  makeMap();
  system().Autosaving();
  const std::string oldest = saved();
  for (int slot = 2; slot <= 5; ++slot) {
    draw();
    system().Autosaving();
  }
  draw();
  // The five slots are full, so the next backup goes to slot 1. Its text has to be read before the
  // open map is written there.
  EXPECT_TRUE(system().LoadFile_Function(pathOf("_backup1.qdm")));
  EXPECT_TRUE(saved() == oldest);
  // Slot 1 no longer holds the old map, so leaving it must put it into slot 2, the next in turn.
  openMap("TollHouse");
  EXPECT_TRUE(system().LoadFile_Function(pathOf("_backup2.qdm")));
  EXPECT_TRUE(saved() == oldest);
}

// Permission to overwrite a file is only valid for one map.
TEST_F(MapFiles, areNotWrittenOverByTheNextNewOne) {
  makeMap();
  hands.use("saveMap");
  // The second use opens the window, where overwriting is allowed for this map. The new map below
  // would get the same file name, but must not profit from that.
  hands.use("saveMap");
  hands.use("saveWindow/overwrite");
  hands.use("saveWindow/save");
  EXPECT_FALSE(Visitor::find("saveWindow"));
  makeMap();
  hands.use("saveMap");
  EXPECT_EQ(textOf("saveWindow/warning"), "A file with this name already exists");
  EXPECT_FALSE(system().wasMapSavedBefore());
}

TEST_F(MapFiles, comeBackFromPlay) {
  makeMap();
  drawAt({22, 22});
  InEditor_CameraController::Instance->SetViewInstant({17, 14}, 6);
  const std::string before = saved();
  for (const bool diskIsFull : {false, true}) {
    // The first round used slot 1, so slot 2 is next. A file there would prevent the folder, and
    // the new drawing makes another backup necessary.
    if (diskIsFull) {
      files::remove(pathOf("_backup2.qdm"));
      fs::create_directories(files::dataFolder() + "/" + pathOf("_backup2.qdm/x"));
      drawAt({24, 24});
    }
    const std::string played = saved();
    hands.use("test");
    ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
    game.run(1);
    hands.press("Escape");
    game.run(0.5);
    hands.use("BtnLeave");  // without a question
    ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
    game.run(0.5);
    ASSERT_TRUE(manager().CurrentMap);
    // This also holds in the round where slot 2 can't be written, so the way back must not depend
    // on that backup.
    EXPECT_EQ(saved(), played);
    const auto view = engine::CameraView::main();
    EXPECT_EQ(view->object().position().x, 17);
    EXPECT_NEAR(view->size, 6, 0.01f);
    EXPECT_FALSE(system().wasMapSavedBefore());
  }
}

// Meanwhile, another version of the map was copied into the folder.
TEST_F(MapFiles, areNotReplacedWhenSomebodyElseHasChangedThem) {
  makeMap();
  hands.use("saveMap");
  hands.use("saveMap");
  hands.use("saveWindow/save");
  EXPECT_FALSE(Visitor::find("saveWindow"));  // the file has not changed since it was saved
  // Changes the file behind the editor's back. Because of the visit to the play scene, the editor
  // has to remember across scenes what it last saved.
  files::write(pathOf("New Map.qdm"), "a friend's");
  draw();
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  game.run(1);
  hands.press("Escape");
  game.run(0.5);
  hands.use("BtnLeave");
  ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
  game.run(0.5);
  hands.use("saveMap");
  hands.use("saveWindow/save");
  EXPECT_NE(textOf("saveWindow/warning").find("Another program"), std::string::npos);
  EXPECT_EQ(files::read(pathOf("New Map.qdm")), "a friend's");
  hands.use("saveWindow/overwrite");
  hands.use("saveWindow/save");
  EXPECT_FALSE(Visitor::find("saveWindow"));
  EXPECT_NE(files::read(pathOf("New Map.qdm")), "a friend's");
}

// The map comes from a newer version of the game, with things that this one doesn't know.
TEST_F(MapFiles, keepWhatThisGameDoesNotKnow) {
  makeMapWithoutWalls();
  // Starts with the editor's own text and adds to the parsed records, so only the added contents
  // are unfamiliar.
  const std::string text = InEditor_System::PrepareMapBytesToSave();
  std::shared_ptr<QDMapFile> file;
  std::string error;
  ASSERT_TRUE(QDMapFileSerialization::TryDeserializeFromJson(text, file, error));
  QDMapPayload& content = *file->payload;
  const auto thing = [&](const char* path, const char* id) {
    const auto made = std::make_shared<QDMapObjectData>();
    made->x = 1234;
    made->y = 1750;
    made->sx = made->sy = 130;
    made->path = path;
    made->scenarioObjectId = made->scenarioDisplayLabel = id;
    content.objects.push_back(made);
    return made;
  };
  thing("Objects/Chest1", "chest");
  thing("Objects/FromTheFuture", "future thing");
  const auto item = thing("Items/FromTheFuture", "future item");
  item->drop = true;
  item->dropItem = std::make_shared<DungItem>(DungItem{.path = "Items/FromTheFuture", .count = 3});
  const auto creature = std::make_shared<QDMapCreatureData>();
  creature->x = 1500;
  creature->path = "Mobs/FromTheFuture";
  creature->scenarioMapCreatureId = "future owner";
  content.creatures.push_back(creature);
  content.prefabs.push_back(
      std::make_shared<QDMapPrefabPlacementData>(QDMapPrefabPlacementData{1100, 1200, 90, 9999}));
  // One end of this connection is known and the other is not, and it has to be kept all the same.
  content.connections.push_back(
      std::make_shared<QDMapConnectionData>(QDMapConnectionData{"chest", "future owner", true}));
  for (auto& layer : *content.grid->layers) (*(*layer)[20])[21] = 255;
  const std::string future = QDMapFileSerialization::SerializeToJson(*file, false);

  files::write(pathOf("Future.qdm"), future);
  EXPECT_TRUE(system().LoadFile_Function(pathOf("Future.qdm")));
  expectErrors();
  hands.use("showLog");
  EXPECT_TRUE(std::ranges::any_of(engine::findAll<engine::Label>(), [](const auto& label) {
    return label->text().find("kept in the file: 8") != std::string::npos;
  }));
  drawAt({22, 25});
  hands.use("scenario");  // which reads everything on the map
  hands.press("Escape");
  // The whole text is compared, so the contents and the order of the records have to survive
  // loading and saving, even after the click on the map and the visit to the scenario.
  EXPECT_TRUE(saved() == withoutTime(future));
}
