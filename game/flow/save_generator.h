#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

class SavingData;

// A number in the save, with its name and a text field.
class SaveGenerator_Item : public engine::Component {
 public:
  engine::Ref<engine::Label> title;
  engine::Ref<engine::TextInput> textField;
  std::string key;  // in the store

  // The title is the translation of `prefix` + `newKey`, or of the prefix alone.
  void UpdateItem(const std::string& newKey, int value, const std::string& prefix);
  void UpdateItem_CustomTitle(const std::string& newKey, int value, const std::string& text);
  void OnChangeValue();
};

// For developers: edits a player's progress. The rows show one page of the save file. Saving writes
// them into the store and creates the file again.
class SaveGenerator_Manager : public engine::Component {
 public:
  static engine::Ref<SaveGenerator_Manager> Instance;

  engine::Ref<SavingData> Save;  // the one that the game uses
  engine::Ref<engine::SceneObject> ItemPrefab, ItemParent;
  engine::Ref<engine::Dropdown> dropdown;      // selects the page
  engine::Ref<engine::Dropdown> dropdownLang;  // 0: Russian, otherwise English
  engine::Ref<engine::Button> BtnSave, BtnLoad;
  engine::Ref<engine::TextInput> coinsField, gemsField;
  engine::Ref<engine::Label> message;  // error message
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
