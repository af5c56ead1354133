/*
 * Runs the editor in a series of programs that share one folder, most of which get killed at a
 * random moment, and checks that the next start offers the right map. Before a map is stored, its
 * state goes into a diary as possible, and afterwards as certain. The next program reads this
 * diary and compares it with the map that the editor opens. In between, random steps change, save,
 * replace, test and leave maps, and the files must not get older. Failures reach the first program
 * through the exit status.
 */
#include "tests/editor/interrupted_author.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <optional>
#include <thread>

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/file/map_io.h"
#include "tests/editor/tireless_author.h"
#include "tests/scratch.h"
#include "tests/start.h"

namespace {

using State = std::size_t;  // of the open map; 0: there is none

// A file that outlives the game. It records which states of the map the next start may offer.
class Diary {
 public:
  explicit Diary(const std::string& folder) : path(folder + "/diary") {}

  void noteStoring(State state) { add("perhaps", state); }
  void noteStored(State state) { add("surely", state); }

  // A certain state replaces all before it, while a possible one is added. "perhaps 5, surely 5,
  // perhaps 8" gives 5 and 8, so a program killed while storing 8 may offer either. Without a
  // diary, only 0 is left: no map.
  std::vector<State> offers() const {
    std::vector<State> states{0};
    std::ifstream lines(path);
    State state;
    for (std::string word; lines >> word >> state;) {
      if (word == "surely") states.clear();
      states.push_back(state);
    }
    return states;
  }

 private:
  // The file is opened, written and closed within one statement, so the line has left the program
  // before the next step and survives its being killed.
  void add(const char* word, State state) {
    std::ofstream(path, std::ios::app) << std::string(word) + " " + std::to_string(state) + "\n";
  }

  const std::string path;
};

class InterruptedAuthor : public TirelessAuthor {
 public:
  // Later games must get higher seeds, so that their changes have higher numbers.
  InterruptedAuthor(const std::string& folder, unsigned seed)
      : TirelessAuthor(folder), diary(folder), newest(seed * 1000) {
    // The seed repeats the choices, but not exactly the step at which the program is killed.
    dice.seed(seed);
  }

  void work() {
    const auto offers = diary.offers();
    ASSERT_TRUE(std::ranges::count(offers, state())) << "an older map is offered, or none";
    const int lastStep = roll(6);
    // Has no end of its own: after dieSoon(), the steps go on until the signal comes, which may be
    // in the middle of saving. Only a closed window or a failure leaves the loop.
    for (int step = 0;; ++step) {
      if (step == lastStep && roll(4) == 0) return closeWindow();
      if (step == lastStep) dieSoon();
      goOn();
      expectNoOlderFile();
      ASSERT_FALSE(HasFailure());
    }
  }

 private:
  // The author is created by hand and not by the test library, but the base class still demands a
  // body.
  void TestBody() override {}

  static State state() {
    return manager().CurrentMap ? stateOf(InEditor_System::PrepareMapBytesToSave()) : 0;
  }
  // The time is left out, so that saving the same map later gives the same state.
  static State stateOf(const std::string& text) {
    return std::hash<std::string>()(withoutTime(text));
  }

  // --- Ending the game ---

  void dieSoon() {
    // The delay is rolled before the thread starts, so the dice are used by one thread only.
    // SIGKILL cannot be caught, so nothing gets a chance to tidy up or to write the rest.
    std::thread([microseconds = useconds_t(roll(600'000))] {
      usleep(microseconds);
      kill(getpid(), SIGKILL);
    }).detach();
  }

  void closeWindow() {
    diary.noteStored(state());
    game.quit();
    game.frame();
  }

  // --- Steps ---

  void goOn() {
    if (!manager().CurrentMap) return makeAnother();
    switch (roll(10)) {
      case 0:
        return makeAnother();
      case 1:
        return openAnother();
      case 2:
        return tryOut();
      case 3:
        return leave();
      case 4:
      case 5:
        return save();
      default:
        return change();
    }
  }

  void change() {
    doSomething();
    // The description shows how old a file's map is.
    manager().MapManifestDescription = std::to_string(++newest);
    isChanged = true;
  }

  void save() {
    diary.noteStoring(state());
    hands.use("saveMap");
    if (Visitor::find("saveWindow")) finishSaving();
    diary.noteStored(state());
    isChanged = false;
  }

  // Tries a name that other maps may have, then a unique one.
  void finishSaving() {
    // The empty entry keeps the name in the field. Starting at 0 or 1, the next name is tried
    // while the window stays open; the last one is unique and has to be accepted.
    const std::string names[] = {"", "Crypt" + std::to_string(roll(3)), std::to_string(++newest)};
    for (int i = roll(2); Visitor::find("saveWindow"); ++i) {
      ASSERT_LT(i, 3);
      if (!names[i].empty()) {
        hands.use("saveWindow/fileName");
        hands.press("Backspace");
        hands.type(names[i]);
      }
      hands.use("saveWindow/save");
    }
  }

  void makeAnother() {
    if (!Visitor::find("newMapWindow")) hands.use("newMap");
    replaceMap("newMapWindow/Btn_Create");
  }

  void openAnother() {
    const auto maps = InEditor_System::GetListOfMaps();
    if (maps.empty()) return;
    const std::string& path = maps[std::size_t(roll(int(maps.size())))];
    hands.use("openMap");
    replaceMap("loadWindow/" + InEditor_System::GetFileNameFromPath(path, true));
    if (!system().wasMapSavedBefore()) isChanged = true;  // its backup may be replaced
  }

  void replaceMap(const std::string& button) {
    const State before = state();
    Visitor::find(button)->get<engine::Button>()->click();  // even if its row is scrolled away
    // answer() has already noted the state for Save and Name. Discard is left to the callers,
    // because leave() expects the map from the file instead.
    if (answer() == Answer::Discard) diary.noteStored(before);
    for (const char* window : {"newMapWindow", "loadWindow"})
      if (Visitor::find(window)) hands.use(std::string(window) + "/Btn_Close");
  }

  // The answer to the question before leaving the open map. Name: the map had to be named and was
  // saved, but is still open.
  enum class Answer { None, Save, Discard, Cancel, Name };

  Answer answer() {
    const State before = state();
    game.run(0.1);
    const bool asks = bool(Visitor::find("question"));
    // The editor must ask exactly if there are changes. While isChanged is empty, either is
    // accepted.
    if (isChanged) EXPECT_EQ(asks, *isChanged);
    isChanged = false;
    if (!asks) return Answer::None;
    diary.noteStoring(before);
    const std::pair<Answer, const char*> answers[] = {{Answer::Save, "btn_confirm"},
                                                      {Answer::Discard, "btn_third"},
                                                      {Answer::Cancel, "btn_cancel"}};
    auto [chosen, button] = answers[roll(3)];
    hands.use(std::string("question/") + button);
    game.run(0.3);
    if (Visitor::find("saveWindow")) {
      finishSaving();
      chosen = Answer::Name;
    }
    if (chosen == Answer::Save || chosen == Answer::Name) diary.noteStored(before);
    if (chosen == Answer::Cancel) {
      EXPECT_EQ(state(), before);
      isChanged = true;
    }
    return chosen;
  }

  void tryOut() {
    const State before = state();
    diary.noteStoring(before);
    hands.use("test");
    // These edits come too late: comeBack() expects the state from before them.
    beImpatient();
    ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
    diary.noteStored(before);
    game.run(0.5);
    hands.press("Escape");
    game.run(0.5);
    hands.use("BtnLeave");
    comeBack(before);
  }

  void leave() {
    const State before = state();
    const auto file = engine::files::read(system().currentMapPath());
    // Without a file, discarding has nothing to return to, so the open state is expected. Both
    // states are noted as possible, as the program may be killed before the choice takes effect.
    const State inFile = file ? stateOf(*file) : before;
    diary.noteStoring(before);
    diary.noteStoring(inFile);
    hands.use("exit");
    const Answer chosen = answer();
    if (chosen == Answer::Cancel || chosen == Answer::Name) return;
    if (chosen == Answer::None) beImpatient();
    while (InEditor_System::exists()) game.frame();
    engine::store::waitForDisk();  // or the next start might offer the discarded changes
    const State offered = chosen == Answer::Discard ? inFile : before;
    diary.noteStored(offered);
    // After discarding, the map equals its file. If it has none, it still counts as unsaved.
    if (chosen == Answer::Discard) isChanged = !file;
    engine::scenes::load("EDITOR_Scene_New");
    comeBack(offered);
  }

  // Keeps editing while the curtain closes.
  void beImpatient() {
    drawAt({22, 22});
    tapWithCtrl("Z");
    tap("Delete");
  }

  void comeBack(State before) {
    ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
    game.run(0.5);
    EXPECT_EQ(state(), before);
  }

  // --- Files ---

  void expectNoOlderFile() {
    for (const std::string& path : InEditor_System::GetListOfMaps()) {
      // Backups are skipped, as they may well be older.
      if (path.find("_backup") != path.npos) continue;
      QDMapManifest manifest;
      ASSERT_TRUE(QDMapFileSerialization::TryReadManifest(*engine::files::read(path), manifest));
      std::string& known = changedAt[path];
      // The numbers are compared as texts, which gives the right order as long as they have
      // equally many digits. For a new path, known is empty and anything passes.
      EXPECT_GE(*manifest.description, known) << path;
      known = *manifest.description;
    }
  }

  Diary diary;
  unsigned newest;                // number of the last change or of the last unique name
  std::optional<bool> isChanged;  // since it was opened, created or saved; empty: unknown
  std::map<std::string, std::string> changedAt;
};

}  // namespace

void expectNoMapIsLost(unsigned seed, int ends) {
  const std::string folder = newScratchFolder();
  for (int i = 0; i < ends && !testing::Test::HasFailure(); ++i) {
    // Otherwise the child would inherit text still waiting to be printed, and it would appear
    // twice.
    std::fflush(nullptr);
    const int program = fork();
    if (program == 0) {
      { InterruptedAuthor(folder, seed * 1000 + unsigned(i)).work(); }
      std::fflush(nullptr);
      // Leaves without the exit handlers inherited from the parent, which is why the output is
      // flushed by hand. The author's own block has ended by then, so its destructor has run.
      _exit(testing::Test::HasFailure());
    }
    int status = 0;
    waitpid(program, &status, 0);
    // Being killed is the expected end. A crash brings another signal and counts as a failure.
    const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    EXPECT_TRUE(isKilled || status == 0)
        << "seed " << seed << ", program " << i << ", status " << status;
  }
  removeScratchFolder(folder);
}
