/*
 * Checks that stored values survive whatever can happen to a game and its disk: a kill, damaged or
 * locked files, a read-only folder and a full disk. Most tests save a numbered round, in which all
 * values carry the same number, so a half-finished save shows up as a mixture. saveRound() and
 * roundIn() open and close the store themselves, so they are called while no game has it open. A
 * last test checks that file access stays inside the data folder.
 */
#include "engine/storage/store.h"

#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/store_database.h"
#include "support.h"

using namespace engine;

// Changes a value when its scene ends, like coins that are still flying.
class FlyingCoin : public Component {
 public:
  // This runs while the game is ending, so the store has to be saved after the scene is gone. The
  // 12 coins become 13.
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
    // What follows this frame is saved only by the end of the game.
    game.frame();
    store::remove("old");
    createObject("coin")->add<FlyingCoin>();  // saved when the game ends, without a flush
  }
  {
    Game game(options);
    EXPECT_EQ(store::getInt("gold", -1), 13);
    EXPECT_EQ(store::getFloat("volume"), 0.1f);
    EXPECT_EQ(store::getText("name"), "Zoë\n\"Ratte\"");
    EXPECT_EQ(store::getInt("old", 7), 7);
    // A stored 0 is a value and differs from a missing key.
    EXPECT_TRUE(store::has("zero"));
    // A text is not read as a number, so the fallback is returned. A whole number can be read as a
    // float, as the next line shows.
    EXPECT_EQ(store::getInt("name", 7), 7);
    EXPECT_EQ(store::getFloat("gold"), 13);
    store::removeAll();
    // Set after everything was removed, this must survive, so the order of the two changes has to
    // be kept.
    store::set("first", 1);
  }
  {
    Game game(options);
    EXPECT_FALSE(store::has("gold"));
    EXPECT_EQ(store::getInt("first"), 1);
  }
  // Without a data folder, the game starts with none of the saved values.
  Game game({.headless = true});
  EXPECT_FALSE(store::has("first"));
}

namespace {

// Replaces the function that writes to the disk. If `allows` returns false, the disk is full.
class Disk {
 public:
  // The function must be in place before SQLite can call write(), so it is stored first.
  explicit Disk(std::function<bool()> allows) {
    allows_ = std::move(allows);
    replaceWrite(reinterpret_cast<sqlite3_syscall_ptr>(&write));
  }
  // For SQLite, a null pointer means its own function again.
  ~Disk() { replaceWrite(nullptr); }

 private:
  // Stands in for pwrite and has to behave like it, so a refused write returns -1 and sets errno.
  static ssize_t write(int file, const void* bytes, std::size_t count, off_t at) {
    if (allows_()) return pwrite(file, bytes, count, at);
    errno = ENOSPC;
    return -1;
  }
  static void replaceWrite(sqlite3_syscall_ptr call) {
    sqlite3_vfs* system = sqlite3_vfs_find(nullptr);
    // Which of the two names SQLite uses depends on how it was built, so both are replaced.
    for (const char* name : {"pwrite", "pwrite64"}) system->xSetSystemCall(system, name, call);
  }
  // Static, because SQLite takes a plain function pointer that cannot carry an object. Hence only
  // one Disk may exist at a time.
  static inline std::function<bool()> allows_;
};

constexpr int keys = 40;

// Round 1 gives "1" and 20,000 times the letter b. That fills more than four pages of 4096 bytes,
// so saving it takes several writes and can be interrupted between them.
std::string floorOf(int round) { return std::to_string(round) + std::string(20'000, 'a' + round); }

void setRound(int round) {
  for (int i = 0; i < keys; ++i) store::set("key" + std::to_string(i), round);
  store::set("floor", floorOf(round));
}

// Returns the round that all values belong to; -1 if they are from several.
int storedRound() {
  // An empty store gives -1 as well, because its floor text does not match.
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

int roundIn(const std::string& folder) {
  store::open(folder);
  const int round = storedRound();
  store::close();
  return round;
}

void overwrite(const std::string& file, std::streamoff from, std::size_t bytes) {
  // Opening for reading and writing keeps the rest of the file; writing alone would empty it.
  std::fstream out(file, std::ios::in | std::ios::out | std::ios::binary);
  out.seekp(from) << std::string(bytes, '\x55');
}

// Another program that locks the file, such as a backup program.
class Stranger {
 public:
  explicit Stranger(const std::string& file) {
    sqlite3_open(file.c_str(), &data_);
    // The transaction is left open, so the lock lasts until the destructor closes the connection.
    EXPECT_EQ(sqlite3_exec(data_, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE", {}, {}, {}),
              SQLITE_OK);
  }
  ~Stranger() { sqlite3_close(data_); }

 private:
  sqlite3* data_ = nullptr;
};

// The child process passes these to its parent as its exit code.
enum class Killed { InFlush, AfterFlush, Never };

// Saves round 2 in another process, which is killed after this number of writes.
Killed saveUntilKilled(const std::string& folder, int writes) {
  const pid_t child = fork();
  if (child == 0) {
    static Killed when = Killed::InFlush;
    Disk disk([&] {
      // With 0, the process dies before its first write; with 3, it completes three writes and
      // dies before the fourth.
      if (writes-- == 0) _exit(int(when));  // closes nothing, just like a kill signal
      return true;
    });
    store::open(folder);
    setRound(2);
    store::flushNow();
    // From here on, round 2 has been promised to be on the disk, so a later kill may no longer
    // bring back round 1.
    when = Killed::AfterFlush;
    store::close();
    _exit(int(Killed::Never));
  }
  int status = 0;
  waitpid(child, &status, 0);
  // A crash of the child would not be an exit, so it fails here instead of passing for one of the
  // planned kills.
  EXPECT_TRUE(WIFEXITED(status));
  return Killed(WEXITSTATUS(status));
}

}  // namespace

TEST(Store, aRehearsalLeavesNothingButWhatWasFlushedByItself) {
  Folder folder;
  Game game({.data = folder.path(), .headless = true});
  const auto onDisk = [&] {
    // Everything that may be saved is written first, so whatever is missing on the disk was held
    // back by the rehearsal.
    store::flushNow();
    Folder copy;  // reads a copy, because the original is in use
    std::filesystem::copy(folder.path(), copy.path());
    return store::Database(copy.path() + "/preferences.db").read().values;
  };
  const store::Values before{{"gold", 12}, {"old", 1}, {"volume", 0.5f}};
  store::Values after = before;
  after["volume"] = 0.1f;
  store::set("gold", 12);
  store::set("old", 1);
  store::set("volume", 0.5f);
  // The first pass leaves the volume at 0.1, so the second pass already finds that on the disk
  // before its own flush.
  for (const bool forgetsAll : {false, true}) {
    store::beginRehearsal();
    store::set("gold", 99);
    store::set("new", 1);
    store::remove("old");
    EXPECT_EQ(onDisk(), forgetsAll ? after : before);
    store::set("volume", 0.1f);
    // Flushing a single key saves it for good, even within a rehearsal. The changed gold, the new
    // key and the removed one stay off the disk.
    store::flush("volume");
    EXPECT_EQ(onDisk(), after);  // as after a crash
    EXPECT_EQ(store::getInt("gold"), 99);
    // Forgetting everything is undone at the end too, and it does not take back the volume that
    // was flushed.
    if (forgetsAll) store::removeAll();
    store::endRehearsal();
    EXPECT_EQ(store::getInt("gold"), 12);
    EXPECT_EQ(store::getFloat("volume"), 0.1f);
    EXPECT_EQ(store::keys().size(), after.size());
    EXPECT_EQ(onDisk(), after);
  }
  // With a list of keys, only these are rehearsed. The gold is not among them, so its 13 is saved
  // as usual and stays.
  store::beginRehearsal({"old", "new"});
  store::remove("old");
  store::set("new", 1);
  store::set("gold", 13);
  after["gold"] = 13;
  EXPECT_EQ(onDisk(), after);
  store::endRehearsal();
  EXPECT_EQ(store::getInt("old"), 1);
  EXPECT_EQ(store::getInt("gold"), 13);
  EXPECT_FALSE(store::has("new"));
}

// Kills the game before each single write, from its start to its end.
TEST(Store, aKilledGameLeavesTheOldValuesOrTheNewOnes) {
  Folder before;
  saveRound(before.path(), 1);
  std::map<Killed, int> kills;
  // Each pass allows one write more than the last, until the child has writes to spare and ends by
  // itself. Looking up a missing key in the map gives 0, so the first pass starts.
  for (int writes = 0; !kills[Killed::Never]; ++writes) {
    // Ends the loop if the child never gets through.
    ASSERT_LT(writes, 500);
    Folder folder;
    std::filesystem::copy(before.path(), folder.path());
    const Killed when = saveUntilKilled(folder.path(), writes);
    ++kills[when];
    const int round = roundIn(folder.path());
    // Round 1 is accepted only if the kill came before the flush had returned. A mixture gives -1
    // and fails in every case.
    ASSERT_TRUE(round == 2 || (round == 1 && when == Killed::InFlush)) << writes << ": " << round;
  }
  // If the replaced write function were not used, the first child would finish and the loop would
  // prove nothing. These two counts make sure that kills fell into both phases.
  EXPECT_GT(kills[Killed::InFlush], 10);
  EXPECT_GT(kills[Killed::AfterFlush], 0);
}

TEST(Store, aDamagedFileLosesNothingAndSavingGoesOn) {
  namespace fs = std::filesystem;
  using Path = const std::string&;
  const struct {
    const char* damage;
    void (*apply)(Path);
    // Tells whether the damaged file is set aside under another name. An empty or missing file
    // holds nothing worth keeping.
    bool isKept = true;
  } cases[] = {{"header", [](Path file) { overwrite(file, 0, 100); }},
               {"table", [](Path file) { overwrite(file, 4096, 4096); }},
               {"index", [](Path file) { overwrite(file, 8192, 4096); }},
               {"half", [](Path file) { fs::resize_file(file, 3 * 4096); }},
               {"last bytes", [](Path file) { fs::resize_file(file, fs::file_size(file) - 900); }},
               {"nothing left", [](Path file) { fs::resize_file(file, 0); }, false},
               {"gone", [](Path file) { fs::remove(file); }, false}};
  for (const auto& [damage, apply, isKept] : cases) {
    SCOPED_TRACE(damage);
    Folder folder;
    const std::string file = folder.path() + "/preferences.db";
    const std::string copy = folder.path() + "/preferences.copy.db";
    int round = 0;
    // Rounds 1 and 3 damage the file and round 2 its copy. Since the file is hit again after the
    // copy was, the copy must have been made anew in between.
    for (const std::string& victim : {file, copy, file}) {  // each is restored from the other
      saveRound(folder.path(), ++round);
      apply(victim);
      EXPECT_EQ(roundIn(folder.path()), round) << victim;
    }
    EXPECT_EQ(fs::exists(file + ".broken"), isKept);
    // A second damaged file gets a new name, so the first one is not overwritten.
    EXPECT_EQ(fs::exists(file + ".broken2"), isKept);
  }
}

TEST(Store, withoutACopyWhatCanStillBeReadIsSaved) {
  Folder folder;
  saveRound(folder.path(), 1);
  std::filesystem::remove(folder.path() + "/preferences.copy.db");
  // Only the third page is hit. The values have to be gathered from the pages that are left, as
  // there is no copy to turn to.
  overwrite(folder.path() + "/preferences.db", 8192, 4096);
  EXPECT_EQ(roundIn(folder.path()), 1);
  saveRound(folder.path(), 2);
  EXPECT_EQ(roundIn(folder.path()), 2);
}

TEST(Store, anUnreadableFileIsNeverOverwritten) {
  for (const bool hasCopy : {true, false}) {
    SCOPED_TRACE(hasCopy);
    Folder folder;
    saveRound(folder.path(), 1);
    if (!hasCopy) std::filesystem::remove(folder.path() + "/preferences.copy.db");
    {
      // The lock is held only while the store opens. It is gone before the flush below, so what
      // happens there depends on what the opening found.
      const Stranger stranger(folder.path() + "/preferences.db");
      store::open(folder.path());
    }
    EXPECT_TRUE(store::cannotSave());
    // With a copy, the values come from there. Without one, the store is empty, although the file
    // still holds round 1.
    EXPECT_EQ(storedRound(), hasCopy ? 1 : -1);
    setRound(2);
    store::flushNow();
    // The copy has everything that the file has, so the game may continue to save.
    EXPECT_EQ(store::cannotSave(), !hasCopy);
    store::close();
    // Without a copy, round 2 is given up, since saving it would replace values that nobody could
    // read.
    EXPECT_EQ(roundIn(folder.path()), hasCopy ? 2 : 1);
  }
}

// After an error, Linux makes a disk read-only. A killed game may have left a log to be read.
TEST(Store, aLockedDiskGivesWhatItHolds) {
  const auto inAnotherProcess = [](const std::function<bool()>& isRight) {
    const pid_t child = fork();
    // _exit() skips the closing of the store, so the process leaves its files as a killed game
    // would. A separate process also keeps a change of user away from the other tests.
    if (child == 0) _exit(isRight() ? 0 : 1);
    int status = 0;
    waitpid(child, &status, 0);
    return status == 0;
  };
  for (const bool wasKilled : {false, true}) {
    SCOPED_TRACE(wasKilled);
    Folder folder;
    saveRound(folder.path(), 1);
    const auto saveAndDie = [&] {
      store::open(folder.path());
      setRound(2);
      store::flushNow();
      return true;
    };
    // Round 2 is flushed but the store is not closed, so part of it may still be in the log.
    // Reading must find it there.
    if (wasKilled) inAnotherProcess(saveAndDie);
    namespace fs = std::filesystem;
    constexpr fs::perms readable = fs::perms(0444);
    for (const auto& file : fs::directory_iterator(folder.path()))
      fs::permissions(file.path(), readable);
    // Without write permission on the folder, no new file can be created beside the database
    // either.
    fs::permissions(folder.path(), fs::perms(0555));
    EXPECT_TRUE(inAnotherProcess([&] {
      constexpr uid_t nobody = 65534;
      if (getuid() == 0 && setuid(nobody) != 0) return false;  // root could still write
      store::open(folder.path());
      return storedRound() == (wasKilled ? 2 : 1) && store::cannotSave();
    }));
    // With the folder writable again, opening it normally must give the same round.
    fs::permissions(folder.path(), fs::perms(0755));
    EXPECT_EQ(roundIn(folder.path()), wasKilled ? 2 : 1);
  }
}

TEST(Store, aFullDiskIsReadAndSavingCatchesUpWhenThereIsRoom) {
  Folder folder;
  saveRound(folder.path(), 1);
  std::atomic<bool> hasRoom = false;
  // Declared outside the game's block, so the disk is still replaced while the game ends and
  // saves.
  const Disk disk([&] { return hasRoom.load(); });
  {
    Game game({.data = folder.path(), .headless = true});
    EXPECT_EQ(storedRound(), 1);
    for (int round : {2, 3}) {
      setRound(round);
      store::flushNow();
      game.frame();
      EXPECT_TRUE(store::cannotSave());
    }
    // Two rounds failed, but the error is logged once and not again with each attempt.
    EXPECT_EQ(log::count(log::Level::Error), 1);
    hasRoom = true;
    // The store keeps the latest values in memory, so this one flush saves round 3.
    store::flushNow();
    EXPECT_FALSE(store::cannotSave());
  }
  EXPECT_EQ(roundIn(folder.path()), 3);
  // With the file gone, the round can only come from the copy, so the copy must have caught up as
  // well.
  std::filesystem::remove(folder.path() + "/preferences.db");
  EXPECT_EQ(roundIn(folder.path()), 3);
}

TEST(Files, stayInTheDataFolder) {
  Folder folder;
  Game game({.data = folder.path() + "/data", .headless = true});
  // This file lies one level above the data folder and is what the paths below try to reach.
  folder.write("secret.txt", "secret");
  EXPECT_TRUE(files::write("maps/cave/first.qdm", "Höhle"));
  // A backslash separates folders as a slash does. The three bytes at the start are a UTF-8 byte
  // order mark, which is missing from what is read back.
  EXPECT_TRUE(files::write("maps\\second.qdm", "\xEF\xBB\xBFtwo"));
  EXPECT_EQ(files::read("maps/cave/first.qdm"), "Höhle");
  EXPECT_EQ(files::read("maps/second.qdm"), "two");
  EXPECT_EQ(files::list("maps", "*.qdm"),
            (std::vector<std::string>{"maps/cave/first.qdm", "maps/second.qdm"}));
  // The pattern is compared with the file's name, not with its folders: in "second.qdm", ? stands
  // for e and the first * for "on".
  EXPECT_EQ(files::list("", "s?c*d.*"), std::vector<std::string>{"maps/second.qdm"});
  EXPECT_TRUE(files::remove("maps/second.qdm"));
  EXPECT_FALSE(files::exists("maps/second.qdm"));

  // Some of these climb out with "..", even from a folder inside, and one is absolute. The empty
  // path and "." name the data folder itself, which is not a file.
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
  // Asks the file system directly, since the engine's own functions cannot see this file.
  EXPECT_TRUE(std::filesystem::exists(folder.path() + "/secret.txt"));
}
