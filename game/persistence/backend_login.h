#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The player's account on our server.
class BackendLogin : public engine::Component {
 public:
  static inline engine::Ref<BackendLogin> Instance;

  std::string PlayerName;
  bool login_success = false;  // signed in
  bool crash = false;          // that has failed for good
  bool savingSucces = false;   // of the last upload
  std::string GameData;        // the stored snapshot, once fetched; "null": the account has none

  static bool IsCloudAutosaveEnabled();
  void ShowSignInScreen() { UNBUILT(); }
  void SetNickName(const std::string& name) { UNBUILT(); }
  // Snapshots
  void SetSavingData(const std::string& data) { UNBUILT(); }  // asks before it replaces a newer one
  void SetSavingData_Silent(const std::string& data) { UNBUILT(); }
  void GetSavingData(bool silent, bool retryWhenEmpty) { UNBUILT(); }  // offers to load it
  void GetDataFromCloud_ToString() { UNBUILT(); }
};
