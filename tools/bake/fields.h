#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <vector>

#include "tools/bake/drawing/canvas.h"
#include "tools/bake/drawing/glyph.h"

namespace bake {

// The fields of a recipe. Reading a missing field throws unless its reader has a default. Fields
// that have not been read are errors in the recipe. All errors name the field.
class Fields {
 public:
  explicit Fields(const std::string& text);

  bool has(const std::string& name) const;
  float number(const std::string& name, float otherwise) const;
  float number(const std::string& name) const;
  bool flag(const std::string& name) const;  // false if missing
  std::string text(const std::string& name, const std::string& otherwise) const;
  std::string text(const std::string& name) const;
  Colour colour(const std::string& name, const Colour& otherwise) const;
  Colour colour(const std::string& name) const;
  std::vector<Colour> colours(const std::string& name) const;
  std::vector<Tint> tints(const std::string& name) const;  // one or several; also "#RRGGBBAA"
  std::vector<float> numbers(const std::string& name) const;
  std::vector<std::vector<float>> table(const std::string& name) const;
  std::vector<std::vector<std::vector<float>>> tables(const std::string& name) const;
  // [x, y, colour], [x0, y0, x1, y1, colour]
  std::vector<Zone> zones(const std::string& name) const;
  std::vector<Stretch> stretches(const std::string& name) const;  // [from, colour]
  std::vector<Point> points(const std::string& name) const;
  std::vector<Fields> list(const std::string& name) const;
  Fields part(const std::string& name) const;

  void expectAllRead() const;

 private:
  Fields(nlohmann::json part, std::string where);
  const nlohmann::json* find(const std::string& name) const;
  // Reads a required field.
  template <typename Reader>
  auto read(const std::string& name, const Reader& reader) const;

  std::shared_ptr<const nlohmann::json> json;
  std::shared_ptr<std::set<std::string>> known = std::make_shared<std::set<std::string>>();
  std::string place;  // for errors in a part of a recipe: "layers 2: "
};

}  // namespace bake
