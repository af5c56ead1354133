/*
 * Creates a scratch folder, fills it with the given files and removes it with all its contents on
 * destruction.
 */
#include "support.h"

#include "tests/scratch.h"

#include <stdlib.h>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

Folder::Folder(const std::map<std::string, std::string>& files) {
  path_ = newScratchFolder();
  for (const auto& [file, text] : files) write(file, text);
}

Folder::~Folder() { fs::remove_all(path_); }

void Folder::write(const std::string& file, const std::string& text) const {
  fs::path place = fs::path(path_) / file;
  fs::create_directories(place.parent_path());
  // Binary mode keeps line ends exactly as given.
  std::ofstream(place, std::ios::binary) << text;
}
