#pragma once

#include "engine/ui/control.h"

namespace engine {

class Dropdown : public Control {
 public:
  std::vector<std::string> options;  // rich text
  Ref<Label> caption;
  // Inactive. The open list is a copy of it, a child named "Dropdown List"; its child "row" is
  // copied for every option: a button with a label, and perhaps a "mark" on the chosen one.
  Ref<SceneObject> listTemplate;
  int mostRows = 8;     // longer lists scroll
  float listScale = 1;  // for lists of a dropdown that is itself shown smaller
  Event<int> onChanged;
  Event<> onOpened, onClosed;

  int value() const { return value_; }
  void value(int index);  // raises onChanged when it differs
  void setSilent(int index);
  void showValue();  // after a change of the options
  virtual void open();
  void close();
  bool isOpen() const { return bool(list_); }

  void submitted() override;
  bool pointerClicked(const PointerEvent&) override;
  void created() override;
  void disabled() override;

 protected:
  // Into the list that has just been opened; `row` is its child of that name.
  virtual void addRows(const Ref<SceneObject>& row);
  virtual void choose(int index);
  void fillRow(SceneObject& row, int index);  // but for what a press does
  int value_ = 0;
  Ref<SceneObject> list_;

 private:
  friend struct Interface;
  void placeList();
};

}  // namespace engine
