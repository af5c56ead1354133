#pragma once

#include <string>
#include <vector>

#include "engine/assets/node_graph.h"
#include "engine/core/component.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/variable.h"
#include "game/heroes/forward.h"
#include "game/heroes/kinds.h"

class DialogueAnswerNode;
class DialogueContainer;
class DialogueEvent;
class DialogueNode;

// Who speaks in the full-screen view.
class SO_DialogueSpeaker : public engine::Asset {
 public:
  engine::LocalText speakerName;
  std::vector<engine::Ref<engine::Picture>> speakerPreview;  // at least one
  engine::Vec2 previewSize{1, 1};
  int previewPositionOffset = 0;  // upwards
};

struct SpeakerWithCondition {
  engine::Ref<SerializedVariable> condition;
  engine::Ref<SO_DialogueSpeaker> speaker;
};

// What must hold for a line or an answer.
struct DialogueCondition {
  NESTED_ENUM(CondtionTypes, _NONE = 0, CharacterClassIndex = 1, SkillPoints = 2, GoldCount = 3,
              GemsCount = 4, RaidsCount = 5, HasPerk = 20, HasSerializedVariable = 21)

  CondtionTypes condType = CondtionTypes::_NONE;
  int condValue = 0;
  SerializedVariable::LogicalTypes logicalType = SerializedVariable::LogicalTypes::Equals;
  PassiveSkillTypes perkType{};
  engine::Ref<SerializedVariable> serializedVariable;
  bool serVariableShouldBeTrue = true;

  bool IsPerformed(engine::Ref<Character> character = {}) const;  // nobody has no perks
  bool CheckValue(int currentValue) const;
};

// A conversation. It only answers what can follow; the views know where they are in it.
class DialogueGraph : public engine::NodeGraph {
 public:
  engine::Ref<SO_DialogueSpeaker> speaker;
  std::vector<engine::Ref<DialogueNode>> startNodes;  // the first open one begins
  bool randomStartNode = false;                       // or any open one
  bool showAlert = false;                             // over the head of whoever offers it

  // When none is open: the first line that nothing leads to, untested; or none.
  engine::Ref<DialogueNode> GetStartNode() const;
  // Lines and answers without a term get "Dialogues/GRAPH/NODE".
  void loaded() override;
};

using DialoguePort = std::vector<engine::Ref<engine::Node>>;
using DialogueAnswers = std::vector<engine::Ref<DialogueAnswerNode>>;

// A line of speech. Where no hero is given, conditions ask the one at the speech box.
class DialogueNode : public engine::Node {
 public:
  NESTED_ENUM(DialogueGroups, Tutorial = 0, Camp = 1, Meetings = 2)

  std::string localizedTextPreview;  // stands in for a missing translation
  DialoguePort inputNodes;           // filled by its graph
  DialoguePort outputNodes;
  DialogueGroups _group = DialogueGroups::Tutorial;  // not read
  engine::LocalText _dialogueValue;
  bool richText = false;  // "{[CHARACTER_NAME]}" becomes the hero's class
  std::vector<ReplaceText> replaceTexts;
  std::string customColorCode;
  DialogueAnswers answersList;  // come before those of the port
  engine::Ref<SerializedVariable> condition;
  std::vector<DialogueCondition> dialogueConditions;
  bool removeAfterDialogue = false;
  bool removeIfConditionNotPerformed = false;
  engine::Ref<SO_DialogueSpeaker> customSpeaker;
  int customSpeakerIndex = 0;  // of the portrait
  engine::Ref<engine::Picture> customSpriteOverlay;
  std::vector<SpeakerWithCondition> speakersWithCondition;

  bool IsPerformed(engine::Ref<Character> character) const;
  std::string GetDialogue() const;
  std::string spokenTo(const std::string& heroName) const;  // with its placeholders filled
  DialogueAnswers GetAnswerNodes() const;                   // those of the port only when open
  engine::Ref<DialogueNode> TryGetNextNode() const;
  bool TryGetEvent(engine::Ref<DialogueEvent>& event) const;
  bool TryGetDialogueContainer(engine::Ref<DialogueContainer>& container) const;
  bool TryGetSpeaker(engine::Ref<SO_DialogueSpeaker>& speaker) const;
};

class DialogueAnswerNode : public engine::Node {
 public:
  std::string localizedTextPreview;
  DialogueNode::DialogueGroups _group = DialogueNode::DialogueGroups::Tutorial;  // not read
  engine::LocalText _answerValue;
  engine::LocalText _answerSpecialTag;  // behind it, in brackets
  DialoguePort outputNodes;
  engine::Ref<DialogueNode> nextNode;         // wins over the port
  engine::Ref<DialogueNode> replaceMainNode;  // the person begins with it from now on

  // The speech box calls this operation of the person, or of the object of that name.
  bool targetDialogueNPC = false;
  std::string targetObjectName;
  std::string targetObjectEvent;

  std::vector<DialogueCondition> dialogueConditions;
  engine::Ref<SerializedVariable> condition;
  std::string conditionVariable = "-";  // "-": the variable's own value
  bool repeatable = false;              // not read
  engine::Ref<SerializedVariable> setVariable;
  std::string resultVariable = "-";  // "-": it is activated

  bool IsPerformed(engine::Ref<Character> character) const;
  std::string GetAnswer() const;
  engine::Ref<DialogueNode> GetNextNode() const;  // open or not
  bool TryGetEvent(engine::Ref<DialogueEvent>& event) const;
  bool TryGetDialogueContainer(engine::Ref<DialogueContainer>& container) const;
  engine::Ref<engine::SceneObject> targetObject() const;  // or none
  void applyVariable() const;
};

// Runs another graph, and goes on behind it. Only the full-screen view follows it.
class DialogueContainer : public engine::Node {
 public:
  DialoguePort outputNode;
  engine::Ref<DialogueGraph> _dialogueGraph;

  engine::Ref<DialogueGraph> GetDialogueGraph() const { return _dialogueGraph; }
  engine::Ref<DialogueNode> GetNextNode() const;
  DialogueAnswers GetAnswerNodes() const;  // open or not
};

// Something that happens between two lines of the full-screen view.
class DialogueEvent : public engine::Node {
 public:
  DialoguePort outputNode;
  engine::Event<> OnActivate;
  std::string InvokeMethod;  // an operation of the source
  float delay = 0;           // seconds
  bool shakeCamera = false;
  float shakePower = 2;
  float shakeDuration = 0.5f;
  engine::Ref<engine::Sound> audioClip;

  void Activate(engine::Ref<engine::SceneObject> source) const;
  engine::Ref<DialogueNode> TryGetNextNode() const;
};
