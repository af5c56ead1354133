#pragma once

#include "engine/ui/graphic.h"

namespace engine {

struct PointerEvent {
  Vec2 position, pressedAt, moved;  // pixels of the screen from the lower left
  int button = 0;                   // 0 left or touch, 1 right, 2 middle
  int clicks = 1;
  float wheel = 0;
  bool fromTouch = false;
  Ref<SceneObject> target;
};

// Hears of the pointer. Events climb to the first parent that handles them: true.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  virtual void pointerEntered(const PointerEvent&) {}  // from a mouse only
  virtual void pointerLeft(const PointerEvent&) {}
  virtual bool pointerPressed(const PointerEvent&) { return false; }
  virtual bool pointerReleased(const PointerEvent&) { return false; }
  virtual bool pointerClicked(const PointerEvent&) { return false; }
  virtual bool dragBegan(const PointerEvent&) { return false; }
  virtual bool dragged(const PointerEvent&) { return false; }
  virtual bool dragEnded(const PointerEvent&) { return false; }
  virtual bool scrolled(const PointerEvent&) { return false; }
};

// What the whole interface has selected: one control or none. It never selects by itself.
namespace selection {
Ref<SceneObject> get();
void set(const Ref<SceneObject>& object);  // raises deselected and selected inside the call
void clear();
bool pointerIsOverInterface();  // also in the frame of the press
}  // namespace selection

// Something that players select and use.
class Control : public Component, public PointerListener {
 public:
  NESTED_ENUM(Navigation, None, Automatic, Explicit)
  Navigation navigation = Navigation::Automatic;
  Ref<Control> up, down, left, right;  // kept while navigation is something else
  Ref<Graphic> graphic;                // shows the states below
  NESTED_ENUM(Look, None, Tint, Pictures)
  Look look = Look::Tint;
  Colour normalTint, overTint{1.08f, 1.08f, 1.08f, 1}, pressedTint{0.85f, 0.85f, 0.85f, 1},
      selectedTint{1.08f, 1.08f, 1.08f, 1}, offTint{1, 1, 1, 0.45f};
  Ref<Picture> normalPicture, pressedPicture, selectedPicture, offPicture;
  Ref<SceneObject> focusFrame;  // shown while it is selected

  Event<> onSelected, onDeselected;

  bool interactable() const { return interactable_; }
  void interactable(bool on);
  bool isUsable() const;  // interactable, active, and no group forbids it
  bool isSelected() const;

  // Enter, or A on a gamepad, while it is selected.
  virtual void submitted() {}
  // False: the selection moves on.
  virtual bool steered(Int2 /*direction*/) { return false; }
  virtual void selected();
  virtual void deselected();

  void enabled() override;
  void disabled() override;
  void pointerEntered(const PointerEvent&) override;
  void pointerLeft(const PointerEvent&) override;
  bool pointerPressed(const PointerEvent&) override;
  bool pointerReleased(const PointerEvent&) override;

 protected:
  void showState();
  bool interactable_ = true, over_ = false, pressed_ = false;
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
  Ref<Graphic> mark;  // shown while it is on
  std::string group;  // one of a group is on
  Event<bool> onChanged;

  bool value() const { return value_; }
  void value(bool on);  // raises onChanged when it differs
  void setSilent(bool on);
  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
  void enabled() override;

 private:
  bool value_ = false;
};

class Slider : public Control {
 public:
  float least = 0, most = 1;
  bool wholeNumbers = false;
  float step = 0.1f;  // of one press of an arrow, share of the range
  Ref<RectTransform> fillRect, handleRect;
  Event<float> onChanged;

  float value() const { return value_; }
  void value(float v);
  void setSilent(float v);
  bool steered(Int2 direction) override;
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  bool dragged(const PointerEvent&) override;
  void enabled() override;

 private:
  void follow(const PointerEvent&);
  void place();
  float value_ = 0;
};

class ScrollBar : public Control {
 public:
  bool vertical = true;
  Ref<RectTransform> handleRect;
  Event<float> onChanged;

  float value() const { return value_; }  // 1: the top
  void value(float v);
  float share() const { return share_; }  // how much of the content is seen
  void share(float s);
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  bool dragged(const PointerEvent&) override;

 private:
  void place();
  float value_ = 1, share_ = 1;
};

class ScrollView : public Component, public PointerListener {
 public:
  Ref<RectTransform> content, viewport;
  Ref<ScrollBar> bar, sideBar;
  bool vertical = true, horizontal = false, inertia = true;
  float wheelSpeed = 60;  // pixels a notch
  Event<Vec2> onScrolled;

  Vec2 value() const;  // 1 is the top; readable while hidden
  void value(Vec2 v);
  void show(const RectTransform& item);  // scrolls just far enough

  void created() override;
  void frame() override;
  bool dragBegan(const PointerEvent&) override;
  bool dragged(const PointerEvent&) override;
  bool dragEnded(const PointerEvent&) override;
  bool scrolled(const PointerEvent&) override;

 private:
  Vec2 speed_;
  bool dragging_ = false;
};

class Dropdown : public Control {
 public:
  std::vector<std::string> options;  // rich text
  Ref<Label> caption;
  Ref<SceneObject> listTemplate;  // holds a child "row" with a label; none: the built-in list
  Event<int> onChanged;

  int value() const { return value_; }
  void value(int index);
  void setSilent(int index);
  void open();
  void close();
  bool isOpen() const { return bool(list_); }
  void submitted() override;
  bool steered(Int2 direction) override;
  bool pointerClicked(const PointerEvent&) override;
  void enabled() override;
  void disabled() override;

 private:
  void refresh();
  int value_ = 0;
  Ref<SceneObject> list_;
};

class TextInput : public Control {
 public:
  NESTED_ENUM(Content, Any, Whole, Decimal, Email, Password)
  Content content = Content::Any;
  int limit = 0;  // characters; 0: none
  bool readOnly = false, severalLines = false;
  Ref<Label> label, placeholder;
  Event<std::string> onEdited;   // every change
  Event<std::string> onEndEdit;  // Enter or loss of focus, before what took the focus hears of it
  Event<std::string> onSubmit;   // Enter

  const std::string& text() const { return text_; }
  void text(std::string value);
  void setSilent(std::string value);
  bool isEditing() const { return editing_; }
  void edit();
  void endEdit();

  void submitted() override;
  void deselected() override;
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  bool dragged(const PointerEvent&) override;
  void frame() override;
  void disabled() override;

 private:
  friend struct Interface;
  std::string text_;
  bool editing_ = false;
  int caret_ = 0, mark_ = 0;
};

}  // namespace engine
