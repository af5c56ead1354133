#pragma once

#include <string>

#include "engine/core/values.h"

// How lists show one thing that a creature can do. The key is the behaviour's name.
struct AIBehaviorData {
  engine::Ref<engine::Picture> icon;

  static engine::LocalText Title(const std::string& key) {
    return {"Bestiary/AI_Behaviors/beh_" + key};
  }
  static engine::LocalText Description(const std::string& key) { return Title(key + "_descr"); }
};
