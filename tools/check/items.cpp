#include "items.h"

#include <algorithm>
#include <map>
#include <string>

#include "engine/assets/resources.h"
#include "game/items/item.h"

namespace {

// An item's key stands in the same store as these.
constexpr std::string_view storedKeys[] = {
    "Bindings",     "CG",           "Data",
    "Save",         "XM",           "blood",
    "camShake",     "camSmart",     "crystallsCounter",
    "curChar",      "curCharAlt",   "curDeep",
    "difficulty",   "eml",          "ep_time",
    "gamepadStyle", "gems",         "guildLvl",
    "input",        "lang",         "lastRecipeTime",
    "leg_time",     "loc",          "maxRaids",
    "money",        "music",        "pet",
    "playerName",   "prevLocation", "realDeep",
    "savedMinimap", "sceneName",    "sound",
    "tragerAngry",  "version",
};

std::string problemWith(const std::string& name) {
  if (name.empty()) return "an item needs a name";
  if (name.find_first_of(" ()|:~*^") != name.npos) return "a name that texts would be cut at";
  if (std::find(std::begin(storedKeys), std::end(storedKeys), name) != std::end(storedKeys) ||
      engine::enumValue<Locations>(name))
    return "\"" + name + "\" is the key of something else";
  return "";
}

}  // namespace

void checkItems() {
  std::map<std::string, std::string> owners;
  for (const auto& item : engine::resources::all<SO_Item>()) {
    std::string problem = problemWith(item->Name);
    const auto [owner, isNew] = owners.emplace(item->Name, item->path());
    if (problem.empty() && !isNew) problem = "\"" + owner->second + "\" has the same name";
    if (!problem.empty())
      engine::resources::report({"content/" + item->path() + ".json", 1, "Name", problem});
  }
}
