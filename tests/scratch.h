#pragma once

#include <string>

// Makes an empty folder that no other test has, and gives its path. The caller removes it.
std::string newScratchFolder();
