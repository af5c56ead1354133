/*
 * Drives windows, popups, toasts, tooltips and small widgets, partly through visitors who press,
 * click and tap, partly by direct calls. The fixture loads a scene and can open a sample page with
 * a dialogs window on it, stopping the game's time as it does so. Tests then ask which window is
 * innermost, which toasts are up and which tip is shown, through helpers that give an empty result
 * when there is none. Popups, tips and toasts are reached through shared instances, so a test with
 * several cases uses the same popup again and has to allow for the state the last case left.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/picture.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/objects/dead_body.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/click_through_mask.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/visitor.h"

using engine::Ref;
using engine::SceneObject;
using With = Visitor::With;
using Texts = std::vector<std::string>;
using enum NotificationsManager::PenMessages;

namespace {

// The sample page with its dialog window, opened in a quiet place.
class Kit : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<SceneObject> page;

  Kit() {
    engine::scenes::load("_shop");
    game.run(1.5);
  }

  void openPage() {
    page = engine::spawn(engine::resources::find<SceneObject>("ui/developer/sample"));
    // Stopped by hand; closing the page later sets the scale to 1, which the tests of closing look
    // for. The page must finish opening all the same.
    engine::time::scale(0);
    game.run(0.3);
  }
  void openDialogs(Visitor& visitor) {
    openPage();
    visitor.use("Btn_Dialogs");
  }

  static std::string innermost() {
    const auto layer = WindowLayer::innermost();
    return layer ? layer->object().templateName() : "";
  }
  static Texts toasts() {
    Texts texts;
    for (const auto& toast : engine::findAll<NotificationPopup>())
      texts.push_back(toast->text_message->text());
    return texts;
  }
  static std::string tip() {
    const auto label = TipsManager::Instance->tip;
    return label->object().isActiveInHierarchy() ? label->text() : "";
  }
};

class KitBy : public Kit, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(Device, KitBy, testing::ValuesIn(Visitor::everyDevice));

}  // namespace

TEST_P(KitBy, windowsCloseOneByOneWhileTimeStandsStill) {
  Visitor visitor(GetParam());
  // Touch leaves through a button on the screen; the other devices go back with their own control.
  const auto leave = [&](const char* button) {
    GetParam() == With::Touch ? visitor.use(button) : visitor.back();
  };
  openDialogs(visitor);
  for (const auto& [opener, dialog, closer] :
       {std::tuple{"Sell", "WarningConsumable", "WarningConsumable/Btn_Close"},
        {"Ask", "WarningPopup", "btn_cancel"}}) {
    visitor.use(opener);
    EXPECT_EQ(innermost(), dialog) << "the press that opened it does not answer it";
    leave(closer);
    EXPECT_EQ(innermost(), "dialogs");
    EXPECT_FALSE(Visitor::find(dialog));
    // The gamepad's focus must return to the control that opened the dialog, or the player would
    // have to search for it.
    if (GetParam() == With::Gamepad) EXPECT_EQ(Visitor::selected(), opener);
  }
  EXPECT_EQ(toasts(), Texts{});
  leave("Btn_Back");
  EXPECT_EQ(innermost(), "sample");
  if (GetParam() == With::Gamepad) EXPECT_EQ(Visitor::selected(), "Btn_Dialogs");
  // Closing an inner window leaves time stopped; it runs again when the page itself closes.
  EXPECT_EQ(engine::time::scale(), 0);
  leave("sample/Btn_Close");
  EXPECT_EQ(innermost(), "") << "nor does that press open the pause";
  EXPECT_FALSE(page->isActive());
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_P(KitBy, dialogsTakeOneAnswer) {
  Visitor visitor(GetParam());
  const auto work = [&](const char* control, const char* button) {
    GetParam() == With::Gamepad ? visitor.press(button) : visitor.use(control);
  };
  openDialogs(visitor);
  visitor.use("Buy");
  // The quantity starts at 1, so 7 presses make 8. At 5 gold each that is 40, more than 37, and
  // the purchase is refused with the dialog left open. One less costs 35 and goes through.
  for (int i = 0; i < 7; ++i) work("more", "dpright");
  work("btn_get", "a");
  EXPECT_EQ(innermost(), "WarningConsumable") << "8 cost 40, and he has 37";
  work("less", "dpleft");
  work("btn_get", "a");
  EXPECT_EQ(innermost(), "dialogs") << "the answer does not press the button below";
  visitor.use("Ask");
  work("btn_confirm", "a");
  EXPECT_EQ(innermost(), "dialogs");
  ASSERT_EQ(toasts().size(), 2u);
  EXPECT_TRUE(toasts()[0].ends_with("× 7")) << toasts()[0];
}

TEST_F(Kit, theFocusStaysInTheInnermostWindow) {
  Visitor pad(With::Gamepad);
  openDialogs(pad);
  // Tries to lead the focus out of the dialogs window; it must end at Sell and not on the page
  // beneath.
  for (const char* arrow : {"dpleft", "dpdown", "dpdown", "dpleft"}) pad.press(arrow);
  EXPECT_EQ(Visitor::selected(), "Sell");
  Visitor::find("Sell")->setActive(false);
  game.frame();
  EXPECT_EQ(Visitor::selected(), "Ask");

  // An open list inside a window is the innermost one.
  pad.back();
  pad.use("dropdown");
  ASSERT_TRUE(Visitor::find("Dropdown List"));
  pad.back();
  EXPECT_FALSE(Visitor::find("Dropdown List"));
  EXPECT_EQ(innermost(), "sample");
}

TEST_F(Kit, aWindowFadesAndObeysTheLastCall) {
  openPage();
  const auto window = page->get<QDUI_Controller>();
  const auto alpha = [&] { return page->get<engine::CanvasGroup>()->alpha; };
  window->Hide();
  // Catches the fade on its way: the page is still active and the blur follows alpha, but its
  // buttons already refuse presses.
  game.run(0.08);
  EXPECT_TRUE(page->isActive() && alpha() > 0 && alpha() < 1);
  EXPECT_NEAR(page->getInChildren<engine::Backdrop>()->blur, 9 * alpha(), 0.01);
  EXPECT_FALSE(Visitor::find("Btn_Dialogs")->get<engine::Button>()->isUsable());
  window->Show();
  game.run(0.5);
  EXPECT_TRUE(page->isActive() && window->show && alpha() == 1);
  EXPECT_EQ(window->UI->get<engine::RectTransform>()->anchored, engine::Vec2{});

  // Two calls in the same frame: the later one decides, from an open window as from a closed one,
  // and no half-finished fade may win.
  window->Hide(), window->Show();
  game.run(0.5);
  EXPECT_EQ(innermost(), "sample");
  window->Show(), window->Hide();
  game.run(0.5);
  EXPECT_FALSE(page->isActive());
  window->Show(), window->Hide();
  game.run(0.5);
  EXPECT_FALSE(page->isActive());

  engine::time::scale(0);
  // The window is already closed here, so hiding it again must not set the scale to 1 as a real
  // closing does.
  window->Hide();
  EXPECT_EQ(engine::time::scale(), 0) << "a closed window ends no pause";
  window->Show();
  game.run(0.5);
  EXPECT_EQ(alpha(), 1);
  EXPECT_EQ(window->UI->get<engine::RectTransform>()->anchored, engine::Vec2{});
}

TEST_F(Kit, aTypedQuantityKeepsItsBounds) {
  Visitor mouse(With::Mouse);
  const auto dialog = GameManager::Instance->WarningConsumable;
  // typed goes into the field, least and most are the bounds, and calls is what the dialog
  // reports, in order. 500 is cut to 12, -3 raised to 2, and an empty field gives 12. In the last
  // row 20 at 5 each cost the whole 100, so nothing is reported.
  const struct {
    const char* typed;
    int least, most;
    Texts calls;
  } cases[] = {{"7", 1, 12, {"7", "closed"}},  {"500", 1, 12, {"12", "closed"}},
               {"-3", 2, 12, {"2", "closed"}}, {"", 1, 12, {"12", "closed"}},
               {"4", 1, 1, {"1", "closed"}},   {"20", 1, 30, {}}};  // would cost all his gold
  Texts calls;
  for (const auto& [typed, least, most, expected] : cases) {
    dialog->ShowWarning(
        "", {}, "", least, most, [&](int count) { calls.push_back(std::to_string(count)); },
        [&] { calls.push_back("closed"); }, true);
    dialog->SetComparator(100, 5);
    game.run(0.3);
    mouse.use("inputField");
    for (const char* key : {"End", "Backspace", "Backspace"}) mouse.press(key);
    mouse.type(typed);
    mouse.press("Return");
    EXPECT_EQ(std::exchange(calls, {}), expected) << typed;
  }
  // The dialog is still open from the refused last case. Closing it twice must report closed once.
  EXPECT_EQ(dialog->_txt_price->colour, dialog->_priceColor_cantBuy);
  dialog->BtnClose();
  dialog->BtnClose();
  EXPECT_EQ(calls, Texts{"closed"});

  dialog->ShowWarning("", {}, "", 1, 2, {}, {}, true);
  dialog->IsActive(false);
  dialog->BtnClose();
  EXPECT_EQ(innermost(), "") << "what is seen can be closed";
}

TEST_F(Kit, aQuestionRunsOnlyItsOwnAnswerAndNoneTooEarly) {
  const auto popup = GameManager::Instance->WarningPopup;
  // An answer too soon after opening is ignored: confirming still at 0.5 s but no longer at 0.7 s,
  // cancelling still at 0.15 s. With hideOnConfirm false the answer runs and the popup stays. Some
  // cases leave it open, and the next question must replace it together with its answers.
  const struct {
    double wait;
    bool confirm, hideOnConfirm;
    const char* answer;
    bool staysOpen;
  } cases[] = {{0.5, true, true, "", true},
               {0.7, true, true, "yes", false},
               {0.15, false, true, "", true},
               {0.7, true, false, "yes", true},
               {0.7, false, false, "no", false}};
  std::string answers;
  for (const auto& [wait, confirm, hideOnConfirm, answer, staysOpen] : cases) {
    popup->ShowWarning(
        "", "", "", [&] { answers += "no"; }, [&] { answers += "yes"; }, hideOnConfirm, false);
    game.run(wait);
    confirm ? popup->Btn_Confirm() : popup->Btn_Cancel();
    EXPECT_EQ(std::exchange(answers, {}), answer) << wait;
    EXPECT_EQ(popup->IsActive(), staysOpen) << wait;
  }
}

TEST_F(Kit, aQuestionIsAnsweredByWhateverDeviceHeTakesUp) {
  const auto popup = GameManager::Instance->WarningPopup;
  for (const auto& [before, now, key, answer] :
       {std::tuple{With::Gamepad, With::Mouse, "Return", "no"},
        {With::Mouse, With::Gamepad, "a", "yes"}}) {
    std::string answers;
    const Visitor asked(before);
    popup->ShowWarning(
        "", "", "", [&] { answers += "no"; }, [&] { answers += "yes"; }, true, false);
    game.run(0.7);
    // The question was asked under the other device; the one taken up now must be able to answer
    // it. Return gives no, the pad's a gives yes.
    Visitor(now).press(key);
    EXPECT_EQ(answers, answer);
    game.run(0.7);
  }
}

TEST_F(Kit, closingAWindowReturnsToTheGameAsItsOptionsSay) {
  using enum GameManager::ScreenStates;
  GameManager& run = *GameManager::Instance;
  openPage();
  const auto window = page->get<QDUI_Controller>();
  // time and state are two of the window's options for closing: either one alone brings back GAME,
  // and with neither the state stays OTHER.
  for (const auto& [time, state, expected] :
       {std::tuple{true, false, GAME}, {false, true, GAME}, {false, false, OTHER}}) {
    run.ChangeState(OTHER);
    window->changeTimeScale_Hide = time;
    window->changeGameManagerState_Hide = state;
    window->Show();
    game.run(0.5);
    window->Hide();
    game.run(0.5);
    EXPECT_EQ(run.screenState, expected) << time << state;
  }
}

TEST_F(Kit, toastsStackAndGoByTheGamesClock) {
  NotificationsManager& notices = *NotificationsManager::Instance;
  // Replaced by the second delayed message before its 0.5 s are over, so it appears in none of the
  // lists below.
  notices.ShowMessageWithDelay(0.5f, other, "overtaken", {}, 1);
  notices.ShowMessage(bestiary, "Rat", 9);
  notices.ShowMessage(locations, "catacombs");
  notices.ShowMessageWithDelay(1, other, "late", {}, 0.5f);
  const std::string entry = "New entry in the bestiary\n(Rat)",
                    shortcut = "A shortcut is open\n(Catacombs - 0)";
  engine::time::scale(0);
  // Five seconds with time stopped must neither age the toasts nor release the one that waits.
  game.run(5);
  ASSERT_EQ(toasts(), (Texts{entry, shortcut}));
  const auto rects = notices.contentRoot->children();
  EXPECT_LT(rects[1]->position().y, rects[0]->position().y - 50);
  engine::time::scale(1);
  // At 2 s the message delayed by 1 s is up; by 2.3 s the first toast has gone while its
  // neighbour, shown with it, lasts longer; by 4.3 s none is left.
  game.run(2);
  EXPECT_EQ(toasts(), (Texts{entry, shortcut, "late"}));
  game.run(0.3);
  EXPECT_EQ(toasts(), (Texts{shortcut, "late"}));
  game.run(2);
  EXPECT_EQ(toasts(), Texts{});

  SavingObject_CharacterDeadBody::announce("gear");
  // A direct message does not replace the waiting one: gear was announced first, yet comes second,
  // after its delay.
  notices.ShowMessage(locations, "catacombs");  // as a victory does in the same second
  game.run(1.5);
  EXPECT_EQ(toasts(), (Texts{shortcut, "gear"}));
}

TEST_F(Kit, toastsComeBackAfterTheChoiceOfAPerk) {
  const NotificationsManager& notices = *NotificationsManager::Instance;
  const float& alpha = notices.get<engine::CanvasGroup>()->alpha;
  NotificationsManager::Instance->ShowMessage(other, "read me", 2);
  game.run(0.5);
  GameManager::Instance->ShowGetSkillsScreen(GameManager::localHero());
  game.run(3);
  // Runs the clock while the choice is open. The 4 s would be enough to end the toast, so its age
  // must stand still as long as it is hidden.
  engine::time::scale(1);  // as in games with friends
  game.run(4);
  EXPECT_EQ(alpha, 0);
  PassiveSkillsUI::Instance->DecideAtRandom();
  game.run(2);
  EXPECT_EQ(alpha, 1);
  EXPECT_EQ(toasts(), Texts{"read me"});
  game.run(2);
  EXPECT_EQ(toasts(), Texts{});
}

TEST_F(Kit, tooltipsFollowPointerFocusAndTaps) {
  Visitor mouse(With::Mouse);
  openDialogs(mouse);
  EXPECT_EQ(tip(), "") << "a focus that nobody sees explains nothing";
  mouse.reach("Sell");
  EXPECT_EQ(tip(), "One to twelve");
  mouse.reach("Btn_Back");
  EXPECT_EQ(tip(), "");

  Visitor finger(With::Touch);
  // The first tap shows the tip, a second on the same spot hides it, a tap elsewhere shows
  // another, and one on the bare panel ends it.
  finger.use("dialogs/damage");
  EXPECT_NE(tip().find("Fire damage"), std::string::npos);
  finger.use("dialogs/damage");
  EXPECT_EQ(tip(), "");
  finger.use("dialogs/armour");
  EXPECT_NE(tip().find("Heavy armour"), std::string::npos);
  finger.use("dialogs/panel");
  EXPECT_EQ(tip(), "");

  Visitor pad(With::Gamepad);
  pad.reach("Sell");
  EXPECT_EQ(tip(), "One to twelve");
  pad.back();
  EXPECT_EQ(tip(), "");

  // Asked for at x 1270, near the right edge, the box is pushed back until it ends at 1280 and
  // rests on 0.
  TipsManager::Instance->OnObjectSelected({1270, 5}, {}, "At the edge", false, false, true, {});
  const engine::Rect box = TipsManager::Instance->tipBG->get<engine::RectTransform>()->onScreen();
  EXPECT_NEAR(box.x + box.width, 1280, 0.1);
  EXPECT_NEAR(box.y, 0, 0.1);
}

TEST_F(Kit, aStatLineCanBeUsedForAnyStat) {
  const auto line =
      engine::spawn(engine::resources::find<SceneObject>("ui/widgets/values/stat_line"))
          ->get<TextLineRich>();
  line->UpdateData("Damage", "7", {}, c::DamageTypes::Fire);
  EXPECT_EQ(line->_textTitle->text(), "Damage <color=red>(fire)</color>:");
  EXPECT_EQ(line->_icon_value->picture, line->spr_fire);
  // The same line is used again: without an armour type the icon goes, even with a picture passed
  // in, and the tip is switched off, not removed. The third use switches it on, so there is still
  // one.
  line->UpdateData("Speed", "3", line->spr_dark, c::ArmorTypes::None);
  EXPECT_EQ(line->_textTitle->text(), "Speed:");
  EXPECT_FALSE(line->_icon_value->object().isActive() || line->get<TipOnSelect>()->isEnabled());
  line->UpdateData("Armour", "4", {}, c::ArmorTypes::Heavy);
  EXPECT_EQ(line->_textTitle->text(), "Armour (heavy):");
  EXPECT_EQ(line->object().getAll<TipOnSelect>().size(), 1u);
  EXPECT_TRUE(line->get<TipOnSelect>()->isEnabled());
}

TEST_F(Kit, buttonPicturesFollowTheDevice) {
  const auto glyph = engine::spawn(engine::resources::find<SceneObject>("ui/widgets/pad_button"))
                         ->get<engine::Image>();
  EXPECT_FALSE(glyph->isEnabled());
  KeyBinding::Instance->activeGamepadType = KeyBinding::GamepadType::PS4;
  Visitor pad(With::Gamepad);
  EXPECT_TRUE(glyph->isEnabled());
  EXPECT_EQ(glyph->picture, engine::resources::find<engine::Picture>("art/key_PS4_Btn_A"));
  Visitor mouse(With::Mouse);
  EXPECT_FALSE(glyph->isEnabled());
}

TEST_F(Kit, aMaskLetsPressesThroughItsHole) {
  openPage();
  const auto cover =
      engine::spawn(engine::resources::find<SceneObject>("ui/widgets/backdrop"), page);
  cover->add<ClickThroughMask>().holeRect =
      Visitor::find("Btn_Dialogs")->get<engine::RectTransform>();
  const engine::Rect hole = cover->get<ClickThroughMask>()->holeRect->onScreen();
  // The hole includes its lower corner and excludes the opposite one, min + size, so neighbouring
  // rectangles share no point.
  EXPECT_NE(engine::pointer::objectAt(hole.min()), cover);
  EXPECT_EQ(engine::pointer::objectAt(hole.min() + hole.size()), cover);
}

TEST_F(Kit, roundButtonsTakeNoPressBesideTheirPicture) {
  openPage();
  const auto button = Visitor::find("rounds")->child(0);
  const engine::Rect place = button->get<engine::RectTransform>()->onScreen();
  EXPECT_EQ(engine::pointer::objectAt(place.centre()), button);
  // A point 4% in from the corner is 0.46 of the size from the centre on both axes, about 0.65
  // away, while a circle reaches 0.5. It lies in the rectangle but outside the picture.
  EXPECT_NE(engine::pointer::objectAt(place.min() + place.size() * 0.04f), button);
}

TEST_F(Kit, randomInputLeavesNoWindowStuck) {
  Visitor mouse(With::Mouse);
  for (int seed = 0; seed < 8; ++seed) {
    openDialogs(mouse);
    mouse.mash(25, seed);
    mouse = Visitor(With::Mouse);
    // Bounded, so that a window that will not close fails the test instead of hanging it. Eight
    // steps back must be enough from wherever the input led.
    for (int i = 0; i < 8 && WindowLayer::innermost(); ++i) mouse.back();
    ASSERT_EQ(innermost(), "") << seed;
    engine::destroy(page);
    game.run(1);
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
