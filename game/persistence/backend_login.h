#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The player's account on our server.
class BackendLogin : public engine::Component {
 public:
  static inline engine::Ref<BackendLogin> Instance;

  void SetSavingData(const std::string& data) { UNBUILT(); }  // uploads a snapshot
};
