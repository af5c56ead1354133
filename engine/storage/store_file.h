#pragma once

#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <variant>
#include <vector>

struct sqlite3;

namespace engine::store {

using Value = std::variant<int, float, std::string>;

struct Changes {
  bool removeAll = false;                                            // first
  std::vector<std::pair<std::string, std::optional<Value>>> values;  // none: removed
};

// The preferences on disk. A thread writes; what was handed over before an end or crash of the
// program is there as a whole or not at all.
class File {
 public:
  explicit File(const std::string& path);
  ~File();  // after everything is written
  File(const File&) = delete;

  std::vector<std::pair<std::string, Value>> readAll();
  void write(Changes changes);
  void wait();
  void reportFailure();  // into the log, which belongs to the main thread

 private:
  bool openFile();
  void putAside();
  void run();
  std::string save(const std::vector<Changes>& all);
  bool put(const Changes& changes);
  bool execute(const char* sql);

  std::string path_;
  sqlite3* data_ = nullptr;

  std::thread thread_;
  std::mutex mutex_;
  std::condition_variable wake_, idle_;
  // Guarded by the mutex
  std::vector<Changes> waiting_;
  bool hasWork_ = false, busy_ = false, ending_ = false;
  std::string failure_;
};

}  // namespace engine::store
