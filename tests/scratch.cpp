#include "tests/scratch.h"

#include <filesystem>
#include <stdexcept>

#include "engine/storage/store.h"

std::string newScratchFolder() {
  std::string path = (std::filesystem::temp_directory_path() / "quarrydeep_test_XXXXXX").string();
  if (!mkdtemp(path.data())) throw std::runtime_error("no temporary folder");
  return path;
}

void removeScratchFolder(const std::string& folder) {
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
}

void copyStore(const std::string& from, const std::string& to) {
  engine::store::waitForDisk();
  std::filesystem::create_directory(to);
  for (const char* file : {"/preferences.db", "/preferences.db-wal"}) {
    std::filesystem::remove(to + file);
    if (std::filesystem::exists(from + file)) std::filesystem::copy_file(from + file, to + file);
  }
}

engine::store::Values storeOnDisk(const std::string& data) {
  const std::string copy = newScratchFolder();
  copyStore(data, copy);
  const auto values = engine::store::Database(copy + "/preferences.db").read().values;
  removeScratchFolder(copy);
  return values;
}
