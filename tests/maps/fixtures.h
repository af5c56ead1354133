#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/maps/model/map_model.h"

// Every member of the format, in its order and with a value of its own; 5 cells by 6, one floor.
extern const char* const fullMap;

// What the editor's palette would hold: 0 a floor, 1 a wall, 2 an overlay.
std::vector<QuarrydeepMap::TileRef> smallPalette();

std::shared_ptr<QuarrydeepMap> readMap(const std::string& text);

// A square room whose hero begins at (3, 8). settings: the members of its "mapSettings"; scenario:
// further ones of its "scenario"; placed: of its "payload".
std::string roomMap(const std::string& settings, const std::string& scenario = "",
                    const std::string& placed = "", int cells = 12);
