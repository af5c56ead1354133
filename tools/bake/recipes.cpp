#include "recipes.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "cache.h"

namespace fs = std::filesystem;

namespace bake {
namespace {

using nlohmann::json;

struct Entry {
  json fields;
  std::string file;
};

class Manifests {
 public:
  explicit Manifests(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(folder))
      if (file.path().extension() == ".json") files.push_back(file.path());
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
      const json content = parsed(file);
      if (file.filename() == "colours.json")
        colours = content;
      else
        for (const auto& [group, members] : content.items()) addGroup(members, file.string());
    }
  }

  std::vector<Recipe> recipes() {
    std::vector<Recipe> result;
    for (const auto& [name, entry] : entries) {
      json fields = complete(name, {});
      const json group = fields.value("group", json(""));
      fields.erase("group");
      nameColours(fields);
      result.push_back({name, group.get<std::string>(), fields.dump(), entry.file});
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    return result;
  }

 private:
  json parsed(const fs::path& file) {
    try {
      return json::parse(readFile(file), nullptr, true, true);
    } catch (const json::exception& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  }

  void addGroup(const json& members, const std::string& file) {
    const json shared = members.value("*", json::object());
    for (const auto& [name, own] : members.items()) {
      if (name == "*") continue;
      if (entries.contains(name))
        mistakes += file + ": \"" + name + "\" stands in " + entries[name].file + " too\n";
      json fields = shared;
      fields.update(own);
      entries[name] = {fields, file};
    }
  }

  json complete(const std::string& name, std::set<std::string> seen) {
    const Entry& entry = entries[name];
    if (!entry.fields.contains("like")) {
      json fields = entry.fields;
      if (!fields.contains("draw") && !fields.contains("icon")) fields["icon"] = name;
      return fields;
    }
    const std::string model = entry.fields["like"];
    if (!entries.contains(model) || !seen.insert(name).second) {
      mistakes += entry.file + ": \"" + name + "\" can't be like \"" + model + "\"\n";
      return entry.fields;
    }
    json fields = complete(model, seen);
    fields.update(entry.fields);
    fields.erase("like");
    return fields;
  }

  void nameColours(json& value) {
    if (value.is_string() && colours.contains(value)) value = colours[value.get<std::string>()];
    if (value.is_array())
      for (json& part : value) nameColours(part);
    if (value.is_object())
      for (auto& [name, part] : value.items())
        if (name != "icon" && name != "draw") nameColours(part);
  }

  std::map<std::string, Entry> entries;
  json colours = json::object();
  std::string mistakes;
};

}  // namespace

std::vector<Recipe> readRecipes(const fs::path& folder) { return Manifests(folder).recipes(); }

}  // namespace bake
