/*
 * Builds a popup menu from a tree of items, one panel for each open level, on a layer that covers
 * the canvas. open() creates the layer and the first level; rows then call enter() to open
 * submenus and choose() to run an action. levels_ is the stack of open panels, and closing goes
 * through closeFrom(), which removes a level with all levels above it. When the last one goes, the
 * layer is destroyed and the earlier selection returns.
 */
#include "engine/ui/widgets/context_menu.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/tree.h"

namespace engine {

namespace {

// Not emptied when the menu closes, so isOpen() has to be asked as well.
Ref<ContextMenu> opened;  // only one can be open

}  // namespace

// Closes the menus if any button is pressed outside them.
class MenuCurtain : public Component, public PointerListener {
 public:
  bool pointerPressed(const PointerEvent&) override {
    if (opened) opened->close();
    return true;
  }
};

}  // namespace engine

COMPONENT(engine::ContextMenu, listTemplate, opensOnRightClick, opensOnKey, onClosed)
COMPONENT(engine::MenuRow, text, icon, arrow)
COMPONENT(engine::MenuCurtain)

namespace engine {

bool Interface::closeMenu() {
  if (!opened || !opened->isOpen()) return false;
  // With a single level left, this closes the whole menu.
  opened->closeFrom(opened->levels_.size() - 1);
  return true;
}

// --- The menu ---

bool ContextMenu::open(const RectTransform& canvas, Vec2 screen) {
  if (std::ranges::none_of(items, &MenuItem::visible) || !listTemplate) return false;
  // Closing comes before selectedBefore_ is read, because it restores the selection from before
  // the old menu. It also clears the levels and the layer if this same menu was open.
  if (opened) opened->close();
  Interface::closeList();
  selectedBefore_ = selection::last();
  layer_ = createObject("menus", Ref(const_cast<SceneObject*>(&canvas.object())));
  if (!layer_) return false;
  layer_->add<RectTransform>().stretch(-4000, -4000, -4000, -4000);
  layer_->add<Canvas>().order = 31000;
  // Fully transparent: the layer catches presses without hiding what is behind it.
  layer_->add<Image>().colour = {0, 0, 0, 0};
  layer_->add<MenuCurtain>();
  opened = this;
  // A rectangle without size, so that a point is treated like the row beside which a submenu
  // opens.
  openLevel(items, {}, {screen.x, screen.y, 0, 0});
  return true;
}

void ContextMenu::close() {
  if (isOpen()) closeFrom(0);
}

void ContextMenu::disabled() { close(); }

// The level must exist. Closing level 1 of three removes levels 2 and 1 and selects the row in
// level 0 that had opened level 1.
void ContextMenu::closeFrom(std::size_t level) {
  // Copied, because the loop removes the level that holds it.
  const Ref<MenuRow> row = levels_[level].openedBy;
  while (levels_.size() > level) {
    destroy(levels_.back().panel);
    levels_.pop_back();
  }
  if (!levels_.empty()) {
    if (row) selection::set(&row->object());
    return;
  }
  destroy(std::exchange(layer_, {}));
  if (selectedBefore_) selection::set(selectedBefore_);
  // Comes last, when isOpen() is already false, so a handler finds the menu fully closed.
  onClosed();
}

bool ContextMenu::pointerClicked(const PointerEvent& event) {
  if (event.button != 1 || !opensOnRightClick) return false;
  const RectTransform* canvas = Interface::rootOf(object());
  return canvas && open(*canvas, event.position);
}

void ContextMenu::frame() {
  if (!opensOnKey || !input::keyPressed("Menu")) return;
  const Ref<SceneObject> selected = selection::get();
  const RectTransform* canvas = Interface::rootOf(object());
  if (selected && canvas && selected->isBelow(object()))
    open(*canvas, selected->get<RectTransform>()->onScreen().centre());
}

// --- Levels ---

std::size_t ContextMenu::levelOf(const SceneObject& row) const {
  const auto holds = [&](const Level& level) { return row.isBelow(*level.panel); };
  // Gives levels_.size() if no panel holds the row.
  return std::size_t(std::ranges::find_if(levels_, holds) - levels_.begin());
}

void ContextMenu::openLevel(const std::vector<MenuItem>& items, const Ref<MenuRow>& openedBy,
                            Rect beside) {
  const Ref<SceneObject> panel = spawn(listTemplate, layer_);
  if (!panel) return;
  levels_.push_back({panel, openedBy});
  // The kinds are noted before any row is added, since the rows become children of the same panel.
  // They are destroyed once all rows are copied from them.
  std::vector<Ref<SceneObject>> kinds;
  for (SceneObject* kind : panel->children()) kinds.emplace_back(kind);
  Ref<MenuRow> first, previous;
  for (const MenuItem& item : items) {
    if (!item.visible) continue;
    const Ref<SceneObject> kind =
        panel->child(item.templateKey.empty() ? "row" : item.templateKey.c_str());
    // An unknown key falls back to the first kind.
    const Ref<SceneObject> object = spawn(kind ? kind : kinds.front(), panel);
    object->setActive(true);
    const Ref<MenuRow> row = object->get<MenuRow>();
    if (!row) continue;  // a separator
    // The row keeps its own copy of the item, including the submenu, so it doesn't depend on the
    // list passed in.
    row->item_ = item;
    row->menu_ = this;
    row->interactable(item.interactable);
    if (row->text) row->text->text(item.name);
    if (row->icon) {
      row->icon->picture = item.icon;
      row->icon->setEnabled(bool(item.icon));
    }
    if (row->arrow) row->arrow->setActive(!item.items.empty());
    // Disabled rows are shown but left out of the chain. With A, disabled B and C, down leads from
    // A to C, and the ends are joined below. A single usable row leads to itself.
    if (!item.interactable) continue;
    row->navigation = Control::Navigation::Explicit;
    row->up = previous;
    if (previous) previous->down = row;
    if (!first) first = row;
    previous = row;
  }
  if (first) {  // from the last to the first, and back
    first->up = previous;
    previous->down = first;
  }
  for (const Ref<SceneObject>& kind : kinds) destroy(kind);
  panel->setActive(true);

  RectTransform& rect = *panel->get<RectTransform>();
  // The size depends on the rows just added and is needed now to place the panel.
  layout::rebuild(&rect);
  const Vec2 size = rect.onScreen().size(), room = window::size();
  // Screen y grows upwards. In a window 1920 wide, a panel of 200 beside a row ending at 1800
  // would reach 2000, so it goes to the row's left. A panel 300 high beside a top edge at 250 gets
  // its top at 300 and ends at the bottom of the window.
  const bool fitsRight = beside.max().x + size.x <= room.x, fitsBelow = beside.max().y >= size.y;
  const Vec2 corner{fitsRight ? beside.max().x : std::max(0.f, beside.x - size.x),
                    fitsBelow ? beside.max().y : std::min(room.y, size.y)};
  // The corner is the top left one, but the position is that of the pivot. For a size of 200 by
  // 300 and a pivot in the middle, this adds 100 and subtracts 150.
  panel->position(corner + Vec2{size.x * rect.pivot.x, size.y * (rect.pivot.y - 1)});
  if (first) selection::set(&first->object());  // where arrow keys start
}

void ContextMenu::enter(MenuRow& row, bool selectFirst) {
  const std::size_t next = levelOf(row.object()) + 1;
  const bool isOpenAlready = next < levels_.size() && levels_[next].openedBy == &row;
  // Moving over the row again must not rebuild its submenu.
  if (isOpenAlready) return;
  if (next < levels_.size()) closeFrom(next);
  if (row.item_.items.empty()) return;
  openLevel(row.item_.items, &row, row.get<RectTransform>()->onScreen());
  // openLevel() has selected the submenu's first row. When the pointer only hovers, the selection
  // returns to the row under it.
  if (!selectFirst) selection::set(&row.object());
}

void ContextMenu::choose(MenuRow& row) {
  if (!row.item_.items.empty()) return enter(row, true);
  // Copied, because close() destroys the row. The action runs after onClosed and may open another
  // menu.
  const std::function<void()> action = row.item_.action;
  close();
  if (action) action();
}

// --- Rows ---

void MenuRow::submitted() {
  if (menu_ && isUsable()) menu_->choose(*this);
}

bool MenuRow::steered(Int2 direction) {
  if (direction.x > 0 && !item_.items.empty()) menu_->enter(*this, true);
  // Left closes the level of this row and so returns to its parent. In the first level there is
  // nothing to return to.
  if (const std::size_t level = menu_->levelOf(object()); direction.x < 0 && level > 0)
    menu_->closeFrom(level);
  // Horizontal steps count as handled even if nothing opened or closed; vertical ones are left to
  // the links set in openLevel().
  return direction.x != 0;
}

void MenuRow::pointerEntered(const PointerEvent& event) {
  Button::pointerEntered(event);
  if (menu_ && isUsable()) menu_->enter(*this, false);
}

bool MenuRow::pointerClicked(const PointerEvent& event) {
  // Other buttons are taken as well, but do nothing.
  if (event.button == 0) submitted();
  return true;
}

}  // namespace engine
