/*
 * Gathers the names that saves need from stored keys and loaded resources, and reports those that
 * the lists of SavingData lack. The three add functions fill one Needed map, keyed by the name of
 * the list, before any list is examined. Then each list's text is hashed to see whether its sealed
 * part is unchanged, and its needed names are looked up. Old saves depend on the order of the
 * names, so missing ones have to be appended.
 */
#include "save_lists.h"

#include <fmt/format.h>

#include <map>
#include <set>
#include <sstream>

#include "engine/assets/resources.h"
#include "engine/core/types/enums.h"
#include "engine/render/picture.h"
#include "engine/storage/trimmed.h"
#include "game/camp/people/pet_skills.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/lists.h"
#include "game/foundation/variable.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/persistence/snapshot.h"
#include "game/skills/character_skill.h"
#include "items.h"

namespace resources = engine::resources;

namespace {

// For each list, the names that it must contain, and the things with each name.
using Needed = std::map<std::string, std::map<std::string, std::string>>;

void addFortress(Needed& needed) {
  constexpr std::string_view tile = "art/building_";
  // The bare prefix "bld_" is no building's key, so it is left out.
  for (const std::string& key : storedKeys)
    if (key.starts_with("bld_") && key != "bld_") needed["buildings"][key] = "a building's key";
  // The picture art/building_forge requires the key bld_forge. If a stored key has already asked
  // for the same name, the path replaces its description in the report.
  for (const auto& picture : resources::all<engine::Picture>())
    if (picture->path().starts_with(tile))
      needed["buildings"]["bld_" + picture->path().substr(tile.size())] = picture->path();
  // Skills without a serializedVariable have no level to save and are skipped.
  for (const auto& skill : resources::all<CharacterSkill>())
    if (const auto level = skill->serializedVariable)
      needed["heroes"][level->GetVariableID()] = skill->path();
  for (const auto& skill : resources::all<PetSkill>())
    needed["petSkills"][skill->identifier] = skill->path();
}

void addPlaces(Needed& needed) {
  for (const std::string& key : storedKeys)
    if (engine::enumValue<Locations>(key) || (key.ends_with("Endless") && key != "Endless"))
      needed["locations"][key] = "the key of a place";
  for (const Locations place : WorldManager::AllAvailableLocations()) {
    const std::string name = engine::enumName(place);
    // For a place named Crypt, the locations need Crypt and CryptEndless, and the score list needs
    // Crypt_score.
    needed["locations"][name] = needed["locations"][name + "Endless"] = "the key of a place";
    needed["score"][name + "_score"] = "the record of a place";
  }
  for (const auto& modifier : resources::all<TowerMod>())
    needed["towerModifiers"][engine::enumName(modifier->modType)] = modifier->path();
}

void addThings(Needed& needed) {
  for (const auto& item : resources::all<SO_Item>()) {
    // What is neither equipment nor usable counts as an artifact. The choice only decides which
    // list a report names, because checkSaveLists accepts an item in any of the three.
    const char* list = engine::is<SO_ItemEquip>(item)    ? "itemsEquipment"
                       : engine::is<SO_ItemUsable>(item) ? "itemsUsed"
                                                         : "itemsArtifacts";
    needed[list][item->Name] = item->path();
  }
  // The bestiary does not count friends.
  for (const auto& mob : resources::all<Mob>())
    if (!mob->creatureID.empty() && mob->faction != c::Factions::Human)
      needed["mobs"][mob->creatureID] = resources::pathOf(mob->object());
}

// A line "# sealed NUMBER" contains the hash of all names above it.
void checkOrder(const std::string& file, const std::string& text) {
  constexpr std::string_view seal = "# sealed ";
  // The hash is 32-bit FNV-1a. It runs on across seals, so each seal covers all names from the top
  // of the file. Another start value or multiplier would make every existing seal fail.
  std::uint32_t fingerprint = 2166136261;
  // This captures the hash by reference, so each call gives the seal for the names read so far.
  const auto sealLine = [&] { return fmt::format("{}{:08x}", seal, fingerprint); };
  std::set<std::string> names;
  int number = 0, seals = 0, unsealed = 0;
  std::istringstream lines(text);
  for (std::string raw; std::getline(lines, raw);) {
    const std::string line(engine::texts::trimmed(raw));
    ++number;
    if (line.starts_with(seal)) {
      // The first broken seal ends the check, since the same change would also break the seals
      // below it.
      if (line != sealLine())
        return resources::report({file, number, "",
                                  "a name above this line was moved, changed, added or removed, "
                                  "and old saves would be misread: undo that; new names go at the "
                                  "end of the file"});
      ++seals, unsealed = 0;
    } else if (!line.empty() && line[0] != '#') {
      // A repeated name is reported but still hashed, so deleting one above a seal changes the
      // hash that the seal is compared with.
      if (!names.insert(line).second)
        resources::report(
            {file, number, "", "\"" + line + "\" is there already: delete this line"});
      // The line break separates the names: without it, "ab" and "c" would hash like "a" and "bc".
      // Comments, blank lines and seals stay out of the hash and may change freely.
      for (const char c : line + "\n") fingerprint = (fingerprint ^ std::uint8_t(c)) * 16777619;
      ++unsealed;
    }
  }
  // A file without any seal is a mistake, but names below the last seal only cause a printed hint.
  // With five names and a seal after the third, unsealed is 2 here.
  if (seals == 0)
    resources::report({file, number, "", "append the line \"" + sealLine() + "\""});
  else if (unsealed > 0)
    fmt::print("{}: before players save with it, append the line \"{}\"\n", file, sealLine());
}

}  // namespace

void checkSaveLists() {
  const auto save = resources::find<SavingData>(SavingData::resource);
  if (!save) return resources::report({"content/DB/Save.json", 1, "", "it is missing"});
  Needed needed;
  addFortress(needed);
  addPlaces(needed);
  addThings(needed);
  // An item may be in any of the three lists.
  const auto hasItem = [&](const std::string& name) {
    return contains(save->itemsEquipment, name) || contains(save->itemsUsed, name) ||
           contains(save->itemsArtifacts, name);
  };
  for (const auto& [list, names] : SavingData::lists()) {
    const std::string path = save->listsFolder + "/" + list, file = "content/" + path + ".list";
    const auto source = resources::find<engine::TextAsset>(path);
    // A missing list counts as an empty one, so every name needed in it is reported, besides the
    // request for a seal.
    const std::string text = source ? source->text : "";
    checkOrder(file, text);
    const bool ofItems = std::string_view(list).starts_with("items");
    for (const auto& [name, bearer] : needed[list])
      if (!contains((*save).*names, name) && !(ofItems && hasItem(name)))
        resources::report({file, int(std::ranges::count(text, '\n')), "",
                           fmt::format("saves would lose {}: append the line \"{}\" at the very "
                                       "end of this file",
                                       bearer, name)});
  }
}
