#pragma once

#include "engine/ui/control.h"

namespace engine {

class Dropdown : public Control {
 public:
  std::vector<std::string> options;  // rich text
  Ref<Label> caption;
  // An inactive object, copied as a child named "Dropdown List" to open the list. Its child "row"
  // is copied for every option: a button with a label and perhaps a "mark" for the chosen one.
  Ref<SceneObject> listTemplate;
  int mostRows = 8;     // longer lists scroll
  float listScale = 1;  // for dropdowns that are scaled down themselves
  Event<int> onChanged;
  Event<> onOpened, onClosed;

  int value() const { return value_; }
  void value(int index);  // raises onChanged if it changes
  void setSilent(int index);
  void showValue();  // call this after changing the options
  virtual void open();
  void close();
  bool isOpen() const { return bool(list_); }

  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
  void created() override;
  void disabled() override;

 protected:
  // Adds rows to the list, which has just been opened. `row` is its child with that name.
  virtual void addRows(const Ref<SceneObject>& row);
  virtual void choose(int index);
  void fillRow(SceneObject& row, int index);  // everything except the reaction to a press
  int value_ = 0;
  Ref<SceneObject> list_;

 private:
  friend struct Interface;
  void placeList();
};

}  // namespace engine
