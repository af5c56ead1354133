#pragma once

#include "engine/storage/store_database.h"

// All that the store holds in memory, and the way back to it.
engine::store::Values storedValues();
void storeOnly(const engine::store::Values& values);
