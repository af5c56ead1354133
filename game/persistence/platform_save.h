#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/component.h"

// Stores a snapshot in the platform's game services. Exists from the first use to the end.
class GameServicesCloudManager : public engine::Component {
 public:
  static constexpr const char* m_saveFileName = "backupSaveData";
  static constexpr const char* switchKey = "set_logToGpgs";  // 1: the player has enabled it
  static inline engine::Ref<GameServicesCloudManager> instance;

  // Empty text: there is no save. No text: reading has failed, so the save must not be overwritten.
  using Answer = std::function<void(const std::optional<std::string>& text)>;

  static engine::Ref<GameServicesCloudManager> Instance();
  static void CreateInstance();
  static void InitiateGameServices();
  void created() override;

  void Login();
  bool isAuthenticated() const;
  bool isProcessing() const { return transfers_ > 0; }
  const std::string& loadedData() const { return loadedData_; }  // last read or to be written

  // If nobody is signed in, these only ask for that. So does reading during another transfer.
  void LoadFromCloud(Answer callback);
  void SaveToCloud(const std::string& text);

 private:
  int transfers_ = 0;  // in progress
  std::string loadedData_;
};
