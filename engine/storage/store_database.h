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
  bool removeAll = false;                                            // first
  std::vector<std::pair<std::string, std::optional<Value>>> values;  // none: removed
};

// One SQLite file of preferences. Operations that answer a text answer why they failed, or nothing.
class Database {
 public:
  enum class State {
    Sound,
    Empty,       // missing, or nothing was ever saved in it
    Broken,      // its content is damaged
    Unreadable,  // locked, forbidden or on a failing disk: it may well be sound
  };
  struct Content {
    State state;
    Values values;    // of a broken file: those that could still be read; of a locked disk: all
    std::string why;  // it is not sound
  };

  explicit Database(std::string path) : path_(std::move(path)) {}
  ~Database() { close(); }
  Database(const Database&) = delete;

  const std::string& path() const { return path_; }
  Content read();
  std::string write(const std::vector<Changes>& all);  // as a whole or not at all
  bool isBroken() const { return isBroken_; }          // as the last read or write found it
  // Renames a broken file, for whoever can mend it. Answers the new path; none: it is still there.
  std::optional<std::string> putAside();

 private:
  bool open();
  void close();
  bool execute(const char* sql);
  bool put(const Changes& changes);
  bool isCut() const;
  Values readInMemory() const;
  std::string failure();

  std::string path_;
  sqlite3* data_ = nullptr;
  bool isBroken_ = false;
};

}  // namespace engine::store
