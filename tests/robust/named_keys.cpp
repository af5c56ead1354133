// keysOf: reads the key names from the constants in game/foundation/keys.
#include <set>

#include "tests/robust/damaged_store.h"

static std::set<std::string> names;

#define STORE_KEY(name) const bool name = names.insert(#name).second
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/migrations.h"
#include "game/foundation/keys/mine.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/keys/tutorials.h"

std::vector<std::string> keysOf(const engine::store::Values& values) {
  std::set<std::string> keys;
  // A name that ends in "_" is the start of several keys, usually one for each hero.
  for (const std::string& name : names) keys.insert(name.ends_with('_') ? name + "0" : name);
  for (const auto& [key, value] : values) keys.insert(key);
  return {keys.begin(), keys.end()};
}
