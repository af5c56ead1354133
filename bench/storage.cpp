/*
 * Times the reading and writing of saved data: a floor's objects turned into JSON and back, and
 * lookups and flushes in the engine's store, with a resource lookup besides. The save benchmarks
 * share one generated list, so their times refer to the same text. The others create a headless
 * Game before their loop, which keeps its start out of the result.
 */
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "game/foundation/json_helper.h"
#include "game/persistence/records.h"

namespace {

// The objects of a large floor, about 400 KB as text.
std::vector<DungObject> objectsOfAFloor() {
  std::vector<DungObject> all(275);
  for (std::size_t i = 0; i < all.size(); ++i) {
    DungObject& o = all[i];
    o.position = {float(i) * 0.37f, 100 - float(i) * 1.13f};
    o.rotation.w = 1;
    o.size = {1, 1};
    o.path = "Objects/Containers/barrel_" + std::to_string(i % 20);
    o.uniqueID = std::to_string(i * 7919);
    // The rest of the loop is for i = 0, 4, 8 and so on, which gives 69 of the 275 objects a drop.
    if (i % 4) continue;
    o.drop = true;
    o.dropItem = {.path = "Items/Weapons/sword",
                  .effects = {"Effects/Fire:12", "Effects/LifeSteal:3"},
                  .count = 1};
  }
  return all;
}

void writeSave(benchmark::State& state) {
  std::vector<DungObject> objects = objectsOfAFloor();
  std::string text;
  for (auto _ : state) text = JsonHelper::ToJson(objects);
  state.counters["KB"] = double(text.size()) / 1000;
}

void readSave(benchmark::State& state) {
  std::string text = JsonHelper::ToJson(objectsOfAFloor());
  for (auto _ : state) benchmark::DoNotOptimize(JsonHelper::FromJson<DungObject>(text));
}

// The library's time for only reading the text.
void readSaveFloor(benchmark::State& state) {
  // This is the same text as in readSave, so the two times can be compared directly.
  std::string text = JsonHelper::ToJson(objectsOfAFloor());
  for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(text));
}

// Called many times per frame.
void findResource(benchmark::State& state) {
  engine::Game game({.content = "content", .headless = true});
  for (auto _ : state)
    benchmark::DoNotOptimize(engine::resources::find<engine::TextAsset>("DB/BadWords"));
}
void readPreference(benchmark::State& state) {
  engine::Game game({.headless = true});
  // The lookup below has to find one key among these 5000.
  for (int i = 0; i < 5000; ++i) engine::store::set("key" + std::to_string(i), i);
  for (auto _ : state) benchmark::DoNotOptimize(engine::store::getInt("key4321"));
}

// A floor and its backup: 60 keys, 2.4 MB.
void flushStore(benchmark::State& state) {
  engine::Game game({.headless = true});
  engine::store::open(engine::files::dataFolder());  // a temporary folder
  int round = 0;
  for (auto _ : state) {
    // Each value starts with the round number, so a pass never stores the same text as the one
    // before. The 60 set calls are timed together with the flush.
    ++round;
    for (int i = 0; i < 60; ++i)
      engine::store::set("key" + std::to_string(i),
                         std::to_string(round) + std::string(40'000, 'x'));
    engine::store::flushNow();
  }
}

BENCHMARK(findResource)->Unit(benchmark::kNanosecond);
BENCHMARK(readPreference)->Unit(benchmark::kNanosecond);
BENCHMARK(flushStore)->Unit(benchmark::kMillisecond);
BENCHMARK(writeSave)->Unit(benchmark::kMillisecond);
BENCHMARK(readSave)->Unit(benchmark::kMillisecond);
BENCHMARK(readSaveFloor)->Unit(benchmark::kMillisecond);

}  // namespace
