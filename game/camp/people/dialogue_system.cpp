/*
 * Runs a conversation between a hero and a person in the speech box. StartDialogue finds the
 * person and the first line, and NextDialogueNode switches to a line, which UpdateDialogueData
 * fills in after a short delay. That starts two routines: DrawText types the text and then sets
 * the animator's showAnswers flag, for which ShowAnswers waits before it makes the buttons. A
 * pressed answer leads back to NextDialogueNode, until a line without answers or a successor
 * closes the box. Because these steps are spread over time, stopLine has to end the pending ones
 * before another line or the closing.
 */
#include "game/camp/people/dialogue_system.h"

#include "engine/animation/animator.h"
#include "engine/core/squared_distance.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/npc.h"
#include "game/camp/people/text_reveal.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(DialogueButton, answerText, AnswerNode, clickSound, OnPressAnswer)
COMPONENT(DialogueSystem, NPC_Name, NPC_Text, NPC_Icon, AnswersContainer, AnswerButtonTemplate,
          clickSound, ResetAllConditions, ConditionsToReset, sfx_showDialog, sfx_hideDialog,
          sfx_drawText, sfx_showAnswers, answerButtonHeight)

using engine::Ref;
using engine::squaredDistance;
using Cursor = CustomCursorManager::CursorTypes;

Ref<DialogueSystem> DialogueSystem::Instance;

namespace {

// Names the delayed call of UpdateDialogueData, so that stopLine can cancel it under the same key.
constexpr const char* fillKey = "UpdateDialogueData";

// Compares squared distances to the people whose colliders touch a circle of radius 2. On a tie,
// the person found first stays; without any person, the result is empty.
Ref<NPC> nearestPerson(const engine::SceneObject& hero) {
  Ref<NPC> nearest;
  float least = 99;
  for (const auto& found : engine::physics::inCircle(hero.position(), 2, engine::LayerMask::all()))
    if (const auto npc = found->get<NPC>()) {
      const float distance = squaredDistance(npc->object().position(), hero.position());
      if (distance >= least) continue;
      least = distance;
      nearest = npc;
    }
  return nearest;
}

// Without answers or a successor, nothing could lead on from a line, so the conversation ends
// instead of showing it. An empty line has no continuation, either.
bool hasContinuation(const Ref<DialogueNode>& line) {
  return line && (!line->GetAnswerNodes().empty() || line->TryGetNextNode());
}

void setCursor(Cursor kind) {
  if (CustomCursorManager::Instance) CustomCursorManager::Instance->UpdateType(kind);
}

// The second player only has a gamepad, which may be disconnected.
bool canAnswer(int player) {
  const engine::input::Player* talker = KeyBinding::GetPlayer(player);
  return !talker || talker->usesMouse || !talker->pads.empty();
}

void place(const DialogueButton& button, float x) {
  button.get<engine::RectTransform>()->anchored.x = x;
}

}  // namespace

int numberKeyOf(const InputDataTriggers& pressed) {
  // The index in this list is the answer number minus one: Btn_Key3 has index 2 and gives 3. If
  // several keys go down in one frame, the lowest number wins.
  const IDTrigger keys[] = {pressed.Btn_Key1, pressed.Btn_Key2, pressed.Btn_Key3, pressed.Btn_Key4,
                            pressed.Btn_Key5};
  const auto first = std::ranges::find_if(keys, &IDTrigger::triggered);
  return first == std::end(keys) ? 0 : int(first - keys) + 1;
}

// --- An answer ---

void DialogueButton::SetNode(Ref<DialogueAnswerNode> node, int index) {
  AnswerNode = node;
  // With index 2, the answer "Yes" reads "2. Yes"; with -1, just "Yes".
  answerText->text((index == -1 ? "" : std::to_string(index) + ". ") + node->GetAnswer());
}

void DialogueButton::OnPressAnswer() {
  const Ref<DialogueAnswerNode> answer = AnswerNode;  // the next line destroys this button
  if (!answer || !DialogueSystem::isOpen()) return;
  // Any window that opens now belongs to this player.
  if (KeyBinding::Instance)
    KeyBinding::Instance->lastActivePlayer(DialogueSystem::Instance->playerIndex);
  // Comes before the event and the next line, so that both already find the change made by this
  // answer.
  answer->applyVariable();
  if (!answer->targetObjectEvent.empty())
    if (const auto receiver = answer->targetObject()) receiver->send(answer->targetObjectEvent);
  show::click();
  DialogueSystem::Instance->NextDialogueNode(answer->GetNextNode(), {});
  // Has to follow NextDialogueNode, which may erase the finished line from the person's list and,
  // when it closes the box, refreshes that list. The replacement then goes to the front of the
  // result.
  if (answer->replaceMainNode) DialogueSystem::Instance->ReplaceMainNode(answer->replaceMainNode);
}

// --- Opening and closing ---

void DialogueSystem::created() {
  anim = get<engine::Animator>();
  if (ResetAllConditions)
    for (const std::string& key : ConditionsToReset) FileBasedPrefs::DeleteKey(key);
  CC = CameraController::Instance;
  Instance = this;
}

std::string DialogueSystem::charName() { return GameManager::charClass(classOfLeader()); }

Ref<Character> DialogueSystem::GetCurrentCharacter() const {
  return player ? player->get<Character>() : Ref<Character>();
}

// Makes frame() ignore keys until a second press of a double press can no longer come. Real time
// is used, so a slowed game does not prolong this.
void DialogueSystem::ignoreDoublePress() {
  deafUntil_ = engine::time::unscaledNow() + engine::DoublePress::slowest;
}

void DialogueSystem::StartDialogue(Ref<NPC> person, Ref<Character> character) {
  NPC_Text->text("");
  if (!character) return;
  player = &character->object();
  if (!person) person = nearestPerson(*player);
  if (!person) return;
  target = person;
  if (target->Dialogue.empty()) return;
  if (target->dialogueIndex < std::ssize(target->NodesList)) {
    // A copy, because NextDialogueNode may erase elements from this list.
    const auto line = target->NodesList.at(std::size_t(target->dialogueIndex));
    NextDialogueNode(line, target);
    // Such a line must not open the box. NextDialogueNode has tried to close instead, which does
    // nothing while show is still false.
    if (!hasContinuation(line)) return;
  } else {
    removeButtons();  // left from the last conversation
  }

  show = true;
  ignoreDoublePress();
  anim->set("showAnswers", false);
  anim->set("show", true);
  anim->trigger("changeState");
  if (!CC) CC = CameraController::Instance;
  const bool isShared = KeyBinding::localPlayerCount() > 1;
  // Has to be known before the delayed fill runs, because the answers slide in from this player's
  // side and the keys are read from this player's device.
  playerIndex = isShared ? character->get<PlayerController>()->playerID() : 0;
  if (isShared)
    placeInHalf();
  else if (CC)
    CC->dialogueOffset = true;
  show::menuSound(sfx_showDialog);
  setCursor(Cursor::MainArrow);
}

bool DialogueSystem::isFreeFor(const NPC& person) {
  constexpr double pause = 1.5;
  // The pause applies to the last person only; others can be addressed at once. If a conversation
  // ends at 10.0, the same person is free again from 11.5. The initial endedAt_ of minus infinity
  // keeps the first conversation from being blocked.
  return Instance && !isOpen() &&
         (Instance->target != &person || engine::time::now() >= Instance->endedAt_ + pause);
}

bool DialogueSystem::isOpenFor(int player) {
  return isOpen() && (KeyBinding::localPlayerCount() == 1 || Instance->playerIndex == player);
}

// Puts the text above the hero and the answers below, so that both players see who is talking.
void DialogueSystem::placeInHalf() {
  constexpr float besideSkills = 112, margin = 16, aboveHero = 86, belowHero = -34, lower = 170;
  // Anchors a part to the middle of the screen half's height. With pivot 0, it grows upwards from
  // y, with pivot 1 downwards, so text and answers grow away from the hero between them.
  const auto hang = [](engine::RectTransform& part, float pivot, float y) {
    part.anchorMin.y = part.anchorMax.y = 0.5f;
    part.pivot.y = pivot;
    part.anchored.y = y;
  };
  engine::RectTransform& speech =
      *AnswersContainer->object().parent()->get<engine::RectTransform>();
  const bool isLeft = playerIndex == 0;
  // First stretches over the full width, then moves one anchor to the middle: the right one for
  // player 0, who keeps the left half, and the left one for the other player.
  speech.stretch(isLeft ? besideSkills : margin, 0, isLeft ? margin : besideSkills, 0);
  (isLeft ? speech.anchorMax : speech.anchorMin).x = 0.5f;
  engine::RectTransform& words = *NPC_Text->object().parent()->get<engine::RectTransform>();
  words.size.y = lower;
  hang(words, 0, aboveHero);
  hang(*AnswersContainer, 1, belowHero);
}

float DialogueSystem::offScreen() const {
  // In a shared game, player 0 has the left half, so the answers come from the left. Otherwise,
  // they come from the right.
  return KeyBinding::localPlayerCount() > 1 && playerIndex == 0 ? -1000 : 1000;
}

void DialogueSystem::CloseDialog() {
  // The target is kept after closing, because isFreeFor compares it to find out who has just been
  // talking.
  show = false;
  endedAt_ = engine::time::now();
  stopLine();
  anim->set("showAnswers", false);
  anim->set("show", false);
  anim->trigger("changeState");
  if (CC) CC->dialogueOffset = false;
  // Outside a run, the selection and the arrow stay as they are, since menus may still need them.
  if (GameManager::isInGame()) engine::selection::clear();
  show::menuSound(sfx_hideDialog);
  if (GameManager::isInGame()) setCursor(Cursor::Aim);
}

void DialogueSystem::CloseDialog(Ref<NPC> npc) {
  if (!show || npc != target) return;
  // Runs while show is still true, so a close that it causes is a complete one. The second check
  // then prevents closing twice, with a second sound and a new endedAt_.
  npc->RefreshDialogueNodes();
  if (show) CloseDialog();  // RefreshDialogueNodes may have closed it by disabling UO_Dialogue
}

void DialogueSystem::physicsStep() {
  if (!show) return;
  // The limit is a squared distance: at 2.2 units, 4.84 keeps the box open; at 2.3 units, 5.29
  // closes it. A hero or person who no longer exists ends the conversation, too.
  const bool isFar =
      !player || !target || squaredDistance(player->position(), target->object().position()) > 5;
  if (isFar || !canAnswer(playerIndex)) CloseDialog();  // the other player would wait forever
}

// If the player leaves a line while it appears, its answers must not follow.
void DialogueSystem::stopLine() {
  // Both calls are needed: a line may already be appearing in routines or still be waiting for its
  // delayed fill.
  stopAllRoutines();
  cancel(fillKey);
}

// --- Lines ---

void DialogueSystem::NextDialogueNode(Ref<DialogueNode> node, Ref<NPC> person) {
  if (!person) person = target;
  // The line just left is erased before a possible close, so that the refresh on closing sees the
  // shortened list. Lines reached through answers may not be in the list, which changes nothing.
  if (person && currentNode && currentNode->removeAfterDialogue)
    if (const auto at = std::ranges::find(person->NodesList, currentNode);
        at != person->NodesList.end())
      person->NodesList.erase(at);
  if (!hasContinuation(node)) return person ? CloseDialog(person) : CloseDialog();
  // Set only for lines without answers; addButtons then offers a single button to continue.
  nextNodeForContinue = node->GetAnswerNodes().empty() ? node->TryGetNextNode() : nullptr;

  stopLine();
  // Must be reset before ShowAnswers starts again. The flag left by the previous line would let
  // the new answers out before their text.
  anim->set("showAnswers", false);
  anim->trigger("changeState");
  currentNode = node;
  // Also destroys the button whose click led here, so callers must not touch it afterwards.
  removeButtons();
  later(fillKey, 0.15, [this] { UpdateDialogueData(); });
  show::menuSound(sfx_showDialog);
}

// Needs a target. The other lines move back by one place, so a person with dialogueIndex 0 begins
// with this node next time, unless the list changes before.
void DialogueSystem::ReplaceMainNode(Ref<DialogueNode> node) {
  target->NodesList.insert(target->NodesList.begin(), node);
}

void DialogueSystem::UpdateDialogueData() {
  stopAllRoutines();
  if (!target) return;  // the person has died
  const std::string name = target->creatureLocalizedName.text();
  NPC_Name->text(name.empty() ? "???" : engine::texts::upper(name));
  NPC_Icon->picture = target->icon;
  // Without a picture, the icon becomes transparent instead of showing a plain rectangle.
  NPC_Icon->colour = target->icon ? engine::Colour{1, 1, 1, 1} : engine::Colour{0, 0, 0, 0};
  const auto hero = GetCurrentCharacter();
  // A press made for the previous line must not cut this one short.
  _forcedDrawText = false;
  // The line may depend on the hero's class. If the hero is gone, the leader's class is used.
  start(DrawText(
      currentNode->spokenTo(hero ? GameManager::charClass(int(hero->charClass)) : charName())));
  start(ShowAnswers(currentNode));
}

engine::Routine DialogueSystem::DrawText(std::string newText) {
  const auto voice = target->voice.empty() ? sfx_drawText : target->voice;
  NPC_Text->text("");
  constexpr double pace = 0.015;
  const double begun = engine::time::unscaledNow();
  for (int step = 0, steps = engine::texts::length16(newText); step < steps; ++step) {
    // Tested before late steps are skipped, so that the voice keeps its rhythm at low frame rates.
    // At full pace, it sounds about every 0.165 seconds.
    if (step % 11 == 0) show::soundEverywhere(voice);
    // Late steps are neither drawn nor waited for, so slow frames cost steps instead of prolonging
    // the text.
    if (TextAnimationHelper::IsLate(begun, step, pace)) continue;
    NPC_Text->text(TextAnimationHelper::CreateAnimatedText(newText, step, "white"));
    co_await engine::realSeconds(pace);
    if (std::exchange(_forcedDrawText, false)) break;
  }
  // Reached after the last step, after a skip and for an empty text, so the full line is shown in
  // each case. Only then does the flag below release ShowAnswers.
  NPC_Text->text(TextAnimationHelper::GetFinalText(newText, "white"));
  anim->set("showAnswers", true);
}

// The assignment doubles as the return value, true. A click after the text is complete has no
// effect, since UpdateDialogueData clears the flag before the next line.
bool DialogueSystem::pointerClicked(const engine::PointerEvent&) { return _forcedDrawText = true; }

bool DialogueSystem::accepts(engine::Vec2) const {
  const engine::input::Player* talker = KeyBinding::GetPlayer(playerIndex);
  return !talker || talker->usesMouse;
}

// --- Answers ---

void DialogueSystem::removeButtons() {
  // List and objects must go together: frame() takes a filled list as the sign that answers can be
  // chosen.
  engine::destroyChildren(AnswersContainer->object());
  currentButtons.clear();
}

DialogueButton& DialogueSystem::addButton() {
  const auto object = engine::spawn(AnswerButtonTemplate, &AnswersContainer->object());
  // Refers to the component, not to the list element, so it stays valid when the list grows.
  DialogueButton& button = *currentButtons.emplace_back(object->get<DialogueButton>());
  button.clickSound = clickSound;
  return button;
}

void DialogueSystem::addButtons(const DialogueNode& line) {
  const DialogueAnswers answers = line.GetAnswerNodes();
  if (answers.empty() && nextNodeForContinue) {
    DialogueButton& button = addButton();
    button.answerText->text(engine::texts::translate("Dialogues/Continue"));
    // The successor is passed by value, because NextDialogueNode overwrites nextNodeForContinue
    // while it works with the line.
    button.get<engine::Button>()->onClick.add(this, [this] {
      if (show) NextDialogueNode(nextNodeForContinue, {});
    });
  }
  for (const auto& answer : answers)
    if (answer->IsPerformed(GetCurrentCharacter())) addButton().SetNode(answer, -1);
  // Reset on all devices, because the "use" key clicks the selected answer, too.
  selectedGamepadIndex = 0;
  if (KeyBinding::Instance && KeyBinding::Instance->InputType(playerIndex) == InputTypes::GAMEPAD)
    highlight(0);
}

engine::Routine DialogueSystem::ShowAnswers(Ref<DialogueNode> line) {
  co_await engine::until([this] { return anim->getBool("showAnswers"); });
  const auto layout = AnswersContainer->get<engine::LayoutGroup>();
  layout->setEnabled(true);
  addButtons(*line);
  ignoreDoublePress();  // the last press was meant for the text
  const int count = int(currentButtons.size());
  // Each button takes its height plus 5: with a height of 120, three answers need 375.
  AnswersContainer->size.y = float(count * (answerButtonHeight + 5));
  engine::layout::rebuild(AnswersContainer);
  // The layout is needed just once for the resting places. Left enabled, it could move the buttons
  // back while they slide.
  layout->setEnabled(false);
  // Measured once, before the buttons are moved aside; 0 means not yet measured.
  if (defPos == 0 && count > 0)
    defPos = currentButtons[0]->get<engine::RectTransform>()->anchored.x;
  for (const auto& button : currentButtons) place(*button, defPos + offScreen());

  start(ShowAnswer(0, 0));
  co_await engine::realSeconds(0.3);
  // The first answer starts at once, the second after 0.3 + 0.2 = 0.5 seconds, the third after
  // 0.7.
  for (int i = 1; i < count; ++i) start(ShowAnswer(i, 0.2f * float(i)));
}

engine::Routine DialogueSystem::ShowAnswer(int index, float timeDelay) {
  // Also covers a line without buttons, for which ShowAnswers still starts index 0.
  if (index >= std::ssize(currentButtons)) co_return;
  // The button may be destroyed during the waits, so this reference is checked again after them.
  const Ref<DialogueButton> button = currentButtons[std::size_t(index)];
  co_await engine::realSeconds(timeDelay);
  if (button) button->object().setActive(true);
  // The slide takes a third of a second in real time. Halfway, with an offset of 1000, the button
  // is still 500 from its place. The exact end is set after the loop.
  for (float way = 0; button && way < 1; way += 3 * engine::time::unscaledDelta()) {
    place(*button, defPos + offScreen() * (1 - way));
    co_await engine::nextFrame();
  }
  if (!button) co_return;
  place(*button, defPos);
  show::soundEverywhere(sfx_showAnswers);
}

void DialogueSystem::highlight(int index) {
  for (int i = 0; const auto& button : currentButtons)
    button->get<engine::Image>()->colour =
        i++ == index ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
}

// --- Keys ---

void DialogueSystem::frame() {
  if (!show || engine::time::unscaledNow() < deafUntil_ || !KeyBinding::Instance) return;
  // A window on top gets all keys.
  if (WindowLayer::innermost() || WindowLayer::isPressSpent()) return;
  // Buttons exist only once the text is complete, so until then the key below completes the text
  // instead.
  if (!currentButtons.empty()) return readAnswerKeys();
  if (KeyBinding::Instance->InputData(playerIndex).WasPressed.Btn_GoOn.triggered() &&
      !anim->getBool("showAnswers"))
    _forcedDrawText = true;
}

// Needs at least one button; otherwise, the range for clamp would be reversed. A press can replace
// the buttons, so each one returns at once.
void DialogueSystem::readAnswerKeys() {
  const auto press = [this](int index) {
    currentButtons[std::size_t(index)]->get<engine::Button>()->onClick();
  };
  const int last = int(currentButtons.size()) - 1;
  const InputData& in = KeyBinding::Instance->InputData(playerIndex);
  // Numbers beyond the last answer are ignored: with three answers, last is 2 and key 4 falls
  // through.
  if (const int number = numberKeyOf(in.WasPressed); number > 0 && number - 1 <= last)
    return press(number - 1);

  if (in.WasPressed.Btn_GoOn.triggered())
    return press(selectedGamepadIndex = std::clamp(selectedGamepadIndex, 0, last));
  const bool up = in.WasPressed.Btn_Up.triggered();
  if (!in.RT_pressed && (up || in.WasPressed.Btn_Down.triggered())) {
    selectedGamepadIndex += up ? -1 : 1;
    updAnswersList = true;
  }
  // The selection stops at the ends instead of wrapping: with three answers, down from index 2
  // gives 3 and is clamped to 2.
  if (std::exchange(updAnswersList, false))
    highlight(selectedGamepadIndex = std::clamp(selectedGamepadIndex, 0, last));
}
