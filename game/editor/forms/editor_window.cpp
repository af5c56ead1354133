/*
 * Shows and hides editor windows by activating their objects, and uses each window's list of
 * windows opened from it. While one of those is active, closing the outer window only shakes the
 * inner one. Raising a window raises the listed ones after it, and closeInnerWindows goes down
 * through them. Entries stay listed after an inner window closes, and are dropped at the next
 * attempt to close the outer one.
 */
#include "game/editor/forms/editor_window.h"

#include <limits>

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_Window, headerText, rich_header, contentRoot, lineColor_odd, lineColor_even,
          Btn_Close)

using engine::Ref;

void InEditor_UI_Window::Show(const std::optional<std::string>& headerTextOverride) {
  // Set before activation, so that started does not hide a window that has just been shown.
  _isInitialized = true;
  if (rich_header)
    rich_header->text(headerTextOverride
                          ? inPlayersLanguage(*headerTextOverride)
                          : engine::texts::tryTranslate(headerText).value_or(headerText));
  const Ref<engine::SceneObject> root = &object();
  root->setActive(true);
  bringToFront();
  engine::tween::kill(root, true);
  root->localScale(1);
  engine::tween::punchScale(root, {0.015f, 0.015f}, 0.3f);
}

void InEditor_UI_Window::Btn_Close() {
  if (!shakeInnerWindow()) object().setActive(false);
}

bool InEditor_UI_Window::shakeInnerWindow() {
  for (; !openedWindows.empty(); openedWindows.pop_back()) {
    const Window& inner = openedWindows.back();
    if (!inner || !inner->object().isActiveInHierarchy()) continue;
    const Ref<engine::SceneObject> shaken = &inner->object();
    engine::tween::kill(shaken, true);  // two shakes at once would leave the window displaced
    engine::tween::shakePosition(shaken, 7, 0.4f, 17);
    return true;
  }
  return false;
}

void InEditor_UI_Window::OpenSubWindow(const Window& window) {
  // A window opened twice is listed once and keeps its old place in the list.
  if (!std::ranges::count(openedWindows, window)) openedWindows.push_back(window);
  if (window) window->bringToFront();
}

// Includes the windows opened from it, which stay above it.
void InEditor_UI_Window::bringToFront() {
  object().siblingIndex(std::numeric_limits<int>::max());
  for (const Window& inner : openedWindows)
    if (inner) inner->bringToFront();
}

void InEditor_UI_Window::closeInnerWindows() {
  // The list is emptied first, so windows that list each other cannot recurse forever.
  for (const Window& inner : std::exchange(openedWindows, {})) {
    if (!inner) continue;
    inner->closeInnerWindows();
    inner->object().setActive(false);
  }
}

void InEditor_UI_Window::UpdateLinesColor() {
  if (!contentRoot) return;
  bool isOdd = false;
  for (const engine::SceneObject* row : contentRoot->children()) {
    const Ref<engine::Image> back = row->get<engine::Image>();
    // Skipped rows do not advance the alternation, so the visible stripes stay regular.
    if (!row->isActiveInHierarchy() || !back) continue;
    back->colour = isOdd ? lineColor_odd : lineColor_even;
    isOdd = !isOdd;
  }
}

void InEditor_UI_Window::ApplyInitialHiddenStateAfterSpawn() {
  if (!_isInitialized) Btn_Close();
}

void InEditor_UI_Window::started() {
  if (object().isActiveInHierarchy()) ApplyInitialHiddenStateAfterSpawn();
  _isInitialized = true;
}
