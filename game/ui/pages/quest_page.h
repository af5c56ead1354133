#pragma once

#include <vector>

#include "engine/core/component.h"

class Quest;

// A daily quest that is still open.
class WorldMap_QuestItem : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> title, description, reward;  // the description is a button
  std::vector<engine::Ref<engine::Picture>> defaultIcons =
      std::vector<engine::Ref<engine::Picture>>(5);  // by type of quest
  engine::Ref<Quest> tempQuest;

  void Set(engine::Ref<Quest> quest);
  void ShowBesty();  // the creature that it asks for
};

// Today's quests beside the world map.
class WorldMap_QuestList : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> QuestItem_Template, QuestList_Parent;
  std::vector<engine::Ref<Quest>> quests;

  void Initialize();

  void started() override { Initialize(); }
};
