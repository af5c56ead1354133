#pragma once

#include <string>
#include <vector>

#include "engine/storage/store_database.h"

// What a disk, an older version or a careless hand may leave of a stored value.
struct Damage {
  const char* name;
  engine::store::Value (*done)(const engine::store::Value& sound);
};
extern const std::vector<Damage> damages;  // the worst first

// Of a player with some weeks behind him and a saved floor before him.
engine::store::Values storeOfAPlayer();

// All that he stores and all that game/foundation/keys names.
std::vector<std::string> keysOf(const engine::store::Values& values);

// Starts the game on the store with these keys damaged, goes on with the saved floor, then through
// fortress, hero screen and map into a new one, and walks there. Answers what went wrong.
std::string playDamaged(engine::store::Values values, const Damage& damage,
                        const std::vector<std::string>& keys);
