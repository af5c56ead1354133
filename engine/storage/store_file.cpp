#include "engine/storage/store_file.h"

#include <sqlite3.h>

#include <filesystem>

#include "engine/core/log.h"

namespace engine::store {

namespace fs = std::filesystem;

namespace {

// A prepared command, and the values that it is given.
class Command {
 public:
  Command(sqlite3* data, const char* sql) {
    sqlite3_prepare_v2(data, sql, -1, &statement_, nullptr);
  }
  ~Command() { sqlite3_finalize(statement_); }
  Command(const Command&) = delete;

  void give(int place, const std::string& text) {
    sqlite3_bind_text64(statement_, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
  }
  void give(int place, const Value& value) {
    if (const int* whole = std::get_if<int>(&value))
      sqlite3_bind_int(statement_, place, *whole);
    else if (const float* decimal = std::get_if<float>(&value))
      sqlite3_bind_double(statement_, place, *decimal);
    else
      give(place, std::get<std::string>(value));
  }
  int step() { return statement_ ? sqlite3_step(statement_) : SQLITE_ERROR; }
  bool run() {
    bool done = step() == SQLITE_DONE;
    if (statement_) sqlite3_reset(statement_);
    return done;
  }

  std::string text(int column) {
    auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement_, column));
    return {bytes ? bytes : "", std::size_t(sqlite3_column_bytes(statement_, column))};
  }
  Value value(int column) {
    switch (sqlite3_column_type(statement_, column)) {
      case SQLITE_INTEGER:
        return sqlite3_column_int(statement_, column);
      case SQLITE_FLOAT:
        return float(sqlite3_column_double(statement_, column));
      default:
        return text(column);
    }
  }

 private:
  sqlite3_stmt* statement_ = nullptr;
};

}  // namespace

File::File(const std::string& path) : path_(path) {
  std::error_code error;
  fs::create_directories(fs::path(path).parent_path(), error);
  if (!openFile()) log::error(path_ + ": " + sqlite3_errmsg(data_) + "; nothing will be saved");
}

File::~File() {
  {
    std::lock_guard lock(mutex_);
    ending_ = true;
    hasWork_ = !waiting_.empty();  // what failed gets a last try
  }
  wake_.notify_all();
  if (thread_.joinable()) thread_.join();
  reportFailure();
  sqlite3_close(data_);
}

bool File::execute(const char* sql) {
  return sqlite3_exec(data_, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

bool File::openFile() {
  if (sqlite3_open(path_.c_str(), &data_) != SQLITE_OK) return false;
  sqlite3_busy_timeout(data_, 2000);  // another copy of the game may be writing
  auto prepare = [&] {
    return execute("PRAGMA journal_mode = WAL") &&
           execute("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)");
  };
  if (prepare()) return true;
  int error = sqlite3_errcode(data_);
  if (error != SQLITE_NOTADB && error != SQLITE_CORRUPT) return false;
  putAside();
  return prepare();
}

// A broken file is kept for whoever can mend it.
void File::putAside() {
  sqlite3_close(data_);
  data_ = nullptr;
  std::string kept = path_ + ".broken";
  log::error(path_ + " is broken; it is kept as " + kept);
  std::error_code error;
  for (const char* part : {"", "-wal", "-shm"}) fs::rename(path_ + part, kept + part, error);
  sqlite3_open(path_.c_str(), &data_);
  sqlite3_busy_timeout(data_, 2000);
}

std::vector<std::pair<std::string, Value>> File::readAll() {
  std::vector<std::pair<std::string, Value>> all;
  int result;
  {
    Command command(data_, "SELECT key, value FROM preferences");
    while ((result = command.step()) == SQLITE_ROW)
      all.emplace_back(command.text(0), command.value(1));
  }
  if (result == SQLITE_CORRUPT) {
    putAside();
    openFile();
    Changes readable;
    for (const auto& [key, value] : all) readable.values.emplace_back(key, value);
    write(std::move(readable));
  }
  return all;
}

void File::write(Changes changes) {
  {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(changes));
    hasWork_ = true;
  }
  if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
  wake_.notify_all();
}

void File::wait() {
  std::unique_lock lock(mutex_);
  idle_.wait(lock, [&] { return !hasWork_ && !busy_; });
}

void File::reportFailure() {
  std::string failure;
  {
    std::lock_guard lock(mutex_);
    failure.swap(failure_);
  }
  if (!failure.empty()) log::error(path_ + " could not be written: " + failure);
}

void File::run() {
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [&] { return hasWork_ || ending_; });
    if (!hasWork_) return;
    std::vector<Changes> all = std::exchange(waiting_, {});
    hasWork_ = false;
    busy_ = true;
    lock.unlock();
    std::string failure = save(all);
    lock.lock();
    busy_ = false;
    if (!failure.empty()) {
      failure_ = failure;
      // The next flush tries again.
      waiting_.insert(waiting_.begin(), std::move_iterator(all.begin()),
                      std::move_iterator(all.end()));
    }
    idle_.notify_all();
  }
}

// Answers why it failed.
std::string File::save(const std::vector<Changes>& all) {
  bool sound = execute("BEGIN IMMEDIATE");
  for (const Changes& changes : all) sound = sound && put(changes);
  if (sound && execute("COMMIT")) return {};
  std::string failure = sqlite3_errmsg(data_);
  execute("ROLLBACK");
  return failure;
}

bool File::put(const Changes& changes) {
  if (changes.removeAll && !execute("DELETE FROM preferences")) return false;
  Command keep(data_, "INSERT OR REPLACE INTO preferences VALUES (?, ?)");
  Command remove(data_, "DELETE FROM preferences WHERE key = ?");
  for (const auto& [key, value] : changes.values) {
    Command& command = value ? keep : remove;
    command.give(1, key);
    if (value) command.give(2, *value);
    if (!command.run()) return false;
  }
  return true;
}

}  // namespace engine::store
