#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/maps/model/map_model.h"

// A map of 5 by 6 cells with every member of the format, in order and with different values.
extern const char* const fullMap;

// The palette of the test maps: 0 is a floor, 1 a wall, 2 an overlay.
std::vector<QuarrydeepMap::TileRef> smallPalette();

std::shared_ptr<QuarrydeepMap> readMap(const std::string& text);

// Returns a map with a square room, where the hero starts at (3, 8). `settings` has the members of
// its "mapSettings"; `scenario` and `placed` have further members of its "scenario" and "payload".
std::string roomMap(const std::string& settings, const std::string& scenario = "",
                    const std::string& placed = "", int cells = 12);
