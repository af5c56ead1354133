#pragma once

#include <vector>

#include "engine/core/component.h"

class Quest;

// A quest in the journal's list.
class QuestButton : public engine::Component {
 public:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Label> Title, Description;
  std::vector<engine::Ref<engine::Picture>> defaultIcons;  // for daily quests, by QuestTypes
  engine::Ref<Quest> quest;

  void SetQuest(engine::Ref<Quest> newQuest);
  void UpdateDescription();
  void SelectQuestButton();

  void enabled() override { UpdateDescription(); }
};
