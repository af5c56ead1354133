#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/game.h"
#include "tests/detour.h"

// Each part runs in a game and process of its own, as at a player's home, against one server, which
// has a process too. The answer tells what went wrong: nothing, when all is well, or when a part
// has killed its process. Of a data folder, the parts have the folders "1", "2" and so on.
// `meanwhile` runs in this process, which has no game, and may kill the server.
std::string playAtHomes(
    const engine::GameOptions& options,
    const std::vector<std::function<void(engine::Game&)>>& parts, const Distance& distance = {},
    const std::function<void(const std::function<void()>& killServer)>& meanwhile = {});
