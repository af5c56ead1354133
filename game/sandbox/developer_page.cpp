/*
 * Runs the export and bake tools and then copies the newest log entry into the label, so what a
 * tool logged last is what the user reads. The skills are loaded once at start, and the dropdown
 * gets its options in the same order, so its value can serve as index into that list. Both copy
 * methods depend on this order. The bake methods take their input from the tilemaps that are in
 * the scene when they are called.
 */
#include "game/sandbox/developer_page.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/label.h"
#include "game/foundation/dev_tools/csv_manager.h"
#include "game/foundation/dev_tools/tilemap_bakers.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/skills/character_skill.h"
#include "game/skills/skills_data_base.h"
#include "game/skills/wiki/table_exporter.h"

COMPONENT(DeveloperPage, skill, message, ExportWeapons, CheckWeapons, BakeRoom, BakeStrip,
          CopySkill, CopyCharge)

using engine::Ref;

namespace {

SheetsData::Items_Weapon recordOf(const SO_ItemWeapon& weapon) {
  SheetsData::Items_Weapon record;
  record.ID = weapon.name;
  record.LocID = weapon.titleLocalized.term;
  record.Price_gold = weapon.PriceNormal;
  record.Price_gems = weapon.gemsPrice;
  record.Durability = weapon.maxDurability;
  for (const auto& effect : weapon.defaultEffects) record.DefaultEffects.push_back(effect->name);
  record.Dmg_phys_min = weapon._damageMin;
  record.Dmg_phys_max = weapon._damageMax;
  // The cast drops a fraction, so a speed of 1.9 would be exported as 1.
  record.AttackSpeed = int(weapon._speedAttack);
  record.CritChance = float(weapon.CriticalChance);
  return record;
}

// Returns all tilemaps with cells, from bottom to top.
std::vector<Ref<engine::Tilemap>> paintedMaps() {
  std::vector<Ref<engine::Tilemap>> maps;
  for (const Ref<engine::Tilemap>& map : engine::findAll<engine::Tilemap>())
    if (map->usedCells().size.x > 0) maps.push_back(map);
  // Compares the layer first and the order second: layer 1 with order 5 comes before layer 2 with
  // order 0. Maps equal in both keep the order in which they were found.
  std::ranges::stable_sort(maps, {}, [](const Ref<engine::Tilemap>& map) {
    return std::pair(map->sortingLayer, map->order);
  });
  return maps;
}

}  // namespace

void DeveloperPage::started() {
  skills_ = engine::resources::find<SkillsDataBase>("SkillsDB")->GetAllSkills();
  for (const auto& one : skills_) skill->options.push_back(one->Title());
  skill->showValue();
}

// The flag is static, so it holds for the whole program while this page is enabled.
void DeveloperPage::enabled() { SkillWikiTableExporter::isEditor = true; }
void DeveloperPage::disabled() { SkillWikiTableExporter::isEditor = false; }

void DeveloperPage::showLog() { message->text(engine::log::recent().back().text); }

void DeveloperPage::ExportWeapons() {
  std::vector<SheetsData::Items_Weapon> records;
  for (const auto& weapon : engine::resources::all<SO_ItemWeapon>())
    records.push_back(recordOf(*weapon));
  // These pointers lead into records, so records must be complete by now: another push_back could
  // move its elements.
  std::vector<const SheetsData::CsvObj*> items;
  for (const auto& record : records) items.push_back(&record);
  if (CSVManager::CreateFile(items))
    engine::log::info(std::to_string(items.size()) +
                      " weapons: " + CSVManager::GetFilePath(items[0]->GetObjectType()));
  showLog();
}

void DeveloperPage::CheckWeapons() {
  CSVManager::GetData(SheetsData::DbTypes::EqWeapons);
  showLog();
}

void DeveloperPage::BakeRoom() {
  const auto baker = get<TilemapToSprite>();
  baker->tilemaps = paintedMaps();
  baker->BakeTilemaps();
  showLog();
}

void DeveloperPage::BakeStrip() {
  const auto baker = get<ContextAwareAnimatedTilemapBaker>();
  // Takes the lowest painted map. Without one, at() throws before the baker starts.
  baker->tilemap = paintedMaps().at(0);
  baker->BakeAnimatedTilemap();
  showLog();
}

void DeveloperPage::CopySkill() {
  SkillWikiTableExporter::ExportToClipboard(skills_.at(std::size_t(skill->value())));
  showLog();
}

void DeveloperPage::CopyCharge() {
  SkillWikiTableExporter::ExportChargedToClipboard(skills_.at(std::size_t(skill->value())));
  showLog();
}
