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

// A speaker in the full-screen dialogue.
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

// A condition for a line or an answer.
struct DialogueCondition {
  NESTED_ENUM(CondtionTypes, _NONE = 0, CharacterClassIndex = 1, SkillPoints = 2, GoldCount = 3,
              GemsCount = 4, RaidsCount = 5, HasPerk = 20, HasSerializedVariable = 21)

  CondtionTypes condType = CondtionTypes::_NONE;
  int condValue = 0;
  SerializedVariable::LogicalTypes logicalType = SerializedVariable::LogicalTypes::Equals;
  PassiveSkillTypes perkType{};
  engine::Ref<SerializedVariable> serializedVariable;
  bool serVariableShouldBeTrue = true;

  bool IsPerformed(engine::Ref<Character> character = {}) const;  // without a hero: no perks
  bool CheckValue(int currentValue) const;
};

// A conversation. It only knows which line can follow. The views store the current one.
class DialogueGraph : public engine::NodeGraph {
 public:
  engine::Ref<SO_DialogueSpeaker> speaker;
  std::vector<engine::Ref<DialogueNode>> startNodes;  // the first available one is used
  bool randomStartNode = false;                       // chooses a random start node instead
  bool showAlert = false;                             // shows a bubble over the person's head

  // If no start node is available, returns the first line without inputs, or empty.
  engine::Ref<DialogueNode> GetStartNode() const;
  // Lines and answers without a term get "Dialogues/GRAPH/NODE".
  void loaded() override;
};

using DialoguePort = std::vector<engine::Ref<engine::Node>>;
using DialogueAnswers = std::vector<engine::Ref<DialogueAnswerNode>>;

// A line of dialogue. Without a hero, conditions refer to the one who is talking to somebody.
class DialogueNode : public engine::Node {
 public:
  NESTED_ENUM(DialogueGroups, Tutorial = 0, Camp = 1, Meetings = 2)

  std::string localizedTextPreview;  // used if the translation is missing
  DialoguePort inputNodes;           // filled in by the graph
  DialoguePort outputNodes;
  DialogueGroups _group = DialogueGroups::Tutorial;  // not read
  engine::LocalText _dialogueValue;
  bool richText = false;  // replaces "{[CHARACTER_NAME]}" with the hero's class
  std::vector<ReplaceText> replaceTexts;
  std::string customColorCode;
  DialogueAnswers answersList;  // shown before the answers from `outputNodes`
  engine::Ref<SerializedVariable> condition;
  std::vector<DialogueCondition> dialogueConditions;
  bool removeAfterDialogue = false;
  bool removeIfConditionNotPerformed = false;
  engine::Ref<SO_DialogueSpeaker> customSpeaker;
  int customSpeakerIndex = 0;  // index of the speaker's portrait
  engine::Ref<engine::Picture> customSpriteOverlay;
  std::vector<SpeakerWithCondition> speakersWithCondition;

  bool IsPerformed(engine::Ref<Character> character) const;
  std::string GetDialogue() const;
  std::string spokenTo(const std::string& heroName) const;  // with all placeholders replaced
  DialogueAnswers GetAnswerNodes() const;  // only checks conditions of those from `outputNodes`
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
  engine::LocalText _answerSpecialTag;  // shown after the answer, in brackets
  DialoguePort outputNodes;
  engine::Ref<DialogueNode> nextNode;         // takes precedence over `outputNodes`
  engine::Ref<DialogueNode> replaceMainNode;  // from now on, the person starts with this line

  // DialogueSystem calls this operation of the person, or of the object with this name.
  bool targetDialogueNPC = false;
  std::string targetObjectName;
  std::string targetObjectEvent;

  std::vector<DialogueCondition> dialogueConditions;
  engine::Ref<SerializedVariable> condition;
  std::string conditionVariable = "-";  // "-": the variable's own value
  bool repeatable = false;              // not read
  engine::Ref<SerializedVariable> setVariable;
  std::string resultVariable = "-";  // "-": activates the variable

  bool IsPerformed(engine::Ref<Character> character) const;
  std::string GetAnswer() const;
  engine::Ref<DialogueNode> GetNextNode() const;  // ignores conditions
  bool TryGetEvent(engine::Ref<DialogueEvent>& event) const;
  bool TryGetDialogueContainer(engine::Ref<DialogueContainer>& container) const;
  engine::Ref<engine::SceneObject> targetObject() const;  // may be empty
  void applyVariable() const;
};

// Plays another graph and then continues here. Only supported in the full-screen dialogue.
class DialogueContainer : public engine::Node {
 public:
  DialoguePort outputNode;
  engine::Ref<DialogueGraph> _dialogueGraph;

  engine::Ref<DialogueGraph> GetDialogueGraph() const { return _dialogueGraph; }
  engine::Ref<DialogueNode> GetNextNode() const;
  DialogueAnswers GetAnswerNodes() const;  // ignores conditions
};

// An event between two lines of the full-screen dialogue.
class DialogueEvent : public engine::Node {
 public:
  DialoguePort outputNode;
  engine::Event<> OnActivate;
  std::string InvokeMethod;  // an operation of `source`
  float delay = 0;           // seconds
  bool shakeCamera = false;
  float shakePower = 2;
  float shakeDuration = 0.5f;
  engine::Ref<engine::Sound> audioClip;

  void Activate(engine::Ref<engine::SceneObject> source) const;
  engine::Ref<DialogueNode> TryGetNextNode() const;
};
