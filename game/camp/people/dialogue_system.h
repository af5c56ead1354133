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

int numberKeyOf(const InputDataTriggers& pressed);  // number of the answer, 1 to 5; 0: none

// An answer in the speech box.
class DialogueButton : public engine::Component {
 public:
  engine::Ref<engine::Label> answerText;
  engine::Ref<DialogueAnswerNode> AnswerNode;  // empty: continues with the next line
  engine::Ref<engine::Sound> clickSound;

  void SetNode(engine::Ref<DialogueAnswerNode> node, int index);  // index -1: without a number
  void OnPressAnswer();
};

// The speech box for people who talk to heroes. The game continues meanwhile.
class DialogueSystem : public engine::Component,
                       public engine::PointerListener,
                       public engine::PointerFilter {
 public:
  static engine::Ref<DialogueSystem> Instance;

  engine::Ref<engine::Label> NPC_Name;
  engine::Ref<engine::Label> NPC_Text;
  engine::Ref<engine::Image> NPC_Icon;
  engine::Ref<engine::RectTransform> AnswersContainer;
  engine::Ref<engine::SceneObject> AnswerButtonTemplate;
  int answerButtonHeight = 120;
  engine::Ref<engine::Sound> clickSound;
  engine::Ref<engine::Sound> sfx_showDialog, sfx_hideDialog;
  std::vector<engine::Ref<engine::Sound>> sfx_drawText, sfx_showAnswers;
  bool ResetAllConditions = false;  // for developers: deletes these keys when the scene starts
  std::vector<std::string> ConditionsToReset;

  bool show = false;
  engine::Ref<NPC> target;
  engine::Ref<engine::SceneObject> player;
  int playerIndex = 0;  // the player who answers
  engine::Ref<DialogueNode> currentNode;
  engine::Ref<DialogueNode> nextNodeForContinue;  // empty: the line has answers
  std::vector<engine::Ref<DialogueButton>> currentButtons;
  int selectedGamepadIndex = 0;
  bool updAnswersList = false;
  bool _forcedDrawText = false;
  float defPos = 0;  // x of the buttons when they have arrived

  engine::Ref<engine::Animator> anim;
  engine::Ref<CameraController> CC;

  static bool isOpen() { return Instance && Instance->show; }
  // False for a moment after a conversation, so that a hurried press does not start it again.
  static bool isFreeFor(const NPC& person);
  static bool isOpenFor(int player);  // the other player is not involved
  static std::string charName();
  engine::Ref<Character> GetCurrentCharacter() const;

  // Empty target: the nearest person.
  void StartDialogue(engine::Ref<NPC> target, engine::Ref<Character> character);
  // Empty line: ends the conversation. Empty person: the current one.
  void NextDialogueNode(engine::Ref<DialogueNode> node, engine::Ref<NPC> target);
  void UpdateDialogueData();
  void ReplaceMainNode(engine::Ref<DialogueNode> node);
  void CloseDialog();
  void CloseDialog(engine::Ref<NPC> npc);  // only if this person is talking

  void created() override;
  void frame() override;
  void physicsStep() override;
  bool pointerPressed(const engine::PointerEvent&) override { return true; }
  bool pointerClicked(const engine::PointerEvent&) override;
  bool accepts(engine::Vec2 screen) const override;  // only accepts the player who is talking

 private:
  engine::Routine DrawText(std::string newText);
  engine::Routine ShowAnswers(engine::Ref<DialogueNode> currentNode);
  engine::Routine ShowAnswer(int index, float timeDelay);
  void addButtons(const DialogueNode& line);
  DialogueButton& addButton();
  void removeButtons();
  void placeInHalf();
  void ignoreDoublePress();
  double endedAt_ = -engine::infinity;  // in game time
  double deafUntil_ = 0;                // in real time; earlier presses are ignored

  float offScreen() const;  // where answers start to slide in
  void readAnswerKeys();
  void highlight(int index);
  void stopLine();
};
