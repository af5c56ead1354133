/*
 * Keeps scroll views in step with the selected control, and hands drags and gamepad buttons to
 * whoever should receive them. Some components check the selection every frame, while others wait
 * for a control's onSelected event and then move the scroll bar or view. DropdownNavigation works
 * in pairs of calls: Activate once the list exists, Cancel when it closes. Scrolling over time
 * uses unscaled time, so it does not depend on the game's time scale.
 */
#include "game/ui/kit/scrolling.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/clicks.h"

COMPONENT(DropdownAutoscroller, dropdown)
COMPONENT(DropdownNavigation, _dropdown, selectFirstItem, Activate, Cancel, MoveScrollRect)
COMPONENT(ForceScroll, scroll, scrollValue, smoothValue, onlyGamepad)
COMPONENT(ScrollViewAutoScroller, scrollRect, scrollSpeed)
COMPONENT(RemoveEventTrigger_ByPlatform, Bubble, DisableEventTriggerWhileDragging, eventTrigger)
COMPONENT(CustomSelectInput, OnPress_L3, OnPress_R3, OnPress_A, OnPress_X)

using engine::Control;
using engine::PointerEvent;
using engine::Ref;
using engine::SceneObject;
namespace selection = engine::selection;

// --- Open lists ---

void DropdownAutoscroller::frame() {
  if (!dropdown) dropdown = get<engine::Dropdown>();
  if (!dropdown->isOpen() || !KeyBinding::menusUseGamepad()) return;
  const SceneObject& whole = dropdown->object();
  const auto entry = selection::get();
  if (!entry || !entry->isBelow(whole) || !entry->name.starts_with("Item ")) return;
  const auto view = entry->getInParents<engine::ScrollView>();
  if (!view || !view->bar || !view->bar->object().isActive()) return;
  const auto pointed = engine::pointer::objectAt(KeyBinding::MousePosition());
  // While the mouse pointer is over the list, its position is left alone.
  if (pointed && pointed->isBelow(view->viewport->object())) return;

  // Only active siblings count. For the third of five, before is 2 and the bar gets 1 - 2/4 = 0.5;
  // the first gives 1, the last 0. A single entry would divide by zero, hence the check for two.
  int entries = 0, before = 0;
  for (const SceneObject* sibling : entry->parent()->children()) {
    if (sibling == entry.get()) before = entries;
    entries += sibling->isActive();
  }
  if (entries >= 2) view->bar->value(1 - float(before) / float(entries - 1));
}

// The list must already be open, because its "Dropdown List" child is used without a check.
// Unusable entries are skipped, so the links join the usable ones directly.
void DropdownNavigation::Activate() {
  engine::log::info("Activate! ", &object());
  if (!_dropdown) _dropdown = get<engine::Dropdown>();
  if (!_dropdown) return engine::log::warning("DROPDOWN NOT FOUND!");
  scrollRect = _dropdown->object().child("Dropdown List")->getInChildren<engine::ScrollView>();
  contentContainer = &scrollRect->content->object();

  Ref<Control> previous;
  for (int i = 0; i < contentContainer->childCount(); ++i) {
    const auto entry = contentContainer->child(i)->get<Control>();
    if (!entry || !entry->isUsable()) continue;
    if (selectFirstItem && !previous) selection::set(&entry->object());
    entry->navigation = Control::Navigation::Explicit;
    entry->up = previous;
    if (previous) previous->down = entry;
    // The index counts all children, skipped ones too, because MoveScrollRect looks the entry up
    // with child(index).
    entry->onSelected.add(this, [this, i] { MoveScrollRect(i); });
    previous = entry;
  }
  // Up from the dropdown now leads to the last usable entry, and the old target is kept for
  // Cancel. A second Activate without Cancel would save a list entry as that target.
  if (previous) prevSelectUp = std::exchange(_dropdown->up, previous);
}

void DropdownNavigation::MoveScrollRect(int index) {
  engine::log::info("MoveScrollRect : " + std::to_string(index));
  // Not for a pointer: the entry would move away under the finger that presses it.
  if (scrollRect && selection::isShown())
    scrollRect->show(*contentContainer->child(index)->get<engine::RectTransform>());
}

void DropdownNavigation::Cancel() {
  if (!_dropdown) return;
  if (prevSelectUp) _dropdown->up = prevSelectUp;
  if (_dropdown->isActiveAndEnabled()) selection::set(&_dropdown->object());
}

// --- Following the selection ---

void ForceScroll::created() { get<Control>()->onSelected.add(this, &ForceScroll::onSelected); }

void ForceScroll::onSelected() {
  if ((onlyGamepad && !KeyBinding::menusUseGamepad()) ||
      std::abs(scroll->value() - scrollValue) < 0.05f)
    return;
  // Stops a glide that is still running, so that two routines never move the bar at once.
  stopAllRoutines();
  start(glide());
}

// Needs a positive smoothValue, since the loop ends only when value equals goal. At 2, the way
// from 0 to 1 takes half a second.
engine::Routine ForceScroll::glide() {
  const float goal = std::clamp(scrollValue, 0.f, 1.f);
  for (float value = scroll->value(); value != goal;) {
    value = engine::moveToward(value, goal, smoothValue * engine::time::unscaledDelta());
    scroll->value(value);
    co_await engine::frameEnd();
  }
}

void ScrollViewAutoScroller::created() {
  if (!scrollRect) scrollRect = get<engine::ScrollView>();
  contentRect = scrollRect->content;
  viewportRect = scrollRect->viewport ? scrollRect->viewport : get<engine::RectTransform>();
}

void ScrollViewAutoScroller::frame() {
  const auto selected = selection::get();
  if (!selected || !selection::isShown() || !selected->isBelow(contentRect->object())) return;
  const auto rect = selected->get<engine::RectTransform>();
  if (!rect) return;
  const engine::Rect target = rect->onScreen(), view = viewportRect->onScreen();
  // Positive if the entry sticks out at the top, negative if only at the bottom, 0 if it is in
  // view. The top wins for an entry taller than the view.
  const float above = target.max().y - view.max().y;
  const float overshoot = above > 0 ? above : std::min(0.f, target.y - view.y);
  const float hidden = contentRect->onScreen().height - view.height;
  if (std::abs(overshoot) <= 0.01f || hidden <= 0) return;

  const engine::Vec2 now = scrollRect->value();
  // Dividing by the hidden height turns a screen distance into a share of the scroll range. With
  // 600 hidden, an entry 60 below the view lowers the goal by 0.1.
  const float goal = std::clamp(now.y + overshoot / hidden, 0.f, 1.f);
  scrollRect->value(
      {now.x, engine::moveToward(now.y, goal, scrollSpeed * engine::time::unscaledDelta())});
}

// --- Drags ---

void RemoveEventTrigger_ByPlatform::setDragging(bool on) {
  dragging = on;
  if (!eventTrigger) eventTrigger = get<RightClick>();
  if (DisableEventTriggerWhileDragging && eventTrigger) eventTrigger->setEnabled(!on);
}

// If no list takes the drag, it still counts as a click, even if the pointer moves a little.
bool RemoveEventTrigger_ByPlatform::dragBegan(const PointerEvent& event) {
  // Offers the drag to the parents from the nearest outward and stops at the first listener that
  // takes it.
  for (auto above = object().parent(); Bubble && above && !list_; above = above->parent())
    for (const auto& listener : above->getAll<PointerListener>())
      if (!list_ && listener->dragBegan(event)) list_ = listener;
  // With Bubble off, the drag is taken here and passed to nobody.
  setDragging(list_ || !Bubble);
  return dragging;
}

void RemoveEventTrigger_ByPlatform::dragged(const PointerEvent& event) {
  if (list_) list_->dragged(event);
}

void RemoveEventTrigger_ByPlatform::dragEnded(const PointerEvent& event) {
  // Empties list_ before the call, so the same drag cannot be ended twice.
  if (const auto list = std::exchange(list_, {})) list->dragEnded(event);
  setDragging(false);
}

void RemoveEventTrigger_ByPlatform::disabled() {
  // Ends an unfinished drag with an empty event. Otherwise the list would still wait for its end
  // and eventTrigger would stay disabled.
  if (dragging) dragEnded({});
}

// --- Buttons ---

void CustomSelectInput::Register() {
  if (const auto loop = CustomUpdateManager::Instance)
    loop->Register(this, *this, CustomUpdateManager::UpdateTypes::Normal, -1);
}

void CustomSelectInput::UpdateFunction() {
  // Only the object itself counts, not a selected child. This is checked once, so a handler that
  // moves the selection does not hold back the other events of this frame.
  if (!KeyBinding::Instance || selection::get() != &object()) return;
  const InputDataTriggers pressed = KeyBinding::Instance->InputData().WasPressed;
  if (pressed.Btn_RS.triggered()) OnPress_R3();
  if (pressed.Btn_LS.triggered()) OnPress_L3();
  if (pressed.Btn_A.triggered()) OnPress_A();
  if (pressed.Btn_X.triggered()) OnPress_X();
}
