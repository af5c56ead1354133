/*
 * Stores results in files named by hashes and links them into the output folder. Cache::write
 * keeps each content under its own hash and links the key to it; Output::place links the same file
 * on into the output. The notes in .made tell the next run what was placed, so place() must be
 * called for every wanted file before finish() removes the rest.
 */
#include "tools/bake/cache.h"

#include <unistd.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace bake {

Key Key::with(std::string_view bytes) const {
  Key key = *this;
  for (const unsigned char byte : bytes) {
    key.first = (key.first ^ byte) * 0x100000001B3;
    key.second = (key.second + byte + 1) * 0x9E3779B97F4A7C15;
    key.second ^= key.second >> 29;
  }
  // The length separates the pieces: "ab" and "c" give another key than "a" and "bc".
  key.first = (key.first ^ bytes.size()) * 0x100000001B3;
  return key;
}

std::string Key::text() const {
  char text[33];
  std::snprintf(text, sizeof text, "%016llx%016llx", (unsigned long long)first,
                (unsigned long long)second);
  return text;
}

std::string readFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + path.string());
  std::string bytes(fs::file_size(path), 0);
  file.read(bytes.data(), std::streamsize(bytes.size()));
  return bytes;
}

void writeFile(const fs::path& path, std::string_view bytes) {
  static std::atomic<int> number = 0;
  fs::create_directories(path.parent_path());
  // Process and counter keep the names of concurrent writers apart. The file lies beside its
  // target, because a rename only works within one file system.
  const std::string part =
      path.string() + "." + std::to_string(getpid()) + "." + std::to_string(number++) + ".part";
  {
    std::ofstream file(part, std::ios::binary);
    file.write(bytes.data(), std::streamsize(bytes.size()));
    if (!file) throw std::runtime_error("can't write " + path.string());
  }
  fs::rename(part, path);
}

fs::path Cache::pathOf(const Key& key) const {
  const std::string name = key.text();
  return folder / name.substr(0, 2) / name.substr(2);
}

bool Cache::has(const Key& key) const { return fs::exists(pathOf(key)); }

std::string Cache::read(const Key& key) const {
  std::error_code ignored;
  // Marks the result as used, for forgetUnused. Hard links share their time with the content, so
  // that stays as well.
  fs::last_write_time(pathOf(key), fs::file_time_type::clock::now(), ignored);
  return readFile(pathOf(key));
}

// Equal results, such as the relief of all lands' stones, are only stored once.
void Cache::write(const Key& key, std::string_view bytes) const {
  const fs::path content = pathOf(Key(bytes)), target = pathOf(key);
  if (!fs::exists(content)) writeFile(content, bytes);
  fs::create_directories(target.parent_path());
  std::error_code failed;
  fs::remove(target, failed);
  fs::create_hard_link(content, target, failed);
  // Also happens if the key is the hash of the bytes itself, as for fonts: both paths are then the
  // same file, which has just been removed.
  if (failed) writeFile(target, bytes);
}

// Every change of this tool leaves a complete set of old results.
void Cache::forgetUnused() const {
  const auto oldest = fs::file_time_type::clock::now() - std::chrono::hours(24 * 7);
  std::error_code ignored;
  for (const auto& entry : fs::recursive_directory_iterator(folder, ignored))
    if (entry.is_regular_file(ignored) && entry.last_write_time(ignored) < oldest)
      fs::remove(entry.path(), ignored);
}

Output::Output(fs::path path) : folder(std::move(path)) {
  // Without notes, as in a first build, before stays empty and every file is placed.
  std::ifstream notes(folder / ".made");
  for (std::string file, key; notes >> key && std::getline(notes >> std::ws, file);)
    before[file] = key;
}

void Output::place(const std::string& file, const Key& key, const Cache& cache) {
  const fs::path target = folder / file, source = cache.pathOf(key);
  // Noted even if nothing changes, or finish() would remove the file.
  now[file] = key.text();
  const auto made = before.find(file);
  if (made != before.end() && made->second == key.text() && fs::exists(target)) return;

  changes++;
  fs::create_directories(target.parent_path());
  std::error_code failed;
  fs::remove(target, failed);
  fs::create_hard_link(source, target, failed);
  if (failed) writeFile(target, readFile(source));  // the cache is on another disk
}

void Output::finish() {
  // Looks only at files from the notes, so others in the folder stay.
  for (const auto& [file, key] : before)
    if (!now.contains(file)) {
      fs::remove(folder / file);
      changes++;
    }
  if (now == before) return;
  std::string notes;
  for (const auto& [file, key] : now) notes += key + " " + file + "\n";
  writeFile(folder / ".made", notes);
}

}  // namespace bake
