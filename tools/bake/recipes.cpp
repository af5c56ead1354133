/*
 * Reads all JSON manifests under a folder and resolves their shorthand, so that each recipe comes
 * out as complete JSON text. The constructor collects the entries of all files first, because an
 * entry may refer to one in another file. recipes then handles "like", "over" and named values in
 * that order. Many mistakes are gathered along the way and thrown together at the end.
 */
#include "tools/bake/recipes.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "tools/bake/cache.h"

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
  Manifests(const fs::path& folder, const std::string& stand) : ownName(stand) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return;
    for (const auto& file : fs::recursive_directory_iterator(folder))
      if (file.path().extension() == ".json") files.push_back(file.path());
    // The order of a directory iteration is unspecified. Sorting keeps the messages the same from
    // run to run.
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
      const json content = parsed(file);
      if (file.filename() == "names.json")
        names = content;
      else
        for (const auto& [group, members] : content.items()) addGroup(members, file.string());
    }
  }

  std::vector<Recipe> recipes() {
    std::vector<Recipe> result;
    for (const auto& [name, entry] : entries) {
      json fields = complete(name, {});
      // Follows complete, so an "over" that came from a model is applied too.
      if (fields.contains("over")) layOverOthers(fields, entry.file);
      const json group = fields.value("group", json(""));
      fields.erase("group");
      json named = names;
      json dyes = fields.value("dyes", json::object());
      // Dyes may refer to the common names, so they are resolved first. They then replace common
      // names of the same name, for this recipe alone.
      giveNamed(dyes, names);
      named.update(dyes);
      fields.erase("dyes");
      giveNamed(fields, named);
      result.push_back({name, group.get<std::string>(), fields.dump(), entry.file});
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    return result;
  }

 private:
  json parsed(const fs::path& file) {
    try {
      // The last argument allows comments in the manifests.
      return json::parse(readFile(file), nullptr, true, true);
    } catch (const json::exception& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  }

  void addGroup(const json& members, const std::string& file) {
    // Checked before anything is added: one entry that isn't an object leaves out the whole group.
    for (const auto& [name, own] : members.items())
      if (!own.is_object()) {
        mistakes += file + ": \"" + name + "\" needs fields in { }\n";
        return;
      }
    const json shared = members.value("*", json::object());
    for (const auto& [name, own] : members.items()) {
      if (name == "*") continue;
      if (entries.contains(name))
        mistakes += file + ": \"" + name + "\" stands in " + entries[name].file + " too\n";
      json fields = shared;
      // The fields under "*" are defaults for the group. An entry's own field replaces the shared
      // one as a whole, even if both are objects.
      fields.update(own);
      entries[name] = {fields, file};
    }
  }

  json complete(const std::string& name, std::set<std::string> seen) {
    const Entry& entry = entries[name];
    if (!entry.fields.contains("like")) {
      json fields = entry.fields;
      // With a stand of "icon", an entry "sword" without "draw" or "icon" gets the icon "sword".
      // An entry that is like it inherits that value, not its own name.
      if (!ownName.empty() && !fields.contains("draw") && !fields.contains(ownName))
        fields[ownName] = name;
      return fields;
    }
    const std::string model = entry.fields["like"];
    // seen holds the names on the way here, so a circle of models ends as a mistake instead of
    // endless recursion.
    if (!entries.contains(model) || !seen.insert(name).second) {
      mistakes += entry.file + ": \"" + name + "\" can't be like \"" + model + "\"\n";
      return entry.fields;
    }
    json fields = complete(model, seen);
    // The true merges nested objects field by field; arrays and plain values replace those of the
    // model.
    fields.update(entry.fields, true);
    fields.erase("like");
    return fields;
  }

  void layOverOthers(json& fields, const std::string& file) {
    json shapes = json::array(), dyes = json::object();
    for (const std::string other : fields["over"]) {
      if (!entries.contains(other) || !entries[other].fields.contains("shapes")) {
        mistakes += file + ": \"" + other + "\" has no shapes to lie over\n";
        continue;
      }
      // Shapes of the others come first and the entry's own last. Dyes follow the same order, so
      // the entry's own win. What the others inherit through "like" is not looked at.
      for (const json& shape : entries[other].fields["shapes"]) shapes.push_back(shape);
      dyes.update(entries[other].fields.value("dyes", json::object()));
    }
    for (const json& shape : fields["shapes"]) shapes.push_back(shape);
    fields["shapes"] = shapes;
    dyes.update(fields.value("dyes", json::object()));
    fields["dyes"] = dyes;
    fields.erase("over");
  }

  void giveNamed(json& value, const json& named) {
    // A name may stand for a list or an object, whose parts are then resolved below. A string that
    // results is not looked up again.
    if (value.is_string() && named.contains(value)) value = named[value.get<std::string>()];
    if (value.is_array())
      for (json& part : value) giveNamed(part, named);
    if (value.is_object())
      for (auto& [name, part] : value.items())
        if (name != "icon" && name != "draw") giveNamed(part, named);
  }

  std::map<std::string, Entry> entries;
  json names = json::object();
  std::string ownName;
  std::string mistakes;
};

}  // namespace

std::vector<Recipe> readRecipes(const fs::path& folder, const std::string& stand) {
  return Manifests(folder, stand).recipes();
}

}  // namespace bake
