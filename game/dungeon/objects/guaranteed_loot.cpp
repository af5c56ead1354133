#include "game/dungeon/objects/guaranteed_loot.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/container.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/maps/lists/catalogues.h"

RECORD(QD_ContainerGuaranteedLootEntryData, itemName, weight, usableStackCount, equipQuality)

// --- Choosing ---

using Utility = QD_ContainerGuaranteedLootUtility;
using Entries = std::vector<QD_ContainerGuaranteedLootEntryData>;

static bool hasName(const Utility::Entry& entry) { return !engine::texts::isBlank(entry.itemName); }

bool Utility::TryPickWeightedEntryIndex(const Entries& pool, int& pickedIndex) {
  const auto weight = [](const Entry& e) { return hasName(e) ? std::clamp(e.weight, 1, 9999) : 0; };
  int sum = 0;
  for (const Entry& entry : pool) sum += weight(entry);
  pickedIndex = -1;
  if (sum <= 0) return false;
  for (int roll = engine::random().range(0, sum); roll >= 0;)
    roll -= weight(pool[std::size_t(++pickedIndex)]);
  return true;
}

int Utility::Count(GuaranteedLootPickMode mode, int fixedCount, int poolSize) {
  if (poolSize < 1) return 0;
  if (mode == GuaranteedLootPickMode::RandomCount)
    return engine::random().rangeInclusive(1, poolSize);
  if (mode == GuaranteedLootPickMode::FixedRandomCount) return std::clamp(fixedCount, 1, poolSize);
  return poolSize;
}

Entries Utility::Choose(const Entries& entries, GuaranteedLootPickMode mode, int fixedCount) {
  Entries pool, chosen;
  std::copy_if(entries.begin(), entries.end(), std::back_inserter(pool), hasName);
  if (mode == GuaranteedLootPickMode::DropAll) return pool;
  int index = 0;
  for (int left = Count(mode, fixedCount, int(pool.size()));
       left > 0 && TryPickWeightedEntryIndex(pool, index); --left) {
    chosen.push_back(pool[std::size_t(index)]);
    pool.erase(pool.begin() + index);
  }
  return chosen;
}

void Utility::ApplyEntryToRuntimeItem(engine::Ref<SO_Item> item, const Entry& entry) {
  if (const auto usable = as<SO_ItemUsable>(item))
    usable->count = std::clamp(entry.usableStackCount, 1, 99);
  const auto gear = as<SO_ItemEquip>(item);
  if (!gear) return;
  const bool fixed = entry.fixesQuality();
  gear->useRandomQuality = !fixed;
  gear->ResetInitialization();
  if (!fixed) return;
  gear->RestoreBaseCombatStatsFromResourcesTemplate();
  gear->ChangeQuality(Qualities(entry.equipQuality), true, true);
}

// --- Containers ---

void Container::GenerateGuaranteedLootOnly() {
  for (const auto& entry :
       Utility::Choose(guaranteedLootEntries, guaranteedLootPickMode, guaranteedLootFixedCount))
    TryAddGuaranteedLootDrop(entry);
  ApplyShowItemsSpritesFromDroped();
}

int Container::ResolveGuaranteedLootDropCount(int poolSize) {
  return Utility::Count(guaranteedLootPickMode, guaranteedLootFixedCount, poolSize);
}

void Container::TryAddGuaranteedLootDrop(const QD_ContainerGuaranteedLootEntryData& entry) {
  if (!hasName(entry)) return;
  try {
    const auto item = InEditor_EditorItemCatalog::TryGetItemByName(entry.itemName);
    const auto made = item ? item->CreateDrop() : nullptr;
    if (!made) return;
    if (const auto drop = made->get<ItemDrop>()) {
      Utility::ApplyEntryToRuntimeItem(drop->item, entry);
      drop->wasLoaded = true;
      drop->recipe = drop->item->CanBeRecipe = false;
      drop->DefInit(false);
      TryApplyContainerQualityModifier(drop, &entry);
    }
    droped.push_back(made);
  } catch (const std::exception& error) {
    engine::log::error("GUARANTEED LOOT ERROR: " + object().name + " (item: " + entry.itemName +
                           ")\n" + error.what(),
                       this);
  }
}
