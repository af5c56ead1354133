#pragma once

#include <string>
#include <vector>

#include "engine/storage/store_database.h"

// A way in which a faulty disk, an older version or manual editing may change a stored value.
struct Damage {
  const char* name;
  engine::store::Value (*done)(const engine::store::Value& sound);
};
extern const std::vector<Damage> damages;  // the worst first

// Returns the values of a player with some weeks of progress and a saved floor.
engine::store::Values storeOfAPlayer();

// Returns all keys in `values` and in game/foundation/keys.
std::vector<std::string> keysOf(const engine::store::Values& values);

// Starts the game with these keys damaged, continues the saved floor, then goes through the
// fortress, hero screen and map to a new floor, and walks. Returns what went wrong, if anything.
std::string playDamaged(engine::store::Values values, const Damage& damage,
                        const std::vector<std::string>& keys);
