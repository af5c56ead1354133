// DungeonSaving: items as text, and back. An effect is "path", "path~level" or "path~level~skill".
#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/dead_character.h"
#include "game/foundation/json_helper.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/items/rules.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

namespace {

using engine::as;
using engine::Ref;
using Texts = std::vector<std::string>;

// Limits for numbers in saves, maps and messages from other games, which can be invalid.
constexpr int mostCopies = 999;
constexpr int mostEmptySlots = 10;
constexpr int mostRemovedEffects = 999;
constexpr int mostUpgradeProgress = 1'000'000;

// The upper bound is the last index of the value list, but at least 4. A list of 3 values allows
// levels 0 to 4, and one of 8 values allows 0 to 7. The cast to int comes before the subtraction,
// so an empty list gives -1 and not a huge unsigned number.
int clampedLevel(int level, const auto& valuesByLevel) {
  return std::clamp(level, 0, std::max(4, int(valuesByLevel.size()) - 1));
}

// Calls a function with the effects of a weapon or armour. A shield's effects copied from the
// weapon that it represents are not saved.
void withSharedEffects(const Ref<SO_Item>& item, auto toDo) {
  // The function is called with each list in its own type, so it must be generic. Rings match none
  // of these branches, and callers handle their RingResultEffects separately.
  if (const auto weapon = as<SO_ItemWeapon>(item)) toDo(*weapon, weapon->effects);
  if (const auto body = as<SO_ItemBody>(item)) toDo(*body, body->effects);
  if (const auto head = as<SO_ItemHead>(item)) toDo(*head, head->effects);
  if (const auto shield = as<SO_ItemShield>(item)) toDo(*shield, shield->effects);
}

// --- Writing ---

std::string part(int number) { return "~" + std::to_string(number); }

// The third part holds one of two things, told apart by its sign. A skill slot is written as -1
// minus the slot, so slot 0 becomes -1 and slot 2 becomes -3, while a skill index is written as it
// is. chooseSkill reverses this, so both must change together.
std::string textOfRingEffect(const Ref<ItemEffectArtifact>& effect) {
  const std::string text = effect->path + part(effect->customLvl);
  const auto skill = as<ItemEffectArt_RingSkill>(effect);
  if (skill && skill->effect == ArtifactEffects::RingRainbow_SkillTypeLvls)
    return text + part(-1 - int(skill->skillSlot));
  if (skill && skill->effect == ArtifactEffects::RingRainbow_AddSkillLvls)
    return text + part(skill->GetIndex());
  return text;
}

// Only passive usables with a saving path qualify. One without an effect also stays, but one whose
// effect adds inventory slots does not.
bool staysAfterRun(const Ref<SO_Item>& item) {
  const auto usable = as<SO_ItemUsable>(item);
  return usable && usable->passive && !usable->savingObjectPath.empty() &&
         !(usable->effect && usable->effect->buffType == BuffTypes::AddInvSlots);
}

// --- Reading ---

struct EffectText {
  // These views point into the text given to the constructor, so that text must outlive this
  // object.
  std::vector<std::string_view> parts;

  explicit EffectText(std::string_view text) {
    // Cuts at each "~": "a~2~-3" gives "a", "2" and "-3". The rest after the last "~" is added
    // even if it is empty, so there is at least one part and path() can read parts[0] without a
    // check.
    for (std::size_t cut; (cut = text.find('~')) != text.npos; text.remove_prefix(cut + 1))
      parts.push_back(text.substr(0, cut));
    parts.push_back(text);
  }

  std::string_view path() const { return parts[0]; }
  bool hasLevelPart() const { return parts.size() > 1; }
  std::optional<int> level() const { return number(1); }
  std::optional<int> skill() const { return number(2); }

 private:
  // A missing part and one that is not a whole number both give no value. Callers that must tell
  // them apart use hasLevelPart().
  std::optional<int> number(std::size_t i) const {
    if (i >= parts.size()) return {};
    return engine::texts::wholeNumber(engine::texts::trimmed(parts[i]));
  }
};

// Default effects are skipped, because they already have the level for the item's quality.
template <class Effect>
void addSharedEffect(SO_ItemEquip& item, std::vector<Ref<Effect>>& effects,
                     const EffectText& text) {
  const auto effect = engine::resources::find<Effect>(text.path());
  // An unknown path is skipped too, and if a text repeats an effect, the first one decides the
  // level.
  if (!effect || std::ranges::count(effects, effect)) return;
  effects.push_back(effect);
  // The effect is the shared resource, so its level is kept in the item's own map. Without a valid
  // level, the map is left as it is.
  if (const auto level = text.level())
    item.effectsLvl[effect] = clampedLevel(*level, effect->customLvlValues);
}

// Reverses textOfRingEffect: 5 selects the skill with index 5, and -3 gives slot 2. A negative
// number cannot give a slot below 0, and slots past SpecialSkill are lowered to it.
void chooseSkill(ItemEffectArt_RingSkill& effect, int number) {
  if (number >= 0) return effect.GetSkillByIndex(number);
  effect.skillSlot = SkillType(std::min(-1 - number, int(SkillType::SpecialSkill)));
}

enum class Source { Record, Peer };

// A record's level may be invalid, but not missing. From other games, it is the other way round.
bool isMalformed(const EffectText& text, Source source) {
  // "path~x" is accepted from a record, where the effect then keeps the level of its model, but is
  // refused from a peer. For a bare "path" the results are swapped.
  return source == Source::Record ? !text.hasLevelPart() : text.hasLevelPart() && !text.level();
}

// Returns false if it stopped at an invalid text.
bool addRingEffects(SO_ItemRing& ring, const Texts& texts, Source source) {
  for (const std::string& whole : texts) {
    const EffectText text(whole);
    const auto model = engine::resources::find<ItemEffectArtifact>(text.path());
    // This check comes before the one for malformed texts, so an effect that no longer exists is
    // passed over and does not stop the rest.
    if (!model) continue;
    if (isMalformed(text, source)) {
      engine::log::error("Ring effect without a level: " + whole, &ring);
      return false;
    }
    // Level and skill are stored in the effect itself, so each ring needs its own clone. Writing
    // to the model would change the effect for everything that uses that resource.
    const auto own = engine::clone(model);
    if (const auto level = text.level()) own->customLvl = clampedLevel(*level, own->customLvls);
    if (const auto skill = as<ItemEffectArt_RingSkill>(own); skill && text.skill())
      chooseSkill(*skill, *text.skill());
    ring.RingResultEffects.push_back(own);
  }
  return true;
}

// Only rings can return false, and only they use the source. For other equipment, unusable texts
// are skipped one by one.
bool addEffects(const Ref<SO_ItemEquip>& item, const Texts& texts, Source source) {
  if (const auto ring = as<SO_ItemRing>(item)) return addRingEffects(*ring, texts, source);
  withSharedEffects(item, [&](SO_ItemEquip& gear, auto& effects) {
    for (const std::string& text : texts) addSharedEffect(gear, effects, EffectText(text));
  });
  return true;
}

// Removes all but the default effects. Qualities above legendary are only accepted if the item has
// them already.
void rebuildAtQuality(SO_ItemEquip& item, Qualities quality) {
  // A value equal to the current quality passes unclamped. Any other value is forced into the
  // range, so one above LEGENDARY5 becomes LEGENDARY5.
  if (quality != item.Quality)
    quality = std::clamp(quality, Qualities::COMMON1, Qualities::LEGENDARY5);
  item.useRandomQuality = false;
  item.ResetInitialization();
  item.RestoreBaseCombatStatsFromResourcesTemplate();
  item.ChangeQuality(quality, /*AddEffects=*/false, /*addPrice=*/true);
}

void restoreIdentity(SO_Item& item, const DungItem& saved) {
  item.wasCreatedInFortress = saved.wasCreatedInFortress;
  item.isLocked = saved.isLocked;
  item.uniqueID = saved.uniqueID;
}

// Restores everything in the record, except for the curses of items that are no equipment.
Ref<SO_Item> restoredCopy(const Ref<SO_Item>& asset, const DungItem& saved) {
  Ref<SO_Item> item = ItemDrop::ItemCopy(asset);
  // The lines below write to the item, so it must not be the shared asset itself.
  if (item == asset) item = engine::clone(asset);  // this kind of item has no Copy of its own
  // For equipment this also restores the curses, which is why itemsOf adds them only to other
  // items.
  if (const auto gear = as<SO_ItemEquip>(item)) DungeonSaving::GetEffects(gear, saved);
  if (const auto gem = as<SO_ItemTrash>(item); gem && isBetterQuality(Qualities(saved.quality)))
    gem->CraftGem_SetQuality(Qualities(saved.quality), /*updatePrice=*/true);
  restoreIdentity(*item, saved);
  return item;
}

}  // namespace

Ref<SO_Item> DungeonSaving::ResourcesLoad_Item(const std::string& path) {
  return engine::resources::find<SO_Item>(path);
}

// --- Writing ---

Texts DungeonSaving::GetEffects(Ref<SO_Item> item) {
  Texts texts;
  engine::guarded("saving the effects of an item", item.get(), [&] {
    withSharedEffects(item, [&](const SO_ItemEquip& gear, const auto& effects) {
      for (const auto& effect : effects) {
        // An effect without an entry in the map is written as its path alone, and addSharedEffect
        // then sets no level for it.
        const int* level = gear.effectsLvl.find(effect);
        texts.push_back(effect->path + (level ? part(*level) : ""));
      }
    });
    if (const auto ring = as<SO_ItemRing>(item))
      for (const auto& effect : ring->RingResultEffects) texts.push_back(textOfRingEffect(effect));
  });
  return texts;
}

Texts DungeonSaving::GetCurses(Ref<SO_Item> item) {
  Texts texts;
  engine::guarded("saving the curses of an item", item.get(), [&] {
    // Curse effects of an item not marked as cursed are left out. The empty list makes
    // SetOnlyCurses change nothing on reading.
    if (!item->isCursed) return;
    for (const auto& curse : item->curseEffects) texts.push_back(curse->path);
  });
  return texts;
}

// A null item or one without a saving path gives a default record. Only usables have a count other
// than 1, and itemsOf later turns that count into separate items.
DungItem DungeonSaving::bagRecord(Ref<SO_Item> item) {
  if (!item || item->savingObjectPath.empty()) return {};
  DungItem record{.path = item->savingObjectPath,
                  .effects = GetEffects(item),
                  .count = 1,
                  .wasCreatedInFortress = item->wasCreatedInFortress,
                  .curses = GetCurses(item),
                  .isLocked = item->isLocked,
                  .uniqueID = item->uniqueID};
  if (const auto stack = as<SO_ItemUsable>(item)) record.count = stack->count;
  if (const auto trash = as<SO_ItemTrash>(item)) record.quality = int(trash->Quality);
  if (const auto gear = as<SO_ItemEquip>(item)) {
    record.quality = int(gear->Quality);
    record.upgradeProgress = gear->upgradeProgress;
    record.emptySlots = gear->emptySlotsCount;
    record.removedEffectsCount = gear->removedEffectsCount;
  }
  return record;
}

DungItem DungeonSaving::wornRecord(Ref<SO_Item> item) {
  DungItem record = bagRecord(item);
  // bagRecord also stores the quality of trash items, which is reset here, so only equipment keeps
  // its quality in a worn record.
  if (!engine::is<SO_ItemEquip>(item)) record.quality = 0;
  return record;
}

// Items that do not pass staysAfterRun are dropped without a message.
std::string DungeonSaving::GetInventoryString(const std::vector<Ref<SO_Item>>& items) {
  std::vector<DungItem> records;
  for (const auto& item : items)
    if (staysAfterRun(item)) records.push_back(bagRecord(item));
  return JsonHelper::ToJson(records);
}

// --- Reading ---

void DungeonSaving::GetEffects(Ref<SO_ItemEquip> item, const DungItem& saved, bool onlyThese) {
  // This must come first, because it removes added effects and brings back the defaults. The lists
  // can only be emptied after it if the saved effects are to stand alone; otherwise those are
  // added to the defaults.
  rebuildAtQuality(*item, Qualities(saved.quality));
  if (onlyThese) {
    withSharedEffects(item, [](SO_ItemEquip&, auto& effects) { effects.clear(); });
    if (const auto ring = as<SO_ItemRing>(item)) ring->RingResultEffects.clear();
  }
  item->upgradeProgress = std::clamp(saved.upgradeProgress, 0, mostUpgradeProgress);
  // Out-of-range numbers are pulled to the nearest limit: 25 empty slots become 10, and -1 becomes
  // 0.
  item->emptySlotsCount = std::clamp(saved.emptySlots, 0, mostEmptySlots);
  item->removedEffectsCount = std::clamp(saved.removedEffectsCount, 0, mostRemovedEffects);
  restoreIdentity(*item, saved);
  // If a ring's effects stop at a malformed text, the effects before it stay, but the curses are
  // not restored. The effects are normalized either way, after all of them are in place.
  if (addEffects(item, saved.effects, Source::Record)) GetCurses(item, saved);
  item->NormalizeEffects();
}

void DungeonSaving::GetCurses(Ref<SO_Item> item, const DungItem& saved) {
  SetOnlyCurses(item, saved.curses);
}

// Returns null for anything but equipment. The item itself is changed, not a copy. Default effects
// stay beside the listed ones, and a malformed ring text ends the list early without being
// reported to the caller.
Ref<SO_ItemEquip> DungeonSaving::SetOnlyEffects(Ref<SO_Item> item, Qualities quality,
                                                const Texts& effects) {
  const auto gear = as<SO_ItemEquip>(item);
  if (!gear) return {};
  rebuildAtQuality(*gear, quality);
  addEffects(gear, effects, Source::Peer);
  return gear;
}

Ref<SO_Item> DungeonSaving::SetOnlyCurses(Ref<SO_Item> item, const Texts& curses) {
  // An empty list means "no change": curses already on the item stay. Any other list replaces
  // them.
  if (curses.empty()) return item;
  item->isCursed = true;
  item->curseEffects.clear();
  for (const std::string& path : curses)
    if (const auto curse = engine::resources::find<ItemEffectCurse>(path))
      item->curseEffects.push_back(curse);
  return item;
}

std::vector<Ref<SO_Item>> DungeonSaving::itemsOf(const DungItem& saved) {
  std::vector<Ref<SO_Item>> items;
  const auto asset = ResourcesLoad_Item(saved.path);
  // Makes one item per count, so a saved stack of 5 becomes five items with count 1. An unknown
  // path or a count of 0 or less gives an empty list, and a count of 5000 stops at 999.
  while (asset && std::ssize(items) < std::min(saved.count, mostCopies)) {
    const auto item = items.emplace_back(restoredCopy(asset, saved));
    if (!engine::is<SO_ItemEquip>(item)) GetCurses(item, saved);
    if (const auto stack = as<SO_ItemUsable>(item)) stack->count = 1;
  }
  return items;
}

// Each text is the JSON of one record and gives at most one item, whatever its count. A text that
// cannot be parsed or has an unknown path is skipped, and the others are still restored.
std::vector<Ref<SO_Item>> DungeonSaving::GetDeadCharacterDropsList(
    const DeadCharacterData& record) {
  std::vector<Ref<SO_Item>> drops;
  for (const std::string& text : record.equipment) {
    DungItem saved;
    std::string error;
    if (engine::json::load(saved, text, &error)) {
      if (const auto asset = ResourcesLoad_Item(saved.path))
        drops.push_back(restoredCopy(asset, saved));
    } else if (!error.empty()) {
      engine::log::warning("SpawnDeadCharacterCorpseDrops equipment parse: " + error);
    }
  }
  return drops;
}
