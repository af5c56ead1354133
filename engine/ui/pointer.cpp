/*
 * Turns the mouse and touch input of a frame into calls to PointerListener components.
 * Interface::readPointers passes each pointer, with the object under it, to a short-lived Reader,
 * which calls the listeners for presses, drags, clicks, scrolling and hovering. That object is
 * found by walking the interface in drawing order. What must outlast a frame, such as held
 * presses, click counts and hovered objects, is kept in the shared `pointers`. Listeners may
 * change the scene, so objects and components are mostly held as Refs and tested before use.
 */
#include "engine/ui/pointer.h"

#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/tree.h"

namespace engine {

namespace {

// readMouse expects the entry with this id at index 0, so a finger must not have the same one.
constexpr int mouseId = -1;

// One button from press to release. The presser accepted the press and is owed pointerReleased;
// the dragger accepted the drag and is owed dragged and dragEnded.
struct Press {
  bool isDown = false;
  bool mayDrag = false;  // no component has been asked yet
  Ref<SceneObject> target;
  Ref<Component> presser, dragger;
  Vec2 at;
};

// The mouse, or a finger.
struct Pointer {
  int id;
  Vec2 place;
  std::array<Press, 3> presses;
  Ref<SceneObject> lastClicked;
  double clickedAt = -1;
  int clicks = 0;
};

struct Pointers {
  std::vector<Pointer> all{{mouseId, {}, {}, {}}};
  std::vector<Ref<SceneObject>> hovered;  // by the mouse, innermost first
  bool mouseIsUsed = true;                // false: only touches are used
  // The frame that isOver belongs to. No frame has been answered yet at -1.
  int overFrame = -1;
  bool isOver = false;
  DoublePress onCanvases;
  Vec2 pressedAt;
};
Pointers pointers;

// The first result of a frame is kept for the whole frame, so that all callers get the same.
bool cachedOverInterface(bool isOver) {
  // The exchange yields the frame of the last answer and stores the current one, so later calls in
  // the same frame leave isOver alone and their argument is ignored.
  if (std::exchange(pointers.overFrame, time::frameNumber()) != time::frameNumber())
    pointers.isOver = isOver;
  return pointers.isOver;
}

// One refusal by a filter on the object or any of its parents is enough. A filter that is a
// disabled component is not asked.
bool passesFilters(const SceneObject& object, Vec2 screen) {
  for (const SceneObject* o = &object; o; o = o->parent().get())
    if (const RectTransform* rect = Interface::rectOf(*o))
      for (const PointerFilter* f : Interface::parts(*rect).filters) {
        auto* component = dynamic_cast<const Component*>(f);
        if ((!component || component->isEnabled()) && !f->accepts(screen)) return false;
      }
  return true;
}

// The clip is compared with `at` directly, but the node's place is in its own coordinates, so the
// point is first taken back through toBatch. Filters get the screen position, which differs from
// `at` for nodes in the world.
bool catchesPointerAt(const Interface::Node& node, Vec2 at, Vec2 screen) {
  if (!node.rect || !node.blocksPointer || (node.clip && !node.clip->contains(at))) return false;
  if (!node.place.contains(node.toBatch.inverse().point(at))) return false;
  const auto& graphics = Interface::parts(*node.rect).graphics;
  return std::any_of(graphics.begin(), graphics.end(),
                     [](const Graphic* g) { return g && g->isEnabled() && g->catchesPointer; }) &&
         passesFilters(*node.object, screen);
}

// The last object drawn is in front.
SceneObject* frontmost(bool onScreen, Vec2 at, Vec2 screen) {
  const SceneObject* found = nullptr;
  // Each hit replaces the one before, so the walk has to run to its end.
  auto visit = [&](const Interface::Node& node) {
    if (catchesPointerAt(node, at, screen)) found = node.object;
  };
  onScreen ? Interface::walkScreen(visit) : Interface::walkWorld(visit);
  return const_cast<SceneObject*>(found);
}

// Returns how far beside a control a finger is, in pixels, if it is close enough to be meant for
// that. Empty if it is on the control or too far away.
std::optional<float> distanceBeside(const Interface::Node& node, Vec2 at) {
  constexpr float fingertip = 72;  // pixels, at a screen height of 720
  const Control* control = node.rect ? Interface::parts(*node.rect).control : nullptr;
  if (!control || !node.blocksPointer || !node.usable || !control->isUsable()) return {};
  if (dynamic_cast<const ScrollBar*>(control)) return {};  // touches scroll the list directly
  if (node.clip && !node.clip->contains(at)) return {};
  const float pixels = node.toBatch.direction({1, 0}).length();  // per unit
  // Measured along the node's own axes and then scaled to pixels, so a rotated control works as
  // well.
  const Vec2 half = node.place.size() * (pixels / 2),
             away = (node.toBatch.inverse().point(at) - node.place.centre()) * pixels;
  // Half a fingertip, scaled with the window: 36 pixels at a height of 720, 54 at 1080.
  const float reach = fingertip / 2 * float(window::size().y) / 720;
  // Small controls are widened to the reach, large ones get nothing extra. With a reach of 36, a
  // half width of 20 counts as 36 but one of 50 stays 50. A finger 30 from the centre of the small
  // one is thus 10 beside it.
  if (std::abs(away.x) > std::max(half.x, reach) || std::abs(away.y) > std::max(half.y, reach))
    return {};
  const float distance = std::max(std::abs(away.x) - half.x, std::abs(away.y) - half.y);
  return distance > 0 ? std::optional(distance) : std::nullopt;
}

bool isLink(const SceneObject& object, Vec2 screen) {
  const Ref<Label> text = object.get<Label>();
  return text && !text->linkAt(screen).empty();
}

// A finger that hits neither a control nor a link selects a small control right next to it.
Ref<SceneObject> underFinger(Vec2 at) {
  const SceneObject *found = nullptr, *near = nullptr;
  float nearest = infinity;
  Vec2 middle;  // of `near`
  Interface::walkScreen([&](const Interface::Node& node) {
    if (catchesPointerAt(node, at, at)) {
      found = node.object;
      // Something drawn later at the finger hides the candidate, unless it is part of the
      // candidate itself.
      if (near && !found->isBelow(*near)) near = nullptr, nearest = infinity;  // covered
    }
    if (const auto distance = distanceBeside(node, at); distance && *distance < nearest)
      near = node.object, nearest = *distance, middle = node.toBatch.point(node.place.centre());
  });
  // The finger is not on `near`, so its centre is tested instead. If something else answers there,
  // the control is covered or does not catch the pointer, and the ordinary lookup applies.
  const SceneObject* answers = near ? frontmost(true, middle, middle) : nullptr;
  if (!answers || !answers->isBelow(*near)) return pointer::objectAt(at);
  const Ref<Control> hit = found ? found->getInParents<Control>() : Ref<Control>();
  // A control that was hit directly wins over its neighbours, but not over a smaller control
  // inside it, such as a button within a larger one.
  const bool isMeant = !(found && isLink(*found, at)) && (!hit || near->isBelow(hit->object()));
  return Ref<SceneObject>(const_cast<SceneObject*>(isMeant ? near : found));
}

// Listing the parents beforehand fixes who is asked, even if a listener moves the object
// meanwhile. An empty Ref gives an empty list.
std::vector<Ref<SceneObject>> upward(const Ref<SceneObject>& from) {
  std::vector<Ref<SceneObject>> chain;
  for (SceneObject* o = from.get(); o; o = o->parent().get()) chain.emplace_back(o);
  return chain;
}

// Null and components that do not listen both make the cast fail, so callers can pass what an
// empty Ref holds.
template <class Call>
void tell(Component* component, Call call) {
  if (auto* listener = dynamic_cast<PointerListener*>(component))
    guarded("pointer event", component, [&] { call(*listener); });
}

// Calls the object, then its parents, until one of them handles the event.
template <class Call>
Ref<Component> bubbleUp(const Ref<SceneObject>& from, Call call) {
  for (const Ref<SceneObject>& o : upward(from)) {
    if (!o) continue;
    // A copy, because a listener may add or destroy components of this object.
    std::vector<Ref<Component>> parts;
    for (Component* c : o->components()) parts.emplace_back(c);
    for (const Ref<Component>& c : parts) {
      if (!c || !c->isActiveAndEnabled()) continue;
      bool handled = false;
      tell(c.get(), [&](PointerListener& l) { handled = call(l, *o); });
      if (handled) return c;
    }
  }
  return {};
}

// A press elsewhere removes the selection before any component gets the press.
void deselectUnlessPressed(const Ref<SceneObject>& pressed) {
  Ref<SceneObject> selected = selection::get();
  if (!selected) return;
  Ref<Control> control = pressed ? pressed->getInParents<Control>() : Ref<Control>();
  // Pressing a control below the selected object keeps the selection. A press on something without
  // a control, or on nothing, suspends it.
  if (control && control->object().isBelow(*selected)) return;
  Interface::suspendSelection();
}

class Reader {
 public:
  Reader(Pointer& p, Vec2 place, const Ref<SceneObject>& under, bool fromTouch) : pointer(p) {
    event.position = place;
    // Needs the old place, so it comes before the assignment to p.place.
    event.moved = place - p.place;
    event.fromTouch = fromTouch;
    p.place = place;
    // Otherwise the target stays empty: nothing is hovered, scrolled or clicked, but a press
    // already held still gets its drag and release.
    if (selection::obeysPointer()) target = under;
  }

  void press(int button) {
    Press& p = use(button);
    // A refused press is not recorded, so the move and release that follow find nothing to act on.
    if (!tryPress()) return;
    p = {true, true, target, {}, {}, event.position};
    event.pressedAt = event.position;
    event.target = target;
    deselectUnlessPressed(target);
    p.presser =
        bubbleUp(target, [&](PointerListener& l, SceneObject&) { return l.pointerPressed(event); });
  }

  void move(int button) {
    Press& p = use(button);
    if (!p.isDown || event.moved.squaredLength() == 0) return;
    event.target = p.target;
    // Shorter movements still count as part of a click. A component that accepts the drag gets its
    // first dragged call in the same frame.
    if (p.mayDrag && distance(p.at, event.position) >= threshold()) beginDrag(p);
    tell(p.dragger.get(), [&](PointerListener& l) { l.dragged(event); });
  }

  void release(int button) {
    // Empties the stored press before any listener runs, so the button already counts as up for
    // them.
    Press p = std::exchange(use(button), {});
    if (!p.isDown) return;
    event.pressedAt = p.at;
    event.target = p.target;
    tell(p.presser.get(), [&](PointerListener& l) { l.pointerReleased(event); });
    // An accepted drag never ends in a click. The object under the pointer gets the drop before
    // the dragger hears of the end. If no component wanted the drag, the release can still click.
    if (p.dragger) {
      bubbleUp(target, [&](PointerListener& l, SceneObject&) { return l.dropped(event); });
      tell(p.dragger.get(), [&](PointerListener& l) { l.dragEnded(event); });
    } else if (p.target && target) {
      click(p);
    }
  }

  void scroll(float notches) {
    event.wheel = notches;
    event.target = target;
    bubbleUp(target, [&](PointerListener& l, SceneObject&) { return l.scrolled(event); });
  }

  void hover() {
    std::vector<Ref<SceneObject>> now = upward(target), before = std::move(pointers.hovered);
    pointers.hovered = now;
    event.target = target;
    // Only the difference between the two chains is told. Moving from one button to its neighbour
    // leaves the first and enters the second, while their common parents hear nothing.
    auto each = [&](const std::vector<Ref<SceneObject>>& some,
                    const std::vector<Ref<SceneObject>>& others, auto call) {
      for (const Ref<SceneObject>& o : some) {
        if (!o || std::find(others.begin(), others.end(), o) != others.end()) continue;
        std::vector<Ref<Component>> parts;
        for (Component* c : o->components()) parts.emplace_back(c);
        for (const Ref<Component>& c : parts)
          if (c && c->isActiveAndEnabled()) tell(c.get(), call);
      }
    };
    each(before, now, [&](PointerListener& l) { l.pointerLeft(event); });
    each(now, before, [&](PointerListener& l) { l.pointerEntered(event); });
  }

 private:
  // If the first press of a double click opens or closes a window, the second must not use anything
  // there. Returns false for such a press.
  bool tryPress() const {
    const Vec2 before = std::exchange(pointers.pressedAt, event.position);
    // A press this far from the last one cannot be the second half of a double click, so the
    // earlier canvas no longer matters. The place is remembered even for a press that is then
    // refused.
    if (distance(event.position, before) >= threshold()) pointers.onCanvases.forget();
    return pointers.onCanvases.tryPress(target ? target->getInParents<Canvas>().get() : nullptr);
  }

  Press& use(int button) {
    event.button = button;
    Press& p = pointer.presses[std::size_t(button)];
    // For a new press this is still the place of the previous one, so press() sets it again.
    event.pressedAt = p.at;
    return p;
  }

  // Fingers are less steady than a mouse.
  float threshold() const {
    // At a height of 1440 this is 10 pixels for the mouse and 24 for a finger. Below 720 it
    // shrinks no further.
    return (event.fromTouch ? 12.f : 5.f) * std::max(1.f, float(window::size().y) / 720);
  }

  void beginDrag(Press& p) {
    // Cleared before asking, so a drag that nobody wants is offered only once per press.
    p.mayDrag = false;
    p.dragger =
        bubbleUp(p.target, [&](PointerListener& l, SceneObject&) { return l.dragBegan(event); });
    // If another component takes the drag, for example a list from a button in it, the presser is
    // released at once. Emptying it keeps release() from telling it a second time.
    if (!p.dragger || p.dragger == p.presser) return;
    tell(std::exchange(p.presser, {}).get(), [&](PointerListener& l) { l.pointerReleased(event); });
  }

  // Only clicks objects that were also under the pointer when it was pressed.
  void click(const Press& p) {
    double now = time::unscaledNow();
    // Quick clicks on the same target keep counting, so a third one gives 3. A pause or another
    // target starts again at 1.
    bool again = pointer.lastClicked == p.target && now - pointer.clickedAt < DoublePress::slowest;
    pointer.clicks = again ? pointer.clicks + 1 : 1;
    pointer.lastClicked = p.target;
    pointer.clickedAt = now;
    event.clicks = pointer.clicks;
    Ref<SceneObject> pressed = p.target;
    bool taken = false;
    Ref<SceneObject> taker;  // all its components get the click, e.g. a button and its tooltip
    bubbleUp(target, [&](PointerListener& l, SceneObject& o) {
      // Once an object has taken the click, its remaining components are still asked. Reaching the
      // next object ends the walk.
      if (taker && taker != &o) return true;
      // Made before the call, since the click may destroy the object. The taker is then empty, and
      // the last line ends the walk.
      const Ref<SceneObject> asked(&o);
      // The object must contain both the pressed target and the one under the pointer now.
      // Pressing a button's icon and releasing on its text therefore clicks the button.
      if (pressed && pressed->isBelow(o) && l.pointerClicked(event)) taker = asked, taken = true;
      return taken && !taker;
    });
  }

  Pointer& pointer;
  PointerEvent event;
  Ref<SceneObject> target;
};

// New fingers are added at the end, so the mouse stays first. Adding may move the entries, so a
// reference from here holds only until the next addition or removal.
Pointer& find(int id) {
  for (Pointer& p : pointers.all)
    if (p.id == id) return p;
  return pointers.all.emplace_back(Pointer{id, {}, {}, {}});
}

void readTouch(const input::Touch& touch) {
  Pointer& p = find(touch.finger);
  // A new entry has no place yet; without this, the first movement would be measured from the
  // origin.
  if (touch.began) p.place = touch.position;
  Reader reader(p, touch.position, underFinger(touch.position), true);
  if (touch.began && selection::obeysPointer()) reader.press(0);
  reader.move(0);
  if (!touch.ended) return;
  reader.release(0);
  // Comes last, because the Reader works on this entry until the release is done.
  std::erase_if(pointers.all, [&](const Pointer& other) { return other.id == touch.finger; });
}

void readMouse(const Ref<SceneObject>& under) {
  Reader reader(pointers.all[0], input::mouse(), under, false);
  // After touches, an idle mouse hovers over nothing until it is moved or its first button is
  // pressed.
  if (input::mouseMoved().squaredLength() > 0 || input::mousePressed(0))
    pointers.mouseIsUsed = true;
  if (pointers.mouseIsUsed) reader.hover();
  // In this order, a press and release within one frame still make a complete click.
  for (int button = 0; button < 3; ++button) {
    if (input::mousePressed(button) && selection::obeysPointer()) reader.press(button);
    reader.move(button);
    if (input::mouseReleased(button)) reader.release(button);
  }
  if (float wheel = input::wheel(); wheel != 0) reader.scroll(wheel * 10);
}

}  // namespace

// The interface on the screen comes before that in the world, which is searched only if nothing
// was hit and there is a main camera.
Ref<SceneObject> pointer::objectAt(Vec2 screen) {
  SceneObject* found = frontmost(true, screen, screen);
  if (!found)
    if (Ref<CameraView> camera = CameraView::main())
      found = frontmost(false, camera->toWorld(screen), screen);
  return Ref<SceneObject>(found);
}

// Gives the starting point of a press that is still held but has no active target: it was
// destroyed or deactivated, or the press hit nothing.
std::optional<Vec2> pointer::lostPress(int finger) {
  for (const Pointer& pointer : pointers.all)
    if (const Press& p = pointer.presses[0]; pointer.id == finger && p.isDown)
      if (!p.target || !p.target->isActiveInHierarchy()) return p.at;
  return {};
}

bool pointer::isOverInterface() {
  if (pointers.overFrame == time::frameNumber()) return pointers.isOver;
  const std::vector<input::Touch>& touches = input::touches();
  // With several touches, one over the interface is enough.
  return cachedOverInterface(
      touches.empty() ? bool(objectAt(input::mouse()))
                      : std::any_of(touches.begin(), touches.end(), [](const input::Touch& t) {
                          return bool(underFinger(t.position));
                        }));
}

// First notes what is under the pointers, since a press may change that.
void Interface::readPointers() {
  std::vector<input::Touch> touches = input::touches();
  if (touches.empty()) {
    const Ref<SceneObject> under = pointer::objectAt(input::mouse());
    // If a press then closes the window under the mouse, the pointer still counts as over the
    // interface for the rest of the frame.
    cachedOverInterface(bool(under));
    return readMouse(under);
  }
  // Called only to fill the cache for this frame before the touches take effect.
  pointer::isOverInterface();
  pointers.mouseIsUsed = false;
  for (const input::Touch& touch : touches) readTouch(touch);
}

void Interface::showHovered() {
  for (const Ref<SceneObject>& object : pointers.hovered)
    if (const Ref<Control> control = object ? object->get<Control>() : nullptr) showState(*control);
}

// The fresh state again has the mouse at index 0. Presses still held are dropped without telling
// their components.
void Interface::forgetPointers() { pointers = {}; }

}  // namespace engine
