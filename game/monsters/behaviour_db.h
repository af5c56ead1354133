#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"

// How lists show one thing that a creature can do. The key is the behaviour's name.
struct AIBehaviorData {
  engine::Ref<engine::Picture> icon;

  static engine::LocalText Title(const std::string& key) {
    return {"Bestiary/AI_Behaviors/beh_" + key};
  }
  static engine::LocalText Description(const std::string& key) { return Title(key + "_descr"); }
};

// What lists tell of creatures. A behaviour without an entry is not worth telling.
class AIBehaviorDatabase : public engine::Component {
 public:
  SerializedDictionary<BEHAVIORS, AIBehaviorData> behaviors;
  SerializedDictionary<ADDITIONAL_BEHAVIORS, AIBehaviorData> behaviorsAdditional;
};
