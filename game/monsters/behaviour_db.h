#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"

// How a behaviour is shown in lists. The key is its name.
struct AIBehaviorData {
  engine::Ref<engine::Picture> icon;

  static engine::LocalText Title(const std::string& key) {
    return {"Bestiary/AI_Behaviors/beh_" + key};
  }
  static engine::LocalText Description(const std::string& key) { return Title(key + "_descr"); }
};

// The behaviours shown in lists. Those without an entry are left out.
class AIBehaviorDatabase : public engine::Component {
 public:
  SerializedDictionary<BEHAVIORS, AIBehaviorData> behaviors;
  SerializedDictionary<ADDITIONAL_BEHAVIORS, AIBehaviorData> behaviorsAdditional;
};
