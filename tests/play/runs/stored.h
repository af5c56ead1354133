#pragma once

#include "engine/storage/store_database.h"

// All that the store holds in memory, and the way back to it.
engine::store::Values storedValues();
void storeOnly(const engine::store::Values& values);

// Which values differ, but for those that may: places stay open, time counts, and the rest is the
// save itself, or written at each start. A missing value is the same as 0.
std::vector<std::string> changes(const engine::store::Values& before,
                                 const engine::store::Values& after);
