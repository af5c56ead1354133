#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "game/foundation/json_helper.h"
#include "game/persistence/records.h"

namespace {

// The objects of a large floor: some 400 KB of text.
std::vector<DungObject> objectsOfAFloor() {
  std::vector<DungObject> all(275);
  for (std::size_t i = 0; i < all.size(); ++i) {
    DungObject& o = all[i];
    o.position = {float(i) * 0.37f, 100 - float(i) * 1.13f};
    o.rotation.w = 1;
    o.size = {1, 1};
    o.path = "Objects/Containers/barrel_" + std::to_string(i % 20);
    o.uniqueID = std::to_string(i * 7919);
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

// What the library takes for the bare text.
void readSaveFloor(benchmark::State& state) {
  std::string text = JsonHelper::ToJson(objectsOfAFloor());
  for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(text));
}

BENCHMARK(writeSave)->Unit(benchmark::kMillisecond);
BENCHMARK(readSave)->Unit(benchmark::kMillisecond);
BENCHMARK(readSaveFloor)->Unit(benchmark::kMillisecond);

}  // namespace
