#include "reach.h"

#include <filesystem>
#include <map>
#include <set>
#include <vector>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "engine/storage/pattern.h"
#include "game/flow/places.h"

namespace fs = std::filesystem;

namespace {

// Names with these beginnings are for developers, or belong to places that players cannot reach.
constexpr std::string_view excused[] = {
    "scenes/sandbox", "Prefabs/sandbox",
    // Floors that no place uses
    "Floors/lair", "Floors/maze", "Tiles/maze",
    // Spells of heroes without the skill system, and the effect for mind control by other players
    "Projectiles/LightBall", "Projectiles/LightSword", "FX/DrainingBreath", "FX/controlPrtcls",
    // Marks in players' maps
    "Objects/_SYSTEM__", "Objects/NotMovementZone"};

// Catalogues list everything of a kind, so being listed there does not make a thing available.
const std::map<std::string, std::string_view> catalogues = {
    {"DB/MapPalettes", ""},
    {"DB/PetSkillsDatabase", "DB/PetSkills/"},
    {"DB/TowerModsDB", "TowerMods/"},
    {"DB/PrefabsDatabase", ""},
    {"Run/Notes", "Notes/"}};

// Folders whose contents code, saves and stories find by the last part of the name.
constexpr std::string_view calledByName[] = {"DB/",          "Dialogues/", "Drops/", "Effects/",
                                             "ItemEffects/", "Items/",     "Mobs/",  "People/",
                                             "Skills/",      "scenes/"};

bool beginsWithAny(std::string_view path, const auto& beginnings) {
  return std::ranges::any_of(beginnings,
                             [&](std::string_view one) { return path.starts_with(one); });
}

// Returns all quoted texts, except for those in comments.
std::vector<std::string> quoted(const fs::path& file) {
  static const engine::texts::Pattern token(R"#(//[^\n]*|"((?:[^"\\]|\\.)*)")#");
  const std::string all = engine::files::textOf(file);
  std::vector<std::string> found;
  for (auto one = token.find(all); one; one = token.find(all, one->begin + one->length))
    if (one->groups.size() > 1) found.push_back(one->groups[1]);
  return found;
}

class Web {
 public:
  Web() {
    const fs::path content = engine::besideProgram("content");
    for (const auto& entry : fs::recursive_directory_iterator(content)) {
      const fs::path& file = entry.path();
      if (file.extension() != ".json" && file.extension() != ".qdm") continue;
      const std::string path = fs::relative(file, content).replace_extension().generic_string();
      if (beginsWithAny(path, std::array{"art/", "sounds/", "texts/"})) continue;
      files_[path] = file;
      byName_.emplace(file.stem().string(), path);
    }
  }

  void followCode(const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (entry.is_regular_file() &&
          entry.path().generic_string().find("/sandbox/") == std::string::npos)
        for (const std::string& name : quoted(entry.path())) reach(name);
    for (const auto& [path, file] : files_)
      if (path.starts_with("Maps/")) visit(path);  // all maps in the folder are offered
    for (const WorldPlace& place : WorldPlace::all()) {
      reach(place.scene());
      if (place.boss) reach(place.boss->scene());
    }
    while (!open_.empty()) {
      const std::string path = open_.back();
      open_.pop_back();
      const auto catalogue = catalogues.find(path);
      for (const std::string& name : quoted(files_.at(path)))
        if (catalogue == catalogues.end() || !name.starts_with(catalogue->second)) reach(name);
    }
  }

  void report() const {
    for (const auto& [path, file] : files_)
      if (isOfTheWorld(path) && !reached_.contains(path) && !beginsWithAny(path, excused))
        engine::resources::report({"content/" + path + ".json", 1, "",
                                   "no player gets to it: nothing that he meets names it"});
  }

 private:
  static bool isOfTheWorld(const std::string& path) {
    return path.starts_with("scenes/") || std::isupper(path[0]);
  }

  void reach(const std::string& name) {
    const std::string path = name.substr(0, name.find('#'));
    visit(path);
    const auto [first, last] = byName_.equal_range(path);
    for (auto one = first; one != last; ++one)
      if (beginsWithAny(one->second, calledByName)) visit(one->second);
  }

  void visit(const std::string& path) {
    if (files_.contains(path) && !path.starts_with("scenes/sandbox") &&
        reached_.insert(path).second)
      open_.push_back(path);
  }

  std::map<std::string, fs::path> files_;
  std::multimap<std::string, std::string> byName_;
  std::set<std::string> reached_;
  std::vector<std::string> open_;
};

}  // namespace

void checkReach() {
  Web web;
  web.followCode(engine::besideProgram("src/game"));
  web.report();
}
