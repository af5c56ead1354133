#pragma once

#include <string>

#include "engine/storage/store_database.h"

// Makes an empty folder that no other test has, and gives its path. The caller removes it.
std::string newScratchFolder();

// Also while the server of a game that has ended is still writing there.
void removeScratchFolder(const std::string& folder);

// What the disk holds of a game's progress if it is killed now. Beside it, the server still writes.
void copyStore(const std::string& from, const std::string& to);
engine::store::Values storeOnDisk(const std::string& data);
