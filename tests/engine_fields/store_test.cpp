#include "engine/storage/store.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "support.h"

using namespace engine;

// Pays what is still in the air when its scene ends.
class FlyingCoin : public Component {
 public:
  void destroyed() override { store::set("gold", store::getInt("gold") + 1); }
};
COMPONENT(FlyingCoin)

TEST(Store, valuesOutliveTheGame) {
  Folder folder;
  GameOptions options{.data = folder.path() + "/saves", .headless = true};
  {
    Game game(options);
    store::set("gold", 12);
    store::set("volume", 0.1f);
    store::set("name", "Zoë\n\"Ratte\"");
    store::set("old", 1);
    store::set("zero", 0);
    store::flush();
    game.frame();
    store::remove("old");
    createObject("coin")->add<FlyingCoin>();  // nobody asks for a flush: the end of the game does
  }
  {
    Game game(options);
    EXPECT_EQ(store::getInt("gold", -1), 13);
    EXPECT_EQ(store::getFloat("volume"), 0.1f);
    EXPECT_EQ(store::getText("name"), "Zoë\n\"Ratte\"");
    EXPECT_EQ(store::getInt("old", 7), 7);
    EXPECT_TRUE(store::has("zero"));
    EXPECT_EQ(store::getInt("name", 7), 7);
    EXPECT_EQ(store::getFloat("gold"), 13);
    store::removeAll();
    store::set("first", 1);
  }
  {
    Game game(options);
    EXPECT_FALSE(store::has("gold"));
    EXPECT_EQ(store::getInt("first"), 1);
  }
  Game game({.headless = true});
  EXPECT_FALSE(store::has("first"));
}

TEST(Store, aBrokenFileIsKeptAndTheGameGoesOn) {
  Folder folder({{"preferences.db", "no preferences at all, but long enough to be read as some"}});
  for (int expected : {0, 5}) {
    Game game({.data = folder.path(), .headless = true});
    EXPECT_EQ(store::getInt("gold"), expected);
    EXPECT_EQ(log::count(log::Level::Error), expected ? 0 : 1);
    store::set("gold", 5);
  }
  EXPECT_TRUE(std::filesystem::exists(folder.path() + "/preferences.db.broken"));
}

namespace {

// What the process that is killed tells the others.
struct Progress {
  std::atomic<int> done;  // the last round that was flushed
  std::atomic<bool> flushing;
};

constexpr int keys = 40;

[[noreturn]] void writeForEver(const std::string& folder, Progress& progress) {
  store::open(folder);
  for (int round = progress.done + 1;; ++round) {
    for (int i = 0; i < keys; ++i) store::set("key" + std::to_string(i), round);
    store::set("floor", std::to_string(round) + std::string(200'000, 'x'));
    progress.flushing = true;
    store::flushNow();
    progress.flushing = false;
    progress.done = round;
  }
}

}  // namespace

TEST(Store, aKilledGameLeavesTheOldValuesOrTheNewOnes) {
  Folder folder;
  auto* progress = new (mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE,
                             MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Progress{};
  int killedInFlush = 0;
  constexpr int kills = 40;
  for (int kill = 0; kill < kills; ++kill) {
    int before = progress->done;
    pid_t child = fork();
    if (child == 0) writeForEver(folder.path(), *progress);
    while (progress->done == before) usleep(100);
    usleep(useconds_t(kill * 137 % 5000));
    ::kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    killedInFlush += progress->flushing;

    store::open(folder.path());
    int round = store::getInt("key0");
    EXPECT_GE(round, progress->done);
    EXPECT_LE(round, progress->done + 1);
    for (int i = 0; i < keys; ++i) ASSERT_EQ(store::getInt("key" + std::to_string(i)), round);
    ASSERT_EQ(store::getText("floor"), std::to_string(round) + std::string(200'000, 'x'));
    store::close();
    progress->done = round;
  }
  EXPECT_GT(killedInFlush, kills / 4);
  munmap(progress, sizeof(Progress));
}

TEST(Files, stayInTheDataFolder) {
  Folder folder;
  Game game({.data = folder.path() + "/data", .headless = true});
  folder.write("secret.txt", "secret");
  EXPECT_TRUE(files::write("maps/cave/first.qdm", "Höhle"));
  EXPECT_TRUE(files::write("maps\\second.qdm", "\xEF\xBB\xBFtwo"));
  EXPECT_EQ(files::read("maps/cave/first.qdm"), "Höhle");
  EXPECT_EQ(files::read("maps/second.qdm"), "two");
  EXPECT_EQ(files::list("maps", "*.qdm"),
            (std::vector<std::string>{"maps/cave/first.qdm", "maps/second.qdm"}));
  EXPECT_EQ(files::list("", "s?c*d.*"), std::vector<std::string>{"maps/second.qdm"});
  EXPECT_TRUE(files::remove("maps/second.qdm"));
  EXPECT_FALSE(files::exists("maps/second.qdm"));

  const std::string outside[] = {"../secret.txt",
                                 "maps/../../secret.txt",
                                 "..\\secret.txt",
                                 folder.path() + "/secret.txt",
                                 "",
                                 "..",
                                 "."};
  for (const std::string& path : outside) {
    EXPECT_FALSE(files::read(path)) << path;
    EXPECT_FALSE(files::write(path, "changed")) << path;
    EXPECT_FALSE(files::remove(path)) << path;
  }
  EXPECT_TRUE(files::list("..", "*").empty());
  EXPECT_TRUE(std::filesystem::exists(folder.path() + "/secret.txt"));
}
