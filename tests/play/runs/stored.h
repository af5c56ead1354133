#pragma once

#include "engine/storage/store_database.h"

// Return all values in the store's memory, or replace them.
engine::store::Values storedValues();
void storeOnly(const engine::store::Values& values);

// Returns the values that differ, except those that may: opened places, times, the save itself, and
// values written at each start. A missing value counts as 0.
std::vector<std::string> changes(const engine::store::Values& before,
                                 const engine::store::Values& after);
