/*
 * Gives access to files below one folder, whose name is shared by all functions here. The
 * functions that take a path into that folder pass it through placeOf first, which returns a place
 * inside or nothing; textOf alone uses its path as it is. If open has set no folder, the first
 * call that needs one makes a temporary folder, which close deletes.
 */
#include "engine/storage/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/log.h"
#include "engine/scene/game.h"

namespace engine::files {

namespace fs = std::filesystem;

namespace {

std::string folder;
bool isTemporary = false;

// Paths may come from players and other programs, so those that lead out of the folder are refused.
std::optional<fs::path> placeOf(std::string_view path) {
  std::string plain(path);
  std::replace(plain.begin(), plain.end(), '\\', '/');
  // Normalising folds inner steps, so "a/../b" becomes "b", and a path that leads out is left with
  // ".." in front. That is why looking at the first part is enough.
  fs::path relative = fs::path(plain).lexically_normal();
  if (plain.empty() || plain.find('\0') != plain.npos || relative.is_absolute() ||
      *relative.begin() == "..")
    return {};
  return relative == "." ? fs::path(dataFolder()) : fs::path(dataFolder()) / relative;
}

// In the pattern, "*" is any text and "?" one character.
bool fits(std::string_view name, std::string_view pattern) {
  // `star` is the place of the last star in the pattern, and `from` is where the text after it is
  // being tried in the name.
  std::size_t n = 0, p = 0, star = pattern.npos, from = 0;
  while (n < name.size()) {
    if (p < pattern.size() && pattern[p] == '*') {
      star = p++;
      from = n;
    } else if (p < pattern.size() && (pattern[p] == '?' || pattern[p] == name[n])) {
      ++n, ++p;
    } else if (star != pattern.npos) {
      // The last star takes in one more character and the rest is tried again. With "*ab" and
      // "aab", "ab" fails at 0, then fits at 1.
      p = star + 1;
      n = ++from;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of('*', p) == pattern.npos;
}

// Without this, a power cut could undo what was written to a file or folder.
bool forceToDisk(const fs::path& place) {
  // Reading is enough for fsync, and a folder cannot be opened for writing.
  const int opened = ::open(place.c_str(), O_RDONLY | O_CLOEXEC);
  if (opened < 0) return false;
  const bool isDone = fsync(opened) == 0;
  ::close(opened);
  return isDone;
}

}  // namespace

void open(const std::string& dataFolder) {
  // Without this, isTemporary could stay set from before, and close would later delete the given
  // folder.
  close();
  folder = dataFolder;
}

void close() {
  std::error_code error;
  if (isTemporary) fs::remove_all(folder, error);
  isTemporary = false;
  folder.clear();
}

const std::string& dataFolder() {
  std::error_code error;
  if (folder.empty()) {
    std::string name = (fs::temp_directory_path(error) / "game_XXXXXX").string();
    // mkdtemp replaces the six X in place, so `name` holds the real folder afterwards.
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder can be made");
    folder = name;
    isTemporary = true;
  }
  return folder;
}

bool exists(std::string_view path) {
  std::error_code error;
  std::optional<fs::path> place = placeOf(path);
  return place && fs::is_regular_file(*place, error);
}

std::string textOf(const std::string& file) {
  std::ostringstream text;
  // If the file cannot be opened, nothing is inserted and the result stays empty.
  text << std::ifstream(file, std::ios::binary).rdbuf();
  return std::move(text).str();
}

std::optional<std::string> read(std::string_view path) {
  std::optional<fs::path> place = placeOf(path);
  std::error_code error;
  if (!place || !fs::is_regular_file(*place, error)) return {};
  std::ifstream in(*place, std::ios::binary);
  std::string text(std::istreambuf_iterator<char>(in), {});
  if (in.bad()) return {};
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

bool write(std::string_view path, std::string_view text) {
  std::optional<fs::path> place = placeOf(path);
  std::error_code error;
  if (!place || fs::is_directory(*place, error)) return false;
  fs::create_directories(place->parent_path(), error);
  // The new text is written next to the old file, so that the rename stays within one file system
  // and can replace the file in one step.
  fs::path beside = *place;
  beside += ".new";
  std::ofstream out(beside, std::ios::binary);
  out.write(text.data(), std::streamsize(text.size()));
  out.close();
  // Closing flushes the last bytes, so `out` tells only now whether all were written. They must be
  // on the disk before the rename makes them the current file.
  const bool isWhole = out && forceToDisk(beside);
  if (isWhole) fs::rename(beside, *place, error);
  if (isWhole && !error) {
    forceToDisk(place->parent_path());  // the new name, if the file system can
    return true;
  }
  log::error("could not write " + place->string() + (error ? ": " + error.message() : ""));
  fs::remove(beside, error);
  return false;
}

bool remove(std::string_view path) {
  std::optional<fs::path> place = placeOf(path);
  std::error_code error;
  return place && fs::is_regular_file(*place, error) && fs::remove(*place, error);
}

std::vector<std::string> list(std::string_view path, std::string_view pattern) {
  std::vector<std::string> found;
  // placeOf refuses an empty path, but here it means the whole folder.
  std::optional<fs::path> place = placeOf(path.empty() ? "." : path);
  if (!place) return found;
  std::error_code error;
  // An error turns `f` into the end iterator, so a missing folder gives an empty list.
  for (fs::recursive_directory_iterator f(*place, error), end; f != end; f.increment(error))
    if (f->is_regular_file(error) && fits(f->path().filename().string(), pattern))
      found.push_back(f->path().lexically_relative(dataFolder()).generic_string());
  std::sort(found.begin(), found.end());
  return found;
}

}  // namespace engine::files
