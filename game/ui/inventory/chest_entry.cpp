// ChestItemSlot: the text in which an item is stored. "|" separates its sections, ":" their fields.
#include <fmt/format.h>

#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/storage/split.h"
#include "engine/storage/whole_number.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/rules.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/chest_slot.h"

using engine::as, engine::is, engine::Ref;
using engine::texts::split, engine::texts::wholeNumber;
using Item = Ref<SO_Item>;
using Texts = std::vector<std::string>;

namespace {

// Slot 3 of the chest "camp" is stored under "chestcamp3". Saving, loading and erasing share this
// key, so a change to it cuts off items already stored.
std::string keyOf(int index, const std::string& chest) {
  return "chest" + chest + std::to_string(index);
}

const char* flag(bool on) { return on ? "1" : "0"; }

// --- Writing ---

std::string fields(const Texts& texts) {
  std::string all;
  for (const std::string& text : texts) all += text + ":";
  return all;
}

// Quality 2, the effects a and b, one empty socket and a fortress origin give ":e:2:a:b:|0:1:0:1"
// when the other two counts are 0. effectsOf relies on the effects starting at field 3 of the
// head, after the path, "e" and the quality.
std::string gearText(const DungItem& gear) {
  return fmt::format(":e:{}:{}|{}:{}:{}:{}", gear.quality, fields(gear.effects),
                     gear.upgradeProgress, gear.emptySlots, gear.removedEffectsCount,
                     flag(gear.wasCreatedInFortress));
}

// The grade is written just for better qualities: ":t:1|" without it, ":t:1:3|" if 3 counts as
// better. The closing "|" can leave an empty section behind the head, which readExtras passes
// over.
std::string trashText(const DungItem& trash) {
  const std::string grade =
      isBetterQuality(Qualities(trash.quality)) ? ":" + std::to_string(trash.quality) : "";
  return fmt::format(":t:{}{}|", flag(trash.wasCreatedInFortress), grade);
}

// --- Reading ---

int number(const std::string& text) {
  // For values the item cannot do without: the exception ends in LoadItemFromSaveString, which
  // then returns no item. Optional values go through read, which keeps what the field held.
  const auto value = wholeNumber(text);
  if (!value) throw std::invalid_argument("\"" + text + "\" is no number");
  return *value;
}

void read(int& field, const std::string& text) { field = wholeNumber(text).value_or(field); }

void readFlag(bool& field, const std::string& text) {
  if (const auto value = wholeNumber(text)) field = *value == 1;
}

// Compares the name after the last "/". Without a "/", npos + 1 wraps to 0 and the whole text is
// compared.
bool isBlacklisted(const std::string& effect) {
  return std::ranges::count(SO_ItemEquip::effectsBlacklist, effect.substr(effect.rfind('/') + 1)) >
         0;
}

// Returns the item's effects: up to four, plus a default one. Rings can have more.
Texts effectsOf(const SO_ItemEquip& gear, const Texts& head) {
  Texts effects;
  const bool isRing = dynamic_cast<const SO_ItemRing*>(&gear);
  // An end of 7 takes in fields 3 to 6, so four effects, and 8 takes in a fifth. A blacklisted
  // effect moves the end one further and so uses up none of these places, whereas a plain path
  // that is not found does. Texts with "~" are not looked up here; for rings, checkRing does that.
  std::size_t end = isRing ? head.size() : gear.HasDefaultEffects() ? 8 : 7;
  for (std::size_t i = 3; i < std::min(end, head.size()); ++i) {
    const bool isPlain = head[i].find('~') == std::string::npos;
    if (isPlain && !engine::resources::find<ItemEffect>(head[i])) continue;
    if (isBlacklisted(head[i]))
      ++end;
    else
      effects.push_back(head[i]);
  }
  return effects;
}

// One bad effect rejects the whole ring, since the exception makes LoadItemFromSaveString return
// no item. What follows the "~" is not checked here.
void checkRing(const Texts& effects) {
  for (const std::string& effect : effects)
    if (const std::size_t level = effect.find('~');
        level == std::string::npos ||
        !engine::resources::find<ItemEffectArtifact>(effect.substr(0, level)))
      throw std::invalid_argument("a ring cannot have \"" + effect + "\"");
}

void readGear(const Ref<SO_ItemEquip>& gear, const Texts& head, const Texts& sections) {
  // The counts and flags start as those of the copied item, so that values missing from the text
  // keep them. The quality has no such fallback: without a readable one, the item is not loaded.
  DungItem saved{.effects = effectsOf(*gear, head),
                 .quality = number(head.at(2)),
                 .upgradeProgress = gear->upgradeProgress,
                 .emptySlots = gear->emptySlotsCount,
                 .removedEffectsCount = gear->removedEffectsCount,
                 .wasCreatedInFortress = gear->wasCreatedInFortress,
                 .isLocked = gear->isLocked};
  if (is<SO_ItemRing>(gear)) checkRing(saved.effects);
  if (const Texts counts = split(sections.size() > 1 ? sections[1] : "", ':'); counts.size() > 2) {
    read(saved.upgradeProgress, counts[0]);
    read(saved.emptySlots, counts[1]);
    read(saved.removedEffectsCount, counts[2]);
    readFlag(saved.wasCreatedInFortress, counts.at(3));
  }
  DungeonSaving::GetEffects(gear, saved, /*onlyThese=*/true);
}

void readTrash(SO_ItemTrash& trash, const Texts& head) {
  if (head.size() > 2) readFlag(trash.wasCreatedInFortress, head[2]);
  if (const auto grade = wholeNumber(head.size() > 3 ? head[3] : "");
      grade && isBetterQuality(Qualities(*grade)))
    trash.CraftGem_SetQuality(Qualities(*grade), true);
}

// The kind in the text has to fit the class of the asset. If it does not, the head is passed over
// without an error and the item keeps the values of its copy.
void readHead(const Item& item, const Texts& head, const Texts& sections) {
  const std::string& kind = head.size() > 1 ? head[1] : "";
  if (const auto stack = as<SO_ItemUsable>(item); stack && kind == "u") {
    if (const int count = number(head.at(2)); count >= 0) stack->count = count;
    if (head.size() > 3) readFlag(stack->wasCreatedInFortress, head[3]);
  } else if (const auto gear = as<SO_ItemEquip>(item); gear && kind == "e") {
    readGear(gear, head, sections);
  } else if (const auto trash = as<SO_ItemTrash>(item); trash && kind == "t") {
    readTrash(*trash, head);
  }
}

void readIdentity(SO_Item& item, const Texts& parts) {
  if (parts.size() > 1) read(item.uniqueID, parts[1]);
  if (parts.size() > 2) item.isLocked = parts[2] == "1";
}

// The text replaces the curses that came with the copy. Paths that lead to no curse are dropped.
void readCurses(SO_Item& item, const Texts& paths) {
  item.curseEffects.clear();
  for (const std::string& path : paths)
    if (const auto curse = engine::resources::find<ItemEffectCurse>(path))
      item.curseEffects.push_back(curse);
  if (!item.curseEffects.empty()) item.isCursed = true;
}

void readExtras(SO_Item& item, const Texts& sections) {
  if (sections.size() < 2) return;
  bool hasIdentity = false;
  // Gear has its counts in section 1, so its extras start at 2. In "path:u:5|i:7:0", section 1 is
  // already the identity: id 7, not locked.
  for (std::size_t i = dynamic_cast<SO_ItemEquip*>(&item) ? 2 : 1; i < sections.size(); ++i) {
    if (sections[i].starts_with("i:")) {
      readIdentity(item, split(sections[i], ':'));
      hasIdentity = true;
    } else if (!sections[i].empty()) {
      readCurses(item, split(sections[i], ':'));
    }
  }
  if (!hasIdentity) item.uniqueID = 0;
}

}  // namespace

std::string ChestItemSlot::saveStringOf(const Item& item) {
  const DungItem saved = DungeonSaving::bagRecord(item);
  std::string text = saved.path;
  if (is<SO_ItemEquip>(item))
    text += gearText(saved);
  else if (is<SO_ItemUsable>(item))
    text += ":u:" + std::to_string(saved.count) + (saved.wasCreatedInFortress ? ":1" : "");
  else if (is<SO_ItemTrash>(item))
    text += trashText(saved);
  else
    text += std::string(":x:") + flag(saved.wasCreatedInFortress) + "|";
  if (!saved.curses.empty()) text += "|" + fields(saved.curses);
  return text + fmt::format("|i:{}:{}", saved.uniqueID, flag(saved.isLocked));
}

Item ChestItemSlot::LoadItemFromSaveString(const std::string& text) {
  if (text.empty()) return {};
  const Texts sections = split(text, '|'), head = split(sections[0], ':');
  const Item asset = DungeonSaving::ResourcesLoad_Item(head[0]);
  if (!asset) return {};
  try {
    // The steps below write into the item, so it has to be a copy: changes to the asset would show
    // wherever else it is used. If reading fails halfway, the copy is thrown away.
    Item item = Character::ItemCopy(asset);
    if (item == asset) item = engine::clone(asset);  // for some classes, ItemCopy returns the asset
    readHead(item, head, sections);
    readExtras(*item, sections);
    return item;
  } catch (const std::exception& e) {
    engine::log::error(std::string("ERROR on loading chest items: ") + e.what());
    return {};
  }
}

void ChestItemSlot::SaveItem(const Item& item, int index, const std::string& chestCustomID) {
  FileBasedPrefs::SetString(keyOf(index, chestCustomID), saveStringOf(item));
}

// Leaves the stored text as it is, so a second call builds a second item from it. Whoever hands
// the item out has to erase or overwrite the slot.
Item ChestItemSlot::LoadItem(int index, const std::string& chestCustomID) {
  return LoadItemFromSaveString(FileBasedPrefs::GetString(keyOf(index, chestCustomID), ""));
}

void ChestItemSlot::EraseItem(int index, const std::string& chestCustomID) {
  FileBasedPrefs::SetString(keyOf(index, chestCustomID), "");
}
