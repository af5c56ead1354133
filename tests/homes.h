#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/game.h"

namespace services {
class Server;
}

// Each part runs in a game and process of its own, as at a player's home, against one server. The
// answer tells what went wrong: nothing, when all is well, or when a part has killed its process.
// `meanwhile` runs in this process, which has no game, and may end the server.
std::string playAtHomes(
    const engine::GameOptions& options,
    const std::vector<std::function<void(engine::Game&)>>& parts,
    const std::function<void(std::unique_ptr<services::Server>&)>& meanwhile = {});
