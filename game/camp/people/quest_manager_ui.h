#pragma once

#include "engine/core/component.h"

// The journal of quests.
class QuestManagerUI : public engine::Component {
 public:
  void Initialize();

  // Of the quest that it shows
  bool offersToFollow() const;
  bool offersBestiary() const;
  void ButtonFollowThisQuest();
  void ShowBesty();
};
