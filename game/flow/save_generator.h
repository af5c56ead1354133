#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

class SavingData;

// One number of the save: its name, and a field to change it in.
class SaveGenerator_Item : public engine::Component {
 public:
  engine::Ref<engine::Label> title;
  engine::Ref<engine::TextInput> textField;
  std::string key;  // of the store

  // The title is the text of prefix and key together, or the prefix alone.
  void UpdateItem(const std::string& newKey, int value, const std::string& prefix);
  void UpdateItem_CustomTitle(const std::string& newKey, int value, const std::string& text);
  void OnChangeValue();
};

// For developers: changes the progress of a player by hand. The rows show what the save file holds,
// a page of it at a time; saving writes them into the store and makes the file anew.
class SaveGenerator_Manager : public engine::Component {
 public:
  static engine::Ref<SaveGenerator_Manager> Instance;

  engine::Ref<SavingData> Save;  // the game's own, not a copy
  engine::Ref<engine::SceneObject> ItemPrefab, ItemParent;
  engine::Ref<engine::Dropdown> dropdown;      // the page
  engine::Ref<engine::Dropdown> dropdownLang;  // 0: Russian, else English
  engine::Ref<engine::Button> BtnSave, BtnLoad;
  engine::Ref<engine::TextInput> coinsField, gemsField;
  engine::Ref<engine::Label> message;  // what went wrong
  std::vector<engine::Ref<SaveGenerator_Item>> items;

  void LoadFunction();
  void SaveFunction();
  void ResetAllFuntion();
  void SetLanguage();
  void SetAsNotSaved();

  void created() override;
  void started() override { LoadFunction(); }

 private:
  bool readFile();
  void addRow(const std::string& key, int value, const std::string& prefix);
  void addNamedRows();
  void addAttributeRows();
  void addPetRows();
};
