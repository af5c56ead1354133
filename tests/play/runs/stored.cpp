/*
 * Copies the store's memory, puts a copy back, and lists what differs between two copies. Two
 * results of storedValues can be handed to changes, which leaves out the keys that may differ and
 * compares the rest. storeOnly empties the store before it writes a copy back, so nothing older
 * remains.
 */
#include "tests/play/runs/stored.h"

#include <set>

#include "engine/storage/store.h"

namespace store = engine::store;

store::Values storedValues() {
  store::Values values;
  for (const std::string& key : store::keys()) {
    // Marks a key without text. Its value is kept as an int when both number readings agree, and
    // as a float otherwise, as for 2.5.
    const std::string none = "\1";
    if (std::string text = store::getText(key, none); text != none)
      values[key] = std::move(text);
    else if (const int whole = store::getInt(key); float(whole) == store::getFloat(key))
      values[key] = whole;
    else
      values[key] = store::getFloat(key);
  }
  return values;
}

void storeOnly(const store::Values& values) {
  store::removeAll();
  for (const auto& [key, value] : values)
    std::visit([&](const auto& each) { store::set(key, each); }, value);
}

static bool isOfTheRun(const std::string& key) {
  static const std::set<std::string> others{"NeedLoading",    "sceneName",    "NeedLoadingAutosave",
                                            "FirstAwakeTime", "NotesState",   "altarOfLight",
                                            "defRes_X",       "defRes_Y",     "inp_autoSwitch",
                                            "prevLoc_temp",   "prevLocation", "prisonBoss",
                                            "ruinsEndless",   "savedMinimap", "tso__LIST"};
  return !others.contains(key) && !key.starts_with("stats") && !key.starts_with("towerLocs_") &&
         !key.ends_with("_ground") && !key.ends_with("Reserve") && key.find("Data_") == key.npos;
}

// A tower key stored as 0 thus differs from a missing one, while any other key stored as 0 does
// not.
static store::Value valueOf(const store::Values& values, const std::string& key) {
  const auto found = values.find(key);
  // The tower's keys count places and bosses from 0.
  const int missing = key.starts_with("tower") ? -1 : 0;
  return found == values.end() || found->second == store::Value("") ? missing : found->second;
}

std::vector<std::string> changes(const store::Values& before, const store::Values& after) {
  // The set lists a key found in both copies once, and sorts the result.
  std::set<std::string> changed;
  for (const store::Values* values : {&before, &after})
    for (const auto& [key, value] : *values)
      if (isOfTheRun(key) && valueOf(before, key) != valueOf(after, key)) changed.insert(key);
  return {changed.begin(), changed.end()};
}
