#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/camp/forward.h"
#include "game/heroes/forward.h"

class CameraController;
class DialogueAnswerNode;
class DialogueNode;
struct InputDataTriggers;

int numberKeyOf(const InputDataTriggers& pressed);  // the answer, from 1 to 5; 0: none

// One answer of the speech box.
class DialogueButton : public engine::Component {
 public:
  engine::Ref<engine::Label> answerText;
  engine::Ref<DialogueAnswerNode> AnswerNode;  // none: it leads to the next line
  engine::Ref<engine::Sound> clickSound;

  void SetNode(engine::Ref<DialogueAnswerNode> node, int index);  // -1: without a number
  void OnPressAnswer();
};

// The speech box of those who talk to heroes. The game goes on meanwhile.
class DialogueSystem : public engine::Component,
                       public engine::PointerListener,
                       public engine::PointerFilter {
 public:
  static engine::Ref<DialogueSystem> Instance;

  // Authored
  engine::Ref<engine::Label> NPC_Name;
  engine::Ref<engine::Label> NPC_Text;
  engine::Ref<engine::Image> NPC_Icon;
  engine::Ref<engine::RectTransform> AnswersContainer;
  engine::Ref<engine::SceneObject> AnswerButtonTemplate;
  int answerButtonHeight = 120;
  engine::Ref<engine::Sound> clickSound;
  engine::Ref<engine::Sound> sfx_showDialog, sfx_hideDialog;
  std::vector<engine::Ref<engine::Sound>> sfx_drawText, sfx_showAnswers;
  bool ResetAllConditions = false;  // for authors: these keys are deleted as the scene begins
  std::vector<std::string> ConditionsToReset;

  // State
  bool show = false;
  engine::Ref<NPC> target;
  engine::Ref<engine::SceneObject> player;
  int playerIndex = 0;  // who answers
  engine::Ref<DialogueNode> currentNode;
  engine::Ref<DialogueNode> nextNodeForContinue;  // none: the line has answers
  std::vector<engine::Ref<DialogueButton>> currentButtons;
  int selectedGamepadIndex = 0;
  bool updAnswersList = false;
  bool _forcedDrawText = false;
  float defPos = 0;  // where the buttons rest

  // Caches
  engine::Ref<engine::Animator> anim;
  engine::Ref<CameraController> CC;

  static bool isOpen() { return Instance && Instance->show; }
  // Who presses on through a talk does not begin it anew.
  static bool isFreeFor(const NPC& person);
  static bool isOpenFor(int player);  // his friend beside him has his hands free
  static std::string charName();
  engine::Ref<Character> GetCurrentCharacter() const;

  void StartDialogue(engine::Ref<NPC> target, engine::Ref<Character> character);  // none: nearest
  // No line: the end. No person: the present one.
  void NextDialogueNode(engine::Ref<DialogueNode> node, engine::Ref<NPC> target);
  void UpdateDialogueData();
  void ReplaceMainNode(engine::Ref<DialogueNode> node);
  void CloseDialog();
  void CloseDialog(engine::Ref<NPC> npc);  // when it is the one who talks

  void created() override;
  void frame() override;
  void physicsStep() override;
  bool pointerPressed(const engine::PointerEvent&) override { return true; }
  bool pointerClicked(const engine::PointerEvent&) override;
  bool accepts(engine::Vec2 screen) const override;  // only from whoever talks

 private:
  engine::Routine DrawText(std::string newText);
  engine::Routine ShowAnswers(engine::Ref<DialogueNode> currentNode);
  engine::Routine ShowAnswer(int index, float timeDelay);
  void addButtons(const DialogueNode& line);
  DialogueButton& addButton();
  void removeButtons();
  void placeInHalf();
  void ignoreDoublePress();
  double endedAt_ = -engine::infinity;  // game time
  double deafUntil_ = 0;                // real time; earlier keys are ignored

  float offScreen() const;  // from where answers slide in
  void readAnswerKeys();
  void highlight(int index);
  void hush();
};
