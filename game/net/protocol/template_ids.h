#pragma once

#include <string>
#include <vector>

// Templates that are sent as numbers, counted from 1 in this list; all others are sent by name.
// Never remove or move an entry, even if the template does not exist yet.
const std::vector<std::string>& netPrefabs();
