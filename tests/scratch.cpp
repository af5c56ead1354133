#include "tests/scratch.h"

#include <filesystem>
#include <stdexcept>

std::string newScratchFolder() {
  std::string path = (std::filesystem::temp_directory_path() / "quarrydeep_test_XXXXXX").string();
  if (!mkdtemp(path.data())) throw std::runtime_error("no temporary folder");
  return path;
}

void removeScratchFolder(const std::string& folder) {
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
}
