#pragma once

#include <vector>

#include "engine/core/component.h"

class Quest;

// An unfinished daily quest.
class WorldMap_QuestItem : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> title, description, reward;  // the description is also a button
  std::vector<engine::Ref<engine::Picture>> defaultIcons =
      std::vector<engine::Ref<engine::Picture>>(5);  // by type of quest
  engine::Ref<Quest> tempQuest;

  void Set(engine::Ref<Quest> quest);
  void ShowBesty();  // opens the bestiary at the creature of this quest
};

// Today's quests, next to the world map.
class WorldMap_QuestList : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> QuestItem_Template, QuestList_Parent;
  std::vector<engine::Ref<Quest>> quests;

  void Initialize();

  void started() override { Initialize(); }
};
