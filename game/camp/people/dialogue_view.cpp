/*
 * Plays a dialogue graph in a view of its own. ShowDialogue starts open, which fades the widgets
 * in, waits for DialogueProgress to walk from line to line, and then hides the view. For each
 * line, DialogueProgress presents the speaker, types the text, waits for a click or an answer and
 * picks the next node, possibly through an event or a nested graph. Input reaches these routines
 * through flags: frame, OnPressKey and the buttons set _clickInThisFrame or clicked_, and the
 * routines poll them. _activeDialogueContainer remembers where to go on after a nested graph.
 */
#include "game/camp/people/dialogue_view.h"

#include <charconv>

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/text_reveal.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(VisualNovel_DialogueSystem, img_BG, img_textBG, img_npcPreview, img_npcOverlay,
          rect_header, rect_answersRoot, scrollRect_answers, template_answerButton, tmp_npcName,
          tmp_dialogue, tmp_pressToContinue, sfx_onShow, sfx_onHide, sfx_onClick, sfx_onShowAnswer,
          sfx_onSelectAnswer, sfx_onTextShows, locationManager, btn_closeDialogue, OnPressKey,
          HideDialogue)

using engine::Colour;
using engine::RectTransform;
using engine::Ref;
using engine::Vec2;
using View = VisualNovel_DialogueSystem;
namespace tween = engine::tween;

namespace {

// A complete tag reads <shake=0.5/2>: seconds, a slash and the strength.
constexpr std::string_view shakeTag = "<shake=";
constexpr Colour clear{0, 0, 0, 0}, white{1, 1, 1, 1};
// The resting x of the answers and how far to the right they start and leave.
constexpr float answerX = -10, answerWay = 700;

Ref<RectTransform> rectOf(const Ref<engine::Component>& widget) {
  return widget->get<RectTransform>();
}

void fadeIn(const Ref<engine::Image>& image, Colour to) {
  image->colour = clear;
  tween::colour(image, to, 0.3f);
}

// Starts below the target by the offset and moves up to it. The tween is returned so that callers
// can react to its end.
engine::Tween rise(const Ref<RectTransform>& rect, Vec2 to, float offset, float seconds) {
  rect->anchored = to - Vec2{0, offset};
  return tween::anchored(rect, to, seconds);
}

// The y is an absolute target, not an offset. The current x is kept, because the widget may be on
// its mirrored side.
engine::Tween sink(const Ref<RectTransform>& rect, float y, float seconds) {
  return tween::anchored(rect, {rect->anchored.x, y}, seconds);
}

// Ends the last punch first: otherwise, the widget could keep a wrong size.
void punch(const Ref<engine::Component>& widget, float strength, float seconds) {
  const Ref<engine::SceneObject> object = &widget->object();
  tween::kill(object);
  object->localScale(1);
  tween::punchScale(object, {strength, strength}, seconds);
}

// Returns the position of the portrait, which depends on the graph's speaker.
Vec2 portraitPlace(const View& view) {
  const int offset = view._mainSpeaker ? view._mainSpeaker->previewPositionOffset : 0;
  return view._defPos_imgPreview + Vec2{0, float(offset)};
}

// Side 1 gives the normal arrangement, -1 mirrors it: an x of 300 becomes -300, while y stays.
// Positions are computed from the stored defaults, so repeated calls do not add up.
void arrange(View& view, float side) {
  const auto put = [&](const Ref<engine::Component>& widget, Vec2 at) {
    rectOf(widget)->anchored = {at.x * side, at.y};
  };
  put(view.img_npcPreview, portraitPlace(view));
  put(view.img_textBG, view._defPos_textBG);
  put(view.rect_header, view._defPos_imgHeader);
}

// The index must lie within speakerPreview; presentSpeaker replaces others by 0.
void portray(View& view, const SO_DialogueSpeaker& speaker, std::size_t index) {
  rectOf(view.img_npcPreview)->size = speaker.previewSize;
  view.img_npcPreview->picture = speaker.speakerPreview.at(index);
  view.tmp_npcName->text(speaker.speakerName.text());
}

// Number keys and dismissAnswers use the position in this list as the index of the answer, so it
// has to follow the order in which addAnswerButtons spawns the buttons.
std::vector<Ref<engine::Button>> buttonsOf(const View& view) {
  return view.rect_answersRoot->object().getAllInChildren<engine::Button>();
}

// Returns everything that can be animated.
std::vector<Ref<engine::Object>> partsOf(View& view) {
  std::vector<Ref<engine::Component>> widgets{
      Ref(&view),          view.img_BG,     view.rect_header,         view.img_npcPreview,
      view.img_npcOverlay, view.img_textBG, view.tmp_pressToContinue, view.tmp_dialogue};
  if (view.rect_answersRoot)
    for (const auto& button : buttonsOf(view)) widgets.push_back(button);
  // Tweens belong to different objects: colours to the widget, movements to its rectangle, punches
  // and shakes to its scene object. All three are needed to reach every tween of a widget.
  std::vector<Ref<engine::Object>> parts;
  for (const auto& widget : widgets)
    if (widget) parts.insert(parts.end(), {widget, rectOf(widget), Ref(&widget->object())});
  return parts;
}

// Decides on both the slot and the size of a button, so the two always match.
bool isLong(const Ref<DialogueAnswerNode>& answer) {
  return engine::texts::length16(answer->GetAnswer()) > 80;
}

bool usesKeyboard() {
  return SettingsManager::Instance && SettingsManager::input_type() == InputTypes::PC;
}

// The whole text must be a number: "0.5" is accepted, while "0.5s" and an empty text give no
// value.
std::optional<float> decimal(std::string_view text) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  return error == std::errc() && end == text.end() ? std::optional(value) : std::nullopt;
}

void applyTag(View& view, std::string_view tag) {
  // Cuts off the opening and the final bracket: <shake=0.5/2> becomes 0.5/2, which shakes for 0.5
  // seconds with strength 2. Tags without a slash or with a malformed number are ignored.
  tag = tag.substr(shakeTag.size(), tag.size() - shakeTag.size() - 1);
  const std::size_t slash = tag.find('/');
  if (slash == tag.npos) return;
  const auto seconds = decimal(tag.substr(0, slash)), strength = decimal(tag.substr(slash + 1));
  if (seconds && strength) view.ShakeCamera(*seconds, *strength);
}

}  // namespace

// --- Showing and hiding ---

void View::created() {
  layer_ = get<WindowLayer>();
  showWidgets(false);
  display::show(btn_closeDialogue, false);
  // The positions must be taken before the first animation moves the widgets, since later
  // arrangements start from them.
  _defPos_imgPreview = rectOf(img_npcPreview)->anchored;
  _defPos_imgHeader = rect_header->anchored;
  _defPos_textBG = rectOf(img_textBG)->anchored;
}

void View::showWidgets(bool shown) {
  for (const Ref<Component>& widget : std::initializer_list<Ref<Component>>{
           img_BG, rect_header, img_npcPreview, img_textBG, tmp_npcName, tmp_dialogue})
    display::show(widget, shown);
  display::show(rect_answersRoot->object().parent(), shown);
}

void View::ShowDialogue(Ref<DialogueGraph> dialogue) {
  KillTweens();
  stopAllRoutines();
  // Otherwise, the new dialogue would go on with the container of an interrupted one when it ends.
  _activeDialogueContainer = {};
  start(open(dialogue));
}

engine::Routine View::open(Ref<DialogueGraph> dialogue) {
  layer_->setEnabled(true);
  // Lets a previous dialogue finish hiding. The time limit is needed because the tween that clears
  // isActive_ may have been killed by ShowDialogue.
  const double deadline = engine::time::unscaledNow() + 0.5;
  while (isActive_ && engine::time::unscaledNow() < deadline) co_await engine::nextFrame();

  showWidgets(true);
  ClearAnswersButtons();
  _startAnimationFinished = false;
  // Set before ResetInverse and the portrait's rise, which both use this speaker's offset.
  _mainSpeaker = dialogue->speaker;
  ResetInverse();
  fadeIn(img_BG, {0, 0, 0, 0.65f});
  rise(rect_header, _defPos_imgHeader, 150, 0.35f);
  fadeIn(img_textBG, {0, 0, 0, 0.8f});
  fadeIn(img_npcPreview, white);
  // Until this tween ends, InverseDialogueUI leaves the widgets alone, because the tween would
  // still be moving the portrait.
  rise(rectOf(img_npcPreview), portraitPlace(*this), 80, 0.5f).onEnd([this] {
    _startAnimationFinished = true;
  });
  if (_mainSpeaker) portray(*this, *_mainSpeaker, 0);

  img_npcOverlay->picture = {};
  img_npcOverlay->colour = clear;
  tmp_dialogue->text("");
  tmp_pressToContinue->text("");
  scrollRect_answers->value({1, 1});
  show::menuSound(sfx_onShow);
  co_await DialogueProgress(dialogue->GetStartNode());
  // Has to be the last step: it stops all routines, including this one.
  HideDialogue();
}

void View::HideDialogue() {
  KillTweens();
  // The widget is copied into the callback, which runs long after this function has returned.
  const auto hides = [](Ref<Component> widget) { return [=] { display::show(widget, false); }; };
  tween::colour(img_BG, clear, 0.3f).onEnd(hides(img_BG));
  sink(rect_header, -150, 0.35f).onEnd(hides(rect_header));
  tween::colour(img_textBG, clear, 0.3f).onEnd(hides(img_textBG));
  tween::colour(img_npcPreview, clear, 0.3f);
  // The longest of these tweens, so its end marks the whole view as hidden and lets a waiting
  // dialogue open.
  sink(rectOf(img_npcPreview), -80, 0.5f).onEnd([this] {
    isActive_ = false;
    showWidgets(false);
  });
  ClearAnswersButtons();
  tmp_dialogue->text("");
  tmp_pressToContinue->text("");
  stopAllRoutines();
  // Routines and layer are shut down before the handlers run. A handler may open the next
  // dialogue, which must not be stopped by this one.
  layer_->setEnabled(false);
  std::exchange(_onDialogueEnd, {}).raise();  // handlers may add one for the next dialogue
  show::menuSound(sfx_onHide);
}

void View::KillTweens() {
  // Leaves the widgets wherever they are, whereas finishTweens moves them to their final state.
  for (const auto& part : partsOf(*this)) tween::kill(part);
}

// After a short or skipped line, the view may still be opening and must not stay half transparent.
void View::finishTweens() {
  for (const auto& part : partsOf(*this)) tween::kill(part, true);
  _startAnimationFinished = true;
}

// --- The course of a dialogue ---

engine::Routine View::DialogueProgress(Ref<DialogueNode> activeNode) {
  isActive_ = true;
  while (true) {
    _activeAnswers = false;
    // An answer inside a nested graph has led nowhere, so the dialogue goes on behind its
    // container. The container is cleared first, so each return happens once.
    if (!activeNode && _activeDialogueContainer) {
      const auto container = std::exchange(_activeDialogueContainer, {});
      activeNode = container->GetNextNode();
      _mainSpeaker = container->GetDialogueGraph()->speaker;
    }
    if (!activeNode) co_return;

    // Keeps the current line while activeNode already moves on to the next one.
    const Ref<DialogueNode> line = activeNode;
    presentSpeaker(*line);
    _clickInThisFrame = false;
    co_await DrawText(line->spokenTo(DialogueSystem::charName()),
                      line->customColorCode.empty() ? "white" : line->customColorCode);
    Answers answers = line->GetAnswerNodes();
    // With answers, the choice takes the place of the click.
    if (answers.empty()) co_await awaitClick();

    // An event comes before a container, and a container before the plain successor. After an
    // event, its own successor counts, and its delay holds the dialogue up.
    if (Ref<DialogueEvent> event; line->TryGetEvent(event)) {
      fire(*event);
      activeNode = event->TryGetNextNode();
      if (event->delay > 0) co_await engine::realSeconds(event->delay);
    } else if (Ref<DialogueContainer> container; line->TryGetDialogueContainer(container)) {
      _activeDialogueContainer = container;
      activeNode = container->GetDialogueGraph()->GetStartNode();
    } else {
      activeNode = line->TryGetNextNode();
    }
    // A nested graph has ended without answers. If its container has no next node, the container's
    // own answers are offered below the text that is still shown.
    if (!activeNode && answers.empty() && _activeDialogueContainer) {
      const auto container = std::exchange(_activeDialogueContainer, {});
      activeNode = container->GetNextNode();
      if (!activeNode) answers = container->GetAnswerNodes();
    }
    if (!activeNode && answers.empty()) co_return;

    punch(tmp_dialogue, 0.05f, 0.3f);
    // The chosen answer replaces whatever successor was found above, even with an empty one, in
    // which case the loop returns to a container or ends.
    if (!answers.empty())
      co_await ShowAnswers(answers, [&](Ref<DialogueNode> next) {
        punch(img_npcPreview, 0.05f, 0.3f);
        activeNode = next;
      });
    co_await engine::realSeconds(0.35);
  }
}

void View::presentSpeaker(const DialogueNode& line) {
  Ref<SO_DialogueSpeaker> speaker;
  if (!line.TryGetSpeaker(speaker)) speaker = _mainSpeaker;
  if (speaker) {
    // A negative index becomes a huge number here, so -1 falls back to the first portrait like any
    // other index out of range.
    auto index = std::size_t(line.customSpeakerIndex);
    if (index >= speaker->speakerPreview.size()) index = 0;
    // Consecutive lines with the same portrait keep their arrangement and do not punch again.
    if (img_npcPreview->picture != speaker->speakerPreview.at(index)) {
      // The graph's main speaker stands on the normal side, others on the mirrored one.
      speaker == _mainSpeaker ? ResetInverse() : InverseDialogueUI();
      portray(*this, *speaker, index);
      display::show(rect_header, !tmp_npcName->text().empty());
      punch(img_npcPreview, 0.05f, 0.25f);
    }
  }
  if (img_npcOverlay->picture == line.customSpriteOverlay) return;
  img_npcOverlay->picture = line.customSpriteOverlay;
  img_npcOverlay->colour = line.customSpriteOverlay ? white : clear;
  punch(img_npcPreview, 0.03f, 0.2f);
}

void View::fire(const DialogueEvent& event) {
  // Without a location manager, the event gets this view's own object.
  event.Activate(locationManager ? locationManager : Ref(&object()));
  punch(img_npcPreview, 0.05f, 0.3f);
  if (event.shakeCamera) ShakeCamera(event.shakeDuration, event.shakePower);
  show::menuSound(event.audioClip);
}

void View::InverseDialogueUI() {
  // While the view is opening, the normal arrangement stays, because the running tweens aim at it.
  if (_startAnimationFinished) arrange(*this, -1);
}

void View::ResetInverse() { arrange(*this, 1); }

// Moves this view's object rather than a camera. A strength of 2 becomes a shake of 20.
void View::ShakeCamera(float duration, float strength) {
  tween::kill(Ref(&object()), true);  // otherwise, the view would end in the wrong place
  tween::shakePosition(&object(), strength * 10, duration, 20, 90).ease(engine::Ease::InOutSine);
}

// --- The text ---

engine::Routine View::DrawText(std::string newText, std::string targetColor) {
  using Reveal = TextAnimationHelper;
  constexpr double pace = 0.015;
  tmp_dialogue->text("");
  co_await engine::realSeconds(pace);
  // Drops a click that arrived during the short wait, so that it does not skip the new text.
  _clickInThisFrame = false;
  // The clean text is what appears. The original is still needed to find out at which step a tag
  // is reached.
  const std::string clean = RemoveCustomTags(newText);
  std::string scanned;
  const double begun = engine::time::unscaledNow();
  for (int step = 0, steps = engine::texts::length16(clean); step < steps; ++step) {
    std::string prefix = newText.substr(0, Reveal::GetSourceIndexForVisibleLength(newText, step));
    // Done before late steps are skipped, so a slow frame does not lose a tag. After a click, the
    // loop ends and tags further on are not applied.
    for (const std::string& tag : FindNewCustomTags(prefix, scanned)) applyTag(*this, tag);
    scanned = std::move(prefix);
    if (Reveal::IsLate(begun, step, pace)) continue;
    tmp_dialogue->text(Reveal::CreateAnimatedText(clean, step, targetColor));
    co_await engine::realSeconds(pace);
    if (std::exchange(_clickInThisFrame, false)) break;
  }
  tmp_dialogue->text(Reveal::GetFinalText(clean, targetColor));
}

// Returns the complete shake tags that the longer prefix has gained: from "Run" to
// "Run<shake=1/2>", that is one. A tag still without its closing bracket is left for a later step.
// Tags are compared by their text, so one written exactly like an earlier one is not reported
// again.
std::vector<std::string> View::FindNewCustomTags(const std::string& current,
                                                 const std::string& previous) {
  std::vector<std::string> tags;
  for (std::size_t open = current.find('<'), close;
       (close = current.find('>', open)) != current.npos; open = current.find('<', close)) {
    std::string tag = current.substr(open, close + 1 - open);
    if (tag.starts_with(shakeTag) && previous.find(tag) == previous.npos)
      tags.push_back(std::move(tag));
  }
  return tags;
}

std::string View::RemoveCustomTags(const std::string& text) {
  std::string clean = text;
  // The search goes on at the same place, since the rest of the text has moved up. "A<shake=1/2>B"
  // becomes "AB"; tags of other kinds stay.
  for (std::size_t open = clean.find(shakeTag), close;
       (close = clean.find('>', open)) != clean.npos; open = clean.find(shakeTag, open))
    clean.erase(open, close + 1 - open);
  return clean;
}

engine::Routine View::awaitClick() {
  tmp_pressToContinue->text(GetPressToContinueString());
  tmp_pressToContinue->colour = {1, 1, 1, 0};
  for (float waited = 0; !_clickInThisFrame; waited += engine::time::unscaledDelta()) {
    // The hint is invisible for one second, then its opacity swings between 0 and 1. It is full
    // about 1.5 seconds later and gone again after about 3.1.
    if (waited > 1)
      tmp_pressToContinue->colour.a = 1 - std::abs(std::fmod((waited - 1) * 0.65f, 2.f) - 1);
    co_await engine::nextFrame();
  }
  show::soundEverywhere(sfx_onClick);
  tmp_pressToContinue->text("");
}

void View::CachePressType() {
  const int language = FileBasedPrefs::GetInt(keys::lang);
  // The keyboard is tested first and so wins over a gamepad in menus.
  if (usesKeyboard() || FileBasedPrefs::GetInt(keys::input) == 3)
    _cachedPressType = pressTypes::PC;
  else if (KeyBinding::menusUseGamepad())
    _cachedPressType = pressTypes::Gamepad;
  else
    _cachedPressType = language == 1 || language == 2 ? pressTypes::RU : pressTypes::OTHER;
}

std::string View::GetPressToContinueString() {
  // Determined on first use and then kept, so later lines do not look the device up again.
  if (_cachedPressType == pressTypes::_none) CachePressType();
  const std::string text = engine::texts::translate("Quests/Tutorial/PressToContinue");
  if (_cachedPressType == pressTypes::PC) return replaceAll(text, "{[KEY]}", "E");
  if (_cachedPressType == pressTypes::Gamepad)
    return replaceAll(text, "{[KEY]}", KeyBinding::GetButtonTitle(int(KeyIconData::KeyID::Btn_A)));
  // Both remaining types, RU and OTHER, use the hint for tapping.
  return engine::texts::translate("Quests/Tutorial/TapToContinue");
}

// --- Answers ---

engine::Routine View::ShowAnswers(Answers answers, Chosen onAnswerChosen) {
  // Must come before the new buttons. The last chosen button may still be sliding out, and the end
  // of its tween clears all buttons, which would include the new ones.
  finishTweens();
  ResetInverse();
  ClearAnswersButtons();
  _clickInThisFrame = false;
  // From here on, frame() serves the buttons, and OnPressKey no longer counts as a click to
  // continue.
  _activeAnswers = true;
  addAnswerButtons(answers);
  // Keeps pace with the delays in addAnswerButtons: of four answers, the last starts after 0.9
  // seconds and arrives after 1.2, when this loop ends.
  for (std::size_t i = 0; i < answers.size(); ++i) {
    show::soundEverywhere(sfx_onShowAnswer);
    co_await engine::realSeconds(0.3);
  }
  clicked_ = -1;  // ignores clicks from before all answers were visible
  co_await engine::until([this] { return clicked_ >= 0; });
  const int chosen = clicked_;
  finishTweens();
  follow(*answers[std::size_t(chosen)], onAnswerChosen);
  dismissAnswers(chosen);
  show::menuSound(sfx_onSelectAnswer);
}

void View::addAnswerButtons(const Answers& answers) {
  const auto slotOf = [](const auto& answer) { return isLong(answer) ? 155.f : 115.f; };
  // Margins of 10 above and below, minus the gap that the last answer does not need. Three short
  // answers take 16 + 3 * 119 = 373.
  float total = 20 - 4;
  for (const auto& answer : answers) total += slotOf(answer) + 4;
  const float room = rect_answersRoot->realSize().y;
  // The container grows only if the answers do not fit. A height not yet known counts as 400, so
  // three short answers fit, while four need 492.
  if (total > (room > 0 ? room : 400)) rect_answersRoot->size.y = total;

  // Positions are counted from the bottom, so the first answer gets the highest one. With a total
  // of 373, the centres of three short answers lie at 305.5, 186.5 and 67.5.
  float top = total - 10;
  for (int i = 0; const auto& answer : answers) {
    const auto button = engine::spawn(template_answerButton, &rect_answersRoot->object());
    button->getInChildren<engine::Label>()->text(
        (usesKeyboard() ? std::to_string(i + 1) + ". " : "") + answer->GetAnswer());
    // Stores just the index; ShowAnswers acts on it, so a click does not destroy buttons in its
    // own handler.
    button->get<engine::Button>()->onClick.add(this, [this, i] { clicked_ = i; });
    const auto rect = button->get<RectTransform>();
    const Vec2 rest{answerX, top - slotOf(answer) / 2};
    rect->size = {500, isLong(answer) ? 150.f : 100.f};
    rect->anchored = rest + Vec2{answerWay, 0};
    tween::anchored(rect, rest, 0.3f).delay(0.3f * float(i));
    top -= slotOf(answer) + 4;
    ++i;
  }

  const auto buttons = buttonsOf(*this);
  for (std::size_t i = 0, count = buttons.size(); i < count; ++i) {
    buttons[i]->navigation = engine::Control::Navigation::Explicit;
    // Up from the first button leads to the last, and down from the last to the first. Adding
    // count before subtracting avoids going below zero with an unsigned index.
    buttons[i]->up = buttons[(i + count - 1) % count];
    buttons[i]->down = buttons[(i + 1) % count];
  }
  // Needs at least one answer, which DialogueProgress checks before it calls ShowAnswers.
  engine::selection::set(&buttons.front()->object());
  scrollRect_answers->value({1, 1});
}

// The variable is applied before the event and the successor are looked up. A nested graph takes
// precedence over both successors; otherwise, an event's successor replaces that of the answer,
// even if it is empty.
void View::follow(const DialogueAnswerNode& answer, const Chosen& onAnswerChosen) {
  answer.applyVariable();
  Ref<DialogueEvent> event;
  if (answer.TryGetEvent(event)) fire(*event);
  if (Ref<DialogueContainer> container; answer.TryGetDialogueContainer(container)) {
    _activeDialogueContainer = container;
    onAnswerChosen(container->GetDialogueGraph()->GetStartNode());
  } else {
    onAnswerChosen(event ? event->TryGetNextNode() : answer.GetNextNode());
  }
}

void View::dismissAnswers(int chosen) {
  for (int i = 0; const auto& button : buttonsOf(*this)) {
    const Vec2 away{answerX + answerWay, rectOf(button)->anchored.y};
    if (i++ != chosen) {
      tween::anchored(rectOf(button), away, 0.4f);
      continue;
    }
    // The chosen button stays for 0.2 seconds and then leaves in 0.2, so it finishes together with
    // the others, which take 0.4. Its end removes all buttons.
    tween::anchored(rectOf(button), away, 0.2f).delay(0.2f).onEnd([this] {
      ClearAnswersButtons();
    });
    // Ends only tweens of the button's scene object, so the slide on its rectangle goes on.
    punch(button, 0.1f, 0.3f);
  }
}

void View::ClearAnswersButtons() {
  engine::destroyChildren(rect_answersRoot->object());
  UpdateContainerSize(0);
}

void View::UpdateContainerSize(int answersCount) {
  const engine::SceneObject& list = rect_answersRoot->object();
  // Two answers of height 100 give 40 + 100 + 110 = 250. The result is never below 100 or the
  // parent's height, which is also the size for an empty list.
  float sum = answersCount < 1 ? 0 : 40;
  for (int i = 0; i < std::min(answersCount, list.childCount()); ++i)
    sum += list.child(i)->get<RectTransform>()->realSize().y + (i > 0 ? 10 : 0);
  const float room = list.parent() ? list.parent()->get<RectTransform>()->realSize().y : 400;
  rect_answersRoot->size.y = std::max({sum, 100.f, room});
}

// --- Input ---

void View::OnPressKey() {
  // While answers are shown, a press must not be kept as a click for the next line.
  if (!_activeAnswers) _clickInThisFrame = true;
}

void View::frame() {
  // A click that no routine has taken yet stays set. Keys belong to the innermost window only.
  if (_clickInThisFrame || !layer_->isInnermost()) return;
  const InputDataTriggers& pressed = layer_->pressed();
  const bool continues = pressed.Btn_A.triggered() || pressed.Btn_GoOn.triggered();
  if (!_activeAnswers) {
    _clickInThisFrame = engine::input::mouseReleased(0) || continues;
    return;
  }
  const auto buttons = buttonsOf(*this);
  // A number beyond the last button falls through to the other cases.
  if (const int number = numberKeyOf(pressed); number > 0 && number <= std::ssize(buttons))
    buttons[std::size_t(number - 1)]->click();
  else if (usesKeyboard() && buttons.size() == 1 && continues)
    buttons.front()->click();  // with the key that continues a dialogue
  else if (KeyBinding::menusUseGamepad() && !buttons.empty() &&
           std::ranges::none_of(buttons, [](const auto& button) { return button->isSelected(); }))
    engine::selection::set(&buttons.front()->object());
}
