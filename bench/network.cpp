/*
 * Measures the network traffic of four players who fight in a crowd. Each player runs fight() in a
 * process of its own and writes its result into memory that all processes share. trafficOfACrowd()
 * does this once and keeps the result, which the benchmark here only turns into counters.
 */
#include "bench/network.h"

#include <benchmark/benchmark.h>
#include <sys/mman.h>

#include "bench/crowd.h"
#include "engine/net/session_state.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "tests/meeting.h"
#include "tests/party.h"
#include "tests/play/player/hands.h"

namespace net = engine::net;
using engine::Vec2;

namespace {

constexpr int players = playersInARoom;

// All players stand in the middle of the crowd, walk in circles and strike.
void fight(Partner& partner, Traffic& traffic) {
  constexpr double seconds = 10;
  meetInRoom(partner, players);
  goDownTogether(partner, "floor_catacombs");
  std::optional<Crowd> crowd;
  if (partner.number == 0) crowd.emplace();
  Hands hands;
  double time = 0;
  const auto play = [&](double until) {
    // The time lives outside of the lambda, so the second call of play() continues where the first
    // one stopped.
    for (; time < until; time += 1 / 60.) {
      if (crowd) crowd->refill();
      Character& hero = *GameManager::localHero();
      // Heals the hero before each frame, so that the fight lasts for the whole measurement.
      hero.HP = hero.HP_max();
      const Vec2 here = hero.object().position();
      // Turns by 90 degrees per second, so a circle takes four seconds. The players are a quarter
      // turn apart.
      const Vec2 way = Vec2::fromAngle(float(time * 90 + partner.number * 90));
      hands.walk(way);
      hands.aim(here, here + way);
      hands.hold(Hands::Deed::Attack, std::fmod(time, 1) < 0.5);
      partner.frame();
    }
  };
  // The first five seconds aren't counted.
  play(5);
  const net::Link::Traffic before = net::traffic();
  play(5 + seconds);
  const net::Link::Traffic after = net::traffic();
  traffic = {double(after.sent - before.sent) / seconds,
             double(after.received - before.received) / seconds};
  partner.meet("all have fought");
}

}  // namespace

const std::array<Traffic, players>& trafficOfACrowd() {
  static std::array<Traffic, players>* all = [] {
    // Each player is a process.
    void* shared =
        mmap(nullptr, sizeof *all, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    // Ordinary memory would be copied for each process, and the results of the players would be
    // lost. The pointer is set here already because the loop below needs it before the
    // initialization ends.
    all = new (shared) std::array<Traffic, players>();
    std::vector<std::function<void(Partner&)>> parts;
    for (Traffic& one : *all) parts.push_back([&one](Partner& partner) { fight(partner, one); });
    const std::string wrong =
        playInStep({.content = "content", .baked = "baked", .headless = true}, parts);
    if (!wrong.empty()) throw std::runtime_error(wrong);
    return all;
  }();
  return *all;
}

namespace {

// The goal is 64 KB per second for each client.
void crowdOfFourPlayers(benchmark::State& state) {
  for (auto _ : state) {
    const auto& traffic = trafficOfACrowd();
    for (std::size_t i = 1; i < traffic.size(); ++i)
      state.counters["guest" + std::to_string(i) + "_KB"] = traffic[i].received / 1024;
    state.counters["hostSends_KB"] = traffic[0].sent / 1024;
    state.counters["guestSends_KB"] = traffic[1].sent / 1024;
  }
}
// One iteration is enough, as another would only read the stored result.
BENCHMARK(crowdOfFourPlayers)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
