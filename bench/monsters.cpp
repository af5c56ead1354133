/*
 * Measures frames of a headless game in which 100 monsters of six kinds meet four heroes in a room
 * of 40 x 40. The game comes first, then the services with the path grid, then heroes and
 * monsters. After some unmeasured frames, each iteration is one frame, and a counter tells how
 * many monsters have a target at the end.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/creature.h"
#include "game/dungeon/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/monsters/ai_controller.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr int monsters = 100;
constexpr float room = 40;
constexpr const char* kinds[] = {"Rat",      "Slime",          "Spider1",
                                 "Skeleton", "SkeletonArcher", "GoblinSwordsman"};

// Bears all blows, so that the monsters stay awake.
void addHero(Vec2 at) {
  const auto object = engine::createObject("hero");
  engine::createObject("Hero_warrior", object);
  object->position(at);
  object->layer = 11;
  object->add<engine::Body>().mass(1000);
  object->add<engine::CircleCollider>().radius(0.28f);
  Creature& creature = object->add<Creature>();
  creature.faction = c::Factions::Human;
  creature.hpMax = creature.stMax = 1e9f;
  creature.Init();
}

}  // namespace

// One physics step of a hall full of monsters that hunt, dance, shoot and strike, with everything
// that a frame does but drawing. The goal is 3 ms.
static void awakeMonsters(benchmark::State& state) {
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 7, .frameSeconds = 0.02}};
  const auto services = engine::createObject("services");
  services->add<GameManager>();
  services->add<AssetsContainerManager>();
  auto& paths = services->add<engine::PathGrid>();
  paths.resize({room / 2, room / 2}, {int(room), int(room)});
  // Scans before any hero or monster exists, so none of them can end up in the grid as an
  // obstacle.
  paths.scan();
  for (const Vec2 at : {Vec2{13, 20}, Vec2{27, 20}, Vec2{20, 10}, Vec2{20, 30}}) addHero(at);

  for (int i = 0; i < monsters; ++i) {
    // Takes the kinds in turn: 100 monsters make 16 full rounds of six and four more, so the first
    // four kinds appear 17 times, the last two 16 times.
    const auto model =
        engine::resources::find<SceneObject>(kinds[std::size_t(i) % std::size(kinds)]);
    engine::Random& dice = engine::random();
    // Braces evaluate from left to right, so x is always drawn before y.
    engine::spawn(model, {Vec2{dice.range(2.f, room - 2), dice.range(2.f, room - 2)}});
  }
  // Two seconds of game time pass before the measurement.
  for (int i = 0; i < 100; ++i) game.frame();
  for (auto _ : state) game.frame();
  int hunting = 0;
  for (const Ref<AIController>& ai : engine::findAll<AIController>()) hunting += ai->HasTarget();
  state.counters["hunting"] = hunting;
}
BENCHMARK(awakeMonsters)->Unit(benchmark::kMicrosecond)->Iterations(1000);
