#pragma once

#include "engine/core/component.h"

// The journal of quests.
class QuestManagerUI : public engine::Component {
 public:
  void Initialize();
};
