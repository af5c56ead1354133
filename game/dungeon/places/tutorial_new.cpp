/*
 * Shows tutorial messages page by page. `ShowMessage` stores the pages and opens a panel,
 * `DrawText` types the current page in a routine, and `RequestMessage` completes it, turns to the
 * next or closes the panel and tells `Manager`. `showed` says that a press is accepted, `isShowed`
 * that the page is fully typed. The pulsing hint and the hand work independently of the pages.
 */
#include "game/dungeon/places/tutorial_new.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/text_reveal.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/places/location_script.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(TutorialNew, show, change, hide, showLeft, changeLeft, hideLeft, tutorialText,
          tutorialTextLeft, speaker, speakerLeft, Hand, canClose, Manager, tutMessage_Rich,
          sfx_showTutor, sfx_press)

namespace {

constexpr const char* hintKey = "ShowTutorialMessageInvoke";

void shiftCameraForDialogue(bool on) {
  if (CameraController::Instance) CameraController::Instance->dialogueOffset = on;
}

// Mouse and touch count on release, the button on press. `KeyBinding::Instance` must exist, which
// `frame` checks first.
bool isPressed() {
  const auto& touches = engine::input::touches();
  return KeyBinding::Instance->InputData().WasPressed.Btn_GoOn.triggered() ||
         engine::input::mouseReleased(0) ||
         std::ranges::any_of(touches, [](const auto& touch) { return touch.ended; });
}

}  // namespace

void TutorialNew::created() {
  animator = get<engine::ClipPlayer>();
  if (tutMessage_Rich) tutMessageAnim = tutMessage_Rich->get<engine::Animator>();
}

void TutorialNew::frame() {
  if (!showed || !KeyBinding::Instance) return;
  // The player uses another device now, so the text must name its keys.
  if (isShowed && device_ != SettingsManager::input_type()) write(page());
  // A press that belongs to an open window must not turn the page as well.
  const bool isTaken = WindowLayer::innermost() || WindowLayer::isPressSpent();
  if (!isTaken && isPressed()) RequestMessage(false);
}

// --- Messages ---

std::string TutorialNew::continueLine() const {
  // A message that the player can't close is treated as one that asks for the bag: it names the
  // bag's key, and only on the first page of the right panel.
  const bool opensBag = !canClose;
  if (opensBag && !(right && index == 0)) return "";
  const std::string key = glyphs::buttonText(opensBag ? "Inventory" : "ActionInteract");
  if (opensBag && key.empty()) return "";  // on a touch screen, the button is marked
  using engine::texts::translate;
  const std::string text =
      key.empty() ? translate("Quests/Tutorial/TapToContinue")
                  : replaceAll(translate("Quests/Tutorial/PressToContinue"), "{[KEY]}", key);
  return "\n\n<color=white> " + text + " </color>";
}

void TutorialNew::write(const std::string& text) {
  device_ = SettingsManager::input_type();
  (right ? tutorialText : tutorialTextLeft)->text(text);
  using engine::texts::translate, engine::texts::upper;
  (right ? speaker : speakerLeft)->text(upper(translate("Bestiary/NPCs/Mentor")));
}

void TutorialNew::ShowMessage(std::vector<std::string> pages, bool mayClose, bool onTheRight,
                              bool useDrawAnimation) {
  canClose = mayClose;
  if (pages.empty()) return;
  // Typing or a page turn left over from the former message would otherwise go on and write into
  // the new one.
  stopAllRoutines();
  strs = std::move(pages);
  showed = true;
  right = onTheRight;
  index = 0;
  animator->play(right ? show : showLeft);
  if (useDrawAnimation) {
    draw();
  } else {
    write(page());
    isShowed = true;
  }
  shiftCameraForDialogue(true);
}

void TutorialNew::draw() {
  stop(DrawTextCoroutine);
  // A press meant for the former page would otherwise complete this one at once.
  _forcedDrawText = false;
  DrawTextCoroutine = start(DrawText(strs.at(std::size_t(index))));
}

// Takes its text by value, because the routine goes on after `draw` has returned and `strs` may be
// replaced meanwhile.
engine::Routine TutorialNew::DrawText(std::string text) {
  show::menuSound(sfx_showTutor);
  isShowed = false;
  const int length = TextAnimationHelper::GetVisibleCharacterCount(text);
  constexpr double pace = 0.02;
  const double begun = engine::time::unscaledNow();
  for (int i = 0; i < length && !std::exchange(_forcedDrawText, false); ++i) {
    // Letters that are behind schedule are skipped without a pause, so a page of 100 letters aims
    // at 2 seconds even with slow frames.
    if (TextAnimationHelper::IsLate(begun, i, pace)) continue;
    // The line below is already there, but invisible, so that no word moves.
    write(TextAnimationHelper::CreateAnimatedText(text, i, "") +
          TextAnimationHelper::MakeTextInvisible(continueLine()));
    co_await engine::realSeconds(pace);
  }
  write(page());
  isShowed = true;
}

void TutorialNew::RequestMessage(bool closeAnyway) {
  if (!showed || !(canClose || closeAnyway)) return;
  show::menuSound(sfx_press);
  if (!isShowed) {
    _forcedDrawText = true;
    return;
  }
  stop(DrawTextCoroutine);
  // Blocks presses while the panel changes; `turnPage` sets it again ten frames later.
  showed = false;
  ++index;
  animator->stop();
  if (index < std::ssize(strs)) {
    animator->play(right ? change : changeLeft);
    start(turnPage());
    return;
  }
  animator->play(right ? hide : hideLeft);
  shiftCameraForDialogue(false);
  if (Manager) Manager->EndOfTutorial();  // last, because it may show the next message
}

engine::Routine TutorialNew::turnPage() {
  for (int i = 0; i < 10; ++i) co_await engine::nextFrame();
  showed = true;
  draw();
}

void TutorialNew::DropMessage() {
  if (!showed) return;
  stopAllRoutines();
  showed = false;
  animator->play(right ? hide : hideLeft);
  shiftCameraForDialogue(false);
}

// --- Hint and hand ---

void TutorialNew::ShowTutorialMessage(const std::string& text, float delay) {
  tutMessage_Rich->text(text);
  later(hintKey, delay, [this] { tutMessageAnim->set("pingPong", true); });
}

void TutorialNew::HideTutorialMessage() {
  // A hint that is hidden during its delay would otherwise start to pulse afterwards.
  cancel(hintKey);
  tutMessageAnim->set("pingPong", false);
}

bool TutorialNew::isHintShown() const { return tutMessageAnim->getBool("pingPong"); }

void TutorialNew::SetHandPosition(float x, float y, float angle) {
  if (!Hand) return;
  const engine::RectTransform* screen = get<engine::RectTransform>().get();
  const engine::Vec2 size = screen->realSize();
  // Scales from the 1280 x 800 layout: x = 640 on a screen 1920 wide becomes 960.
  Hand->localPosition({x / 1280 * size.x, y / 800 * size.y, 0});
  Hand->localAngle(Hand->localAngle() + angle);
}
