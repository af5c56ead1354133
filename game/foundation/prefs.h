#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "engine/core/event.h"

// A save as one record.
struct FileBasedPrefsSaveFileModel {
  struct StringItem {
    std::string Key;
    std::string Value;
  };
  struct IntItem {
    std::string Key;
    int Value = 0;
  };
  struct FloatItem {
    std::string Key;
    float Value = 0;
  };
  struct BoolItem {
    std::string Key;
    bool Value = false;
  };

  std::vector<StringItem> StringData;
  std::vector<IntItem> IntData;
  std::vector<FloatItem> FloatData;
  std::vector<BoolItem> BoolData;
};

// With them saves are scrambled against careless editing; they keep no secret.
class ScramblerKeys : public engine::Asset {
 public:
  std::string EncryptionCodeword;
  std::string word;  // of save files
};

// All progress and settings: one store of keys, the same that the engine offers. Flags are 0 and 1.
class FileBasedPrefs {
 public:
  static constexpr const char* SaveFileName = "saveData.qds";
  static constexpr bool ScrambleSaveData = true;
  static constexpr bool AutoSaveData = false;
  static constexpr const char* String_Empty = "";

  static std::optional<FileBasedPrefsSaveFileModel> _latestData;  // what BackupLoad read last
  static bool useBackup;  // the save file's name ends in "_backup"

  // Values
  static void SetString(const std::string& key, const std::string& value);
  static std::string GetString(const std::string& key, const std::string& defaultValue);
  static void SetInt(const std::string& key, int value);
  static int GetInt(const std::string& key, int defaultValue = 0);
  static void Increment(const std::string& key) { SetInt(key, GetInt(key) + 1); }
  static void SetFloat(const std::string& key, float value);
  static float GetFloat(const std::string& key, float defaultValue);
  static bool HasKey(const std::string& key);
  static void DeleteKey(const std::string& key);
  static void DeleteAll();

  // Writes the store to disk; it is also written whenever the game quits or loses focus.
  static void ManualySave();
  static void SaveOnExit();  // does nothing

  // Scrambles a plain text, and makes a scrambled one plain.
  static std::string DataScrambler(const std::string& text);
  static std::string DataScramblerCustom(const std::string& text);

  // Saves as one record, kept in the store
  static void WriteToSaveFile(const std::string& text);
  static void OverwriteLocalSaveFile(const std::string& text);
  static void CreateNewSaveFile();
  static void SaveSaveFile(bool manualSave);
  static std::optional<FileBasedPrefsSaveFileModel> BackupLoad();
  static std::string GetSaveFilePath();
  static bool DoesSaveFileExist();
  static void DeleteData();

  // Values live in the store, not in a save file: these answer nothing and do nothing.
  static std::optional<FileBasedPrefsSaveFileModel> GetSaveFile();
  static engine::Argument GetDataFromSaveFile(const std::string& key,
                                              const engine::Argument& defaultValue);
  static void AddDataToSaveFile(const std::string& key, const engine::Argument& value);
  static void DeleteSaveFile();
};

// Writes the store whenever the game quits, pauses or changes focus.
class FileBasedPrefsQuitListener : public engine::Component {
 public:
  static constexpr int createdOrder = 1;

  static engine::Ref<FileBasedPrefsQuitListener> Instance;

  void created() override;
  void focusChanged(bool focused) override;
  void quitting() override;
};

// Shows its object only once a stored counter has reached a threshold.
class FileBasedPrefs_Tool : public engine::Component {
 public:
  std::string IntPrefs;  // key of the counter
  int IntValue = 0;

  void enabled() override;
};
