#include "engine/storage/store.h"

#include <sqlite3.h>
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

// Stands between the store and the disk, and is asked before each write. False: the disk is full.
class Disk {
 public:
  explicit Disk(std::function<bool()> allows) {
    allows_ = std::move(allows);
    replaceWrite(reinterpret_cast<sqlite3_syscall_ptr>(&write));
  }
  ~Disk() { replaceWrite(nullptr); }

 private:
  static ssize_t write(int file, const void* bytes, std::size_t count, off_t at) {
    if (allows_()) return pwrite(file, bytes, count, at);
    errno = ENOSPC;
    return -1;
  }
  static void replaceWrite(sqlite3_syscall_ptr call) {
    sqlite3_vfs* system = sqlite3_vfs_find(nullptr);
    for (const char* name : {"pwrite", "pwrite64"}) system->xSetSystemCall(system, name, call);
  }
  static inline std::function<bool()> allows_;
};

constexpr int keys = 40;

std::string floorOf(int round) { return std::to_string(round) + std::string(20'000, 'a' + round); }

void setRound(int round) {
  for (int i = 0; i < keys; ++i) store::set("key" + std::to_string(i), round);
  store::set("floor", floorOf(round));
}

// The round that all values are of; -1: they are a mixture.
int storedRound() {
  const int round = store::getInt("key0");
  for (int i = 0; i < keys; ++i)
    if (store::getInt("key" + std::to_string(i)) != round) return -1;
  return store::getText("floor") == floorOf(round) ? round : -1;
}

void saveRound(const std::string& folder, int round) {
  store::open(folder);
  setRound(round);
  store::close();
}

enum class Killed { InFlush, AfterFlush, Never };

// Another process saves round 2, and is killed when it has written so many times.
Killed saveUntilKilled(const std::string& folder, int writes) {
  const pid_t child = fork();
  if (child == 0) {
    static Killed when = Killed::InFlush;
    Disk disk([&] {
      if (writes-- == 0) _exit(int(when));  // as abrupt as a signal: nothing is closed
      return true;
    });
    store::open(folder);
    setRound(2);
    store::flushNow();
    when = Killed::AfterFlush;
    store::close();
    _exit(int(Killed::Never));
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFEXITED(status));
  return Killed(WEXITSTATUS(status));
}

}  // namespace

// Before each single write in turn, from the start of the game to its end.
TEST(Store, aKilledGameLeavesTheOldValuesOrTheNewOnes) {
  Folder before;
  saveRound(before.path(), 1);
  std::map<Killed, int> kills;
  for (int writes = 0; !kills[Killed::Never]; ++writes) {
    ASSERT_LT(writes, 500);
    Folder folder;
    std::filesystem::copy(before.path(), folder.path());
    const Killed when = saveUntilKilled(folder.path(), writes);
    ++kills[when];
    store::open(folder.path());
    const int round = storedRound();
    store::close();
    ASSERT_TRUE(round == 2 || (round == 1 && when == Killed::InFlush)) << writes << ": " << round;
  }
  EXPECT_GT(kills[Killed::InFlush], 10);
  EXPECT_GT(kills[Killed::AfterFlush], 0);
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
