#pragma once

#include "engine/core/component.h"

class DialogueGraph;
class VisualNovel_DialogueSystem;

// Offers a tutorial about the world map, once it shows more than one place.
class Tutorial_WorldMap : public engine::Component {
 public:
  engine::Ref<VisualNovel_DialogueSystem> _dialogueSystem;
  engine::Ref<engine::SceneObject> _startDialogueBtn;
  engine::Ref<DialogueGraph> _dialogue_Greetings;

  void StartTutorial();
  void OnDialogueEnd();

  void started() override;
};
