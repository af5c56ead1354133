#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/persistence/snapshot_record.h"

class SerializedVariable;

// Creates a snapshot of the store, and restores it. Only keys in its lists are saved. Snapshots
// refer to positions in the lists, so new entries must be added at the end.
class SavingData : public engine::Asset {
 public:
  using Names = std::vector<std::string>;

  static constexpr const char* resource = "DB/Save";
  static constexpr const char* path = "Quarrydeep Saves/QDeep.qds";  // in the data folder
  static constexpr const char* m_saveName = "Quarrydeep_Save";  // name of the platform's saved game

  // Keys of the store, or their last parts
  Names buildings, heroes, locations, itemsEquipment, itemsUsed, itemsArtifacts, score;
  Names achievements, mobs, towerModifiers, petSkills;
  std::vector<engine::Ref<SerializedVariable>> serializedVariables, dialogueVariables;
  std::string forgeProgress_stoneEffects, forgeProgress_knownRecipes;
  std::string forgeProgress_knownRecipesDuplicates, forgeProgress_knownRecipesWithSteel;
  std::string notesProgress_founded;
  // Contains a file for each list with the same name. Each line is a name; "#" starts a comment.
  std::string listsFolder;

  bool isSaving = false;  // the platform's saved game is open for writing
  bool loadMe = false;    // restore what is read from it

  struct List {
    const char* name;
    Names SavingData::*names;
  };
  static std::span<const List> lists();
  static engine::Ref<SavingData> fresh();  // returns a copy for a single save or restore
  void loaded() override;

  // The record that was last created or read.
  const std::optional<SavingDataClass>& DATA() const { return data_; }
  void SetData(std::optional<SavingDataClass> record) { data_ = std::move(record); }

  int storedGuildLevel() const;  // sum of the buildings' levels
  std::string GameDataToString();
  void LoadConfirm(const SavingDataClass& record);  // does not change values that are missing in it
  void StringToGameData(const std::string& text);

  // Save file. Reading throws if it is invalid.
  bool CreateSave();
  static std::string textOfFile();  // raw content; empty: no file
  static std::optional<SavingDataClass> GetDATA() { return SavingDataClass::Load(path); }
  void LoadSavingDataClas() { data_ = GetDATA(); }
  void LoadData();  // also throws if there is no file

  // The platform's saved game. Answers arrive later.
  void SaveDataCloud();
  const std::optional<SavingDataClass>& GetDATA_Cloud();
  void LoadDataCloud(bool restore);

 private:
  // `values` consists of blocks with one value per name. These copy block number `block`.
  static void SetValuesArray(const Names& names, std::vector<int>& values, std::size_t block,
                             const std::string& prefix);  // reads from the store
  static void GetValuesArray(const Names& names, const std::vector<int>& values, std::size_t block,
                             const std::string& prefix);  // writes to the store
  void readLists(SavingDataClass& record) const;
  void restoreLevels(const SavingDataClass& record) const;
  void restoreCollections(const SavingDataClass& record) const;
  void openSavedGame();

  std::optional<SavingDataClass> data_;
};
