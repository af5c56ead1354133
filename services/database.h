#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

struct sqlite3;

namespace services {

// The one file of the server. Several threads may use it; each call is a transaction of its own.
class Database {
 public:
  explicit Database(const std::string& file);  // empty: in memory. Throws when it cannot be opened

  // One statement; its values take the places of the "?" in order. The answer has a row of texts
  // for each one found. Throws when the statement fails.
  using Row = std::vector<std::string>;
  std::vector<Row> run(const std::string& statement, const Row& values = {});

  void check();  // reads the whole file; throws when it is damaged

  // Single texts under a name.
  std::string note(const std::string& name);  // empty: none
  void note(const std::string& name, const std::string& text);

 private:
  std::mutex mutex_;
  std::shared_ptr<sqlite3> file_;
};

}  // namespace services
