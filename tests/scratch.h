#pragma once

#include <string>

// Makes an empty folder that no other test has, and gives its path. The caller removes it.
std::string newScratchFolder();

// Also while the server of a game that has ended is still writing there.
void removeScratchFolder(const std::string& folder);
