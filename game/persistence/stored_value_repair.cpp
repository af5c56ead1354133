#include "game/persistence/stored_value_repair.h"

#include <optional>
#include <set>

#include "engine/assets/resources.h"
#include "engine/storage/store.h"
#include "game/foundation/keys/progress.h"
#include "game/items/item.h"
#include "game/items/items_data_base.h"

namespace store = engine::store;

namespace {

struct Range {
  int least, most;
};

// Ranges by the start of the key; the first match is used. They are far above what players reach,
// but small enough to calculate with.
constexpr std::pair<std::string_view, Range> ranges[] = {
    {"bld_", {0, 1000}},
    {keys::curChar, {0, 5}},  // also for curCharAlt
    {keys::curPoints, {0, 1'000'000}},
    {keys::realLvl_, {0, 1'000'000}},
    {"", {-1'000'000'000, 1'000'000'000}},
};

// Items taken from the fortress are carried one by one.
constexpr Range itemCounts{0, 1000};

std::set<std::string> countedItems() {
  std::set<std::string> names;
  const auto db = engine::resources::find<ItemsDataBase>("ItemsDB");
  for (const auto& item : db->usableItems) names.insert(item->Name);
  for (const auto& item : db->passiveItems) names.insert(item->Name);
  for (const auto& item : db->artifactItems) names.insert(item->Name);
  return names;
}

Range rangeOf(const std::string& key) {
  for (const auto& [start, range] : ranges)
    if (key.starts_with(start)) return range;
  return {};
}

}  // namespace

void repairStoredValues() {
  std::optional<std::set<std::string>> items;  // only read when needed, because it takes long
  for (const std::string& key : store::keys()) {
    const int value = store::getInt(key);
    const auto isWithin = [&](const Range& r) { return value >= r.least && value <= r.most; };
    const Range usual = rangeOf(key);
    if (isWithin(usual) && isWithin(itemCounts)) continue;
    if (!items) items = countedItems();
    const Range& range = items->contains(key) ? itemCounts : usual;
    if (!isWithin(range)) store::set(key, std::clamp(value, range.least, range.most));
  }
}
