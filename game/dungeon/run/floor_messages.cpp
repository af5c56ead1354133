/*
 * Shows short texts on two lines and animates their coming and going. The large line is driven by
 * tweens: a new message stops the old ones, resets place and size, appears, and then slides away
 * after its delay. Messages that must not replace each other go through a queue, which a routine
 * empties whenever the line has become invisible. The small line is driven by an animator instead.
 * The static methods reach both through Instance, which created() sets.
 */
#include "game/dungeon/run/floor_messages.h"

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/foundation/sfx.h"
#include "game/ui/kit/display.h"

COMPONENT(FloorMessages, rich_messageText, messageText, messageAnim)

using engine::Colour;
using engine::Ref;
namespace tween = engine::tween;

Ref<FloorMessages> FloorMessages::Instance;

namespace {

constexpr Colour clear{0, 0, 0, 0};
constexpr float leavingHeight = 80;

void play(const Ref<engine::Sound>& sound) {
  if (sound && SFXController::Instance) SFXController::Instance->PlaySFX_Override(sound);
}

// Uses game time, so that messages wait during a pause.
void slideAway(const Ref<engine::Label>& label, float delay) {
  // The move starts 0.1 seconds before the fade. With a delay of 2.2, the line rises from 2.1 on
  // and is invisible at 2.6, before the move ends at 3.3.
  const Ref<engine::SceneObject> line = &label->object();
  tween::moveLocal(line, {line->localPosition().x, leavingHeight}, 1.2f)
      .delay(std::max(0.f, delay - 0.1f))
      .clock(engine::Clock::Game);
  tween::colour(label, clear, 0.4f).delay(delay).clock(engine::Clock::Game);
}

void reset(engine::Label& label) {
  label.object().localPosition({});
  label.object().localScale(1);
}

Ref<engine::Label> largeLine() {
  const auto lines = FloorMessages::Instance;
  return lines ? lines->rich_messageText : nullptr;
}

}  // namespace

void FloorMessages::created() {
  Instance = this;
  // Replaces the animator only if there is a small line to take it from.
  if (messageText) messageAnim = messageText->get<engine::Animator>();
  if (!rich_messageText) return;
  rich_messageText->colour = clear;
  rich_messageText->text("");
}

// --- The large line ---

void FloorMessages::ShowMessage(const std::string& message, Ref<engine::Sound> sound, float delay) {
  const auto line = largeLine();
  if (!line) return;
  // Must come before the reset, as a running tween would go on to change place, size or colour of
  // the new message.
  KillMessageTweens();
  reset(*line);
  line->text(message);
  line->colour = clear;
  tween::colour(line, {0.9f, 0.9f, 0.9f, 1}, 0.8f).clock(engine::Clock::Game).onEnd([line, delay] {
    // The delay begins when the text has fully appeared, 0.8 seconds after the call. With 0, the
    // line rises to its leaving height but does not fade, so it stays readable there.
    if (delay != 0) return slideAway(line, delay);
    const Ref<engine::SceneObject> object = &line->object();
    tween::moveLocal(object, {object->localPosition().x, leavingHeight}, 1.2f)
        .clock(engine::Clock::Game);
  });
  play(sound);
}

void FloorMessages::ShowMessage(const std::string& message, MessageAnimations animation,
                                Colour targetColor, Ref<engine::Sound> sound, float delay,
                                int fontSize) {
  const auto line = largeLine();
  if (!line) return;
  // An empty text takes the current message away instead of showing a blank one.
  if (message.empty()) return DismissMessage(delay);
  KillMessageTweens();
  reset(*line);
  line->text(FormatRichMessageText(message, fontSize));
  line->colour = targetColor;
  const Ref<engine::SceneObject> object = &line->object();
  const auto hideLater = [delay] { ScheduleMessageHide(delay); };
  switch (animation) {
    case MessageAnimations::ColorFade:
      line->colour = clear;
      tween::colour(line, targetColor, 0.8f).clock(engine::Clock::Game).onEnd(hideLater);
      break;
    case MessageAnimations::PunchScale:
      object->localScale(0.9f);
      tween::punchScale(object, {0.15f, 0.15f}, 0.3f, 4, 0.5f)
          .clock(engine::Clock::Game)
          .onEnd(hideLater);
      break;
    case MessageAnimations::PingPong:
      // Loops without end, so no end callback could start the hiding. The case falls through to do
      // it at once, and the pulse goes on until the tweens are killed.
      tween::scale(object, {1.08f, 1.08f}, 0.5f)
          .ease(engine::Ease::InOutSine)
          .loops(-1, true)
          .clock(engine::Clock::Game);
      [[fallthrough]];
    default:
      hideLater();
  }
  play(sound);
}

void FloorMessages::ShowMessageNext(const std::string& message, Ref<engine::Sound> sound,
                                    float delay) {
  if (!largeLine()) return;
  Instance->news_.push_back({message, sound, delay});
  // The routine leaves a message in the queue until it has shown it, so a size of 1 after adding
  // means that no routine is running. A second one would show messages twice.
  if (Instance->news_.size() == 1) Instance->start(Instance->showQueuedMessages());
}

engine::Routine FloorMessages::showQueuedMessages() {
  constexpr float longest = 5;  // in seconds, because some messages never end
  while (!news_.empty()) {
    // Each waiting message gets its own limit, after which it replaces the current one even if
    // that is still visible.
    const float end = engine::time::nowSeconds() + longest;
    // Each message starts invisible, so the line must be clear for several frames.
    for (int clearFrames = 0; clearFrames < 6 && engine::time::nowSeconds() < end;) {
      co_await engine::nextGameFrame();
      // One visible frame starts the count again, so a message that is just fading in is not taken
      // for one that has gone.
      clearFrames = rich_messageText->colour.a > 0.01f ? 0 : clearFrames + 1;
    }
    const News next = news_.front();
    ShowMessage(next.text, next.sound, next.delay);
    news_.erase(news_.begin());
  }
}

void FloorMessages::DismissMessage(float delay) {
  if (!IsMessageDisplayed()) return;
  KillMessageTweens();
  // A pulse or punch may have been stopped halfway, which would leave the line at an odd size.
  largeLine()->object().localScale(1);
  slideAway(largeLine(), std::max(0.f, delay));
}

void FloorMessages::ScheduleMessageHide(float delay) {
  if (const auto line = largeLine(); line && delay != 0) slideAway(line, delay);
}

void FloorMessages::KillMessageTweens() {
  const auto line = largeLine();
  if (!line) return;
  // Colour tweens belong to the label, but moves and scales to its scene object, so both have to
  // be stopped.
  tween::kill(line);
  tween::kill(Ref<engine::SceneObject>(&line->object()));
}

bool FloorMessages::IsMessageDisplayed() {
  const auto line = largeLine();
  return line && (!line->text().empty() || line->colour.a > 0.01f);
}

std::string FloorMessages::FormatRichMessageText(const std::string& message, int fontSize) {
  // Sizes below 1 mean the usual 55: "Hi" with size 0 becomes "<size=55>Hi</size>".
  return "<size=" + std::to_string(fontSize < 1 ? 55 : fontSize) + ">" + message + "</size>";
}

// --- The small line ---

void FloorMessages::ShowMessageFunction(const std::string& message, Ref<engine::Sound> sound) {
  ShowMessageColor(message, {1, 1, 1, 1}, sound);
}

void FloorMessages::ShowMessageColor(const std::string& message, Colour colour,
                                     Ref<engine::Sound> sound) {
  if (!Instance) return;
  const auto label = Instance->messageText;
  const auto animator = Instance->messageAnim;
  display::write(label, message);
  if (label) label->colour = colour;
  if (animator) {
    // Ends the pulse that ShowMessageStatic may have left on, before the one-time animation is
    // triggered.
    animator->set("pingPong", false);
    animator->trigger("Show");
  }
  play(sound);
}

void FloorMessages::ShowMessageStatic(const std::string& message, const std::string& colour,
                                      float size) {
  if (!Instance) return;
  const auto label = Instance->messageText;
  const auto animator = Instance->messageAnim;
  // The label is white here because the colour comes from a tag in the text. An empty message
  // clears the line and stops the pulse.
  if (label) label->colour = {1, 1, 1, 1};
  const std::string coloured =
      message.empty() || colour.empty() ? message : "<color=" + colour + ">" + message + "</color>";
  display::write(label, "<size=" + engine::texts::plainNumber(size) + ">" + coloured + "</size>");
  if (animator) animator->set("pingPong", !message.empty());
}
