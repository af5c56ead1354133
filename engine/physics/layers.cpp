/*
 * Keeps one table of 32 layers, with a name and a bit mask of the layers that each one meets. open
 * resets the table and fills it from the JSON file; the other functions look things up in it, so
 * their answers depend on the last call of open.
 */
#include "engine/physics/layers.h"

#include <filesystem>

#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/json_reader.h"

namespace engine::layers {

namespace {

struct Layer {
  std::string name;
  std::uint32_t meets = ~0u;
};
std::array<Layer, 32> all;

void read(std::string_view text) {
  json::Reader in(text, json::Reader::Dialect::Commented);
  std::vector<std::pair<int, std::string>> meetings;  // read last, since they may name later layers
  std::string_view key;
  int number = -1;
  in.beginObject();
  while (in.member(key)) {
    std::string name(key);
    in.beginObject();
    while (in.member(key)) {
      if (key == "number") {
        number = int(json::toWhole(in.number()));
        if (number < 0 || number >= 32) in.fail("layers have the numbers 0 to 31");
        all[std::size_t(number)].name = name;
      } else if (key == "meets") {
        in.beginList();
        while (in.element()) meetings.emplace_back(number, in.text());
      } else {
        in.fail("a layer has a number, then what it meets");
      }
    }
  }
  in.finish();
  for (auto& [layer, name] : meetings) {
    int other = layers::number(name);
    if (layer < 0 || other < 0) throw std::invalid_argument("there is no layer \"" + name + "\"");
    // Sets both directions, so naming a pair once is enough. If layer 3 meets 5, layer 3 gets bit
    // 5 and layer 5 gets bit 3.
    all[std::size_t(layer)].meets |= 1u << other;
    all[std::size_t(other)].meets |= 1u << layer;
  }
}

}  // namespace

void open(const std::string& contentFolder) {
  all = {};
  const std::string file = contentFolder + "/physics.json", text = files::textOf(file);
  if (!std::filesystem::exists(file)) return;
  // With a file, only listed pairs meet; the default of all bits is for when there is none.
  for (Layer& layer : all) layer.meets = 0;
  try {
    read(text);
  } catch (const json::Error& e) {
    log::error(file + ":" + std::to_string(json::lineOf(text, e.at)) + ": " + e.what());
  } catch (const std::exception& e) {
    log::error(file + ": " + e.what());
  }
}

int number(std::string_view name) {
  for (std::size_t i = 0; i < all.size(); ++i)
    if (!name.empty() && all[i].name == name) return int(i);
  return -1;
}
// The mask keeps the index inside the table: 32 becomes 0, and -1 from a failed lookup becomes 31,
// so test for -1 first.
std::string_view name(int layer) { return all[std::size_t(layer & 31)].name; }
bool collide(int a, int b) { return collisionMask(a).has(b & 31); }
LayerMask collisionMask(int layer) { return {all[std::size_t(layer & 31)].meets}; }

}  // namespace engine::layers
