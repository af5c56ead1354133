/*
 * Keeps the preferences in two database files and lets a background thread bring both up to date.
 * The constructor loads the best values it finds. After that, callers queue sets of changes; the
 * thread takes all waiting sets at once, applies them to its own full set of values and saves them
 * to the main file, then to the copy. With the full set, it can rewrite a file that missed changes
 * or broke. Its messages are collected until report() logs them.
 */
#include "engine/storage/store_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/log.h"
#include "engine/storage/store.h"

namespace engine::store {

namespace {

using State = Database::State;

void applyTo(Values& values, const Changes& changes) {
  if (changes.removeAll) values.clear();
  for (const auto& [key, value] : changes.values)
    if (value)
      values[key] = *value;
    else
      values.erase(key);
}

}  // namespace

// If the folder cannot be locked at all, the game starts anyway.
FolderLock::FolderLock(const std::string& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  // The lock belongs to the open folder. Without O_CLOEXEC, a program started by the game could
  // inherit it and hold the lock after the game has ended.
  folder_ = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder_ < 0 || flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  ::close(folder_);
  throw FolderInUse("The game is already running with the saves in " + folder + ".");
}

FolderLock::~FolderLock() {
  if (folder_ >= 0) ::close(folder_);
}

File::File(const std::string& folder, Values& values)
    : lock_(folder),
      main_{Database(folder + "/preferences.db")},
      copy_{Database(folder + "/preferences.copy.db")} {
  const std::string failure = load(values);
  values_ = values;
  if (!failure.empty()) guessed_ = values;
  conclude(failure);
  // An empty set is enough to make the thread rewrite files that are not current, such as both in
  // a new folder. The thread uses values_ and guessed_, so they must be set before.
  if (!guessed_ && !(main_.isCurrent && copy_.isCurrent)) write({});
  report();
}

File::~File() {
  {
    std::lock_guard lock(mutex_);
    ending_ = true;
  }
  wake_.notify_all();
  if (thread_.joinable()) thread_.join();
  report();
}

// Reads the best values available. Returns why there may be better ones on the disk, or nothing.
std::string File::load(Values& values) {
  Database::Content main = main_.database.read(), copy = copy_.database.read();
  main_.isCurrent = main.state == State::Sound;
  // A copy that differs from a sound main file counts as outdated, for example after a crash
  // between the two writes.
  copy_.isCurrent = copy.state == State::Sound && (!main_.isCurrent || copy.values == main.values);
  if (main_.isCurrent) {
    values = std::move(main.values);
    return {};
  }
  if (copy.state == State::Sound) {
    values = std::move(copy.values);
    if (!guessed_) note(main_.database.path() + " cannot be used; its last good copy is taken");
  } else {
    const bool isWhole = main.state == State::Unreadable && !main.values.empty();
    values = std::move(main.values);
    // Keys in both keep the value of the main file; the copy only fills the gaps.
    if (!isWhole) values.merge(copy.values);
  }
  // This is a failure even if the copy is good, because the unreadable file may have newer values.
  if (main.state == State::Unreadable) return main_.database.path() + ": " + main.why;
  if (copy.state == State::Unreadable) return copy_.database.path() + ": " + copy.why;
  return {};
}

void File::write(Changes changes) {
  {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(changes));
  }
  if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
  wake_.notify_all();
}

void File::wait() {
  std::unique_lock lock(mutex_);
  // The thread empties the queue before it saves, so an empty queue alone does not mean that the
  // work is done.
  idle_.wait(lock, [&] { return waiting_.empty() && !busy_; });
}

void File::note(std::string line) {
  std::lock_guard lock(mutex_);
  notes_.push_back(std::move(line));
}

void File::report() {
  std::unique_lock lock(mutex_);
  const std::vector<std::string> notes = std::exchange(notes_, {});
  lock.unlock();
  for (const std::string& line : notes) log::error(line);
}

// Logs only the first of several failures in a row.
void File::conclude(const std::string& failure) {
  if (!failure.empty() && !fails_) note("Progress cannot be saved. " + failure);
  fails_ = !failure.empty();
}

void File::run() {
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [&] { return !waiting_.empty() || ending_; });
    if (waiting_.empty()) return;
    const std::vector<Changes> all = std::exchange(waiting_, {});
    busy_ = true;
    lock.unlock();
    // Runs without the lock, since note() takes it and write() must not wait for the disk. The
    // result is recorded before busy_ is cleared, so fails() is up to date after wait().
    conclude(save(all));
    lock.lock();
    busy_ = false;
    idle_.notify_all();
  }
}

// Returns the reason for a failure.
std::string File::save(const std::vector<Changes>& all) {
  // Done even if the save then fails, so that a later attempt still includes these changes.
  for (const Changes& changes : all) applyTo(values_, changes);
  if (guessed_) {
    // Overwrite a file that was unreadable only if it has the values with which the game started.
    Values found;
    if (std::string failure = load(found); !failure.empty()) return failure;
    if (found != *guessed_) return "The disk holds progress that this game has not seen";
    guessed_.reset();
    // Changes from failed attempts exist only in values_, so both files need a complete rewrite.
    main_.isCurrent = copy_.isCurrent = false;
  }
  const std::string failure = save(main_, all);
  if (failure.empty())
    save(copy_, all);  // a failure here loses nothing; the next save repeats it
  else
    copy_.isCurrent = false;
  return failure;
}

std::string File::save(Replica& replica, const std::vector<Changes>& all) {
  Database& database = replica.database;
  // The changes alone are enough for a current file. If it is not current or this fails, all
  // values are written instead.
  if (replica.isCurrent && database.write(all).empty()) return {};
  const std::vector<Changes> everything{{true, {values_.begin(), values_.end()}}};
  std::string failure = database.isBroken() ? "it is broken" : database.write(everything);
  if (database.isBroken())
    if (const std::optional<std::string> kept = database.putAside()) {
      note(database.path() + " is broken; it is kept as " + *kept);
      failure = database.write(everything);
    }
  replica.isCurrent = failure.empty();
  return failure.empty() ? "" : database.path() + ": " + failure;
}

}  // namespace engine::store
