#include "items.h"

#include <map>
#include <set>
#include <string>

#include "engine/assets/resources.h"
#include "game/items/item.h"

// An item's name is a key in the same store as the game's own keys.
static std::set<std::string> storedKeys;

#define STORE_KEY(name) const bool name = storedKeys.insert(#name).second
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/places.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"

namespace {

std::string problemWith(const std::string& name) {
  if (name.empty()) return "an item needs a name";
  if (name.find_first_of(" ()|:~*^") != name.npos) return "a name that texts would be cut at";
  if (storedKeys.contains(name) || engine::enumValue<Locations>(name))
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
