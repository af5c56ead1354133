/*
 * Runs a headless game on three small scene files in a scratch folder and checks how scenes
 * replace one another, load side by side and end with the program. A request such as
 * `scenes::load` takes effect during a later `game->frame()`, so the tests alternate requests and
 * frames. Components write their callbacks into the shared diary, whose order is the main thing
 * compared. `Manager` and `Worker` show in addition whether an object still finds the one it
 * depends on while it is created and destroyed.
 */
#include <stdlib.h>

#include <filesystem>
#include <fstream>

#include "support.h"
#include "tests/scratch.h"

using namespace engine;
namespace fs = std::filesystem;

// The last one created becomes the instance, like most of the game's managers.
class Manager : public Witness {
 public:
  // Puts the manager's `created` before the worker's, although it stands last in camp.json. The
  // callback `started` still follows the order in the file, as the first test shows.
  static constexpr int createdOrder = 2;
  static inline Ref<Manager> Instance;
  void created() override {
    // With two managers at once, the later `created` wins. The old scene must therefore have ended
    // before the new one begins, or its workers would meet the wrong instance.
    Instance = Ref<Manager>(this);
    note("created");
  }
};

// Uses the manager from the beginning until its own end.
class Worker : public Witness {
 public:
  void created() override { note(Manager::Instance ? "created with manager" : "created alone"); }
  void destroyed() override {
    note(Manager::Instance ? "destroyed with manager" : "destroyed alone");
  }
  void frame() override { note("frame"); }
};

COMPONENT(Manager)
COMPONENT(Worker)

namespace {

const std::pair<const char*, const char*> files[] = {
    {"camp.json", R"({ "objects": [
       { "name": "worker", "components": [ { "is": "Worker" } ] },
       { "name": "sleeper", "active": false, "components": [ { "is": "Worker" } ] },
       { "name": "manager", "components": [ { "is": "Manager" } ] } ] })"},
    {"Floor.json", R"({ "objects": [ { "name": "floor", "components": [ { "is": "Actor" } ],
       "children": [ { "name": "stairs", "components": [ { "is": "Witness" } ] } ] } ] })"},
    {"empty.json", R"({ "objects": [] })"}};

// A game with three test scenes.
class ScenesTest : public testing::Test {
 protected:
  std::string folder = newScratchFolder();
  std::optional<Game> game;

  ScenesTest() {
    // The files are written before the game is made, because the game gets this folder as its
    // content.
    fs::create_directories(fs::path(folder) / "scenes");
    for (auto [name, text] : files) std::ofstream(fs::path(folder) / "scenes" / name) << text;
    game.emplace(GameOptions{.content = folder, .headless = true, .frameSeconds = 0.02});
    diary.clear();
    // The instance is static and outlives a test, so it is cleared for the next one.
    Manager::Instance = nullptr;
  }
  ~ScenesTest() override {
    // The game ends before its content folder is deleted.
    game.reset();
    Actor::prepare = nullptr;
    fs::remove_all(folder);
  }

  void load(std::string_view name) {
    scenes::load(name);
    game->frame();
  }
};

}  // namespace

TEST_F(ScenesTest, aSceneChangeEndsTheOldObjectsBeforeTheNewOnesBegin) {
  load("CAMP");  // upper and lower case are the same
  // The inactive "sleeper" writes nothing, not even "created", and `started` waits for the next
  // frame.
  EXPECT_EQ(readDiary(), (Diary{"manager.created", "worker.created with manager", "manager.enabled",
                                "worker.enabled"}));
  game->frame();
  EXPECT_EQ(readDiary(), (Diary{"worker.started", "manager.started", "worker.frame"}));
  Ref<Manager> old = Manager::Instance;

  auto listener = createObject("listener");
  // Without this the listener would end with the scene, and its handlers could not tell of the
  // change.
  scenes::keep(listener);
  scenes::onUnloaded.add(listener.get(),
                         [](Ref<Scene> s) { diary.push_back(s->name() + " unloaded"); });
  scenes::onLoaded.add(listener.get(),
                       [](Ref<Scene> s) { diary.push_back(s->name() + " loaded"); });
  scenes::load("camp");
  EXPECT_TRUE(old);  // still valid until the frame ends
  const double now = time::now();
  game->frame();
  EXPECT_NEAR(time::now(), now + 0.02, 1e-6) << "no scene has a time of its own";
  // The old scene still plays its frame. Then it ends completely, and only then does the second
  // camp begin, so the old worker leaves while its manager is there.
  EXPECT_EQ(readDiary(), (Diary{"worker.frame", "worker.disabled", "worker.destroyed with manager",
                                "manager.disabled", "manager.destroyed", "camp unloaded",
                                "manager.created", "worker.created with manager", "manager.enabled",
                                "worker.enabled", "camp loaded"}));
  // The reference to the old manager has become empty, while `Instance` already points to the one
  // from the new scene.
  EXPECT_FALSE(old);
  EXPECT_TRUE(Manager::Instance);
  EXPECT_TRUE(listener);
}

namespace {

// Writes before and after the wait, so that a routine which starts at all is noticed, even if it
// is never resumed.
Routine writeLater(std::string text) {
  diary.push_back(text);
  co_await nextFrame();
  diary.push_back(text);
}

}  // namespace

TEST_F(ScenesTest, nothingBeginsInASceneThatEnds) {
  load("floor");
  Ref<Actor> actor = findFirst<Actor>();
  Ref<SceneObject> floor(&actor->object());
  Ref<Scene> scene = floor->scene();
  EXPECT_FALSE(scenes::isUnloading(scene));
  auto loot = createTemplate("loot");
  loot->add<Witness>();
  // Runs while the scene is being unloaded. Whatever it tries to begin here would belong to a
  // scene that is about to vanish, so the calls must return nothing.
  actor->onDestroyed = [&] {
    EXPECT_TRUE(scenes::isUnloading(scene));
    EXPECT_FALSE(spawn(loot) || spawn(loot, floor) || createObject("smoke"));
    actor->start(writeLater("routine"));
    floor->child("stairs")->setParent(nullptr);  // is destroyed all the same
  };
  readDiary();
  load("empty");
  game->frame();
  // No note from the loot or the routine may appear. The stairs start in the frame that also ends
  // them, and moving them out of their parent doesn't save them.
  EXPECT_EQ(readDiary(), (Diary{"stairs.started", "stairs.disabled", "stairs.destroyed"}));
  EXPECT_FALSE(findByName("stairs") || scene);
}

// Loading screens load scenes in this way.
TEST_F(ScenesTest, aSceneLoadsBesideAnotherOne) {
  load("empty");
  Ref<Scene> screen = scenes::active();
  // Creates an object while the floor's components are being created, to see which scene it lands
  // in. It belongs to the active one, not to the one that is loading.
  Actor::prepare = [](Actor&) { createObject("made while loading"); };
  auto loading = scenes::loadInBackground("Floor");
  // Holds the scene back: however many frames pass, it is neither done nor found by `loaded` until
  // this is set to true.
  loading->activate = false;
  for (int i = 0; i < 3; ++i) game->frame();
  EXPECT_FALSE(loading->done || scenes::loaded("floor"));
  loading->activate = true;
  game->frame();
  EXPECT_TRUE(loading->done);
  Ref<Scene> floor = scenes::loaded("floor");
  ASSERT_TRUE(floor && screen);
  EXPECT_EQ(scenes::active(), screen);
  auto made = findByName("made while loading");
  EXPECT_EQ(made->scene(), screen);

  // Moves the object out of the scene that is unloaded next, which is why it is still there
  // afterwards. The floor then becomes the active scene, as the one left.
  scenes::move(made, floor);
  scenes::unload(screen);
  game->frame();
  EXPECT_FALSE(screen);
  EXPECT_EQ(scenes::active(), floor);
  EXPECT_TRUE(made && findByName("stairs"));

  // A change of scenes also cancels scenes that are loading.
  scenes::loadInBackground("camp")->activate = false;
  // Gives the background loading a frame to get under way, so that the change below meets a scene
  // that is half loaded.
  game->frame();
  load("empty");
  game->frame();
  EXPECT_FALSE(scenes::loaded("camp") || findFirst<Worker>(SceneObject::Inactive::Include));
}

TEST_F(ScenesTest, unknownScenesAreRefusedAtTheCall) {
  EXPECT_THROW(scenes::load("nowhere"), std::invalid_argument);
  // As a path this would lead to an existing file, so the refusal shows that a scene is found by
  // its name and not by a path.
  EXPECT_THROW(scenes::loadInBackground("../scenes/camp"), std::invalid_argument);
  EXPECT_TRUE(scenes::exists("floor") && !scenes::loaded("floor"));
}

TEST_F(ScenesTest, theProgramLosesTheFocusThenQuitsThenEndsItsObjects) {
  load("floor");
  Ref<Actor> actor = findFirst<Actor>();
  actor->onFocus = [](bool on) { diary.push_back(on ? "focus" : "no focus"); };
  actor->onQuitting = [] { diary.push_back("quitting"); };
  actor->onDestroyed = [] { diary.push_back("destroyed"); };
  game->frame();
  readDiary();
  game->focus(false);
  game->focus(true);
  game->quit();
  EXPECT_FALSE(game->frame());
  // Quitting takes the focus away first, although the program had it. The objects are still alive
  // after this last frame and end when the game itself is destroyed.
  EXPECT_EQ(readDiary(), (Diary{"no focus", "focus", "no focus", "quitting"}));
  game.reset();
  EXPECT_EQ(readDiary(), (Diary{"destroyed", "stairs.disabled", "stairs.destroyed"}));
}
