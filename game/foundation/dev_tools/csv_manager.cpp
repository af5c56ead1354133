#include "game/foundation/dev_tools/csv_manager.h"

#include <filesystem>

#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/split.h"
#include "engine/storage/texts.h"
#include "game/foundation/replace_text.h"

using engine::texts::plainNumber;

namespace SheetsData {

std::vector<std::string> Items_Weapon::GetHeaders() const {
  std::vector<std::string> names;
  for (int row = 0; row <= int(Rows_Weapon::Effects); ++row)
    names.emplace_back(engine::enumName(Rows_Weapon(row)));
  return names;
}

std::vector<std::string> Items_Weapon::GetData() const {
  std::vector<std::string> cells(std::size_t(Rows_Weapon::Effects) + 1);
  const auto cell = [&](Rows_Weapon row) -> std::string& { return cells[std::size_t(row)]; };
  cell(Rows_Weapon::ID) = ID;
  cell(Rows_Weapon::_LocalizedTitle) = LocID;
  cell(Rows_Weapon::Price_Gold) = std::to_string(Price_gold);
  cell(Rows_Weapon::Price_Gems) = std::to_string(Price_gems);
  cell(Rows_Weapon::Durability) = std::to_string(Durability);
  cell(Rows_Weapon::AttackSpeed) = std::to_string(AttackSpeed);
  cell(Rows_Weapon::CritChance) = plainNumber(CritChance);
  cell(Rows_Weapon::DmgPhys_min) = plainNumber(Dmg_phys_min);
  cell(Rows_Weapon::DmgPhys_max) = plainNumber(Dmg_phys_max);
  cell(Rows_Weapon::_ResultDamage) = plainNumber(Dmg_phys_min) + "-" + plainNumber(Dmg_phys_max);
  cell(Rows_Weapon::_AverageDamage) = plainNumber((Dmg_phys_min + Dmg_phys_max) * 0.5f);
  for (const std::string& effect : DefaultEffects)
    cell(Rows_Weapon::Effects) += (&effect == &DefaultEffects.front() ? "" : "\n") + effect;
  return cells;
}

std::string Items_Weapon::GetObjectType() const { return engine::enumName(DbTypes::EqWeapons); }

}  // namespace SheetsData

namespace {

std::string nameOf(const std::string& fileID) {
  return replaceAll(CSVManager::fileName, "*", fileID);
}

std::string quoted(const std::string& cell) {
  if (cell.find_first_of(";\"\r\n") == cell.npos) return cell;
  return '"' + replaceAll(cell, "\"", "\"\"") + '"';
}

std::string joined(const std::vector<std::string>& cells) {
  std::string line;
  for (std::size_t i = 0; i < cells.size(); ++i)
    line += (i ? std::string(1, CSVManager::separator) : "") + quoted(cells[i]);
  return line + "\n";
}

}  // namespace

std::string CSVManager::GetDirectoryPath() {
  return engine::files::dataFolder() + "/" + directoryName;
}

std::string CSVManager::GetFilePath(const std::string& fileID) {
  return GetDirectoryPath() + "/" + nameOf(fileID);
}

bool CSVManager::VerifyDirectory() {
  std::error_code error;
  std::filesystem::create_directories(GetDirectoryPath(), error);
  if (error) engine::log::error(GetDirectoryPath() + ": " + error.message());
  return !error;
}

bool CSVManager::CreateFile(const std::vector<const SheetsData::CsvObj*>& items) {
  if (!VerifyDirectory()) return false;
  std::string text = joined(items.at(0)->GetHeaders());
  for (const auto* item : items) text += joined(item->GetData());
  return engine::files::write(std::string(directoryName) + "/" + nameOf(items[0]->GetObjectType()),
                              text);
}

void CSVManager::GetData(SheetsData::DbTypes type) {
  const std::string directory = GetDirectoryPath(), file = nameOf(engine::enumName(type));
  if (!std::filesystem::is_directory(directory))
    return engine::log::error("GetCSV ERROR! Directory '" + directory + "' not found!");
  const auto text = engine::files::read(std::string(directoryName) + "/" + file);
  if (!text)
    return engine::log::error("GetCSV ERROR! File '" + file + "' not found at '" + directory +
                              "'!");
  const auto lines = engine::texts::split(*text, '\n');
  if (lines.size() < 2 || lines[1].empty())
    return engine::log::error("GetCSV ERROR! File '" + file + "' holds no data");
  engine::log::info("<color=orange>Get Data: \n" + engine::texts::split(lines[1], separator)[0] +
                    "</color>");
}
