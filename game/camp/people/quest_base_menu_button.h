#pragma once

#include "engine/core/component.h"

class Quest;

// A daily quest on the fortress's board, where players collect the reward.
class QuestBaseMenuButton : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> checkmark;
  engine::Ref<engine::Label> questDescription;
  engine::Ref<engine::Button> getRewardButton;
  engine::Ref<engine::Label> rewardValue;
  engine::Vec2 minDescrPosition, maxDescrPosition;  // left inset, width; min: when finished
  engine::Ref<engine::SceneObject> FloatGemTEMPLATE;
  engine::Ref<Quest> q;

  void Initialize(engine::Ref<Quest> quest);
  void GetReward(bool reload);  // reload: updates the board afterwards
  void ShowBesty();
  void ShowDailyQuestsWithoutChangeState();
  engine::Routine ReloadDailyQuests();

  void enabled() override;
};
