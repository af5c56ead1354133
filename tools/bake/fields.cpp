#include "fields.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace bake {

using nlohmann::json;

Fields::Fields(const std::string& text)
    : json(std::make_shared<nlohmann::json>(json::parse(text))) {}
Fields::Fields(nlohmann::json part) : json(std::make_shared<nlohmann::json>(std::move(part))) {}

const json* Fields::find(const std::string& name) const {
  read->insert(name);
  const auto found = json->find(name);
  return found == json->end() ? nullptr : &*found;
}

const json& Fields::at(const std::string& name) const {
  if (const auto* found = find(name)) return *found;
  throw std::runtime_error("\"" + name + "\" is missing");
}

bool Fields::has(const std::string& name) const { return find(name); }
float Fields::number(const std::string& name, float otherwise) const {
  return has(name) ? number(name) : otherwise;
}
float Fields::number(const std::string& name) const { return at(name).get<float>(); }
bool Fields::flag(const std::string& name) const { return has(name) && at(name).get<bool>(); }
std::string Fields::text(const std::string& name, const std::string& otherwise) const {
  return has(name) ? text(name) : otherwise;
}
std::string Fields::text(const std::string& name) const { return at(name).get<std::string>(); }

static Colour colourOf(const json& value) { return hex(value.get<std::string>()); }

Colour Fields::colour(const std::string& name, const Colour& otherwise) const {
  return has(name) ? colour(name) : otherwise;
}
Colour Fields::colour(const std::string& name) const { return colourOf(at(name)); }

std::vector<Colour> Fields::colours(const std::string& name) const {
  std::vector<Colour> result;
  for (const auto& value : at(name)) result.push_back(colourOf(value));
  return result;
}

static Tint tintOf(const json& value) {
  const std::string text = value.get<std::string>();
  if (text.size() != 9) return hex(text);
  return {hex(text.substr(0, 7)), hex("#0000" + text.substr(7)).b / 255};
}

std::vector<Tint> Fields::tints(const std::string& name) const {
  const auto& value = at(name);
  if (!value.is_array()) return {tintOf(value)};
  std::vector<Tint> result;
  for (const auto& part : value) result.push_back(tintOf(part));
  return result;
}

std::vector<Point> Fields::points(const std::string& name) const {
  std::vector<Point> result;
  for (const auto& value : at(name)) result.push_back({value.at(0), value.at(1)});
  return result;
}

std::vector<float> Fields::numbers(const std::string& name) const {
  const auto& value = at(name);
  return value.is_array() ? value.get<std::vector<float>>() : std::vector{value.get<float>()};
}

std::vector<std::vector<float>> Fields::table(const std::string& name) const {
  return at(name).get<std::vector<std::vector<float>>>();
}

std::vector<Zone> Fields::zones(const std::string& name) const {
  std::vector<Zone> result;
  if (!has(name)) return result;
  for (const auto& value : at(name)) {
    if (value.size() != 3 && value.size() != 5)
      throw std::runtime_error("a zone is [x, y, colour] or [x0, y0, x1, y1, colour]");
    Zone zone{.x0 = value[0],
              .y0 = value[1],
              .isPoint = value.size() == 3,
              .colour = colourOf(value.back())};
    if (!zone.isPoint) {
      zone.x1 = value[2];
      zone.y1 = value[3];
    }
    result.push_back(zone);
  }
  return result;
}

std::vector<Stretch> Fields::stretches(const std::string& name) const {
  std::vector<Stretch> result;
  if (has(name))
    for (const auto& value : at(name)) result.push_back({value.at(0), colourOf(value.at(1))});
  return result;
}

std::vector<Fields> Fields::list(const std::string& name) const {
  std::vector<Fields> result;
  if (has(name))
    for (const auto& value : at(name)) result.push_back(Fields(value));
  return result;
}

void Fields::expectAllRead() const {
  for (const auto& [name, value] : json->items())
    if (!read->contains(name)) throw std::runtime_error("nothing reads \"" + name + "\"");
}

}  // namespace bake
