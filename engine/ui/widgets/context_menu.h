#pragma once

#include <functional>

#include "engine/ui/control.h"

namespace engine {

class MenuRow;

struct MenuItem {
  std::string name;         // rich text
  std::string templateKey;  // the kind of row that shows it; empty: "row"
  bool visible = true, interactable = true;
  std::function<void()> action;
  Ref<Picture> icon;
  std::vector<MenuItem> items;  // a menu of its own
};

// Opens a menu where something is pressed with the right button. A press beside it closes it;
// Escape and B close only the innermost of nested ones.
class ContextMenu : public Component, public PointerListener {
 public:
  // Inactive. Each menu is a copy of it; its children are the kinds of rows: "row", and those that
  // items name.
  Ref<SceneObject> listTemplate;
  bool opensOnRightClick = true;
  bool opensOnKey = true;  // the menu key, while the selection lies below its object
  std::vector<MenuItem> items;
  Event<> onClosed;

  // Within a canvas, as near to the place as the screen has room. False: no item is visible.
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
    Ref<MenuRow> openedBy;  // of the level before; none: the first
  };
  void openLevel(const std::vector<MenuItem>& items, const Ref<MenuRow>& openedBy, Rect beside);
  void closeFrom(std::size_t level);
  std::size_t levelOf(const SceneObject& row) const;
  void enter(MenuRow& row, bool selectFirst);  // opens its menu, and closes what lies further in
  void choose(MenuRow& row);

  std::vector<Level> levels_;
  Ref<SceneObject> layer_;  // above everything; it takes what is pressed beside the menus
  Ref<SceneObject> selectedBefore_;
};

// One item of an open menu.
class MenuRow : public Button {
 public:
  Ref<Label> text;
  Ref<Image> icon;
  Ref<SceneObject> arrow;  // shown when it leads on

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
