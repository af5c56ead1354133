#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"

// Balance data as tables for a spreadsheet, with one record per line.
namespace SheetsData {

ENUM(DbTypes, EqWeapons = 0)

struct CsvObj {
  std::string ID, LocID;

  virtual ~CsvObj() = default;
  virtual std::vector<std::string> GetHeaders() const = 0;
  virtual std::vector<std::string> GetData() const = 0;
  virtual std::string GetObjectType() const { return "ITEMS"; }
};

struct Item : CsvObj {
  // The columns of the weapons' table. Those without data are for formulas.
  NESTED_ENUM(Rows_Weapon, ID = 0, _LocalizedTitle = 1, Price_Gold = 2, Price_Gems = 3,
              _CalcPrice = 4, Durability = 5, AttackSpeed = 6, CritChance = 7, DmgPhys_min = 8,
              DmgPhys_max = 9, DmgPhys_type = 10, DmgMagic = 11, DmgFire = 12, DmgBolt = 13,
              DmgLight = 14, DmgDark = 15, _ResultDamage = 16, _AverageDamage = 17, Effects = 18)

  int Price_gold = 0, Price_gems = 0;
};

struct Equipment : Item {
  int Durability = 0;
  std::vector<std::string> DefaultEffects;
};

struct Items_Weapon : Equipment {
  float Dmg_phys_min = 0, Dmg_phys_max = 0;
  int AttackSpeed = 0;
  float CritChance = 0;

  std::vector<std::string> GetHeaders() const override;
  std::vector<std::string> GetData() const override;
  std::string GetObjectType() const override;
};

}  // namespace SheetsData

// Writes and checks these tables, in a subfolder of the data folder.
struct CSVManager {
  static constexpr const char* directoryName = "_CSV_Databases";
  static constexpr const char* fileName = "DB_*.csv";  // "*": the kind of record
  static constexpr char separator = ';';

  static std::string GetDirectoryPath();
  static std::string GetFilePath(const std::string& fileID);
  static bool VerifyDirectory();  // creates it; false on failure
  // Needs at least one item, all of the same kind. On failure, logs an error and returns false.
  static bool CreateFile(const std::vector<const SheetsData::CsvObj*>& items);
  static void GetData(SheetsData::DbTypes type);  // logs the first cell of the first record
};
