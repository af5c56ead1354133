#include <gtest/gtest.h>

#include <fstream>

#include "engine/storage/pattern.h"

namespace fs = std::filesystem;

namespace {

// Each adds a tenth of a second or far more to the compile time of every file that includes it.
const std::set<std::string> heavy = {
    "SDL.h",      "SDL_opengles2.h", "gl3.h",   "gl31.h",      "gl32.h",    "egl.h",     "box2d.h",
    "json.hpp",   "gtest.h",         "gmock.h", "benchmark.h", "httplib.h", "sqlite3.h", "glm.hpp",
    "filesystem", "regex",           "random",  "chrono",      "iostream"};

const fs::path repository = fs::read_symlink("/proc/self/exe").parent_path() / "src";

std::vector<std::string> includes(const fs::path& file) {
  static const engine::texts::Pattern line(R"(^\s*#\s*include\s*([<"][^>"]+)[>"])");
  std::vector<std::string> found;
  std::ifstream in(file);
  for (std::string text; std::getline(in, text);)
    if (const auto match = line.find(text)) found.push_back(match->groups[1]);
  return found;
}

// Returns the first heavy header that a library's header includes, or an empty text.
std::string heavyIn(const std::string& library) {
  static std::map<std::string, std::string> known;
  if (auto it = known.find(library); it != known.end()) return it->second;
  std::string& result = known[library];
  if (std::string name = fs::path(library).filename(); heavy.contains(name)) return result = name;
  std::string command = "echo '#include <" + library + ">' | clang++-16 -std=c++20 -M -x c++ -";
  FILE* pipe = popen(command.c_str(), "r");
  char word[4096];
  while (fscanf(pipe, "%4095s", word) == 1)
    if (std::string name = fs::path(word).filename(); heavy.contains(name) && result.empty())
      result = name;
  EXPECT_EQ(pclose(pipe), 0) << command;
  return result;
}

class Headers {
 public:
  // Returns how one of our headers comes to include a heavy one; empty if it doesn't.
  const std::string& roadFrom(const std::string& header) {
    auto [it, isNew] = roads.try_emplace(header);
    if (!isNew) return it->second;
    for (const std::string& include : includes(repository / header)) {
      std::string name = include.substr(1);
      bool ours = fs::exists(repository / name);
      std::string road = ours ? roadFrom(name) : heavyIn(name);
      if (road.empty()) continue;
      it->second = ours || road == fs::path(name).filename() ? road : name + " > " + road;
      if (ours) it->second = name + " > " + road;
      break;
    }
    return it->second;
  }

 private:
  std::map<std::string, std::string> roads;
};

}  // namespace

TEST(Headers, reachNothingThatCompilesSlowly) {
  Headers headers;
  for (const char* folder : {"engine", "game", "services"})
    if (fs::exists(repository / folder))
      for (const fs::path& file : fs::recursive_directory_iterator(repository / folder))
        if (file.extension() == ".h") {
          std::string header = fs::relative(file, repository);
          EXPECT_EQ(headers.roadFrom(header), "")
              << header << " makes everyone who includes it compile slowly: name the type instead";
        }
}
