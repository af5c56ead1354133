/*
 * Plays keyboard, pad, mouse and touch input to a small interface and checks which control is
 * selected, hovered or clicked. Buttons and witnesses write what happens to them into the diary of
 * the fixture, and read() returns and empties it, so each check sees the events since the last
 * one. Input set through the fakes takes effect in a frame, whereas selection::set() reports its
 * changes within the call. Boxes created later lie in front of their older siblings, so the order
 * of creation matters where they overlap.
 */
#include "support.h"

#include "engine/core/time.h"
#include "engine/ui/slider.h"

using namespace engine;

namespace {

// Handles clicks, or only listens to them.
class Witness : public Component, public PointerListener {
 public:
  std::function<void(const char*)> note;
  bool handles = false;
  bool pointerClicked(const PointerEvent&) override {
    note("clicked");
    // True ends the climb of the click; with false the parent hears of it too.
    return handles;
  }
  void pointerEntered(const PointerEvent&) override { note("entered"); }
  void pointerLeft(const PointerEvent&) override { note("left"); }
};

// Lets the pointer through in its left half.
class Hole : public Component, public PointerFilter {
 public:
  // Compares screen coordinates, so it fits only a box from x = 0 to 100.
  bool accepts(Vec2 screen) const override { return screen.x >= 50; }
};

}  // namespace

COMPONENT(Witness)
COMPONENT(Hole)

class Selecting : public InterfaceTest {
 protected:
  Button& button(const std::string& name, Rect place, const Ref<SceneObject>& parent = {}) {
    auto& b = control<Button>(name, place, parent);
    b.onClick.add(&b, [this, name] { note(name + " clicked"); });
    b.onSelected.add(&b, [this, name] { note(name + " selected"); });
    b.onDeselected.add(&b, [this, name] { note(name + " left"); });
    return b;
  }
  std::string selected() {
    Ref<SceneObject> o = selection::get();
    return o ? o->name : "nothing";
  }
  Witness& witness(const Ref<SceneObject>& o) {
    auto& w = o->add<Witness>();
    // The name is read when the event arrives. The plain reference is enough because the witness
    // is a component of that same object.
    w.note = [this, &o = *o](const char* what) { note(o.name + " " + what); };
    return w;
  }
};

TEST_F(Selecting, onlyOneIsSelectedAndHearsOfItInsideTheCall) {
  auto &a = button("a", {0, 0, 50, 50}), &b = button("b", {100, 0, 50, 50});
  selection::set(&a.object());
  selection::set(&b.object());
  // Selecting the selected object again must not add to the diary.
  selection::set(&b.object());
  EXPECT_EQ(read(), (Diary{"a selected", "a left", "b selected"}));
  b.object().setActive(false);
  EXPECT_EQ(selected(), "nothing");
  selection::set(&a.object());
  destroy(Ref<SceneObject>(&a.object()));
  EXPECT_EQ(selected(), "nothing");
}

TEST_F(Selecting, aPressSelectsBeforeTheClickAndBesideEverythingLeaves) {
  button("a", {0, 0, 50, 50});
  // Without navigation, a press on it takes the selection from a but doesn't select b.
  button("b", {100, 0, 50, 50}).navigation = Control::Navigation::None;
  click({10, 10});
  EXPECT_EQ(read(), (Diary{"a selected", "a clicked"}));
  press({110, 10});
  release({10, 10});  // not a click, because it started elsewhere
  EXPECT_EQ(read(), Diary{"a left"});
  EXPECT_EQ(selected(), "nothing");
}

TEST_F(Selecting, aWindowOfAPlayerObeysHisDevicesAlone) {
  auto& a = button("a", {0, 0, 50, 50});
  witness(box("b", {100, 0, 50, 50}));
  input::Player &first = input::player(0), &second = input::player(1);
  const int pad = input::fake::connectPad();
  frames();
  // The new pad belongs to the first player until this swap gives it to the second. So keys and
  // mouse act for player 0 and the pad for player 1.
  std::swap(first.pads, second.pads);
  const Diary clicked{"a clicked"};
  const struct {
    int owner;
    bool hasKeyboard;  // phones have none
    Diary byKey, byPad, byPointer;
  } cases[] = {
      {0, true, clicked, {}, clicked}, {0, false, {}, {}, clicked}, {1, true, {}, clicked, {}}};
  for (const auto& [owner, hasKeyboard, byKey, byPad, byPointer] : cases) {
    // Gives each case its own number in a failure: 2, 0 and 3.
    SCOPED_TRACE(owner + 2 * int(hasKeyboard));
    first.usesKeyboard = hasKeyboard;
    selection::reserve(&a.object(), owner);
    selection::set(&a.object());
    // Drops the notes of the selection and of the pointer's last move, so that the next check sees
    // the key alone.
    read();
    key("Return");
    EXPECT_EQ(read(), byKey);
    for (const bool down : {true, false}) {
      input::fake::padButton(pad, "a", down);
      frames();
    }
    EXPECT_EQ(read(), byPad);
    click({10, 10});
    EXPECT_EQ(read(), byPointer);
    input::fake::mouseMove({110, 10});
    frames();
    // The witness lies outside the reserved button, yet it may hear of the mouse only in the cases
    // where clicks work too.
    EXPECT_EQ(read().empty(), byPointer.empty());
    input::fake::mouseMove({});
    frames();
  }
  // The players are not part of the fixture, so the keyboard and the pads are put back for whoever
  // uses them next.
  first.usesKeyboard = true;
  std::swap(first.pads, second.pads);
}

TEST_F(Selecting, keysNeedASelectionAndReachUsableControlsOnly) {
  auto &a = button("a", {0, 0, 50, 50}), &off = button("off", {60, 0, 50, 50});
  auto &b = button("b", {120, 10, 50, 50}), &up = button("up", {0, 300, 50, 50});
  off.interactable(false);
  // Stopped game time must not stop the interface, as in a pause menu.
  time::scale(0);
  key("Return");
  key("Right");
  EXPECT_EQ(read(), Diary{});

  selection::set(&a.object());
  // The nearest control to the right is off, but it is disabled and gets skipped.
  key("Right");
  EXPECT_EQ(selected(), "b");
  key("Left");
  key("Up");
  EXPECT_EQ(selected(), "up");
  // Explicit navigation follows the set neighbours alone: Right has none and stays, Down leads to
  // b.
  up.navigation = Control::Navigation::Explicit;
  up.down = &b;
  key("Right");
  EXPECT_EQ(selected(), "up");
  int pad = input::fake::connectPad();
  frames();
  input::fake::padButton(pad, "dpdown", true);
  frames();
  EXPECT_EQ(selected(), "b");
  read();
  input::fake::padButton(pad, "a", true);
  frames();
  EXPECT_EQ(read(), Diary{"b clicked"});
  // Disabled controls can be selected by code, but not used.
  selection::set(&off.object());
  key("Return");
  off.click();
  EXPECT_EQ(read(), (Diary{"b left", "off selected"}));
}

TEST_F(Selecting, keysRestoreASelectionLostToABackgroundPressButNotToCode) {
  auto& a = button("a", {0, 0, 50, 50});
  button("b", {100, 0, 50, 50});
  selection::set(&a.object());
  for (const char* name : {"Right", "Return"}) {
    click({600, 600});
    // The second press finds nothing selected and must not erase the memory of a.
    click({600, 600});
    read();
    key(name);
    // The key that restores the selection does nothing else: Right doesn't go on to b, and Return
    // doesn't click.
    EXPECT_EQ(read(), Diary{"a selected"}) << name;
  }
  click({600, 600});
  const int pad = input::fake::connectPad();
  frames();
  input::fake::padButton(pad, "dpright", true);
  frames();
  EXPECT_EQ(selected(), "a");
  input::fake::padButton(pad, "dpright", false);

  click({600, 600});
  selection::clear();  // as dialogs do that read the buttons themselves
  key("Return");
  EXPECT_EQ(selected(), "nothing");
}

TEST_F(Selecting, onlyAPlayerWhoPointsSeesTheHoveredControl) {
  auto &under = button("under", {0, 0, 50, 50}), &other = button("other", {100, 0, 50, 50});
  const Graphic& picture = *under.graphic;
  under.overTint = {1, 0, 0, 1};
  input::fake::mouseMove({10, 10});
  frames();
  EXPECT_EQ(picture.tint, under.overTint);
  // Gives the key a control to start from. Nothing lies to its right, so the selection stays and
  // the tint of the other button changes only because keys are in use.
  selection::set(&other.object());
  key("Right");
  EXPECT_EQ(picture.tint, under.normalTint);
  input::fake::mouseMove({20, 20});
  frames();
  EXPECT_EQ(picture.tint, under.overTint);
}

TEST_F(Selecting, pointerEventsClimbUntilSomebodyHandlesThem) {
  auto window = box("window", {0, 0, 300, 300}), row = box("row", {0, 0, 200, 100}, window),
       icon = box("icon", {0, 0, 50, 50}, row);
  witness(window);
  witness(row).handles = true;
  witness(icon);
  input::fake::mouseMove({10, 10});
  frames();
  // Entering reaches the whole chain of parents, even past the row that handles clicks. The click
  // below ends at that row.
  EXPECT_EQ(read(), (Diary{"icon entered", "row entered", "window entered"}));
  click({10, 10});
  EXPECT_EQ(read(), (Diary{"icon clicked", "row clicked"}));
  input::fake::mouseMove({150, 10});
  frames();
  // The point is still inside row and window, so these must not report that the pointer left.
  EXPECT_EQ(read(), Diary{"icon left"});

  icon->add<CanvasGroup>().blocksPointer = false;
  EXPECT_EQ(pointer::objectAt({10, 10})->name, "row");
}

TEST_F(Selecting, theFrontmostControlCatchesThePointer) {
  auto below = box("below", {0, 0, 100, 100}), above = box("above", {0, 0, 100, 100});
  above->add<Hole>();
  auto mask = box("mask", {200, 0, 50, 50});
  // The mask ends at 250 and its margin adds 4, so the wide child is hit at 253 but not at 256.
  mask->add<Mask>().margin = 4;
  box("wide", {0, 0, 500, 500}, mask);
  const struct {
    Vec2 at;
    const char* name;
  } cases[] = {{{70, 50}, "above"},
               {{20, 50}, "below"},
               {{220, 20}, "wide"},
               {{253, 20}, "wide"},
               {{256, 20}, ""}};
  for (const auto& c : cases) {
    Ref<SceneObject> found = pointer::objectAt(c.at);
    EXPECT_EQ(found ? found->name : "", c.name) << c.at.x;
  }
  destroy(above);
  EXPECT_EQ(pointer::objectAt({70, 50}), below);
  // A press is over the interface for its whole frame, even if it hides the control.
  auto& close = button("close", {0, 0, 100, 100});
  bool over = false;
  // Selection happens during the press, so the button is already hidden when the handler asks for
  // the pointer.
  close.onSelected.add(&close, [&] {
    close.object().setActive(false);
    over = pointer::isOverInterface();
  });
  press({20, 50});
  EXPECT_TRUE(over);
  release({600, 600});
  EXPECT_FALSE(pointer::isOverInterface());
}

TEST_F(Selecting, aTouchBesideASmallControlPressesIt) {
  box("panel", {0, 0, 400, 400});
  button("tick", {50, 50, 20, 20});
  button("cross", {90, 50, 20, 20});
  Button& row = button("row", {0, 200, 400, 80});
  button("star", {20, 30, 20, 20}, &row.object());
  button("hidden", {300, 50, 20, 20});
  button("at the window's edge", {202, 100, 20, 20});
  auto& bar = control<engine::ScrollBar>("bar", {380, 300, 10, 90});
  bar.share(0.5f);
  box("window", {200, 0, 200, 150});
  button("close", {344, 50, 20, 20});
  auto& text = box("link", {50, 320, 200, 20})->add<Label>();
  // Characters are 8 wide, so the link covers x = 50 to 130. A touch at 140 is on the plain text
  // behind it and goes to "fold", 18 units above.
  text.fontSize = 16;
  text.text("<link=1>0123456789</link> and more");
  witness(&text.object()).handles = true;
  button("fold", {140, 350, 20, 20});
  const struct {
    Vec2 at;
    const char* clicked;
  } cases[] = {{{60, 60}, "tick"},   {{60, 94}, "tick"},   {{78, 60}, "tick"},
               {{82, 60}, "cross"},  {{60, 99}, ""},       {{60, 202}, "row"},
               {{60, 240}, "star"},  {{90, 240}, "row"},   {{330, 60}, "close"},
               {{120, 332}, "link"}, {{140, 332}, "fold"}, {{190, 110}, ""},
               {{365, 310}, ""}};
  // A touch 24 units above "tick" still counts, one 29 above doesn't. Between two buttons the
  // nearer one wins: 78 is 8 from "tick" and 12 from "cross". "star" wins over the large row
  // around it, but the buttons behind the window get nothing, although "hidden" is nearer to 330
  // than "close".
  for (const auto& c : cases) {
    diary.clear();
    for (const bool down : {true, false}) {
      input::fake::touch(1, c.at, down);
      frames(2);
    }
    // Only a click as the last note counts, since a miss may still note that a button lost the
    // selection.
    EXPECT_EQ(!diary.empty() && diary.back().ends_with("clicked") ? diary.back() : "",
              *c.clicked ? std::string(c.clicked) + " clicked" : "")
        << c.at.x << ", " << c.at.y;
  }
  EXPECT_EQ(bar.value(), 1) << "a list does not jump to a finger that wants to move it";
  diary.clear();
  click({60, 90});
  EXPECT_EQ(read(), Diary()) << "a mouse hits what it points at";
}
