#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

namespace engine::store {

using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value>;

struct Changes {
  bool removeAll = false;                                            // before anything else
  std::vector<std::pair<std::string, std::optional<Value>>> values;  // empty: removed
};

// An SQLite file with preferences. Functions that return a text return why they failed, or nothing.
class Database {
 public:
  enum class State {
    Sound,
    Empty,       // missing, or nothing was ever saved
    Broken,      // its content is damaged
    Unreadable,  // locked, forbidden or on a failing disk; it may be intact
  };
  struct Content {
    State state;
    Values values;    // if broken: as far as readable; if the disk is locked: all
    std::string why;  // why it is not sound
  };

  explicit Database(std::string path) : path_(std::move(path)) {}
  ~Database() { close(); }
  Database(const Database&) = delete;

  const std::string& path() const { return path_; }
  Content read();
  std::string write(const std::vector<Changes>& all);  // all or nothing
  bool isBroken() const { return isBroken_; }          // according to the last read or write
  // Renames a broken file, so that someone can repair it. Returns the new path, or empty on
  // failure.
  std::optional<std::string> putAside();

 private:
  bool open();
  void close();
  bool execute(const char* sql);
  bool put(const Changes& changes);
  bool isTruncated() const;
  Values readInMemory() const;
  std::string failure();

  std::string path_;
  sqlite3* data_ = nullptr;
  bool isBroken_ = false;
};

}  // namespace engine::store
