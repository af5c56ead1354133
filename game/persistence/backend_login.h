#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The player's account on our server.
class BackendLogin : public engine::Component {
 public:
  static inline engine::Ref<BackendLogin> Instance;

  std::string PlayerName;

  static bool IsCloudAutosaveEnabled();
  void ShowSignInScreen() { UNBUILT(); }
  void SetNickName(const std::string& name) { UNBUILT(); }
  void SetSavingData(const std::string& data) { UNBUILT(); }  // uploads a snapshot
};
