#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

struct sqlite3;

namespace services {

// The server's only file. Several threads may use it; each call is a transaction.
class Database {
 public:
  explicit Database(const std::string& file);  // empty: in memory. Throws if it cannot be opened

  // Runs one statement, with the values in place of each "?", and returns the rows found, as texts.
  // Throws if it fails.
  using Row = std::vector<std::string>;
  std::vector<Row> run(const std::string& statement, const Row& values = {});

  void check();  // reads the whole file; throws if it is damaged

  // Single texts, stored by name.
  std::string note(const std::string& name);  // empty if missing
  void note(const std::string& name, const std::string& text);

 private:
  std::mutex mutex_;
  std::shared_ptr<sqlite3> file_;
};

}  // namespace services
