/*
 * Gives typed access to one JSON object and turns a failed conversion into an error that names the
 * field and its place in the recipe. The readers look a field up with find, which notes each name
 * asked for, and convert its value in read. list and part wrap nested objects as further Fields,
 * with a longer place and a record of their own. expectAllRead compares the record with the
 * object, so it belongs after the last reader.
 */
#include "tools/bake/fields.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace bake {

using nlohmann::json;

Fields::Fields(const std::string& text) : Fields(json::parse(text), "") {}
Fields::Fields(nlohmann::json part, std::string where)
    : json(std::make_shared<nlohmann::json>(std::move(part))), place(std::move(where)) {
  if (!json->is_object()) throw std::runtime_error(place + "fields in { } are expected");
}

// The name is noted even if the field is missing, so asking with has counts as reading too. The
// pointer leads into the shared object and lasts as long as some copy of this Fields does.
const json* Fields::find(const std::string& name) const {
  known->insert(name);
  const auto found = json->find(name);
  return found == json->end() ? nullptr : &*found;
}

template <typename Reader>
auto Fields::read(const std::string& name, const Reader& reader) const {
  const auto* value = find(name);
  if (!value) throw std::runtime_error(place + "\"" + name + "\" is missing");
  // json::exception has to be caught first because it derives from std::exception. The second
  // handler keeps the message of other errors, such as the one that zoneOf throws.
  try {
    return reader(*value);
  } catch (const json::exception&) {
    throw std::runtime_error(place + "\"" + name + "\" can't be " + value->dump().substr(0, 60));
  } catch (const std::exception& error) {
    throw std::runtime_error(place + "\"" + name + "\": " + error.what());
  }
}

bool Fields::has(const std::string& name) const { return find(name); }
float Fields::number(const std::string& name, float otherwise) const {
  // The default is for a missing field. A field of the wrong type, null included, still throws.
  return has(name) ? number(name) : otherwise;
}
float Fields::number(const std::string& name) const {
  return read(name, [](const auto& value) { return value.template get<float>(); });
}
bool Fields::flag(const std::string& name) const {
  return has(name) && read(name, [](const auto& value) { return value.template get<bool>(); });
}
std::string Fields::text(const std::string& name, const std::string& otherwise) const {
  return has(name) ? text(name) : otherwise;
}
std::string Fields::text(const std::string& name) const {
  return read(name, [](const auto& value) { return value.template get<std::string>(); });
}

static Colour colourOf(const json& value) { return hex(value.get<std::string>()); }

Colour Fields::colour(const std::string& name, const Colour& otherwise) const {
  return has(name) ? colour(name) : otherwise;
}
Colour Fields::colour(const std::string& name) const { return read(name, colourOf); }

// Returns a list with the result of `part` for each value.
template <typename Part>
static auto all(const Part& part) {
  // A lone string or number is iterated as one value, so a single colour without [ ] gives a list
  // of one. Null gives an empty list.
  return [part](const json& values) {
    std::vector<decltype(part(values))> result;
    for (const json& value : values) result.push_back(part(value));
    return result;
  };
}

std::vector<Colour> Fields::colours(const std::string& name) const {
  return read(name, all(colourOf));
}

static Tint tintOf(const json& value) {
  const std::string text = value.get<std::string>();
  // Nine characters are "#RRGGBBAA". For "#3F8A9280" the colour is "#3F8A92", and "#000080"
  // carries the alpha in its blue: 128 / 255, about 0.5.
  if (text.size() != 9) return hex(text);
  return {hex(text.substr(0, 7)), hex("#0000" + text.substr(7)).b / 255};
}

std::vector<Tint> Fields::tints(const std::string& name) const {
  return read(name, [](const auto& value) {
    return value.is_array() ? all(tintOf)(value) : std::vector{tintOf(value)};
  });
}

std::vector<Point> Fields::points(const std::string& name) const {
  // A point with fewer than two values makes at throw, which read reports with the field's name.
  // Further values are ignored.
  return read(name, all([](const auto& value) -> Point { return {value.at(0), value.at(1)}; }));
}

std::vector<float> Fields::numbers(const std::string& name) const {
  return read(name, [](const auto& value) {
    return value.is_array() ? value.template get<std::vector<float>>()
                            : std::vector{value.template get<float>()};
  });
}

std::vector<std::vector<float>> Fields::table(const std::string& name) const {
  return read(name, [](const auto& value) -> std::vector<std::vector<float>> { return value; });
}

std::vector<std::vector<std::vector<float>>> Fields::tables(const std::string& name) const {
  return read(name, [](const auto& value) -> std::vector<std::vector<std::vector<float>>> {
    return value;
  });
}

static Zone zoneOf(const json& value) {
  if (value.size() != 3 && value.size() != 5)
    throw std::runtime_error("a zone is [x, y, colour] or [x0, y0, x1, y1, colour]");
  // The colour is the last value: index 2 of a point, index 4 of an area.
  Zone zone{.x0 = value[0],
            .y0 = value[1],
            .isPoint = value.size() == 3,
            .colour = colourOf(value.back())};
  if (!zone.isPoint) {
    zone.x1 = value[2];
    zone.y1 = value[3];
  }
  return zone;
}

std::vector<Zone> Fields::zones(const std::string& name) const {
  return has(name) ? read(name, all(zoneOf)) : std::vector<Zone>();
}

std::vector<Stretch> Fields::stretches(const std::string& name) const {
  if (!has(name)) return {};
  return read(name, all([](const auto& value) -> Stretch {
                return {value.at(0), colourOf(value.at(1))};
              }));
}

std::vector<Fields> Fields::list(const std::string& name) const {
  std::vector<Fields> result;
  if (!has(name)) return result;
  const auto parts = read(
      name, [](const auto& value) { return value.template get<std::vector<nlohmann::json>>(); });
  // The size before the push gives a number that counts from 1. Places add up when lists are
  // nested, as in "layers 2: regions 1: ".
  for (const auto& part : parts)
    result.push_back(Fields(part, place + name + " " + std::to_string(result.size() + 1) + ": "));
  return result;
}

Fields Fields::part(const std::string& name) const {
  return read(name, [&](const auto& value) { return Fields(value, place + name + ": "); });
}

// Checks the names of this object alone. Parts that came from list or part need their own call.
void Fields::expectAllRead() const {
  for (const auto& [name, value] : json->items())
    if (!known->contains(name)) throw std::runtime_error(place + "nothing reads \"" + name + "\"");
}

}  // namespace bake
