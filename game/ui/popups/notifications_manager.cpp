/*
 * Puts short messages on the screen and lets each one fade by itself. The manager turns a message
 * type and a value into text and seconds, spawns the template below contentRoot and hands both to
 * the new popup. That popup grows to fit the text, plays its sound and runs a routine that slides
 * it in, waits, slides it out and destroys it. The manager then lets the layout group place the
 * stack, and remembers the frame, from which lateFrame() decides whether the canvas goes above or
 * below an open window.
 */
#include "game/ui/popups/notifications_manager.h"

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/kept_raid.h"
#include "game/foundation/colours.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(NotificationPopup, anim, text_message, img_iconPaper, img_iconPen, plate)
COMPONENT(NotificationsManager, contentRoot, notificationTemplate, updPenSound, updBestyIcon)

using engine::Colour;
using engine::Graphic;
using engine::Ref;
using engine::Vec2;
using engine::texts::translate;
using Kind = NotificationsManager::PenMessages;

Ref<NotificationsManager> NotificationsManager::Instance;

namespace {

constexpr Colour white{1, 1, 1, 1}, clear{1, 1, 1, 0};

int clearedFloors() {
  const auto hero = heroOfLeader();
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  return (controller ? controller->clearedFloors : 0) +
         KeptRaid::of(classOfLeader()).skippedFloors();
}

struct Message {
  std::string text;
  float seconds;
};

Message compose(Kind kind, const std::string& value, float duration) {
  switch (kind) {
    case Kind::bestiary:
      return {translate("UI/Other/OpenBestiary") + "\n(" + value + ")", 1};
    // Here `value` is not text to show, but the end of the term that selects the title.
    case Kind::locations:
      return {translate("UI/Other/OpenShortcut") + "\n(" + translate("Locations/Titles/" + value) +
                  " - " + std::to_string(clearedFloors()) + ")",
              3};
    case Kind::heWillRememberIt:
      return {replaceAll(translate("UI/Other/MessageYouUpset"), "{[NAME]}", value), 1};
    case Kind::heGotItemsBack:
      return {replaceAll(translate("UI/Other/MessageTookItemsBack"), "{[NAME]}", value), 1};
    case Kind::writeNote:
      return {translate("Quests/Messages/Pen_WriteNote"), 2};
    default:
      return {value, duration};
  }
}

// The move and the fade run side by side, each with its own length. The current x is also the
// target, so the part only moves vertically.
void glide(const Ref<Graphic>& part, float y, float moving, Colour colour, float fading) {
  const auto rect = part->get<engine::RectTransform>();
  engine::tween::anchored(rect, {rect->anchored.x, y}, moving);
  engine::tween::colour(part, colour, fading);
}

// Jumps to a hidden start first, 20 below the resting place, since the tweens begin from the
// current values. Coloured text therefore turns from white to its colour while it fades in.
void rise(const Ref<Graphic>& part, float moving, Colour colour, float fading) {
  part->colour = clear;
  part->get<engine::RectTransform>()->anchored.y = -20;
  glide(part, 0, moving, colour, fading);
}

}  // namespace

void NotificationPopup::ShowMessage(Ref<engine::Picture> iconPaper, const std::string& value,
                                    Colour color, Ref<engine::Sound> customSFX,
                                    engine::Label::Align anchor, float duration) {
  text_message->align = anchor;
  text_message->text(value);
  makeRoom();
  // Must come before showFor() starts, which reads this state to decide whether the icons move.
  img_iconPaper->object().setActive(bool(iconPaper));
  img_iconPaper->picture = iconPaper;
  show::menuSound(customSFX);
  anim->setEnabled(bool(iconPaper));
  if (iconPaper) anim->play();
  start(showFor(duration, isSame(color, fullRed) ? lightRed : color));
}

// Makes the message higher for a long text, but leaves room for others.
void NotificationPopup::makeRoom() {
  constexpr float most = 150, edge = 14;
  const auto toast = get<engine::RectTransform>(),
             room = text_message->get<engine::RectTransform>();
  const Vec2 now = room->realSize();
  // A label 40 high whose text needs 100 grows by 60, and the toast by 60 + 14 = 74. If the text
  // needs 200, the limit of 150 applies: 110 and 124.
  const float more = std::min(text_message->preferredHeight(now.x), most) - now.y;
  if (more <= 0) return;
  room->realHeight(now.y + more);
  toast->realHeight(toast->realSize().y + more + edge);
}

engine::Routine NotificationPopup::showFor(float duration, Colour color) {
  std::vector<Ref<Graphic>> icons;
  if (img_iconPaper->object().isActive()) icons = {img_iconPaper, img_iconPen};
  rise(plate, 0.5f, white, 0.4f);
  rise(text_message, 0.5f, color, 0.4f);
  for (const auto& icon : icons) rise(icon, 0.4f, white, 0.3f);
  // Online, the game continues while a perk screen hides the messages, so they stay longer.
  const engine::CanvasGroup& stack = *object().getInParents<engine::CanvasGroup>();
  // The extra 0.5 is the time of rising, so the message rests for its whole duration. At alpha 1
  // the time runs normally, at 0.5 half as fast, and at 0 it stands still.
  for (float left = duration + 0.5f; left > 0; left -= engine::time::delta() * stack.alpha)
    co_await engine::nextFrame();
  glide(plate, -20, 0.5f, clear, 0.45f);
  glide(text_message, -20, 0.5f, clear, 0.45f);
  for (const auto& icon : icons) glide(icon, -30, 0.4f, clear, 0.35f);
  // Longer than the longest tween above, 0.5 seconds, so that the fade can end first.
  engine::destroy(&object(), 0.6);
}

// Removes whatever children contentRoot has, so the stack starts empty. The layout group starts
// disabled, because arrange() enables it when a message comes.
void NotificationsManager::created() {
  Instance = this;
  engine::destroyChildren(*contentRoot);
  layoutGroup = contentRoot->get<engine::LayoutGroup>();
  layoutGroup->setEnabled(false);
}

void NotificationsManager::ShowMessage(Kind messageType, const std::string& value, float duration) {
  ShowMessage(messageType, value, white, {}, duration);
}

void NotificationsManager::ShowMessage(Kind messageType, const std::string& value, Colour color,
                                       Ref<engine::Sound> customSFX, float duration) {
  const auto toast = engine::spawn(notificationTemplate, contentRoot);
  if (!toast) return;  // the scene is being unloaded
  const bool byPen = messageType != Kind::other;
  if (byPen && !customSFX && !updPenSound.empty())
    customSFX = engine::cosmeticRandom().pick(updPenSound);
  const auto [text, seconds] = compose(messageType, value, duration);
  using enum engine::Label::Align;
  toast->get<NotificationPopup>()->ShowMessage(byPen ? updBestyIcon : nullptr, text, color,
                                               customSFX, byPen ? Left : Centre, seconds);
  shownAt_ = engine::time::frameNumber();
  cancel("delayed");
  // Ends an earlier arrange(), which would otherwise disable the layout group too soon for this
  // message. The popups' routines belong to their own components and go on.
  stopAllRoutines();
  start(arrange());
}

void NotificationsManager::ShowMessageWithDelay(float delay, Kind messageType,
                                                const std::string& value, Colour color,
                                                float duration) {
  // Captures copies, since the caller's strings may be gone when the delay ends. The empty sound
  // lets pen types pick a random one.
  later("delayed", delay, [=, this] { ShowMessage(messageType, value, color, {}, duration); });
}

void NotificationsManager::notify(const Ref<Creature>& hero, const std::string& text, Colour color,
                                  const Ref<engine::Sound>& clip, float duration) {
  const auto reader = KeyBinding::localPlayerCount() > 1 ? engine::as<Character>(hero) : nullptr;
  show::notice((reader ? display::playerMark(reader->playerID()) : "") + text, color, clip,
               duration);
}

// During a pause, messages stay, but must not cover a window that opened later.
void NotificationsManager::lateFrame() {
  constexpr int belowWindows = 15, aboveWindows = 70;
  const auto innermost = WindowLayer::innermost();
  // With a message from frame 100, a window opened at 120 covers the messages. A new message at
  // 130 lifts the whole stack again, older ones included, as they share a canvas. A window from
  // the same frame stays below.
  const bool isCovered = innermost && innermost->openedAt() > shownAt_;
  if (const auto canvas = get<engine::Canvas>())
    canvas->order = isCovered ? belowWindows : aboveWindows;
}

// Only enabled for a moment, so that the other messages don't move when one disappears.
engine::Routine NotificationsManager::arrange() {
  layoutGroup->setEnabled(true);
  co_await engine::seconds(0.1);
  layoutGroup->setEnabled(false);
}
