#pragma once

#include "engine/core/component.h"

class DialogueGraph;
class VisualNovel_DialogueSystem;

// Offers to explain the world map, once there is more than one place on it.
class Tutorial_WorldMap : public engine::Component {
 public:
  engine::Ref<VisualNovel_DialogueSystem> _dialogueSystem;
  engine::Ref<engine::SceneObject> _startDialogueBtn;
  engine::Ref<DialogueGraph> _dialogue_Greetings;

  void StartTutorial();
  void OnDialogueEnd();

  void started() override;
};
