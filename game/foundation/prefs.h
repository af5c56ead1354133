#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "engine/core/event.h"

// All saved data in a single record.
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

// Keys that scramble saves to prevent careless editing. They are not secret.
class ScramblerKeys : public engine::Asset {
 public:
  std::string EncryptionCodeword;
  std::string word;  // for save files
};

// All progress and settings. This is the engine's store; flags are 0 and 1.
class FileBasedPrefs {
 public:
  static constexpr const char* SaveFileName = "saveData.qds";
  static constexpr bool ScrambleSaveData = true;
  static constexpr bool AutoSaveData = false;
  static constexpr const char* String_Empty = "";

  static std::optional<FileBasedPrefsSaveFileModel> _latestData;  // last result of BackupLoad
  static bool useBackup;  // adds "_backup" to the file's name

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

  // Saves the store. This also happens when the game quits or loses focus.
  static void ManualySave();
  static void SaveOnExit();  // does nothing

  // Scramble a text, or unscramble a scrambled one.
  static std::string DataScrambler(const std::string& text);
  static std::string DataScramblerCustom(const std::string& text);

  // The whole data as one record, which is itself kept in the store
  static void WriteToSaveFile(const std::string& text);
  static void OverwriteLocalSaveFile(const std::string& text);
  static void CreateNewSaveFile();
  static void SaveSaveFile(bool manualSave);
  static std::optional<FileBasedPrefsSaveFileModel> BackupLoad();
  static std::string GetSaveFilePath();
  static bool DoesSaveFileExist();
  static void DeleteData();

  // There is no separate save file, so these do nothing.
  static std::optional<FileBasedPrefsSaveFileModel> GetSaveFile();
  static engine::Argument GetDataFromSaveFile(const std::string& key,
                                              const engine::Argument& defaultValue);
  static void AddDataToSaveFile(const std::string& key, const engine::Argument& value);
  static void DeleteSaveFile();
};

// Saves the store when the game quits or gains or loses focus.
class FileBasedPrefsQuitListener : public engine::Component {
 public:
  static constexpr int createdOrder = 1;

  static engine::Ref<FileBasedPrefsQuitListener> Instance;

  void created() override;
  void focusChanged(bool focused) override;
  void quitting() override;
};

// Only shows its object if a stored counter has reached a threshold.
class FileBasedPrefs_Tool : public engine::Component {
 public:
  std::string IntPrefs;  // key of the counter
  int IntValue = 0;

  void enabled() override;
};
