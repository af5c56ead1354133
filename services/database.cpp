#include "services/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>

namespace services {

namespace {

// Restricts access to the owner: the file contains the server's key and the players' accounts.
void reserveForOwner(const std::string& file) {
  const std::filesystem::path folder = std::filesystem::path(file).parent_path();
  if (!folder.empty()) std::filesystem::create_directories(folder);
  const int made = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (made < 0) throw std::runtime_error("cannot write " + file);
  close(made);
}

constexpr const char* damaged =
    "its server.db is damaged. Put a copy of that file back, or move it away and begin anew";

[[noreturn]] void fail(sqlite3* file) {
  const int error = sqlite3_errcode(file);
  const bool isDamaged = error == SQLITE_CORRUPT || error == SQLITE_NOTADB;
  throw std::runtime_error(isDamaged ? damaged : sqlite3_errmsg(file));
}

}  // namespace

Database::Database(const std::string& file) {
  if (!file.empty()) reserveForOwner(file);
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
  file_ = {opened, sqlite3_close};
  if (result != SQLITE_OK) throw std::runtime_error("cannot open " + file);
  sqlite3_busy_timeout(opened, 5000);
  run("CREATE TABLE IF NOT EXISTS notes (name TEXT PRIMARY KEY, text TEXT NOT NULL)");
}

std::vector<Database::Row> Database::run(const std::string& statement, const Row& values) {
  std::lock_guard lock(mutex_);
  sqlite3_stmt* prepared = nullptr;
  if (sqlite3_prepare_v2(file_.get(), statement.c_str(), -1, &prepared, nullptr) != SQLITE_OK)
    fail(file_.get());
  const std::shared_ptr<sqlite3_stmt> query(prepared, sqlite3_finalize);
  for (std::size_t i = 0; i < values.size(); ++i)
    sqlite3_bind_text(prepared, int(i) + 1, values[i].data(), int(values[i].size()),
                      SQLITE_TRANSIENT);
  std::vector<Row> rows;
  int result = sqlite3_step(prepared);
  for (; result == SQLITE_ROW; result = sqlite3_step(prepared)) {
    Row& row = rows.emplace_back();
    for (int i = 0; i < sqlite3_column_count(prepared); ++i) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, i));
      row.emplace_back(text ? text : "", std::size_t(sqlite3_column_bytes(prepared, i)));
    }
  }
  if (result != SQLITE_DONE) fail(file_.get());
  return rows;
}

void Database::check() {
  if (run("PRAGMA quick_check(1)") != std::vector<Row>{{"ok"}}) throw std::runtime_error(damaged);
}

std::string Database::note(const std::string& name) {
  const std::vector<Row> found = run("SELECT text FROM notes WHERE name = ?", {name});
  return found.empty() ? "" : found[0][0];
}

void Database::note(const std::string& name, const std::string& text) {
  run("INSERT OR REPLACE INTO notes VALUES (?, ?)", {name, text});
}

}  // namespace services
