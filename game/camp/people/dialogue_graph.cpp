/*
 * Works out what may follow in a conversation: a line, an answer, an event or a nested graph. Once
 * a graph is loaded, its lines know which nodes lead to them, and GetStartNode chooses the opening
 * line. From there, each node searches its output port by type, and the searches for a next line
 * on a port mostly keep to lines whose conditions hold for the hero in the current dialogue.
 * Conditions read the saves at the moment of the call, so the same question can get another answer
 * later.
 */
#include "game/camp/people/dialogue_graph.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"

// DialogueNode's inputNodes isn't listed, because DialogueGraph::loaded builds it from the
// outputs.
ASSET(SO_DialogueSpeaker, speakerName, speakerPreview, previewSize, previewPositionOffset)
RECORD(SpeakerWithCondition, condition, speaker)
RECORD(DialogueCondition, condType, condValue, logicalType, perkType, serializedVariable,
       serVariableShouldBeTrue)
ASSET(DialogueGraph, speaker, startNodes, randomStartNode, showAlert)
ASSET(DialogueNode, localizedTextPreview, outputNodes, _group, _dialogueValue, richText,
      replaceTexts, customColorCode, answersList, condition, dialogueConditions,
      removeAfterDialogue, removeIfConditionNotPerformed, customSpeaker, customSpeakerIndex,
      customSpriteOverlay, speakersWithCondition)
ASSET(DialogueAnswerNode, localizedTextPreview, _group, _answerValue, _answerSpecialTag,
      outputNodes, nextNode, replaceMainNode, targetDialogueNPC, targetObjectName,
      targetObjectEvent, dialogueConditions, condition, conditionVariable, repeatable, setVariable,
      resultVariable)
ASSET(DialogueContainer, outputNode, _dialogueGraph)
ASSET(DialogueEvent, outputNode, OnActivate, InvokeMethod, delay, shakeCamera, shakePower,
      shakeDuration, audioClip)

using engine::as;
using engine::Ref;

namespace {

// Empty without a DialogueSystem or a current character. Conditions then use the leader's class,
// and perk conditions fail.
Ref<Character> listener() {
  const auto box = DialogueSystem::Instance;
  return box ? box->GetCurrentCharacter() : Ref<Character>();
}

// An empty list holds, so a node without conditions is open.
bool allHold(const std::vector<DialogueCondition>& conditions, const Ref<Character>& hero) {
  return std::ranges::all_of(conditions, [&](const auto& one) { return one.IsPerformed(hero); });
}

// Keeps the order of the port, which decides which line comes first, and drops repeated links to
// the same node.
template <class Kind>
std::vector<Ref<Kind>> connected(const DialoguePort& port) {
  std::vector<Ref<Kind>> found;
  for (const Ref<engine::Node>& node : port)
    if (const auto one = as<Kind>(node); one && !contains(found, one)) found.push_back(one);
  return found;
}

// If several nodes of this kind are connected, the last one wins. `last` is overwritten even on
// failure, so an old value can't remain in it.
template <class Kind>
bool tryGetLast(const DialoguePort& port, Ref<Kind>& last) {
  const auto all = connected<Kind>(port);
  last = all.empty() ? Ref<Kind>() : all.back();
  return bool(last);
}

Ref<DialogueNode> firstOpenLine(const DialoguePort& port) {
  for (const auto& line : connected<DialogueNode>(port))
    if (line->IsPerformed(listener())) return line;
  return {};
}

// Whatever isn't one of the first three kinds must be an event. A new kind of node with outputs
// needs its own branch above the last line.
const DialoguePort& outputOf(const Ref<engine::Node>& node) {
  if (const auto line = as<DialogueNode>(node)) return line->outputNodes;
  if (const auto answer = as<DialogueAnswerNode>(node)) return answer->outputNodes;
  if (const auto container = as<DialogueContainer>(node)) return container->outputNode;
  return as<DialogueEvent>(node)->outputNode;
}

// A term of "-" counts as missing. Node "Hello" in graph "Smith" gets "Dialogues/Smith/Hello", so
// renaming either one also changes the term that is looked up.
void nameTerm(engine::LocalText& text, const engine::Node& node) {
  if (text.term.empty() || text.term == "-")
    text.term = "Dialogues/" + node.graph->name + "/" + node.name;
}

}  // namespace

// --- Conditions ---

bool DialogueCondition::IsPerformed(Ref<Character> character) const {
  const auto stored = [this](const std::string& key) {
    return CheckValue(FileBasedPrefs::GetInt(key));
  };
  // The second player's hero has another class than the selected one.
  const int hero = character ? int(character->charClass) : classOfLeader();
  switch (condType) {
    using enum CondtionTypes;
    case CharacterClassIndex:
      return CheckValue(hero);
    case SkillPoints:
      // Points are saved per class, with the class number at the end of the key.
      return stored(keys::curPoints + std::to_string(hero));
    case GoldCount:
      return stored(keys::money);
    case GemsCount:
      return stored(keys::gems);
    case RaidsCount:
      return stored(keys::maxRaids);
    case HasPerk:
      return character && character->PassiveSkills().HasPerk(perkType);
    case HasSerializedVariable:
      // With serVariableShouldBeTrue off, the condition holds while the variable's own check
      // fails. The variable must be set for this type.
      return serializedVariable->IsPerformed() == serVariableShouldBeTrue;
    // This includes _NONE, so a condition left at its default type closes its line or answer.
    default:
      return false;
  }
}

bool DialogueCondition::CheckValue(int currentValue) const {
  return SerializedVariable::holds(logicalType, currentValue, condValue);
}

// --- The graph ---

void DialogueGraph::loaded() {
  for (const auto& owned : nodes) {
    const Ref<engine::Node> node = owned.get();
    // Records the reverse links that GetStartNode needs for its fallback. Only output ports count
    // here, not an answer's nextNode. The entries are added to what is there, so a second call
    // would double them.
    for (const auto& next : connected<DialogueNode>(outputOf(node)))
      next->inputNodes.push_back(node);
    if (const auto line = as<DialogueNode>(node)) nameTerm(line->_dialogueValue, *line);
    if (const auto answer = as<DialogueAnswerNode>(node)) nameTerm(answer->_answerValue, *answer);
  }
}

Ref<DialogueNode> DialogueGraph::GetStartNode() const {
  std::vector<Ref<DialogueNode>> open;
  // The check runs without a hero, so a start line that asks for a perk isn't available.
  for (const auto& line : startNodes)
    if (line->IsPerformed({})) open.push_back(line);
  if (randomStartNode && open.size() > 1) return engine::random().pick(open);
  if (!open.empty()) return open.front();
  // The fallback doesn't check conditions, so it can return a line that is closed at the moment.
  for (const auto& node : nodes)
    if (auto* line = dynamic_cast<DialogueNode*>(node.get()); line && line->inputNodes.empty())
      return line;
  return {};
}

// --- Lines ---

bool DialogueNode::IsPerformed(Ref<Character> character) const {
  // A missing condition counts as fulfilled; otherwise, the variable and the whole list must
  // agree.
  return (!condition || condition->IsPerformed()) && allHold(dialogueConditions, character);
}

std::string DialogueNode::GetDialogue() const {
  const std::string text = _dialogueValue.text();
  return engine::texts::isBlank(text) ? localizedTextPreview : text;
}

std::string DialogueNode::spokenTo(const std::string& heroName) const {
  std::string text = GetDialogue();
  if (richText) text = replaceAll(text, "{[CHARACTER_NAME]}", heroName);
  // Each replacement works on the result of the one before, so it can also change the hero's name
  // inserted above.
  for (const ReplaceText& replacement : replaceTexts) text = replacement.Replace(text);
  return text;
}

DialogueAnswers DialogueNode::GetAnswerNodes() const {
  DialogueAnswers answers = answersList;
  // An answer that is both listed and connected appears once, and stays even if its conditions
  // fail, because the listed ones are taken as they are.
  for (const auto& answer : connected<DialogueAnswerNode>(outputNodes))
    if (!contains(answers, answer) && answer->IsPerformed(listener())) answers.push_back(answer);
  return answers;
}

Ref<DialogueNode> DialogueNode::TryGetNextNode() const { return firstOpenLine(outputNodes); }

bool DialogueNode::TryGetEvent(Ref<DialogueEvent>& event) const {
  return tryGetLast(outputNodes, event);
}

bool DialogueNode::TryGetDialogueContainer(Ref<DialogueContainer>& container) const {
  return tryGetLast(outputNodes, container);
}

bool DialogueNode::TryGetSpeaker(Ref<SO_DialogueSpeaker>& speaker) const {
  // The first entry whose condition holds beats customSpeaker. An entry without a condition is
  // skipped, and false means that the line names no speaker of its own.
  const auto special = std::ranges::find_if(speakersWithCondition, [](const auto& entry) {
    return entry.condition && entry.condition->IsPerformed();
  });
  speaker = special != speakersWithCondition.end() ? special->speaker : customSpeaker;
  return bool(speaker);
}

// --- Answers ---

bool DialogueAnswerNode::IsPerformed(Ref<Character> character) const {
  return allHold(dialogueConditions, character) &&
         (!condition || condition->IsPerformedCustom(conditionVariable));
}

std::string DialogueAnswerNode::GetAnswer() const {
  std::string text = _answerValue.text();
  // "Pay" with the tag "gold" becomes "Pay [GOLD]". The preview is used only if both the answer
  // and the tag are empty.
  if (const std::string tag = _answerSpecialTag.text(); !tag.empty())
    text += " [" + engine::texts::upper(tag) + "]";
  return text.empty() ? localizedTextPreview : text;
}

Ref<DialogueNode> DialogueAnswerNode::GetNextNode() const {
  const auto lines = connected<DialogueNode>(outputNodes);
  // Without nextNode, the first connected line is taken; with neither, the result is empty.
  return nextNode || lines.empty() ? nextNode : lines.front();
}

bool DialogueAnswerNode::TryGetEvent(Ref<DialogueEvent>& event) const {
  return tryGetLast(outputNodes, event);
}

bool DialogueAnswerNode::TryGetDialogueContainer(Ref<DialogueContainer>& container) const {
  return tryGetLast(outputNodes, container);
}

Ref<engine::SceneObject> DialogueAnswerNode::targetObject() const {
  // The name is searched only if the answer isn't aimed at the person. If it is, but no dialogue
  // has a target, the result is empty.
  if (!targetDialogueNPC) return engine::findByName(targetObjectName);
  const auto box = DialogueSystem::Instance;
  return box && box->target ? &box->target->object() : nullptr;
}

void DialogueAnswerNode::applyVariable() const {
  if (!setVariable) return;
  resultVariable == "-" ? setVariable->Activate() : setVariable->SetValue(resultVariable);
}

// --- Containers and events ---

Ref<DialogueNode> DialogueContainer::GetNextNode() const { return firstOpenLine(outputNode); }

DialogueAnswers DialogueContainer::GetAnswerNodes() const {
  return connected<DialogueAnswerNode>(outputNode);
}

void DialogueEvent::Activate(Ref<engine::SceneObject> source) const {
  // Listeners run before the named operation. The delay, the camera shake and the sound aren't
  // handled here, and `source` must be set if InvokeMethod isn't blank.
  OnActivate();
  if (!engine::texts::isBlank(InvokeMethod)) source->send(InvokeMethod);
}

// Conditions are checked at the time of the call, so asking after Activate takes into account what
// the event has changed.
Ref<DialogueNode> DialogueEvent::TryGetNextNode() const { return firstOpenLine(outputNode); }
