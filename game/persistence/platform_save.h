#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/component.h"

// Keeps one snapshot in the game services of the platform. It stays from its first use to the end.
class GameServicesCloudManager : public engine::Component {
 public:
  static constexpr const char* m_saveFileName = "backupSaveData";
  static constexpr const char* switchKey = "set_logToGpgs";  // 1: the player wants the services
  static inline engine::Ref<GameServicesCloudManager> instance;

  // Empty: nothing is saved there. None: it could not be read, and must not be overwritten.
  using Answer = std::function<void(const std::optional<std::string>& text)>;

  static engine::Ref<GameServicesCloudManager> Instance();
  static void CreateInstance();
  static void InitiateGameServices();
  void created() override;

  void Login();
  bool isAuthenticated() const;
  bool isProcessing() const { return transfers_ > 0; }
  const std::string& loadedData() const { return loadedData_; }  // last read, or to be written

  // When nobody is signed in, both only ask for that; so does reading during another transfer.
  void LoadFromCloud(Answer callback);
  void SaveToCloud(const std::string& text);

 private:
  int transfers_ = 0;  // under way
  std::string loadedData_;
};
