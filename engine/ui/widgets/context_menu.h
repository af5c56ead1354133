#pragma once

#include <functional>

#include "engine/ui/control.h"

namespace engine {

class MenuRow;

struct MenuItem {
  std::string name;         // rich text
  std::string templateKey;  // kind of row; empty: "row"
  bool visible = true, interactable = true;
  std::function<void()> action;
  Ref<Picture> icon;
  std::vector<MenuItem> items;  // submenu
};

// Opens a menu for the right button. A press elsewhere closes it. Escape and B only close the
// innermost submenu.
class ContextMenu : public Component, public PointerListener {
 public:
  // An inactive object, copied for each menu. Its children are the kinds of rows: "row" and others.
  Ref<SceneObject> listTemplate;
  bool opensOnRightClick = true;
  bool opensOnKey = true;  // the menu key, while the selection is below its object
  std::vector<MenuItem> items;
  Event<> onClosed;

  // Opens the menu on a canvas, as close to the position as possible. False: no item is visible.
  bool open(const RectTransform& canvas, Vec2 screen);
  void close();
  bool isOpen() const { return !levels_.empty(); }

  bool pointerClicked(const PointerEvent&) override;
  void frame() override;
  void disabled() override;

 private:
  friend class MenuRow;
  friend struct Interface;
  struct Level {
    Ref<SceneObject> panel;
    Ref<MenuRow> openedBy;  // in the previous level; empty for the first
  };
  void openLevel(const std::vector<MenuItem>& items, const Ref<MenuRow>& openedBy, Rect beside);
  void closeFrom(std::size_t level);
  std::size_t levelOf(const SceneObject& row) const;
  void enter(MenuRow& row, bool selectFirst);  // opens its submenu and closes others
  void choose(MenuRow& row);

  std::vector<Level> levels_;
  Ref<SceneObject> layer_;  // in front of everything; catches presses outside the menus
  Ref<SceneObject> selectedBefore_;
};

// One item of an open menu.
class MenuRow : public Button {
 public:
  Ref<Label> text;
  Ref<Image> icon;
  Ref<SceneObject> arrow;  // shown if there is a submenu

  const MenuItem& item() const { return item_; }
  void submitted() override;
  bool steered(Int2 direction) override;
  void pointerEntered(const PointerEvent&) override;
  bool pointerClicked(const PointerEvent&) override;

 private:
  friend class ContextMenu;
  MenuItem item_;
  Ref<ContextMenu> menu_;
};

}  // namespace engine
