#pragma once

#include <string>

#include "engine/storage/store_database.h"

// Creates an empty folder for one test and returns its path. The caller removes it.
std::string newScratchFolder();

// Works even if the server of an ended game is still writing there.
void removeScratchFolder(const std::string& folder);

// Copies what would be left of a game's progress if it were killed now. The game may keep writing.
void copyStore(const std::string& from, const std::string& to);
engine::store::Values storeOnDisk(const std::string& data);
