#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/storage/store_database.h"

namespace engine::store {

// Reserves a data folder for this game. The system releases it when the process ends.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // creates the folder; throws FolderInUse
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int folder_;
};

// Two copies of the preferences on disk. The second is only written after the first, so that each
// can be restored from the other. A separate thread writes them. If the program ends or crashes,
// each set of changes is saved completely or not at all.
class File {
 public:
  // Reads what was saved into `values`.
  File(const std::string& folder, Values& values);
  ~File();  // waits until everything is written
  File(const File&) = delete;

  void write(Changes changes);
  void wait();
  bool fails() const { return fails_; }  // the last attempt to read or write failed
  void report();                         // writes to the log, which only the main thread may use

 private:
  struct Replica {
    Database database;
    bool isCurrent = false;  // has all changes so far
  };

  std::string load(Values& values);
  void run();
  std::string save(const std::vector<Changes>& all);
  std::string save(Replica& replica, const std::vector<Changes>& all);
  void conclude(const std::string& failure);
  void note(std::string line);

  FolderLock lock_;

  // Only used by the thread once it runs
  Replica main_, copy_;
  Values values_;
  std::optional<Values> guessed_;  // initial values, while the disk is unreadable

  std::thread thread_;
  std::atomic<bool> fails_ = false;
  std::mutex mutex_;
  std::condition_variable wake_, idle_;
  // Protected by the mutex
  std::vector<Changes> waiting_;
  bool busy_ = false, ending_ = false;
  std::vector<std::string> notes_;
};

}  // namespace engine::store
