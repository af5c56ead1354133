/*
 * Lets several games play at once: playTogether wraps each part so that it gets a Player around
 * its own game, and playAtHomes runs them.
 */
#include "tests/players.h"

#include <thread>

#include "tests/homes.h"

namespace {

constexpr int patience = 60;  // seconds; only a fault takes that long

}  // namespace

void Player::until(const std::string& what, const std::function<bool()>& happened) {
  const auto start = std::chrono::steady_clock::now();
  // The condition is tested before the first frame, so one that already holds costs no frame.
  while (!happened()) {
    if (std::chrono::steady_clock::now() - start > std::chrono::seconds(patience))
      throw std::runtime_error("never: " + what);
    game_.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

std::string playTogether(const engine::GameOptions& options,
                         const std::vector<std::function<void(Player&)>>& parts) {
  std::vector<std::function<void(engine::Game&)>> games;
  for (const auto& part : parts)
    games.push_back([&part](engine::Game& game) {
      Player player(game);
      part(player);
    });
  return playAtHomes(options, games);
}
