#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/persistence/snapshot_record.h"

class SerializedVariable;

// Makes a snapshot of the store, and puts one back into it. What its lists do not name is not
// saved; snapshots hold places in them, so they only grow at their ends.
class SavingData : public engine::Asset {
 public:
  using Names = std::vector<std::string>;

  static constexpr const char* resource = "DB/Save";
  static constexpr const char* path = "Quarrydeep Saves/QDeep.qds";  // in the data folder
  static constexpr const char* m_saveName = "Quarrydeep_Save";       // of the platform's saved game

  // Keys of the store, or their ends
  Names buildings, heroes, locations, itemsEquipment, itemsUsed, itemsArtifacts, score;
  Names achievements, mobs, towerModifiers, petSkills;
  std::vector<engine::Ref<SerializedVariable>> serializedVariables, dialogueVariables;
  std::string forgeProgress_stoneEffects, forgeProgress_knownRecipes;
  std::string forgeProgress_knownRecipesDuplicates, forgeProgress_knownRecipesWithSteel;
  std::string notesProgress_founded;
  // Holds a file for each list, named like it: a name a line; "#" begins a comment.
  std::string listsFolder;

  bool isSaving = false;  // the platform's saved game is opened for writing
  bool loadMe = false;    // what is read from it is restored

  struct List {
    const char* name;
    Names SavingData::*names;
  };
  static std::span<const List> lists();
  static engine::Ref<SavingData> fresh();  // a copy of the game's own, for one save or restore
  void loaded() override;

  // The record that was last built or read
  const std::optional<SavingDataClass>& DATA() const { return data_; }
  void SetData(std::optional<SavingDataClass> record) { data_ = std::move(record); }

  int storedGuildLevel() const;  // the sum of the buildings' levels
  std::string GameDataToString();
  void LoadConfirm(const SavingDataClass& record);  // what it does not hold stays as it is
  void StringToGameData(const std::string& text);

  // The save file. Reading throws when it is broken.
  bool CreateSave();
  static std::string textOfFile();  // as it lies there; empty: none
  static std::optional<SavingDataClass> GetDATA() { return SavingDataClass::Load(path); }
  void LoadSavingDataClas() { data_ = GetDATA(); }
  void LoadData();  // also throws when there is none

  // The platform's saved game; the answers come later.
  void SaveDataCloud();
  const std::optional<SavingDataClass>& GetDATA_Cloud();
  void LoadDataCloud(bool restore);

 private:
  // Block n of the values begins behind n times as many values as there are names.
  static void SetValuesArray(const Names& names, std::vector<int>& values, std::size_t block,
                             const std::string& prefix);  // from the store
  static void GetValuesArray(const Names& names, const std::vector<int>& values, std::size_t block,
                             const std::string& prefix);  // into the store
  void readLists(SavingDataClass& record) const;
  void restoreLevels(const SavingDataClass& record) const;
  void restoreCollections(const SavingDataClass& record) const;
  void openSavedGame();

  std::optional<SavingDataClass> data_;
};
