#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace bake {

// A hash of contents, equal on all computers.
class Key {
 public:
  Key() = default;
  explicit Key(std::string_view bytes) { *this = with(bytes); }
  Key with(std::string_view bytes) const;
  Key with(const Key& other) const { return with(other.text()); }
  std::string text() const;

 private:
  uint64_t first = 0xCBF29CE484222325, second = 0x84222325CBF29CE4;
};

std::string readFile(const std::filesystem::path& path);
void writeFile(const std::filesystem::path& path, std::string_view bytes);  // whole or not at all

// Results by the hash of everything that they depend on, shared by all builds on this computer.
class Cache {
 public:
  explicit Cache(std::filesystem::path path) : folder(std::move(path)) {}

  bool has(const Key& key) const;
  std::string read(const Key& key) const;
  void write(const Key& key, std::string_view bytes) const;
  std::filesystem::path pathOf(const Key& key) const;
  void forgetUnused() const;

 private:
  std::filesystem::path folder;
};

// The folder that the game reads. Files are only replaced when their sources have changed.
class Output {
 public:
  explicit Output(std::filesystem::path path);

  void place(const std::string& file, const Key& key, const Cache& cache);
  void finish();  // removes files without a recipe
  int changed() const { return changes; }

 private:
  std::filesystem::path folder;
  std::map<std::string, std::string> before, now;
  int changes = 0;
};

}  // namespace bake
