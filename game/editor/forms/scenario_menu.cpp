/*
 * Shows a context menu at the pointer and creates the items for it. The menu component is looked
 * up once, when the presenter is created; each request then collects fresh items from the caller,
 * checks that something is visible and opens the menu on the outermost canvas. A request that
 * cannot be met returns false and leaves the previous items in place.
 */
#include "game/editor/forms/scenario_menu.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_ScenarioWidgetsContextMenuPresenter)

using engine::Ref;
using Presenter = InEditor_ScenarioWidgetsContextMenuPresenter;
using Items = InEditor_WidgetsContextMenuItems;

namespace {

// Climbs from canvas to canvas until no ancestor has another one. An empty canvas gives an empty
// result, which TryShow reports.
Ref<engine::Canvas> rootOf(Ref<engine::Canvas> canvas) {
  while (const auto parent = canvas ? canvas->object().parent() : nullptr) {
    // The search starts at the parent of the current canvas, so each step moves up and the loop
    // ends.
    const auto above = parent->getInParents<engine::Canvas>();
    if (!above) break;
    canvas = above;
  }
  return canvas;
}

}  // namespace

void Presenter::created() {
  _menu = get<engine::ContextMenu>();
  // The menu's own triggers are turned off, because they would bypass TryShow and show items that
  // were not rebuilt for this click.
  if (_menu) _menu->opensOnRightClick = _menu->opensOnKey = false;
}

bool Presenter::TryShow(const engine::PointerEvent& eventData, const Ref<engine::Canvas>& canvas,
                        const std::function<void(std::vector<engine::MenuItem>&)>& build) {
  if (!build || !_menu) return false;
  if (!_menu->listTemplate) {
    engine::log::warning(
        "[ScenarioContextMenu] У компонента ContextMenu не назначен Template (ContextMenuView).");
    return false;
  }
  const Ref<engine::Canvas> root = rootOf(canvas);
  if (!root) {
    engine::log::warning("[ScenarioContextMenu] Canvas не найден.");
    return false;
  }
  const auto rect = root->get<engine::RectTransform>();
  if (!rect) return false;
  std::vector<engine::MenuItem> items;
  build(items);
  // This is also true for an empty list. Items that are all hidden count as no items, so no blank
  // menu appears.
  if (std::ranges::none_of(items, &engine::MenuItem::visible)) return false;
  _menu->items = std::move(items);
  return _menu->open(*rect, eventData.position);
}

void Presenter::CloseIfOpen() {
  if (_menu) _menu->close();
}

engine::MenuItem Items::Delimiter() {
  // The same text serves as name and as template key. The item cannot be clicked and has no
  // action.
  return {.name = DelimiterName, .templateKey = DelimiterName, .interactable = false};
}

engine::MenuItem Items::Clickable(const std::string& displayName,
                                  const std::function<void()>& onChosen, bool interactable,
                                  const std::string& templateKey) {
  // The name is translated here, so callers pass the untranslated text. Destructive gets its
  // translation through this call too and must not translate first.
  return {.name = inPlayersLanguage(displayName),
          .templateKey = templateKey,
          .interactable = interactable,
          .action = onChosen};
}

engine::MenuItem Items::Destructive(const std::string& displayName,
                                    const std::function<void()>& onChosen, bool interactable) {
  return Clickable(displayName, onChosen, interactable, DestructiveTemplateKey);
}
