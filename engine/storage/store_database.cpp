#include "engine/storage/store_database.h"

#include <sqlite3.h>
#include <stdlib.h>

#include <filesystem>

namespace engine::store {

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t pageBytes = 4096;

// A prepared statement with its parameters.
class Command {
 public:
  Command(sqlite3* data, const char* sql) {
    sqlite3_prepare_v2(data, sql, -1, &statement_, nullptr);
  }
  ~Command() { sqlite3_finalize(statement_); }
  Command(const Command&) = delete;
  explicit operator bool() const { return statement_; }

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
  bool run() { return step() == SQLITE_DONE && sqlite3_reset(statement_) == SQLITE_OK; }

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

bool readRows(sqlite3* data, Values& values) {
  Command rows(data, "SELECT key, value FROM preferences");
  int result;
  while ((result = rows.step()) == SQLITE_ROW) values[rows.text(0)] = rows.value(1);
  return result == SQLITE_DONE;
}

std::uintmax_t sizeOf(const std::string& path) {
  std::error_code error;
  const std::uintmax_t bytes = fs::file_size(path, error);
  return error ? 0 : bytes;
}

}  // namespace

bool Database::execute(const char* sql) {
  return sqlite3_exec(data_, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

// In exclusive mode, the log needs no shared-memory file, so a full disk can still be read.
bool Database::open() {
  if (data_) return true;
  if (sqlite3_open(path_.c_str(), &data_) != SQLITE_OK) return false;
  sqlite3_busy_timeout(data_, 500);  // milliseconds; a backup program may be reading it
  return execute("PRAGMA locking_mode = EXCLUSIVE; PRAGMA page_size = 4096");
}

void Database::close() { sqlite3_close(std::exchange(data_, nullptr)); }

// Closes the connection, which also ends an open transaction. The next attempt starts afresh.
std::string Database::failure() {
  const int error = sqlite3_errcode(data_);
  // These fixed statements only fail with a general error if the table has been changed by others.
  isBroken_ |= error == SQLITE_CORRUPT || error == SQLITE_NOTADB || error == SQLITE_ERROR;
  std::string why = sqlite3_errmsg(data_);
  close();
  return why;
}

// SQLite does not notice an incomplete last page. If there is a log, the file may still be growing.
bool Database::isTruncated() const { return sizeOf(path_) % pageBytes && !sizeOf(path_ + "-wal"); }

Database::Content Database::read() {
  Content content{State::Sound, {}, {}};
  isBroken_ = isTruncated();
  // Returns false if SQLite fails.
  const auto readAndCheck = [&] {
    int result = Command(data_, "SELECT 1 FROM sqlite_master").step();
    if (result == SQLITE_DONE) content.state = State::Empty;
    if (result != SQLITE_ROW) return result == SQLITE_DONE;
    if (!readRows(data_, content.values)) return false;
    Command check(data_, "PRAGMA integrity_check(1)");
    if (check.step() != SQLITE_ROW) return false;
    isBroken_ |= check.text(0) != "ok";
    return true;
  };
  if (!open() || !readAndCheck()) {
    const bool isLocked = sqlite3_db_readonly(data_, nullptr) == 1;
    content.why = failure();
    content.state = State::Unreadable;
    if (isLocked) content.values = readInMemory();
  }
  if (isBroken_) content.state = State::Broken;
  return content;
}

// SQLite can only read its log in a writable folder, but Linux makes a whole disk read-only after
// an error. So the last saved values are read from a copy.
Values Database::readInMemory() const {
  char folder[] = "/dev/shm/store-XXXXXX";
  if (!mkdtemp(folder)) return {};
  const std::string copy = std::string(folder) + "/copy";
  std::error_code error;
  for (const char* part : {"", "-wal"}) {
    fs::copy_file(path_ + part, copy + part, error);
    fs::permissions(copy + part, fs::perms::owner_write, fs::perm_options::add, error);
  }
  Values values = Database(copy).read().values;
  fs::remove_all(folder, error);
  return values;
}

std::string Database::write(const std::vector<Changes>& all) {
  bool sound =
      open() && execute(
                    "PRAGMA journal_mode = WAL; BEGIN IMMEDIATE;"
                    "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)");
  for (const Changes& changes : all) sound = sound && put(changes);
  return sound && execute("COMMIT") ? "" : failure();
}

std::optional<std::string> Database::putAside() {
  close();
  std::error_code error;
  std::string kept = path_ + ".broken";
  for (int n = 2; fs::exists(kept, error); ++n) kept = path_ + ".broken" + std::to_string(n);
  fs::rename(path_, kept, error);
  if (error) return {};
  for (const char* part : {"-wal", "-shm", "-journal"})
    fs::rename(path_ + part, kept + part, error);
  isBroken_ = false;
  return kept;
}

// One statement at a time, because finishing another one would clear SQLite's error.
bool Database::put(const Changes& changes) {
  if (changes.removeAll && !execute("DELETE FROM preferences")) return false;
  for (const bool keeps : {true, false}) {
    Command command(data_, keeps ? "INSERT OR REPLACE INTO preferences VALUES (?, ?)"
                                 : "DELETE FROM preferences WHERE key = ?");
    if (!command) return false;
    for (const auto& [key, value] : changes.values) {
      if (value.has_value() != keeps) continue;
      command.give(1, key);
      if (value) command.give(2, *value);
      if (!command.run()) return false;
    }
  }
  return true;
}

}  // namespace engine::store
