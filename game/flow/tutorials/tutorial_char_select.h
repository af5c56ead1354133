#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

class ChoseCharsManager;
class DialogueGraph;
class TutorialMask_138;
class VisualNovel_DialogueSystem;

// Explains the hero screen: classes and skills, and later, once there is a smith, the arsenal. The
// dialogues call the functions that begin with Tutorial_.
class Tutorial_CharSelect : public engine::Component {
 public:
  engine::Ref<VisualNovel_DialogueSystem> _dialogueSystem;
  engine::Ref<DialogueGraph> _dialogue_Greetings, _dialogue_AfterSelectChar,
      _dialogue_AfterSkillUpgrade;
  engine::Ref<engine::SceneObject> _startDialogueBtn;
  engine::Ref<TutorialMask_138> _mask;
  engine::Ref<ChoseCharsManager> _choseCharsManager;
  std::vector<engine::Ref<engine::SceneObject>> _charSelectBtns;  // by class
  engine::Ref<engine::RectTransform> _charSkillsContainer, _charSkillUpgradePanel;
  engine::Ref<DialogueGraph> _dialogue_BuildArsenal, _dialogue_BuildArsenal_afterTutorial;
  engine::Ref<engine::RectTransform> _arsenalTabButton, _equipmentBody;
  std::vector<engine::Ref<engine::SceneObject>> _arsenalBtns;

  bool coopState = false;  // whether the second player's button was visible before
  bool wasClicked = false, isCharSelected = false, isEquipmentClicked = false;

  const engine::Ref<engine::SceneObject>& btn_dialogueStart() const { return _startDialogueBtn; }
  void ButtonStartDialogue();
  void StartTutorial();
  void OnBuildArsenal();

  void Tutorial_SelectChar();
  void Tutorial_SelectSkill();
  void Tutorial_AddSkillPoints();
  void Tutorial_ShowArsenalTab();

  void Event_OnClick() { wasClicked = true; }
  void OnCharacterSelected() { isCharSelected = true; }
  void Event_OnEquipmentClick() { isEquipmentClicked = true; }
  void CheckCoopState(bool active);

  void started() override;

 private:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;

  engine::Routine begin();
  engine::Routine chooseClass();
  engine::Routine chooseSkill();
  engine::Routine openArsenal();
  engine::Routine awaitPress();
  engine::Routine DisableNavigation(float delay);
  void greetWith(const engine::Ref<DialogueGraph>& dialogue);
  void keepSelected(const Objects& allowed, const engine::Ref<engine::SceneObject>& other) const;
  engine::Ref<engine::SceneObject> currentClass() const;
  engine::Rect classesOnScreen() const;
  void noteSkill() { isSkillSelected_ = true; }

  bool isSkillSelected_ = false;
};
