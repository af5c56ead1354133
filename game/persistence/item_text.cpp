#include "game/persistence/dungeon_saving.h"

#include "engine/core/unbuilt.h"

engine::Ref<SO_Item> DungeonSaving::ResourcesLoad_Item(const std::string& path) {
  return UNBUILT();
}

std::vector<std::string> DungeonSaving::GetEffects(engine::Ref<SO_Item> item) { return UNBUILT(); }

std::vector<std::string> DungeonSaving::GetCurses(engine::Ref<SO_Item> item) { return UNBUILT(); }

void DungeonSaving::GetEffects(engine::Ref<SO_ItemEquip> item, const DungItem& saved) { UNBUILT(); }

void DungeonSaving::GetCurses(engine::Ref<SO_Item> item, const DungItem& saved) { UNBUILT(); }

engine::Ref<SO_ItemEquip> DungeonSaving::SetOnlyEffects(engine::Ref<SO_Item> item,
                                                        Qualities quality,
                                                        const std::vector<std::string>& effects) {
  return UNBUILT();
}

engine::Ref<SO_Item> DungeonSaving::SetOnlyCurses(engine::Ref<SO_Item> item,
                                                  const std::vector<std::string>& curses) {
  return UNBUILT(item);
}

std::string DungeonSaving::GetInventoryString(const std::vector<engine::Ref<SO_Item>>& items) {
  return UNBUILT();
}

std::vector<engine::Ref<SO_Item>> DungeonSaving::GetDeadCharacterDropsList(
    const DeadCharacterData& record) {
  return UNBUILT();
}
