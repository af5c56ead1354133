#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {

// An element that players can select and use.
class Control : public Component, public PointerListener {
 public:
  // Where arrow keys and sticks lead. None: neither from nor to this control, and no selection by a
  // press.
  NESTED_ENUM(Navigation, None, Automatic, Explicit)
  Navigation navigation = Navigation::Automatic;
  Ref<Control> up, down, left, right;  // for Explicit

  // Look
  Ref<Graphic> graphic;  // shows the states below; empty: the object's own
  NESTED_ENUM(Look, None, Tint, Pictures)
  Look look = Look::Tint;
  Colour normalTint, overTint{1.08f, 1.08f, 1.08f, 1}, pressedTint{0.85f, 0.85f, 0.85f, 1},
      selectedTint, offTint{1, 1, 1, 0.45f};
  Ref<Picture> normalPicture, pressedPicture, selectedPicture, offPicture;  // empty: the normal one
  Vec2 pressedShift;            // moves what is below the object
  Ref<SceneObject> focusFrame;  // shown while it is selected by keys or gamepad

  Event<> onSelected, onDeselected;

  bool interactable() const { return interactable_; }
  void interactable(bool on);
  bool isUsable() const;  // interactable, active, and not disabled by a group
  bool isSelected() const;
  // Returns the control to which the selection moves from here, or an empty reference if it stays.
  Ref<Control> neighbour(Int2 direction) const;

  // Called for Enter, or A on a gamepad, while it is selected.
  virtual void submitted() {}
  // Called for arrow keys and sticks. If it returns false, the selection moves.
  virtual bool steered(Int2 /*direction*/) { return false; }
  virtual void selected();
  virtual void deselected();

  // Overrides of these must call them.
  void created() override;
  void enabled() override;
  void disabled() override;
  void pointerEntered(const PointerEvent&) override;
  void pointerLeft(const PointerEvent&) override;
  bool pointerPressed(const PointerEvent&) override;
  void pointerReleased(const PointerEvent&) override;

 protected:
  friend struct Interface;
  void showState();
  virtual bool showsFocus() const;
  bool interactable_ = true, over_ = false, pressed_ = false;

 private:
  void press(bool on);
  float fade() const;  // of the whole control
  Vec2 shift() const;  // moves what is below the object
  double pressChanged_ = -1;
};

class Button : public Control {
 public:
  Event<> onClick;
  void click();  // like a click by the player, if it is usable
  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
};

class Toggle : public Control {
 public:
  Ref<Graphic> mark;     // shown while on
  Ref<Graphic> offMark;  // shown while off
  std::string group;     // only one toggle of a group can be on, among those below the same parent
  Event<bool> onChanged;

  bool value() const { return value_; }
  void value(bool on);  // raises onChanged if it changes
  void setSilent(bool on);
  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
  void created() override;

 private:
  void showValue();
  bool value_ = false;
};

}  // namespace engine
