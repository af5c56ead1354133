// QDMapFileSerialization: converts placed objects between the map and its file.
#include <algorithm>
#include <tuple>

#include "game/maps/file/map_io.h"
#include "game/persistence/records.h"

namespace {

using Loot = QD_ContainerGuaranteedLootUtility;

// An empty string becomes an empty optional. The readers undo this with value_or(""), so missing
// and empty text load the same.
QDMapText textOrNone(const std::string& text) { return text.empty() ? QDMapText() : text; }

template <class List>
std::optional<List> listOrNone(const List& list) {
  return list.empty() ? std::nullopt : std::optional(list);
}

// Emptiness is tested after the conversion, on the list that would really be written. ToObjectData
// relies on that result to choose between its two loot forms.
QDMapLoot lootOrNone(const Loot::Entries& entries) {
  return listOrNone(Loot::ToMapDtoList(entries));
}

// These return the same fields of two kinds of record, in the same order.
auto placeOf(auto& record) {
  // std::tie holds references, so assigning one tuple to another copies field by field into the
  // record behind it. The order must match placeInFile exactly: two swapped integers would still
  // compile and would silently exchange values in maps.
  return std::tie(record.posInt.x, record.posInt.y, record.rotZ, record.szInt.x, record.szInt.y);
}
auto placeInFile(auto& data) { return std::tie(data.x, data.y, data.rot, data.sx, data.sy); }

// Pairs with traitsInFile by position, not by name. A new trait has to be added at the same place
// in both, or saving and loading will mix up neighbouring fields.
auto traitsOf(auto& mob) {
  return std::tie(mob.lvl, mob.hp_cur, mob.mercenary, mob.mobUpgrade, mob.autoSize,
                  mob.levelingType, mob.leveling_var_1, mob.leveling_var_2, mob.mobPriority,
                  mob.c_r, mob.c_g, mob.c_b, mob.c_a);
}
auto traitsInFile(auto& data) {
  return std::tie(data.lvl, data.hpCur, data.mercenary, data.mobUpgrade, data.autoSize,
                  data.levelingType, data.levelingVar1, data.levelingVar2, data.mobPriority,
                  data.cR, data.cG, data.cB, data.cA);
}

// Serves objects and creatures alike. The turn is stored as rotZ alone, so rotation is not read
// but set to the fixed value {0, 0, 0, 1}.
void readPlace(const QDMapPlacement& data, DungObject& record) {
  placeOf(record) = placeInFile(data);
  record.rotation = {0, 0, 0, 1};
  record.path = data.path.value_or("");
}

}  // namespace

// --- Objects ---

QDMapObjectData QDMapFileSerialization::ToObjectData(const DungObject& object) {
  QDMapObjectData data;
  placeInFile(data) = placeOf(object);
  // Copies just the shared base part, so a setting added to PlacedObjectSettings travels both ways
  // without a change here.
  static_cast<PlacedObjectSettings&>(data) = object;
  data.path = textOrNone(object.path);
  // The path decides whether there is an item: without one, the other fields of dropItem are not
  // written. The item is copied, so the file data does not point into the map.
  if (!object.dropItem.path.empty()) data.dropItem = std::make_shared<DungItem>(object.dropItem);
  data.scenarioSpawnZoneId = textOrNone(object.scenarioSpawnZoneId);
  data.uniqueId = textOrNone(object.uniqueID);
  data.scenarioObjectId = object.scenarioObjectId;
  data.scenarioDisplayLabel = object.scenarioDisplayLabel;
  // Entries win over the plain list. An object holding both is written with its entries alone, and
  // after loading its containerGuaranteedLoot has its default value.
  data.containerGuaranteedLootEntries = lootOrNone(object.containerGuaranteedLootEntries);
  if (!data.containerGuaranteedLootEntries)
    data.containerGuaranteedLoot = listOrNone(object.containerGuaranteedLoot);
  std::vector<std::string> tags;
  // Tags are stored by name, so the numbers of the enum may change without altering the meaning of
  // existing files.
  for (const auto tag : object.tags) tags.push_back(engine::enumName(tag));
  data.tags = listOrNone(tags);
  return data;
}

DungObject QDMapFileSerialization::FromObjectData(const QDMapObjectData& data) {
  DungObject object;
  readPlace(data, object);
  static_cast<PlacedObjectSettings&>(object) = data;
  if (data.dropItem) {
    object.dropItem = *data.dropItem;
    // An item without a path takes that of its object, which readPlace has already set.
    if (object.dropItem.path.empty()) object.dropItem.path = object.path;
  }
  object.scenarioSpawnZoneId = data.scenarioSpawnZoneId.value_or("");
  object.uniqueID = data.uniqueId.value_or("");
  object.scenarioObjectId = data.scenarioObjectId.value_or("");
  object.scenarioDisplayLabel = data.scenarioDisplayLabel.value_or("");
  // Must follow the copy of the base settings, which brings in the count as the file has it. A
  // count of 0 or -3 becomes 1.
  object.containerGuaranteedLootFixedCount = std::max(1, object.containerGuaranteedLootFixedCount);
  // An entries list that is present but empty does not hide the plain list, which is then used
  // instead.
  if (data.containerGuaranteedLootEntries && !data.containerGuaranteedLootEntries->empty())
    object.containerGuaranteedLootEntries =
        Loot::FromMapDtoList(*data.containerGuaranteedLootEntries);
  else if (data.containerGuaranteedLoot)
    object.containerGuaranteedLoot = *data.containerGuaranteedLoot;
  using Tags = DungObject::SaveTags;
  // A name that the enum does not know is skipped without failing the load, and so is absent from
  // the next save.
  for (const std::string& name : data.tags.value_or(std::vector<std::string>()))
    if (const int* tag = engine::enumTable<Tags>().value(name)) object.AddTag(Tags(*tag));
  return object;
}

// --- Creatures ---

QDMapCreatureData QDMapFileSerialization::ToCreatureData(const DungMob& creature) {
  QDMapCreatureData data;
  placeInFile(data) = placeOf(creature);
  traitsInFile(data) = traitsOf(creature);
  data.path = textOrNone(creature.path);
  data.faction = creature.faction;
  data.scenarioCreatureGroupKey = creature.scenarioCreatureGroupKey;
  data.scenarioMapCreatureId = creature.scenarioMapCreatureId;
  data.creatureGuaranteedLootEnabled = creature.creatureGuaranteedLootEnabled;
  data.creatureGuaranteedLootPickMode = creature.creatureGuaranteedLootPickMode;
  // The minimum of 1 is applied here and again in FromCreatureData, so neither the map nor the
  // file has to be right beforehand.
  data.creatureGuaranteedLootFixedCount = std::max(1, creature.creatureGuaranteedLootFixedCount);
  data.creatureGuaranteedLootEntries = lootOrNone(creature.creatureGuaranteedLootEntries);
  return data;
}

DungMob QDMapFileSerialization::FromCreatureData(const QDMapCreatureData& data) {
  DungMob creature;
  readPlace(data, creature);
  traitsOf(creature) = traitsInFile(data);
  // Clamped before narrowing to a byte: 300 becomes 255 and -1 becomes 0, where a bare conversion
  // would wrap them to 44 and 255.
  creature.faction = std::uint8_t(std::clamp(data.faction, 0, 255));
  creature.scenarioCreatureGroupKey = data.scenarioCreatureGroupKey.value_or("");
  creature.scenarioMapCreatureId = data.scenarioMapCreatureId.value_or("");
  creature.creatureGuaranteedLootEnabled = data.creatureGuaranteedLootEnabled;
  creature.creatureGuaranteedLootPickMode = data.creatureGuaranteedLootPickMode;
  creature.creatureGuaranteedLootFixedCount = std::max(1, data.creatureGuaranteedLootFixedCount);
  if (data.creatureGuaranteedLootEntries)
    creature.creatureGuaranteedLootEntries =
        Loot::FromMapDtoList(*data.creatureGuaranteedLootEntries);
  return creature;
}
