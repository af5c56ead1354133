#pragma once

#include "engine/core/component.h"

class Quest;

// A daily quest on the board of the fortress, which pays for it.
class QuestBaseMenuButton : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> checkmark;
  engine::Ref<engine::Label> questDescription;
  engine::Ref<engine::Button> getRewardButton;
  engine::Ref<engine::Label> rewardValue;
  engine::Vec2 minDescrPosition, maxDescrPosition;  // left inset and width: done, and not yet
  engine::Ref<engine::SceneObject> FloatGemTEMPLATE;
  engine::Ref<Quest> q;

  void Initialize(engine::Ref<Quest> quest);
  void GetReward(bool reload);  // and then draws the board anew
  void ShowBesty();
  void ShowDailyQuestsWithoutChangeState();
  engine::Routine ReloadDailyQuests();

  void enabled() override;
};
