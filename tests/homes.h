#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/game.h"
#include "tests/detour.h"

// Runs each part in a game and process of its own, like players at home, with a server in another
// process. Returns what went wrong; empty if all went well, even if a part killed its own process.
// If a data folder is given, each part uses a subfolder: "1", "2" and so on. `meanwhile` runs in
// this process, which has no game, and can kill the server.
std::string playAtHomes(
    const engine::GameOptions& options,
    const std::vector<std::function<void(engine::Game&)>>& parts, const Distance& distance = {},
    const std::function<void(const std::function<void()>& killServer)>& meanwhile = {});
