#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/storage/store_database.h"

namespace engine::store {

// Keeps other games out of a data folder; the system ends it with the process.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);  // makes the folder; throws FolderInUse
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int folder_;
};

// The preferences on disk, twice: whatever reached the file then goes into its copy, so that each
// can be made again from the other. A thread writes; what was handed over before an end or crash of
// the program is there as a whole or not at all.
class File {
 public:
  // Answers in `values` what was saved.
  File(const std::string& folder, Values& values);
  ~File();  // after everything is written
  File(const File&) = delete;

  void write(Changes changes);
  void wait();
  bool fails() const { return fails_; }  // the last try to read or write did
  void report();                         // into the log, which belongs to the main thread

 private:
  struct Replica {
    Database database;
    bool isCurrent = false;  // it holds all that was handed over so far
  };

  std::string load(Values& values);
  void run();
  std::string save(const std::vector<Changes>& all);
  std::string save(Replica& replica, const std::vector<Changes>& all);
  void conclude(const std::string& failure);
  void note(std::string line);

  FolderLock lock_;

  // The thread's own, once it runs
  Replica main_, copy_;
  Values values_;
  std::optional<Values> guessed_;  // what the game began with, as long as the disk is unreadable

  std::thread thread_;
  std::atomic<bool> fails_ = false;
  std::mutex mutex_;
  std::condition_variable wake_, idle_;
  // Guarded by the mutex
  std::vector<Changes> waiting_;
  bool busy_ = false, ending_ = false;
  std::vector<std::string> notes_;
};

}  // namespace engine::store
