#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {

// Something that players select and use.
class Control : public Component, public PointerListener {
 public:
  // Where arrows and sticks lead from here. None: neither from here nor to here; a press does not
  // select it either.
  NESTED_ENUM(Navigation, None, Automatic, Explicit)
  Navigation navigation = Navigation::Automatic;
  Ref<Control> up, down, left, right;  // kept while navigation is something else

  // Look
  Ref<Graphic> graphic;  // shows the states below; none: the object's own
  NESTED_ENUM(Look, None, Tint, Pictures)
  Look look = Look::Tint;
  Colour normalTint, overTint{1.08f, 1.08f, 1.08f, 1}, pressedTint{0.85f, 0.85f, 0.85f, 1},
      selectedTint, offTint{1, 1, 1, 0.45f};
  Ref<Picture> normalPicture, pressedPicture, selectedPicture, offPicture;  // none: the normal one
  Vec2 pressedShift;            // of what lies below the object
  Ref<SceneObject> focusFrame;  // shown while it is selected by keys or gamepad

  Event<> onSelected, onDeselected;

  bool interactable() const { return interactable_; }
  void interactable(bool on);
  bool isUsable() const;  // interactable, active, and no group forbids it
  bool isSelected() const;
  // Where the selection goes from here; none: it stays.
  Ref<Control> neighbour(Int2 direction) const;

  // Enter, or A on a gamepad, while it is selected.
  virtual void submitted() {}
  // False: the selection moves on.
  virtual bool steered(Int2 /*direction*/) { return false; }
  virtual void selected();
  virtual void deselected();

  // Classes that override these call them too.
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
  Vec2 shift() const;  // of what lies below the object
  double pressChanged_ = -1;
};

class Button : public Control {
 public:
  Event<> onClick;
  void click();  // as a player would, when it is usable
  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
};

class Toggle : public Control {
 public:
  Ref<Graphic> mark;     // shown while it is on
  Ref<Graphic> offMark;  // shown while it is off
  std::string group;     // of all toggles of a group below one parent, only one is on
  Event<bool> onChanged;

  bool value() const { return value_; }
  void value(bool on);  // raises onChanged when it differs
  void setSilent(bool on);
  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
  void created() override;

 private:
  void showValue();
  bool value_ = false;
};

}  // namespace engine
